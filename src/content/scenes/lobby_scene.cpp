/*
 * Builds the screen on which a player of an online game picks a side and then a character. The
 * work comes in slices: the first starts preparing the stage's mesh, further ones wait for it, and
 * the last makes the stage and hands its camera and two places to a TeamLobby on the canvas. The
 * helpers make boxes, keys and texts and store them in that TeamLobby's fields, through which it
 * fills and switches what was built here. Both panels, the exit key and the waiting sign start
 * hidden, once everything has been stored.
 */
#include "content/scenes/kit.h"
#include "content/scenes/lobby_stage.h"

#include "menu/team_lobby.h"

/// "TeamLobby", on top of the city that is still empty: first a side, then a character.
namespace content {

using namespace look;
using namespace kit;

namespace {

constexpr int ScreenOrder = 60, LoadingOrder = 70;

/// Every other row lies on a ground. The lobby places them.
class Striped : public Component {
    void OnLateFrame() override {
        constexpr float Apart = 23;
        // Rows hang from the upper edge, so y is 0 or less. Rows of the template are 22 high, and
        // a step of 23 leaves one unit between them: y = -46 gives row 2, which gets the ground,
        // and y = -23 gives row 1, which stays clear.
        const int row = static_cast<int>(-Get<UiRect>()->AnchoredPosition().y / Apart);
        Get<Image>()->color = row % 2 == 0 ? Lifted : colors::Clear;
    }
};

/// Shows its parts while a key can be pressed.
class ShownWhileUsable : public Component {
public:
    Ref<Control> key;
    std::vector<Ref<Graphic>> parts;

private:
    void OnEnabled() override { OnLateFrame(); }
    void OnLateFrame() override {
        for (const Ref<Graphic> &part : parts)
            if (part->IsEnabled() != key->usable) part->SetEnabled(key->usable);
    }
};

Template PlayerRow() {
    return Template("Player", [](SceneObject &root) {
        constexpr Vec2 Size{251.5f, 22};
        UiRect &rect = root.Add<UiRect>().Place(UpperLeft, {0, 0}, Size);
        root.Add<Image>([](Image &ground) {
            ground.corner = 5;
            ground.takesFingers = false;
        });
        root.Add<Striped>();
        // left and right are distances from the row's sides. The name keeps 251.5 - 8 - 62 = 181.5
        // units and ends at 189.5, just before the level, which begins at 190.
        const auto label = [&](const char *name, float left, float right, Label::Align align) -> Label & {
            Label &made = ui::NewLabel(root, name, Middle, {0, 0}, {0, 0}, "", 14, align);
            made.Get<UiRect>()->Fill(left, 0, right, 0);
            made.wraps = made.takesFingers = false;
            made.fits = true;
            made.ground = Lifted;
            made.sprites = icons::For(icons::Label::Game);
            return made;
        };
        root.Add<LobbyPlayerInfoRow>([&](LobbyPlayerInfoRow &row) {
            row.mainRect = rect;
            row.nameText = label("Name", 8, 62, Label::Align::Left);
            row.levelText = label("Level", 190, 8, Label::Align::Right);
        });
    });
}

/// The rules paint this key themselves, dark as it is.
TeamLobby::joinButtonInfo JoinKey(SceneObject &box, TeamLobby &lobby, Team team) {
    const bool cops = team == Team::Cops;
    Button &key = Key(box, cops ? "COPS" : "ROBBERS", Plain, cops ? Icon::Badge : Icon::Mask, {0, 60});
    key.Object().SetName(cops ? "Join the cops" : "Join the robbers");
    key.Pressed.Add(&lobby, [&lobby, team] { lobby.OnTeamSelected(Number(team)); });
    key.dims = false;
    Image &face = *key.face->Get<Image>();
    face.edge = 0;
    Image &ring = ui::NewImage(
        face.Object(), "Ring", Middle, {0, 0}, {0, 0}, cops ? Color{0.34f, 0.55f, 0.98f} : Color{0.98f, 0.42f, 0.38f});
    ring.Get<UiRect>()->Fill();
    ring.corner = 10;
    ring.ring = 1.5f;
    ring.takesFingers = false;
    Label &words = TextOf(key);
    words.size = 24;
    words.ground = kit::Ground;
    // With dims off, ring and icon are what shows whether the key can be used. Find("Icon") has
    // something to find because this key is made with an icon for either side.
    key.Object().Add<ShownWhileUsable>([&](ShownWhileUsable &shown) {
        shown.key = key;
        shown.parts = {ring, *face.Object().Find("Icon")->Get<Image>()};
    });
    return {face, key, words};
}

struct SideBox {
    TeamLobby::myLobbyStats stats;
    UiRect *list;
    TeamLobby::joinButtonInfo key;
};

SideBox MakeSide(SceneObject &parent, TeamLobby &lobby, Team team) {
    SceneObject &box = Column(parent, team == Team::Cops ? "Cops" : "Robbers", {0, 0, 1}, 4, {14, 10, 14, 10});
    Paint(box, kit::Ground.WithAlpha(0.72f), 14).shadow = 8; // the place behind stays alive while nobody plays
    SceneObject &head = Across(box, "Own", {0, 30});
    SideBox side;
    side.stats.level = Words(head, "", 14, {0, 0, 1});
    side.stats.level->wraps = false;
    side.stats.level->fits = true;
    side.stats.money = Words(head, "", Strong, {110, 0}, Label::Align::Right);
    side.stats.money->fits = true;
    SceneObject &list = ScrollsPlaced(box);
    list.Get<UiRect>()->SetAnchoredPosition({0, 0}); // the lobby makes it as wide as the window
    side.list = list.Get<UiRect>();
    side.key = JoinKey(box, lobby, team);
    return side;
}

void MakeTeamSelect(SceneObject &canvas, TeamLobby &lobby) {
    constexpr float Wide = 600, Above = 62, Below = 8;
    UiRect &panel = ui::NewRect(canvas, "Sides", Middle, {0, 0}, {Wide, 0});
    // Both anchors stand at the middle of the width, but at the bottom and the top of the height:
    // the panel stays 600 wide and grows with the canvas. On one that is 360 high it gets 360 - 62
    // - 8 = 290.
    panel.SetAnchors({0.5f, 0}, {0.5f, 1});
    panel.SetOffsetLow({-Wide / 2, Below});
    panel.SetOffsetHigh({Wide / 2, -Above});
    lobby.teamSelect = panel;
    // Above - 31 puts the title 31 units over the panel's upper edge, in the middle of the 62 left
    // free there. The anchor needs its namespace, since the local constant Above hides it.
    Label &title = Text(panel.Object(), "Title", look::Above, {0, Above - 31}, {400, 34}, "Choose your side", 24);
    title.bold = true;
    UiRect &sides = ui::NewRect(panel.Object(), "Boxes", Middle, {0, 0}, {0, 0}).Fill();
    sides.Object().Add<Stack>([](Stack &stack) {
        stack.across = true;
        stack.grows = false;
        stack.gap = 12;
    });
    // Declarators are initialised in order, so the robbers' box is made first and comes first
    // among the stack's children.
    const SideBox robbers = MakeSide(sides.Object(), lobby, Team::Robbers),
                  cops = MakeSide(sides.Object(), lobby, Team::Cops);
    lobby.myRobberStats = robbers.stats;
    lobby.myCopStats = cops.stats;
    lobby.robbersListContainer = *robbers.list;
    lobby.copsListContainer = *cops.list;
    lobby.robbersJoinButton = robbers.key;
    lobby.copsJoinButton = cops.key;
    lobby.playerRow = PlayerRow();
}

/// Nothing lies before the person.
void MakeCharacterSelect(SceneObject &canvas, TeamLobby &lobby) {
    UiRect &panel = ui::NewRect(canvas, "Characters", Middle, {0, 0}, {0, 0}).Fill();
    lobby.characterSelect = panel;
    Image &head = Panel(panel.Object(), "Title", Above, {0, -30}, {250, 42}, kit::Ground);
    Text(head.Object(), "Text", Middle, {0, 0}, {240, 40}, "Choose your character", 18).bold = true;
    const auto arrow = [&](const char *name, Vec2 anchor, float x, Icon icon, int direction) {
        Button &button = RoundButton(panel.Object(), name, anchor, {x, 0}, 62, icon);
        button.Pressed.Add(&lobby, [&lobby, direction] { lobby.ChangeCharacter(direction); });
        lobby.selectionButtons.emplace_back(button.Object().Add<MenuButton>());
    };
    const float side = 80 + kit::Side();
    arrow("Previous character", look::Left, side, Icon::ArrowLeft, -1);
    arrow("Next character", {1, 0.5f}, -side, Icon::ArrowRight, 1);
    Button &play = GoesOn(Key(panel.Object(), "Play", Yes, lobby, &TeamLobby::RequestSpawn, Icon::Play));
    // This key lies in no stack, so the place that Key gave it is replaced by one in the corner.
    play.Get<UiRect>()->Place(LowerRight, {-kit::Side() - 88, 42}, {160, 60});
}

void MakeScreen(Scene &scene, const LobbyStage &stage) {
    SceneObject &canvas = Layer(scene, "Lobby", ScreenOrder);
    TeamLobby &lobby = canvas.Add<TeamLobby>();
    lobby._Camera = *stage.camera;
    lobby.robberSelectionPos = *stage.places[0];
    lobby.copSelectionPos = *stage.places[1];
    MakeTeamSelect(canvas, lobby);
    MakeCharacterSelect(canvas, lobby);
    Button &exit = LeadsBack(Key(canvas, "Exit", Plain, lobby, &TeamLobby::ExitToMainMenu, Icon::Exit));
    lobby.exitToMainMenu = exit.Get<UiRect>()->Place(UpperRight, {-60, -31}, {92, 52});

    SceneObject &loading = Layer(scene, "Lobby waits", LoadingOrder);
    Image &ground = Panel(loading, "Please wait", Below, {0, 38}, {150, 44}, kit::Ground);
    ground.takesFingers = false;
    SceneObject &row = Across(ground.Object(), "Row", {0, 44}, 8, {14, 0, 10, 0});
    row.Get<UiRect>()->Fill();
    Busy(row, 24);
    Words(row, "Please wait!", Body, {0, 0, 1});
    lobby.loadingUI = loading.Get<Canvas>();

    // Comes last because it follows the references that MakeTeamSelect, MakeCharacterSelect and
    // the exit key have filled; before that they point to nothing.
    for (const Ref<UiRect> &panel : {lobby.teamSelect, lobby.characterSelect, lobby.exitToMainMenu})
        panel->Object().SetActive(false);
    lobby.loadingUI->SetEnabled(false);
}

}

bool BuildLobbyScene(Scene &scene, int slice) {
    // Static, because each slice is a call of its own and all of them must look at the same
    // preparation. True asks for a further call; false says that the scene is complete.
    static Preparation ready;
    if (slice == 0) PrepareLobbyStage(ready);
    if (!ready.Done()) return true;
    MakeScreen(scene, MakeLobbyStage(scene));
    return false;
}

}
