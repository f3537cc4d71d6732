/*
 * Builds the page of leaderboards: three lists of top players side by side, and two sets of top
 * clans, for the month and for all time, each with three lists. It makes the objects, stores
 * references in Leaderboards and binds the keys to its methods, which do the switching later. At
 * the start the players' lists are on, the clans' lists off, and the clans' keys wait out of
 * sight. The menu's leaderboards reference must be set beforehand and the object must outlive the
 * keys.
 */
#include "content/scenes/clan_rows.h"
#include "content/scenes/online_menu.h"
#include "menu/leaderboards.h"
#include "menu/mp_main_menu.h"
#include "menu/sliding_keys.h"

namespace content::online_menu {

using namespace look;
using namespace kit;
using game::ClanRowInfo;
using game::Leaderboards;

namespace {

/// One list of players, this month or of all time. Names and figures are two labels whose lines stand level.
void MakeTopPlayers(SceneObject &row, Icon icon, const char *title, Leaderboards &boards,
    Leaderboards::TopElements &elements, void (Leaderboards::*change)(int)) {
    // Only the figures have a fixed width; the names get what remains of the card.
    constexpr float FiguresWide = 62;
    SceneObject &card = Card(row, title);
    SceneObject &head = Across(card, "Head", {0, 28});
    Sign(head, icons::Get(icon), 22);
    Words(head, title, 16).bold = true;
    SceneObject &keys = Across(card, "Variants", {0, 48}, 4);
    // change tells which of the three lists the tab belongs to, variant whether it shows the month
    // (1) or the total (2). Both are captured by value because they are parameters, gone by the
    // time of a press.
    const auto tab = [&](const char *name, int variant) -> Ref<Image> {
        MenuButton &made = Tab(keys, name);
        made.buttonButton->Pressed.Add(&boards, [&boards, change, variant] { (boards.*change)(variant); });
        return made.buttonImage;
    };
    elements.button1 = tab("Month", 1);
    elements.button2 = tab("Total", 2);
    // Both labels are in one scrolled row, so names and figures move together.
    SceneObject &lines = Across(Scrolls(card), "Lines", {}, 4, {2, 0, 2, 0});
    const auto column = [&](Place place, Label::Align align) -> Label & {
        Label &label = Words(lines, "", 14, place, align);
        // A wrapped name would push the later ones down: if the second took two lines, the third
        // would stand beside the fourth figure. Size, line spacing and upper edge must stay equal
        // in both labels for the same reason.
        label.wraps = false;
        label.upright = Label::Upright::Top;
        label.lineSpacing = 1.2f;
        return label;
    };
    elements.namesText = column({0, 0, 1}, Label::Align::Left);
    // A name too long for its column is cut, as it can neither wrap nor run into the figures.
    elements.namesText->shortens = true;
    elements.pointsText = column({FiguresWide, 0}, Label::Align::Right);
    elements.loadingText = Words(card, "Loading...", Body, {}, Label::Align::Middle, Soft);
}

void BuildClanRow(SceneObject &box) {
    // Passed to both the heading and the key, so that the heading leaves just the room the key
    // takes.
    constexpr float KeyWide = 56;
    ClanRowInfo &row = box.Add<ClanRowInfo>();
    SceneObject &heading = MakeStatsRow(box, row, KeyWide);
    row.clanName = HeadingText(heading, "Name", Label::Align::Left, 17);
    row.clanName->bold = true;
    row.clanName->Get<UiRect>()->Fill(0, 0, 130, 0);
    row.clanName->fits = true;
    row.clanLevel = HeadingText(heading, "Level", Label::Align::Right, 15);
    // Name and level share the heading: the name stops 130 from the right, the level ends 8 from
    // it. A level text wider than 122 would run into the name's area.
    row.clanLevel->Get<UiRect>()->Fill(0, 0, 8, 0);
    HeadingKey(box, "Look at the clan", "", Plain, Icon::ArrowRight, KeyWide)
        .Pressed.Add(&row, &ClanRowInfo::InfoButtonPressed);
}

/// Lists fill the page; one at a time is switched on.
Leaderboards::TopClansPanels MakeTopClans(SceneObject &page, const char *name) {
    SceneObject &main = kit::Column(page, name, {0, 0, 1});
    // The set and each list in it are switched off separately, so a list shows only when both it
    // and its set are on.
    main.SetActive(false);
    const auto list = [&](const char *type, Ref<SceneObject> &panel, Ref<UiRect> &content) {
        // content must be set first, as the panel is found as its parent. Both are references into
        // the struct that is returned, so nothing needs copying afterwards.
        content = ScrollsPlaced(main).Get<UiRect>();
        panel = content->Object().Parent();
        panel->SetName(type);
        panel->SetActive(false);
    };
    Leaderboards::TopClansPanels panels;
    panels.main = main;
    list("Overall", panels.topClansOverall, panels.overallContentRect);
    list("Cops", panels.topClansCops, panels.copsContentRect);
    list("Robbers", panels.topClansRobbers, panels.robbersContentRect);
    return panels;
}

}

static void MakeLeaderboards(SceneObject &mainPanel, game::MPMainMenu &menu) {
    Leaderboards &boards = *menu.leaderboards;
    SceneObject &page = ui::NewRect(mainPanel, "Leaderboards page", Middle, {0, 0}, {0, 0}).Object();
    page.Get<UiRect>()->Fill();
    page.SetActive(false);
    boards.leaderboardsPage = page;
    SceneObject &lists = Page(page, "Lists", AboveKeys);
    // Switched on for good, so that the page above it alone decides whether the lists show.
    lists.SetActive(true);

    SceneObject &players = Across(lists, "Top players", {0, 0, 1}, 6);
    boards.topPlayersPanel = players;
    MakeTopPlayers(
        players, Icon::MoneyBag, "Richest", boards, boards.richestTopElements, &Leaderboards::ChangeRichestTop);
    MakeTopPlayers(
        players, Icon::Mask, "Top robbers", boards, boards.topRobbersElements, &Leaderboards::ChangeRobbersTop);
    MakeTopPlayers(players, Icon::Badge, "Top cops", boards, boards.topCopsElements, &Leaderboards::ChangeCopsTop);
    // One template is made for clan rows, not one for each of the six lists.
    boards.clanRowInfo = Template("Listed clan", BuildClanRow);
    boards.topClansMonthPanel = MakeTopClans(lists, "Top clans of the month");
    boards.topClansTotalPanel = MakeTopClans(lists, "Top clans of all time");

    SceneObject &below = BelowPage(page);
    SceneObject &main = KeysBelow(below, "Boards"), &clans = KeysBelow(below, "Clans' boards");
    // Both rows of keys stay active and have their place in the same strip; this one is hidden by
    // its position, not by switching it off.
    clans.Get<UiRect>()->SetAnchoredPosition({0, game::KeysOutOfSight});
    boards.topMainButtons = main.Get<UiRect>();
    boards.topClansButtons = clans.Get<UiRect>();
    const auto tab = [&](SceneObject &row, const char *name, Icon icon, auto action) -> Ref<MenuButton> {
        MenuButton &made = Tab(row, name, icon);
        made.buttonButton->Pressed.Add(&boards, action);
        return made;
    };
    boards.topPlayersButton =
        tab(main, "Top players", Icon::Person, [&boards] { boards.ShowLeaderboard(Leaderboards::Players); });
    boards.topClansButton =
        tab(main, "Top clans", Icon::Shield, [&boards] { boards.ShowLeaderboard(Leaderboards::Clans); });
    // Made without the helper above, because it needs its own width and LeadsBack on its button.
    MenuButton &back = Tab(clans, "", Icon::ArrowLeft, {56, Row});
    back.Object().SetName("Back to the boards");
    LeadsBack(*back.buttonButton).Pressed.Add(&boards, &Leaderboards::TopClansBackButton);
    boards.topClansBackButton = back;
    const auto type = [&](const char *name, int which) {
        // Type and sort are separate choices: three types times two sorts give the six clan lists.
        // The keys pass named constants, so their order on the screen is free to differ from the
        // order in which the lists were made.
        return tab(clans, name, Icon::Count, [&boards, which] { boards.SetTopClansType(which); });
    };
    const auto sort = [&](const char *name, int which) {
        return tab(clans, name, Icon::Count, [&boards, which] { boards.SetTopClansSort(which); });
    };
    boards.topClansOverallButton = type("Overall", Leaderboards::Overall);
    boards.topClansRobbersButton = type("Robbers", Leaderboards::Robbers);
    boards.topClansCopsButton = type("Cops", Leaderboards::Cops);
    // An empty spacer between the types and the sorts. The row adds a Gap on both sides of it, so
    // these are subtracted: with a Gap of 4 the spacer is 14 wide, and 4 + 14 + 4 makes 22. A Gap
    // above 11 would make the width negative.
    kit::Column(clans, "Gap", {22 - 2 * Gap, Row});
    boards.topClansMonthButton = sort("Month", Leaderboards::Month);
    boards.topClansTotalButton = sort("Total", Leaderboards::Total);
}

// Only a page builder is given, as this page makes no dialog.
static const PagePart part{50, MakeLeaderboards};

}
