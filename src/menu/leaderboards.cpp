/*
 * Shows ranked players and clans, fetched by one routine that asks for the players first and the
 * clans afterwards. Two loaded flags tie it together: they are set once an answer has been taken
 * in, and showing the page starts the routine again while either is missing. Player lists are kept
 * as ready text and redrawn by RefreshTopPlayers; clans become rows in six lists, of which
 * ShowTopClansView reveals one. A change of view hides the old one first, since hiding goes by
 * leaderboardView.
 */
#include "menu/leaderboards.h"

#include "core/game_colors.h"
#include "core/game_controller.h"
#include "core/web_service.h"
#include "engine/text.h"
#include "engine/time.h"
#include "engine/ui.h"
#include "menu/clan_members.h"
#include "menu/main_menu_clan_page.h"
#include "menu/menu_button.h"
#include "menu/mp_main_menu.h"
#include "menu/sliding_keys.h"

namespace game {

namespace {

const Fields Version{{"version", "7"}};
constexpr const char *ClansFailed = "Error loading top clans!\nPlease try again later!";

int Whole(const std::string &text) { return ReadInt(text).value_or(0); }

}

// A clan

void ClanRowInfo::SetClanName(int rank, const std::string &tag, const std::string &color, const std::string &name) {
    // A colour that isn't hexadecimal gives way to white, as it would otherwise land inside the
    // markup tag.
    clanName->SetText(fmt::format("{}. <color=#{}>[{}]</color> {}", rank,
        GameColors::IsHexColor(color) ? color : "FFFFFF", Label::Plain(tag), Label::Plain(name)));
}

void ClanRowInfo::SetClanLevel(const std::string &score, const std::string &level) {
    // Rounded down first, because the format alone would show a level of 7.9 as 8; this shows 7.
    clanLevel->SetText(fmt::format("<size=18><sprite=0></size>{} <sprite=13>{:.0f}", Label::Plain(score),
        std::floor(ReadFloat(level).value_or(0))));
}

void ClanRowInfo::InfoButtonPressed() { MPMainMenu::Instance->leaderboards->ShowClanInfo(clanId); }

// What is shown

MPMainMenu &Leaderboards::Menu() const { return *MPMainMenu::Instance; }

/// The menu keeps its line hidden here, as players' lists say themselves how they stand.
void Leaderboards::Say(const std::string &text) {
    Menu().ShowMessage(text, false);
    Menu().messageText->Object().SetActive(true);
}

void Leaderboards::ShowLeaderboard(int view) {
    // Must run before leaderboardView changes, as it reads there which view to clear.
    HideLeaderboardView();
    leaderboardView = view;
    if (!leaderboardRoutine && !(topPlayersLoaded && topClansLoaded)) Start(leaderboardRoutine, LoadLeaderboards());
    if (view == Clans) {
        if (!topClansLoaded) Say("Loading top clans...\nPlease wait!");
        ShowTopClansView(topClansSort, topClansType);
    } else {
        topPlayersPanel->SetActive(true);
        topPlayersButton->SetSelected(true);
        RefreshTopPlayers(0);
        Menu().HideMessage();
    }
    SlideTo(view);
    leaderboardsPage->SetActive(true);
}

Leaderboards::TopClansPanels *Leaderboards::PanelsOf(int sort) {
    return sort == Month ? &topClansMonthPanel : sort == Total ? &topClansTotalPanel : nullptr;
}

// For clans it clears both periods and all their lists, so it needn't know which sort and type
// were last shown.
void Leaderboards::HideLeaderboardView() {
    if (leaderboardView == Players) {
        topPlayersPanel->SetActive(false);
        topPlayersButton->SetSelected(false);
        return;
    }
    topClansButton->SetSelected(false);
    for (TopClansPanels *panels : {&topClansMonthPanel, &topClansTotalPanel})
        for (const Ref<SceneObject> &panel :
            {panels->main, panels->topClansOverall, panels->topClansCops, panels->topClansRobbers})
            panel->SetActive(false);
    for (const Ref<MenuButton> &button :
        {topClansTotalButton, topClansMonthButton, topClansOverallButton, topClansCopsButton, topClansRobbersButton})
        button->SetSelected(false);
}

// An unknown sort shows no list and marks just the clans button. The type has no such way out: it
// indexes both arrays, so it must be 0 to 2.
void Leaderboards::ShowTopClansView(int sort, int type) {
    if (TopClansPanels *panels = PanelsOf(sort)) {
        const Ref<SceneObject> lists[]{panels->topClansOverall, panels->topClansCops, panels->topClansRobbers};
        const Ref<MenuButton> types[]{topClansOverallButton, topClansCopsButton, topClansRobbersButton};
        lists[type]->SetActive(true);
        types[type]->SetSelected(true);
        (sort == Month ? topClansMonthButton : topClansTotalButton)->SetSelected(true);
        panels->main->SetActive(true);
    }
    topClansButton->SetSelected(true);
}

// Expects leaderboardView to be Clans already; with Players the hiding would clear the players'
// panel and leave the old clan list on.
void Leaderboards::SetTopClansSort(int sort) {
    HideLeaderboardView();
    topClansSort = sort;
    ShowTopClansView(topClansSort, topClansType);
}

void Leaderboards::SetTopClansType(int type) {
    HideLeaderboardView();
    topClansType = type;
    ShowTopClansView(topClansSort, topClansType);
}

// Only the keys slide back; leaderboardView is untouched, so the clan list stays on screen until
// another view is chosen.
void Leaderboards::TopClansBackButton() {
    topClansBackButton->SetSelected(false);
    SlideTo(Players);
}

void Leaderboards::ShowClanInfo(int clanId) {
    if (Menu().currentPage != MPMainMenu::OfLeaderboards || Menu().clanMembers->leaveClanRoutine) return;
    leaderboardsPage->SetActive(false);
    Menu().clanPage->Show(clanId);
}

void Leaderboards::SlideTo(int buttons) {
    // Two slides at once would pull the same rows of keys both ways, so the running one ends
    // first.
    topButtonsRoutine.Stop();
    Start(topButtonsRoutine, SlideTopButtons(buttons));
}

Routine Leaderboards::SlideTopButtons(int show) {
    topCurrentButtons = show;
    UiRect &leaves = show == Players ? *topClansButtons : *topMainButtons;
    UiRect &comes = show == Players ? *topMainButtons : *topClansButtons;
    while (!SlideKeys(leaves, KeysOutOfSight))
        co_await NextFrame();
    while (!SlideKeys(comes, KeysInPlace))
        co_await NextFrame();
}

// Players

void Leaderboards::ChangeRichestTop(int variant) {
    richestTopVariant = variant;
    RefreshTopPlayers(1);
}
void Leaderboards::ChangeRobbersTop(int variant) {
    robbersTopVariant = variant;
    RefreshTopPlayers(2);
}
void Leaderboards::ChangeCopsTop(int variant) {
    copsTopVariant = variant;
    RefreshTopPlayers(3);
}

// Until the players are loaded, a list shows its heading and loading text alone. Variants count
// from 1 and the arrays from 0, so variant 2 reads index 1; once loaded, a variant other than 1 or
// 2 makes at() throw.
void Leaderboards::RefreshTopPlayers(int which) {
    const struct {
        TopElements &elements;
        const char *heading;
        const std::array<std::string, 2> &names, &values;
        int variant;
    } lists[]{{richestTopElements, "<b>$</b>\n", richestNames, richestValues, richestTopVariant},
        {topRobbersElements, "<b> KILLS</b>\n", topRobbersNames, topRobbersValues, robbersTopVariant},
        {topCopsElements, "<b> KILLS</b>\n", topCopsNames, topCopsValues, copsTopVariant}};
    for (int number = 1; number <= 3; ++number) {
        if (which != 0 && which != number) continue;
        const auto &list = lists[number - 1];
        const auto variant = static_cast<std::size_t>(list.variant - 1);
        const std::string names = topPlayersLoaded ? list.names.at(variant) : "",
                          values = topPlayersLoaded ? list.values.at(variant) : "";
        list.elements.loadingText->SetEnabled(!topPlayersLoaded);
        list.elements.namesText->SetText("<b>#  NAME</b>\n" + names);
        list.elements.pointsText->SetText(list.heading + values);
        list.elements.button1->color = list.variant == 1 ? topSelectedColor : topUnselectedColor;
        list.elements.button2->color = list.variant == 2 ? topSelectedColor : topUnselectedColor;
    }
}

// Loading

void Leaderboards::SayOfPlayers(const std::string &text) {
    for (const TopElements *list : {&richestTopElements, &topRobbersElements, &topCopsElements})
        list->loadingText->SetText(text);
}

/// Players first, clans five seconds later. What failed is asked for again at the next visit, both together.
Routine Leaderboards::LoadLeaderboards() {
    constexpr float Between = 5; // seconds
    // Speaks only while the clans are in view, because the player may have moved on during the
    // waits.
    const auto sayOfClans = [this](const char *text) {
        if (Menu().currentPage == MPMainMenu::OfLeaderboards && leaderboardView == Clans) Say(text);
    };
    if (!topPlayersLoaded) {
        SayOfPlayers("Loading...");
        const WebAnswer request = WebService::Get("loadtop.php", Version);
        co_await Answered(request);
        TakePlayers(ServiceAnswer(request, ServiceAnswer::Form::Lists));
    }
    // TakePlayers sets the flag only for a usable answer, so finding it still false here means
    // there was none.
    if (!topPlayersLoaded) {
        topClansLoaded = false;
        SayOfPlayers("Error loading top players!\nPlease try again later!");
        co_return sayOfClans(ClansFailed);
    }
    co_await Seconds(Between);
    const WebAnswer request = WebService::Get("loadclanstop.php", Version);
    co_await Answered(request);
    const ServiceAnswer answer(request, ServiceAnswer::Form::Lists);
    if (!answer || answer.fields.empty()) {
        // Clearing both flags makes the next visit fetch the players again too; the next refresh
        // leaves out their stored text until then.
        topPlayersLoaded = topClansLoaded = false;
        co_return sayOfClans(answer ? "There are no clans yet!" : ClansFailed);
    }
    if (Menu().currentPage == MPMainMenu::OfLeaderboards) Menu().HideMessage();
    for (std::size_t list = 0; list < clanRows.size(); ++list) {
        // A list missing from the answer is taken as empty text, which leaves it without rows.
        // Taking one list a frame spreads the work of filling them.
        TakeClans(list, list < answer.fields.size() ? answer.fields[list] : "");
        co_await NextFrame();
    }
    topClansLoaded = true;
}

// An unusable answer returns before anything is cleared. In a good one the lists come in the order
// of texts, each with name and value in turn: "Ann,1500,Bob,900" becomes the names "1. Ann" and
// "2. Bob", where 2 / 2 + 1 gives Bob's place. A name left without a value is dropped, and a list
// not sent ends up empty.
void Leaderboards::TakePlayers(const ServiceAnswer &answer) {
    if (!answer || answer.fields.empty()) return;
    std::string *const texts[][2]{{&richestNames[0], &richestValues[0]}, {&richestNames[1], &richestValues[1]},
        {&topRobbersNames[0], &topRobbersValues[0]}, {&topRobbersNames[1], &topRobbersValues[1]},
        {&topCopsNames[0], &topCopsValues[0]}, {&topCopsNames[1], &topCopsValues[1]}};
    constexpr std::size_t OfTheRichest = 2;
    for (std::size_t list = 0; list < std::size(texts); ++list) {
        auto &[names, values] = texts[list];
        names->clear();
        values->clear();
        if (list >= answer.fields.size()) continue;
        const std::vector<std::string> fields = Split(answer.fields[list], ',');
        for (std::size_t i = 0; i + 1 < fields.size(); i += 2) {
            *names += fmt::format("{}. {}\n", i / 2 + 1, Label::Plain(fields[i]));
            *values += (list < OfTheRichest ? "$" + GameController::ShortMoney(fields[i + 1], -1)
                                            : Label::Plain(fields[i + 1])) +
                       "\n";
        }
    }
    topPlayersLoaded = true;
    RefreshTopPlayers(0);
}

// Clans follow one another in one flat run of 23 fields each: 0 to 6 describe the clan, then four
// groups of four hold its deeds, starting at 7, 11, 15 and 19. List 4 lies beyond the three
// monthly ones and 4 % 3 = 1, so it fills the total list of cops.
void Leaderboards::TakeClans(std::size_t list, const std::string &text) {
    constexpr std::size_t FieldsOfClan = 23;
    const TopClansPanels &panels = list < 3 ? topClansMonthPanel : topClansTotalPanel;
    const Ref<UiRect> contents[]{panels.overallContentRect, panels.copsContentRect, panels.robbersContentRect};
    const std::vector<std::string> fields = Split(text, ',');
    Rows<ClanRowInfo> &rows = clanRows.at(list);
    rows.Begin(clanRowInfo, *contents[list % 3]);
    // With 50 fields two clans are read, at 0 and 23; a third would need 69, so the remaining four
    // are left out.
    for (std::size_t first = 0; first + FieldsOfClan <= fields.size(); first += FieldsOfClan) {
        const auto field = [&](std::size_t number) -> const std::string & { return fields[first + number]; };
        const auto deeds = [&](std::size_t at) {
            return ClanStatsRow::Deeds{
                Whole(field(at)), Whole(field(at + 1)), GameController::ClanTrophies(field(at + 2), field(at + 3))};
        };
        ClanRowInfo &row = rows.Next();
        row.clanId = Whole(field(0));
        // The rank is the row count after Next, so the order in the answer decides the places.
        row.SetClanName(static_cast<int>(rows.Count()), field(1), field(2), field(3));
        row.SetClanLevel(field(4), field(5));
        row.SetFocusTeam(Whole(field(6)));
        row.SetRobberStats(deeds(7), deeds(11));
        row.SetCopStats(deeds(15), deeds(19));
    }
    rows.End();
}

}
