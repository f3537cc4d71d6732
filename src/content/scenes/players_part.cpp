/*
 * Builds the dialogs about other players and the row of small keys along the lower edge of the big
 * map. MakePlayersDialogs makes the layer and a PlayersDialogs component, lets the registered
 * parts add their dialogs, gathers what they made and then adds the map's keys. The keys call
 * straight into PlayersDialogs, which in turn holds references to them. The big map and its lower
 * corners have to stand before this runs, since they are looked up here and not made.
 */
#include "content/scenes/players_part.h"

#include "core/game_controller.h"
#include "ui/map_ui_manager.h"
#include "ui/players_dialogs.h"

namespace content {

using namespace look;
using kit::Icon;

// Corner, offset and pivot are mirrored together. On the left the key's own right edge lies 1
// outside the dialog, so it spans -45 to -1 from the dialog's left edge; on the right it begins 1
// beyond the right edge.
Button &KeyBeside(SceneObject &dialog, const char *name, Icon icon, bool left) {
    constexpr float Width = 44, Away = 1;
    Button &key = kit::Key(dialog, "", kit::Plain, icon, {Width, kit::Row});
    key.Object().SetName(name);
    key.Get<kit::Cell>()->Destroy(); // it lies in no stack
    key.Object().MoveToFront();      // Esc leaves first what lies on it
    const Vec2 corner(left ? 0 : 1, 1);
    key.Object().Need<UiRect>().Place(corner, {left ? -Away : Away, 0}, {Width, kit::Row}, {left ? 1 : 0, 1});
    return key;
}

namespace {

// The big map's keys for online play: what waits for an answer

constexpr float MapHigh = 280, KeyHigh = 40, KeyWidth = 63.375f;
constexpr float PlayersKeyX = 73; // the list's key is as wide as two

/// Online the keys in the map's lower corners make room for this row.
class MakesRoom : public Component {
public:
    std::vector<Ref<UiRect>> corners;

private:
    // Shifts by a relative step, so a second run would lift the corners by another 40. Whether the
    // game is online is asked here once.
    void OnStart() override {
        if (!Online()) return;
        for (const Ref<UiRect> &corner : corners)
            corner->SetAnchoredPosition(corner->AnchoredPosition() + Vec2(0, KeyHigh));
    }
};

/// A small picture over one word or two.
Button &SmallKey(SceneObject &row, const char *name, Icon icon, float x, float width, Ref<UiRect> &place,
    Ref<Label> *text = nullptr) {
    Button &key = kit::Key(row, name, kit::Ground);
    UiRect &rect = key.Object().Need<UiRect>();
    rect.Place({0, 1}, {x, -17.67257f}, {width, KeyHigh});
    // Handed back through the reference, so that PlayersDialogs can reach the key's place later.
    place = rect;
    key.face->Get<UiRect>()->Fill(1.5f, 1.5f, 1.5f, 1.5f);
    SceneObject &face = key.face->Object();
    Picture(face, "Icon", Above, {0, -12}, {17, 17}, icons::Get(icon));
    Label &label = kit::TextOf(key);
    label.size = 10;
    // The words take a strip 13 high, 2.5 above the face's lower edge and 2 short of either side.
    label.Get<UiRect>()->SetAnchors({0, 0}, {1, 0});
    label.Get<UiRect>()->SetPivot({0.5f, 0});
    label.Get<UiRect>()->SetSizeDelta({-4, 13});
    label.Get<UiRect>()->SetAnchoredPosition({0, 2.5f});
    if (text) *text = label;
    return key;
}

void MakeMapKeys(SceneObject &map, PlayersDialogs &dialogs) {
    Image &window = ui::NewImage(map, "Players' keys", Below, {0, 0}, {0, 0}, colors::Clear);
    UiRect &rect = *window.Get<UiRect>();
    // The list's key is centred at 73 and 126.75 wide, so its left edge lies at 9.625 within the
    // content. The window starts that much further left, which brings the key itself to the
    // margin.
    const float aside = kit::Side() * MapHigh / kit::High, first = PlayersKeyX - KeyWidth;
    rect.SetAnchors({0, 0}, {1, 0});
    rect.SetPivot({0.5f, 0});
    rect.SetOffsetLow({aside - first, 4});
    rect.SetOffsetHigh({-aside, 4 + KeyHigh});
    window.Object().Add<Clipping>();
    UiRect &content = ui::NewRect(window.Object(), "Content", {0, 1}, {0, 0}, {100, KeyHigh}, {0, 1});
    dialogs.buttonsScroll = window.Object().Add<ScrollArea>([&](ScrollArea &area) {
        area.content = content;
        area.vertical = false;
    });
    dialogs.buttonsScrollContent = content;

    SceneObject &row = content.Object();
    Ref<UiRect> list;
    SmallKey(row, "Players", Icon::People, PlayersKeyX, 2 * KeyWidth, list)
        .Pressed.Add(&dialogs, &PlayersDialogs::ShowPlayersList);
    dialogs.playersListButton = list->Object();
    // This key and the next three start at x 0, one upon another. PlayersDialogs receives their
    // rectangles and can spread them out.
    SmallKey(row, "Rewards", Icon::Gift, 0, KeyWidth, dialogs.rewardsButton, &dialogs.rewardsButtonText)
        .Pressed.Add(&dialogs, &PlayersDialogs::ShowRewardsDialog);
    SmallKey(row, "Messages", Icon::Letter, 0, KeyWidth, dialogs.newMessagesButton, &dialogs.newMessagesButtonText)
        .Pressed.Add(&dialogs, &PlayersDialogs::ShowUnreadPM);
    SmallKey(row, "Requests", Icon::AddFriend, 0, KeyWidth, dialogs.newFriendsButton, &dialogs.newFriendsButtonText)
        .Pressed.Add(&dialogs, &PlayersDialogs::ShowFriendRequest);
    SmallKey(row, "Invites", Icon::Shield, 0, KeyWidth, dialogs.clanInvitesButton, &dialogs.clanInvitesButtonText)
        .Pressed.Add(&dialogs, &PlayersDialogs::ShowClanInvite);
    SmallKey(row, "Admin", Icon::Wrench, 0, KeyWidth, dialogs.adminButton)
        .Pressed.Add(&dialogs, &PlayersDialogs::ShowAdminPanel);
    window.Object().SetActive(false);

    map.Add<MakesRoom>([&](MakesRoom &room) {
        // Both names must match objects below the big map, as the result of Find is used
        // unchecked.
        for (const char *corner : {"Lower left", "Lower right"})
            room.corners.emplace_back(map.Find(corner)->Need<UiRect>());
    });

    Image &danger = Panel(map, "High risk", Above, {0, -44}, {100, 20}, kit::Ground);
    // Touches on the warning go through to the map beneath.
    danger.takesFingers = false;
    Label &warning = Text(danger.Object(), "Text", Middle, {0, 0}, {96, 18}, "High risk area", 12);
    warning.color = Alarm;
    warning.bold = true;
    danger.Object().SetActive(false);
    dialogs.bigMapHighRiskLabel = danger.Object();
}

}

void MakePlayersDialogs(GameScene &game) {
    SceneObject &layer = kit::Layer(game.scene, "Players layer", 49); // below the small questions
    const SceneObject &sheet = kit::Sheet(layer).Object();
    PlayersDialogs &dialogs = SceneObject::New("Players' dialogs", nullptr, &game.scene).Add<PlayersDialogs>();
    dialogs.canvasPlayersList = layer.Get<Canvas>();
    dialogs.canvasPlayersList->SetEnabled(false);
    // The parts have to run before the children are gathered, or their dialogs would be missing
    // from the list.
    for (const auto &turn : PlayersDialogPart::Turns())
        turn.take(layer, dialogs);
    // The sheet is a child of the layer too, but it is background and no dialog.
    for (SceneObject *dialog : layer.Children())
        if (dialog != &sheet) dialogs.dialogs.emplace_back(dialog);
    MakeMapKeys(game.scene.All<MapUIManager>().front()->bigMapCanvas->Object(), dialogs);
}

static const ScenePart part{96, MakePlayersDialogs};

}
