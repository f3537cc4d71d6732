/*
 * Fetches the details of a clan and draws its info page and log. LoadClanInfo sends a request when
 * details are missing or the player's own clan has updates, and TakeClan replaces the ClanInfo
 * only once the whole answer has passed its checks. RefreshDisplay then draws one content per
 * frame from shownClan, not from the answer. The routine sleeps between these steps and shownClan
 * may change meanwhile, so it is tested again after waits. Side supplies the levels, both for
 * TakeClan's total and for ShowInfo's boxes.
 */
#include "core/game_colors.h"
#include "core/game_controller.h"
#include "core/player_data.h"
#include "core/web_service.h"
#include "engine/json.h"
#include "engine/text.h"
#include "engine/time.h"
#include "engine/ui.h"
#include "menu/main_menu_clan_page.h"
#include "menu/menu_request.h"
#include "menu/mp_main_menu.h"
#include "multiplayer/mp_client.h"

/// What a clan has done, and its log.
namespace game {

namespace {

constexpr int KillsStep = 100, MoneyStep = 200000, TrophiesStep = 100;

// Stored text holds a line break as two characters, a backslash and an n.
std::string WithLineBreaks(const std::string &stored) { return Replace(stored, "\\n", "\n"); }

/// What one side has done: the figures of its three levels.
struct Side {
    // The two factories below fill these by position and all six are ints, so a new order here
    // must be made there too; the compiler would not notice.
    int kills, money, trophies, monthKills, monthMoney, monthTrophies;

    static Side Robbers(const ClanInfo &clan) {
        return {clan.robberKills, clan.robberMoney,
            GameController::ClanTrophies(clan.robberKillsClans, clan.robberMoneyClans), clan.robberKillsMonth,
            clan.robberMoneyMonth,
            GameController::ClanTrophies(clan.robberMonthKillsClans, clan.robberMonthMoneyClans)};
    }
    static Side Cops(const ClanInfo &clan) {
        return {clan.copKills, clan.copMoney, GameController::ClanTrophies(clan.copKillsClans, clan.copMoneyClans),
            clan.copKillsMonth, clan.copMoneyMonth,
            GameController::ClanTrophies(clan.copMonthKillsClans, clan.copMonthMoneyClans)};
    }
    int Levels() const {
        return LevelOf(kills, KillsStep) + LevelOf(money, MoneyStep) + LevelOf(trophies, TrophiesStep);
    }
    static int LevelOf(int value, int step) { return GameController::GetLevelFromStats(value, step, step, 0); }
};

void Fill(ClanTeamStatsUI &box, const Side &side) {
    const auto column = [](const char *title, int kills, int money, int trophies) {
        return fmt::format("<size=11><color=#999999>{}</color></size>\n{}\n${}\n{}", title, kills,
            GameController::ShortMoney(money, -1), trophies);
    };
    box.monthValues->SetText(column("month", side.monthKills, side.monthMoney, side.monthTrophies));
    box.totalValues->SetText(column("total", side.kills, side.money, side.trophies));
    // What is still needed and the bar's fill come back through arguments. Only total figures get
    // here; the month moves no bar.
    const auto level = [&](ClanTeamStatsUI::Level which, int value, int step, const auto &text) {
        ClanLevelBar &bar = *box.clanLevelBars[which];
        int needed = 0;
        GameController::GetStatsForNextLevel(value, needed, bar.bar->fill, step, step);
        bar.info->SetText("NEXT LEVEL: " + text(needed));
        bar.stars->SetText("<sprite=13>" + std::to_string(Side::LevelOf(value, step)));
    };
    level(ClanTeamStatsUI::Kills, side.kills, KillsStep, [](int n) { return std::to_string(n) + " KILLS"; });
    level(ClanTeamStatsUI::Money, side.money, MoneyStep, [](int n) { return "$" + GameController::ShortMoney(n, 2); });
    level(
        ClanTeamStatsUI::Trophies, side.trophies, TrophiesStep, [](int n) { return "<sprite=4>" + std::to_string(n); });
}

/// Twenty-two fields; none when one is missing or no number.
std::optional<ClanMember> ReadMember(const std::string &text) {
    const std::vector<std::string> fields = Split(text, ',');
    if (fields.size() < 22) return std::nullopt;
    ClanMember member;
    member.name = fields[2];
    // The place in this table is the place in the text, from field 0 to currentServer in field 21.
    // The null keeps the place of the name, which was taken above.
    int *const numbers[]{&member.playerId, &member.rank, nullptr, &member.orderKey, &member.robberKills,
        &member.robberMoney, &member.copKills, &member.copMoney, &member.robberKillsClans, &member.robberMoneyClans,
        &member.copKillsClans, &member.copMoneyClans, &member.robberKillsMonth, &member.robberMoneyMonth,
        &member.copKillsMonth, &member.copMoneyMonth, &member.robberMonthKillsClans, &member.robberMonthMoneyClans,
        &member.copMonthKillsClans, &member.copMonthMoneyClans, &member.secondsSinceActive, &member.currentServer};
    for (std::size_t i = 0; i < std::size(numbers); ++i) {
        if (!numbers[i]) continue;
        const std::optional<int> number = ReadInt(fields[i]);
        if (!number) return std::nullopt;
        *numbers[i] = *number;
    }
    return member;
}

}

// Loading

/// Asks only when there is something new. Whatever the answer, the list of the menu goes on afterwards.
Routine MainMenuClanPage::LoadClanInfo() {
    constexpr float AfterFailure = 15; // seconds
    refreshing->SetActive(true);
    if (!shownClan->detailsLoaded || (IsOwn(shownClan) && Menu().clanUpdatesCount > 0)) {
        co_await Until([this] { return Time::Now() >= nextLoadTime; });
        if (!shownClan || shownClan->clanId == 0) co_return SayNothing(); // the account has changed
        // Set before the request goes out, so that another call waits meanwhile. A failure sets it
        // anew, which counts the 15 seconds from the answer: asked at 100 and failed at 104, the
        // next try comes at 119 at the earliest.
        nextLoadTime = Time::Now() + AfterFailure;
        // A share of its own keeps this clan alive over the waits and, compared with shownClan
        // later, tells whether the page still shows it.
        const std::shared_ptr<ClanInfo> clan = shownClan;
        const bool own = IsOwn(clan);
        PlayerData &player = *PlayerData::Instance;
        Fields query{{"clanId", std::to_string(clan->clanId)}, {"playerId", std::to_string(player.GetMultiplayerId())}};
        if (own) query.emplace_back("clanUpdates", std::to_string(Menu().clanUpdatesCount));
        query.emplace_back("timestamp", std::to_string(Time::LocalSeconds()));
        if (own) query.emplace_back("aid", player.GetMultiplayerUId());
        MenuRequest request(Menu());
        request.Get("loadclaninfo.php", query, MenuRequest::Form::Json);
        co_await request.Answered();
        if (!request.Accepted() || !TakeClan(*clan, request.Answer().data)) {
            nextLoadTime = Time::Now() + AfterFailure;
            const bool mine = own && (saveRoutine || IsEditing()); // what he fills in stays before him
            // Loaded details stay valid only while he edits or saves his own clan. Otherwise the
            // flag falls, and the next call asks again instead of showing what is there.
            clan->detailsLoaded = clan->detailsLoaded && mine;
            if (shownClan != clan) co_return;
            if (mine) co_return refreshing->SetActive(saveRoutine.Running());
            HideAll();
            mainButtons.Hide();
            const ServiceAnswer &answer = request.Answer();
            const bool refused = answer.kind == ServiceAnswer::Kind::Refusal;
            Say(refused ? answer.message : "Something went wrong!\nPlease try again later!", false);
            co_return;
        }
        clan->detailsLoaded = true;
        // Zero ends the hold set above, so the next request may go at once.
        nextLoadTime = 0;
        if (own) Menu().clanUpdatesCount = 0;
        co_await NextFrame();
        if (shownClan != clan) co_return; // he looks at another one by now
    }
    // One content per frame spreads the work. shownClan can become null during these waits, hence
    // the test in each round and after the loop.
    for (int content = InfoAndLog; content <= EditForm; ++content) {
        if (shownClan) RefreshDisplay(content);
        co_await NextFrame();
    }
    if (!shownClan) co_return;
    shownClanId = shownClan->clanId;
    if (IsEditing()) { // the page stays as it is: he may be typing
        refreshing->SetActive(false);
        WarnOfChanges();
    } else if (clanPage->IsActiveInTree()) {
        Show(shownClanId);
    }
}

/// Nothing of a damaged answer is taken.
bool MainMenuClanPage::TakeClan(ClanInfo &clan, const std::string &text) {
    const Json json(text);
    ClanInfo read;
    std::vector<std::string> membersInfo;
    const std::pair<const char *, int *> numbers[]{{"clanId", &read.clanId},
        {"public_description", &read.descriptionPublic}, {"focusTeam", &read.focusTeam},
        {"public_log", &read.logPublic}, {"member_count", &read.memberCount}, {"robberKills", &read.robberKills},
        {"robberMoney", &read.robberMoney}, {"copKills", &read.copKills}, {"copMoney", &read.copMoney},
        {"robberKills_m", &read.robberKillsMonth}, {"robberMoney_m", &read.robberMoneyMonth},
        {"copKills_m", &read.copKillsMonth}, {"copMoney_m", &read.copMoneyMonth},
        {"robberKillsClans", &read.robberKillsClans}, {"robberMoneyClans", &read.robberMoneyClans},
        {"copKillsClans", &read.copKillsClans}, {"copMoneyClans", &read.copMoneyClans},
        {"robberMonthKillsClans", &read.robberMonthKillsClans}, {"robberMonthMoneyClans", &read.robberMonthMoneyClans},
        {"copMonthKillsClans", &read.copMonthKillsClans}, {"copMonthMoneyClans", &read.copMonthMoneyClans}};
    for (const auto &[name, number] : numbers)
        json.Read(name, *number);
    const std::pair<const char *, std::string *> texts[]{{"name", &read.name}, {"motto", &read.motto},
        {"description", &read.description}, {"tag", &read.tag}, {"color", &read.color}, {"clanLog", &read.clanLog}};
    for (const auto &[name, words] : texts)
        json.Read(name, *words);
    json.Read("membersInfo", membersInfo);
    json.Read("rankNames", read.rankNames);
    json.Read("rankPermissions", read.rankPermissions);
    // The id must be that of the clan asked for, and a clan without ranks is turned down as well.
    if (!json.Good() || read.clanId < 1 || read.clanId != clan.clanId || read.rankNames.empty()) return false;
    // The count decides, not the list: with a count of 2 and 3 entries the third is dropped
    // unread, while a count of 4 fails. The sign is tested first because the cast would turn -1
    // into a huge number.
    if (read.memberCount < 0 || static_cast<std::size_t>(read.memberCount) > membersInfo.size()) return false;
    membersInfo.resize(static_cast<std::size_t>(read.memberCount));
    for (const std::string &info : membersInfo) {
        const std::optional<ClanMember> member = ReadMember(info);
        if (!member) return false;
        read.members.push_back(*member);
    }
    read.rankCount = static_cast<int>(read.rankNames.size());
    // The names set the number of ranks. Missing masks become 0 and surplus ones are dropped, so
    // that FillRanks can read both lists with one index.
    read.rankPermissions.resize(read.rankNames.size());
    read.totalLevel = Side::Robbers(read).Levels() + Side::Cops(read).Levels();
    // These three are not read from the answer. Without the copies, the move below would reset
    // them in the clan on show.
    read.summaryReceived = clan.summaryReceived;
    read.updates = clan.updates;
    read.onlineCount = clan.onlineCount;
    // Assigned in place, so whoever shares this clan sees the new details; references into its old
    // lists do not survive it.
    clan = std::move(read);
    return true;
}

// Showing it

void MainMenuClanPage::RefreshDisplay(int content) {
    switch (content) {
    case InfoAndLog:
        ShowInfo();
        if (IsOwn(shownClan) || shownClan->logPublic == 1) {
            panels.clanLog.contentText->SetText(WithLineBreaks(shownClan->clanLog));
            FitClanLog();
        }
        break;
    case MembersLists:
        ListMembers();
        break;
    case EditForm:
        // An existing editCopy means that changes are under way, and filling the form again would
        // overwrite what was typed.
        if (!editCopy) FillEditPanel();
    }
}

/// Parts that are missing let those below move up.
void MainMenuClanPage::ShowInfo() {
    constexpr float NameHigh = 41.5f, RankY = -68.283f, StatsY = -90.375f, DescriptionY = -119, TeamsY = -144;
    constexpr float AfterDescription = 10, AtTheEnd = 40, Aside = 146.67f;
    ClanInfo &clan = *shownClan;
    ClanPanels::ClanInfoPanel &panel = panels.clanInfo;
    const auto high = [](const Ref<UiRect> &rect) { return rect->Size().y; };
    const auto place = [](const Ref<UiRect> &rect, float y) {
        rect->SetAnchoredPosition({rect->AnchoredPosition().x, y});
    };
    // A positive up lifts what follows. It gathers the room of parts left out, while height
    // gathers that of parts shown. With no motto and a motto rect 20 high, the rank line goes from
    // -68.283 to -48.283.
    float up = 0, height = NameHigh;

    panel.clanNameText->SetText(Label::Plain(clan.name));
    panel.clanNameText->color = GameColors::HexStringToColor(clan.color);
    panel.clanMottoText->SetText(Label::Plain(clan.motto));
    panel.clanMottoText->SetEnabled(!clan.motto.empty());
    (clan.motto.empty() ? up : height) += high(panel.clanMottoRect);

    const ClanMember *himself = clan.GetLocalMember();
    panel.myClanRankText->SetEnabled(himself);
    if (himself) {
        place(panel.myClanRankRect, up + RankY);
        panel.myClanRankText->SetText(Label::Plain(clan.GetRankName(himself->rank)));
        height += high(panel.myClanRankRect);
    } else {
        up += high(panel.myClanRankRect);
    }

    panel.clanStatsText->SetText(fmt::format("<sprite=13>{} <sprite=0>{}", clan.totalLevel, clan.memberCount));
    place(panel.clanStatsRect, up + StatsY);

    panel.clanDescriptionRect->Object().SetActive(!clan.description.empty());
    if (clan.description.empty()) {
        up += high(panel.clanDescriptionRect) + AfterDescription;
    } else {
        panel.clanDescriptionText->SetText(Label::Plain(WithLineBreaks(clan.description)));
        place(panel.clanDescriptionRect, up + DescriptionY);
        // Measured after the text is set and at the rect's width, as both decide where lines
        // break. Taking it from up pushes the team boxes down: 30 of text moves them from -144 to
        // -174.
        const float text = panel.clanDescriptionText->PreferredHeight(panel.clanDescriptionRect->Size().x);
        height += text + high(panel.clanDescriptionRect) + AfterDescription;
        up -= text;
    }
    place(panel.teamStatsRect, up + TeamsY);

    // 0 stands for both sides, 1 for robbers, 2 for cops. With another value the boxes stay as
    // they were.
    const bool robbers = clan.focusTeam == 0 || clan.focusTeam == 1, cops = clan.focusTeam == 0 || clan.focusTeam == 2;
    if (robbers) Fill(*panel.robberStatsBox, Side::Robbers(clan));
    if (cops) Fill(*panel.copStatsBox, Side::Cops(clan));
    if (robbers || cops) {
        const float aside = robbers && cops ? Aside : 0;
        const auto put = [](const ClanTeamStatsUI &box, bool shown, float x) {
            box.Object().SetActive(shown);
            box.mainRect->SetAnchoredPosition({x, box.mainRect->AnchoredPosition().y});
        };
        put(*panel.robberStatsBox, robbers, -aside);
        put(*panel.copStatsBox, cops, aside);
    }
    // Comes last, when height has gathered the shown parts. One box height is enough because two
    // boxes stand side by side.
    panel.contentRect->SetHeight(height + high(panel.teamStatsRect) + high(panel.robberStatsBox->mainRect) + AtTheEnd);
}

void MainMenuClanPage::FitClanLog() {
    // The text must be set before this runs, since the height is taken from it.
    constexpr float Below = 10;
    panels.clanLog.contentRect->SetHeight(panels.clanLog.contentText->PreferredHeight() + Below);
}

}
