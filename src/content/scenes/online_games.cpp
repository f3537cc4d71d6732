/*
 * Builds the page that lists joinable games under four tabs, and the two dialogs for entering a
 * locked game's password and for creating a game. MakeGames fills the references in GamesPage: a
 * row template and, for each kind of game, a panel, its content and the image of its tab.
 * MakeGamesDialogs hangs its dialogs on the menu itself rather than on the page, and gives the
 * creating one a component of its own. Keys call back into GamesPage, ServerRowInfo or that
 * component, so these must outlive the keys. The two builders do not depend on each other's order.
 */
#include "content/scenes/online_menu.h"

#include "menu/games_page.h"
#include "menu/mp_create_game_dialog.h"
#include "menu/mp_main_menu.h"

namespace content::online_menu {

using namespace look;
using namespace kit;
using game::GamesPage;
using game::MPMainMenu;
using game::ServerRowInfo;

namespace {

constexpr float Column = 150, Beside = 10, Margin = 6; // tabs on the left, the list beside them

Image &RowIcon(SceneObject &row, Icon icon, Vec2 anchor, float x, float size) {
    Image &image = Picture(row, "Icon", anchor, {x, 0}, Vec2(size), icons::Get(icon), Soft);
    image.takesFingers = false;
    return image;
}

/// The whole row is the key. It has few parts, as there may be a thousand.
void BuildGameRow(SceneObject &row, float high) {
    ServerRowInfo &game = row.Add<ServerRowInfo>();
    game.mainRect = ListRow(row, high);
    // joinButton is a group over the whole row, not the Button added below. Dimming is left to it,
    // so that texts and icons fade along with the face.
    game.joinButton = row.Add<UiGroup>();
    // The three icons share one spot, so just one of them can be shown at a time. The name starts
    // at 40, to their right.
    game.serverIcons = {RowIcon(row, Icon::Globe, Left, 20, 20), RowIcon(row, Icon::Shield, Left, 20, 20),
        RowIcon(row, Icon::People, Left, 20, 20)};
    game.serverName = RowText(row, "Name", 15);
    game.serverName->bold = true;
    // The name takes the upper half, players and mode the lower. In a row 60 high, the name's
    // lower edge is 3 below the middle, and the second line, centred 14 below it and 16 high,
    // starts 6 below the middle. The two lines therefore stay 3 apart.
    game.serverName->Get<UiRect>()->Fill(40, high / 2 - 3, 158, 2);
    game.serverPlayers = RowText(row, "Players", kit::Small);
    game.serverPlayers->Get<UiRect>()->Place({0, 0.5f}, {40, -high / 4 + 1}, {56, 16}, {0, 0.5f});
    game.serverMode = RowText(row, "Mode", kit::Small);
    game.serverMode->Get<UiRect>()->Place({0, 0.5f}, {100, -high / 4 + 1}, {120, 16}, {0, 0.5f});
    for (Label *label : {game.serverPlayers.Get(), game.serverMode.Get()})
        label->color = Soft;
    // From the right edge inwards: the Join face at 4 to 76, the ping at 84 to 132, the lock
    // centred on 142, and the name ending at 158. Widening one of them means moving those after
    // it.
    game.serverLockedImage = RowIcon(row, Icon::Lock, {1, 0.5f}, -142, 17);
    game.serverPing = RowText(row, "Ping", 14, Label::Align::Right);
    game.serverPing->Get<UiRect>()->Place({1, 0.5f}, {-84, 0}, {48, 20}, {1, 0.5f});
    // Has the same rectangle as the ping, since it stands in for it; only one of the two should be
    // active.
    Label &unknown = RowText(row, "No ping yet", 14, Label::Align::Right);
    unknown.Get<UiRect>()->Place({1, 0.5f}, {-84, 0}, {48, 20}, {1, 0.5f});
    unknown.color = Soft;
    unknown.SetText("...");
    game.pingLoading = unknown.Object();
    // Only a picture of a key. The row's Button uses it as its face, so a press anywhere on the
    // row shows here.
    Image &face = ui::NewImage(row, "Face", {1, 0.5f}, {-40, 0}, {72, high - 6}, Yes);
    face.corner = 8;
    face.edge = 3;
    face.takesFingers = false;
    Label &join = RowText(face.Object(), "Text", 15, Label::Align::Middle);
    join.Get<UiRect>()->Fill(0, 3, 0, 0);
    join.bold = true;
    join.SetText("Join");
    row.Add<Button>([&](Button &button) {
        button.face = face;
        button.dims = false; // the group does
        button.Pressed.Add(&game, &ServerRowInfo::ConnectToServer);
    });
}

// Ties a list to the image of its tab, so that GamesPage finds both in one place. The four lists
// get the same rectangle and lie on top of each other.
GamesPage::GamesPanelInfo MakeList(SceneObject &page, MenuButton &tab) {
    SceneObject &content = ScrollsPlaced(page);
    UiRect &panel = *content.Parent()->Get<UiRect>();
    panel.Fill(Side() + Column + Beside + Margin, AboveEdge + Margin, Side() + Margin, BelowBar + Margin);
    return {panel, content.Get<UiRect>(), tab.buttonImage};
}

}

static void MakeGames(SceneObject &mainPanel, MPMainMenu &menu) {
    GamesPage &games = *menu.games;
    SceneObject &page = ui::NewRect(mainPanel, "Games page", Middle, {0, 0}, {0, 0}).Object();
    page.Get<UiRect>()->Fill();
    // Unlike the friends and leaderboards pages, this one is not switched off after being made.
    games.gamesListPage = page;

    SceneObject &column = ui::NewRect(page, "Kinds of games", Middle, {0, 0}, {0, 0}).Object();
    column.Get<UiRect>()->SetAnchors({0, 0}, {0, 1});
    column.Get<UiRect>()->SetOffsetLow({Side(), AboveEdge});
    column.Get<UiRect>()->SetOffsetHigh({Side() + Column, 4 - BelowBar});
    // Anchors and offsets already fix both ends of the column, so the stack must not change its
    // height.
    column.Add<Stack>([](Stack &stack) { stack.grows = false; });
    const auto tabs = Tabs(column, {"Recommended", "Public", "Private", "Clans only"});
    // The index is what ShowGamesList receives, so the order of the labels has to match the
    // constants of GamesPage, and TabCount must not exceed the four labels. i is captured by
    // value, as it is gone when a tab is pressed.
    for (int i = 0; i < GamesPage::TabCount; ++i)
        tabs[static_cast<std::size_t>(i)]->buttonButton->Pressed.Add(&games, [&games, i] { games.ShowGamesList(i); });
    // Takes the height left over by the tabs, which pushes the Create game key to the bottom.
    menu.totalPlayersOnline = Words(column, "- players online", 14, {0, 0, 1}, Label::Align::Middle);
    menu.totalPlayersOnline->outline = {0, 0, 0, 0.8f};
    Key(column, "Create game", Plain, games, &GamesPage::ShowCreateGameDialog, Icon::Plus, {0, Row});

    Image &ground = ui::NewImage(page, "Ground", Middle, {0, 0}, {0, 0}, kit::Ground);
    ground.Get<UiRect>()->Fill(Side() + Column + Beside, AboveEdge, Side(), BelowBar);
    ground.corner = 14;
    games.serverRow = Template("Game", [&menu](SceneObject &row) { BuildGameRow(row, menu.rowHeight - RowGap); });
    games.recommendedGamesPanel = MakeList(page, *tabs[GamesPage::Recommended]);
    games.publicGamesPanel = MakeList(page, *tabs[GamesPage::Public]);
    games.privateGamesPanel = MakeList(page, *tabs[GamesPage::Private]);
    games.clansOnlyPanel = MakeList(page, *tabs[GamesPage::ClansOnly]);
}

static void MakeGamesDialogs(SceneObject &, MPMainMenu &menu) {
    GamesPage &games = *menu.games;

    SceneObject &locked = Dialog(menu.Object(), "Game's password", 360, 0, {0, 70});
    Words(locked, "This game is locked", Title, {}, Label::Align::Middle);
    // Only the upper limit of 10 is handed to the field; the lower one of 3 is just told in the
    // hint.
    TextInput &password = Field(locked, "Password", "3 to 10 letters or digits", 10);
    password.secret = true;
    games.gamePasswordPanel = {locked, password, password.Get<Image>()};
    SceneObject &answers = Across(locked, "Keys");
    LeadsBack(Key(answers, "Back", Plain, games, &GamesPage::HideGamePasswordPanel, Icon::ArrowLeft));
    GoesOn(Key(answers, "Connect", Yes, games, &GamesPage::ConnectToGamePassword, Icon::Tick));

    SceneObject &founding = Dialog(menu.Object(), "Create game", 520);
    game::MPCreateGameDialog &form = founding.Add<game::MPCreateGameDialog>();
    games.mpCreateGameDialog = form;
    Words(founding, "Create game", Title, {}, Label::Align::Middle);
    SceneObject &first = Across(founding, "Host and name", {0, 66}, 12);
    form.hostDropdown = Choice(first, "Host", {});
    // The caption exists only once Choice has made the dropdown. Its text may shrink, but not
    // below 10.
    Label &host = *form.hostDropdown->caption;
    host.fits = true; // full ones say so at the end
    host.leastSize = 10;
    host.ground = Lifted;
    form.nameInput = Field(first, "Name", "3 to 32 letters", 32);
    SceneObject &second = Across(founding, "Password", {0, 66}, 12);
    // The heading of 18 and the tabs of 48, with no gap between them, add up to the 66 of the row,
    // level with the field beside them.
    SceneObject &choice = kit::Column(second, "With a password", {0, 66, 1}, 0);
    Words(choice, "Password", kit::Small, {0, 18}, Label::Align::Left, Soft);
    const auto tabs = Tabs(Across(choice, "No or yes", {0, 48}), {"No", "Yes"});
    form.passwordNoButton = tabs[0]->buttonImage;
    form.passwordYesButton = tabs[1]->buttonImage;
    // The bool doubles as the index: false is tab 0, No, and true is tab 1, Yes.
    for (const bool with : {false, true})
        tabs[with]->buttonButton->Pressed.Add(&form, [&form, with] { form.PasswordButtonPressed(with); });
    form.passwordInput = Field(second, " ", "3 to 10 letters or digits", 10);
    form.passwordInput->Object().Add<UiGroup>();
    // Keeps its height of 36 even while empty, so the keys below do not jump when a notice
    // appears.
    form.noticeText = Words(founding, "", Body, {0, 36}, Label::Align::Middle);
    SceneObject &keys = Across(founding, "Keys");
    // Back goes to the page, which opened the dialog, while Create goes to the form, which holds
    // the inputs.
    form.backButton =
        Hold<MenuButton>(LeadsBack(Key(keys, "Back", Plain, games, &GamesPage::HideCreateGameDialog, Icon::ArrowLeft)));
    form.createButton = Hold<MenuButton>(
        GoesOn(Key(keys, "Create", Yes, form, &game::MPCreateGameDialog::CreateGameButtonPressed, Icon::Tick)));
}

static const PagePart part{10, MakeGames, MakeGamesDialogs};

}
