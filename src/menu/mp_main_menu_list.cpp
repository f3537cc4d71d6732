/*
 * A routine asks the master server for one combined answer again and again and deals it out to the
 * pages for games, friends, blocked players and the clan. The dealing is spread over many frames,
 * and masterServerIdle turns true once it is done, so that a pause cuts no answer in half.
 * Pausing, resuming and restarting work through that flag, the pause request and the time of the
 * last request. The steps depend on their order: messages are hidden before the counts may show
 * new ones, and friendsCount decides which kind of friends list the next round asks for.
 */
#include "menu/mp_main_menu.h"

#include "core/player_data.h"
#include "core/web_service.h"
#include "engine/settings.h"
#include "engine/time.h"
#include "engine/ui.h"
#include "menu/blocked_page.h"
#include "menu/clan_members.h"
#include "menu/friends_page.h"
#include "menu/games_page.h"
#include "menu/main_menu.h"
#include "menu/main_menu_clan_page.h"
#include "menu/master_server_answer.h"
#include "menu/menu_button.h"
#include "menu/mp_create_game_dialog.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/ping_servers.h"
#include "world/halloween_decorations.h"

/// The list of games, friends, blocked players and clan mates, and its way into the pages.
namespace game {

namespace {

// A whole friends list counts as fresh for 120 seconds; until then requests ask for the optimized
// one.
constexpr float WholeFriendsLast = 120, PauseAtStart = 5; // seconds
constexpr float LeastRowHeight = 40;
constexpr int OnlineWithin = 30; // seconds

Fields QueryOf(bool withRegions, bool optimizedFriends) {
    return {{"action", "get"}, {"version", std::to_string(MPClient::version)},
        {"pid", std::to_string(PlayerData::Instance->GetMultiplayerId())},
        {"aid", PlayerData::Instance->GetMultiplayerUId()}, {"getping", withRegions ? "2" : "1"},
        {"optimizedFriends", optimizedFriends ? "1" : "0"}};
}

/// Stored for the next start; whether it has changed.
bool Renews(const char *season, bool on) {
    // An unchanged season returns false, so the caller switches decorations only when the stored
    // value differs from the answer.
    if (Settings::GetInt(season) == int(on)) return false;
    Settings::SetInt(season, int(on));
    return true;
}

}

// Resting and going on

bool MPMainMenu::PauseMasterServer(bool force) {
    // Idle means the routine sleeps between two requests, so stopping it loses nothing. The flag
    // stays true afterwards, and a second call returns true as well.
    if (masterServerIdle) {
        masterServerRoutine.Stop();
        return true;
    }
    // With an answer under way the routine is not stopped; it reads the flag after dealing
    // everything out and ends itself. True is returned here although it still runs for a moment.
    if (force) masterServerPauseRequested = true;
    return force;
}

void MPMainMenu::ResumeMasterServer() {
    // While a page's request is set the list stays at rest, so request must be cleared before this
    // call can have an effect.
    if (!IsActiveAndEnabled() || request || !PlayerData::Instance->multiplayerLoggedIn) return;
    // A routine that still runs is kept and not doubled; clearing the flag then just withdraws a
    // pause it has not reached yet.
    if (!masterServerRoutine) Start(masterServerRoutine, MasterServerRoutine());
    masterServerPauseRequested = false;
}

void MPMainMenu::RestartMasterServer() {
    if (!restartRoutine) Start(restartRoutine, RestartMasterServerRoutine());
}

// Tries twice a second, for ten seconds at most, to catch the old routine idle. If that fails, it
// goes on running and ResumeMasterServer starts no second one.
Routine MPMainMenu::RestartMasterServerRoutine() {
    constexpr float LongestWait = 10, BetweenTries = 0.5f, ToWaitShortly = 6; // seconds
    for (const float end = Time::Now() + LongestWait; !PauseMasterServer(false) && Time::Now() < end;)
        co_await Seconds(BetweenTries);
    // Pretends that the last request was 6 seconds ago. As 6 is less than the interval of 15, the
    // new routine waits PauseAtStart, 5 seconds, before it asks.
    lastMasterServerRequest = Time::Now() - ToWaitShortly;
    ResumeMasterServer();
}

// Asking

Routine MPMainMenu::MasterServerRoutine() {
    games->BeginFilling();
    MeasureLists();
    // Coming back to the menu soon after a request does not cause another at once. At the first
    // start lastMasterServerRequest is Never, far in the past, and there is no wait.
    if (Time::Now() - lastMasterServerRequest < masterServerInterval) co_await Seconds(PauseAtStart);
    while (true) {
        lastMasterServerRequest = Time::Now();
        masterServerIdle = false;
        const bool withRegions = PingServers::Instance->needToLoad();
        // The whole list is needed while friendsCount is -1, as nothing has been counted yet, and
        // again when the last whole one is 120 seconds old.
        const bool optimizedFriends =
            friends->friendsCount != -1 && Time::Now() - lastFullFriendsList < WholeFriendsLast;
        const WebAnswer web = WebService::Get("masterserver.php", QueryOf(withRegions, optimizedFriends));
        co_await Answered(web);
        // A failed request goes on as empty text and is handled with the other cases that bring no
        // answer.
        const std::string text = web && web.Succeeded() ? web.Body() : "";
        const std::optional<MasterServerAnswer> answer = MasterServerAnswer::Read(text, withRegions);
        co_await NextFrame();

        // One step a frame, so that none carries the whole list
        int playersOnline = 0;
        if (answer) {
            TakeSeasons(*answer);
            PingServers::Instance->TakeRegions(answer->regions);
            co_await NextFrame();
            // next keeps the place in the answer from one frame to the next, until TakeSome
            // reports that nothing is left.
            for (std::size_t next = 0; games->TakeSome(*answer, next);)
                co_await NextFrame();
            games->EndTaking(*answer);
            for (const MasterServerAnswer::Server &server : answer->servers)
                playersOnline += server.playersOnline;
            // This must come before CountFriends, which may put up "You don't have any friends
            // yet!"; hiding messages later would wipe that out.
            if (answer->servers.empty())
                ComplainAboutServers();
            else if (currentPage == OfFriends || currentPage == OfBlocked)
                HideMessage();
            co_await NextFrame();
            if (!optimizedFriends) lastFullFriendsList = Time::Now();
            for (std::size_t next = 0; friends->TakeSome(*answer, optimizedFriends, next);)
                co_await NextFrame();
            friends->EndTaking(*answer, optimizedFriends);
            co_await NextFrame();
            if (!optimizedFriends) blocked->TakeBlocked(*answer);
            CountFriends(*answer, optimizedFriends);
            co_await NextFrame();
            TakeClan(*answer);
            co_await NextFrame();
            games->UpdateClansOnly();
            co_await NextFrame();
            games->ListRecommendedServers(false);
        } else if (text == "update" && currentPage == OfGames) {
            ShowMessage("New version available!", true);
        } else {
            ComplainAboutServers();
        }
        // Without an answer the sum is still 0, which is shown as "-".
        totalPlayersOnline->SetText((playersOnline >= 1 ? std::to_string(playersOnline) : "-") + " players online");
        mainButtonsLayoutCountdown = 1; // the keys tell it at once

        co_await NextFrame();
        if (games->mpCreateGameDialog) games->mpCreateGameDialog->UpdateHosts();
        // From here on PauseMasterServer may stop the routine, since the answer has been dealt out
        // completely.
        masterServerIdle = true;
        if (masterServerPauseRequested) co_return;
        co_await Seconds(masterServerInterval);
        // These pages don't show the list, so it is asked for half as often: 15 and another 15
        // seconds. The page is looked at after the first wait.
        if (currentPage == OfLeaderboards || currentPage == OfSettings || currentPage == OfMyStats)
            co_await Seconds(masterServerInterval);
    }
}

/// Whole rows fill the lists.
void MPMainMenu::MeasureLists() {
    // Fits as many rows of at least 40 as the height allows and stretches them over the rest. A
    // height of 430 gives 10 rows of 43; a height of 30 still gives one row of 40.
    const UiRect &list = *games->recommendedGamesPanel.listPanel;
    const float height = mainCanvasRect->Size().y - std::abs(list.OffsetLow().y) - std::abs(list.OffsetHigh().y);
    const float rows = std::max(1.0f, std::floor(height / LeastRowHeight));
    rowHeight = std::max(LeastRowHeight, height / rows);
    visibleRows = static_cast<int>(std::round(height / rowHeight));
}

void MPMainMenu::ComplainAboutServers() {
    if (currentPage == OfLeaderboards) return; // the line tells there how the boards stand
    ShowMessage("There are some problems with the servers!\nPlease try again a bit later!", false);
}

// What the answer holds besides games, friends and blocked players

void MPMainMenu::TakeSeasons(const MasterServerAnswer &answer) {
    const bool halloween = Renews("halloweenDecorations", answer.halloween),
               christmas = Renews("ChristmasDecorations", answer.christmas);
    // Runs with each answer during a season, while the decorations below change only when the
    // season does.
    if (answer.halloween || answer.christmas) HolidayGoesOn();
    const MainMenu *stage = MainMenu::Instance.Get();
    if (halloween && stage && stage->halloweenDecorations) stage->halloweenDecorations->SetActive(answer.halloween);
    if (christmas && stage && stage->christmasDecorations) stage->christmasDecorations->Show(answer.christmas);
}

// The number online comes from each answer, but both totals are taken from whole lists alone. The
// two messages need a list with servers, or they would replace the complaint about the servers.
void MPMainMenu::CountFriends(const MasterServerAnswer &answer, bool optimizedFriends) {
    const auto online =
        std::ranges::count_if(answer.friends, [](const auto &one) { return one.secondsSinceActive <= OnlineWithin; });
    const bool games = !answer.servers.empty();
    if (!optimizedFriends) {
        friends->friendsCount = static_cast<int>(answer.friends.size());
        blocked->blockedCount = static_cast<int>(answer.blocked.size());
        UpdateFriendsBadge();
    }
    if (currentPage == OfBlocked && blocked->blockedCount == 0 && games)
        ShowMessage("You don't have any blocked players yet!", false);
    if (currentPage == OfFriends && online == 0 && friends->friendsCount == 0 && games)
        ShowMessage("You don't have any friends yet!", false);
    ShowFriendsOnline(online);
}

void MPMainMenu::ShowFriendsOnline(std::ptrdiff_t online) {
    // Until a whole list has been counted the badge shows "-" in the quiet color, whatever was
    // passed in. Above 99 the number stays at 99.
    const bool unknown = friends->friendsCount == -1;
    friendsOnlineText->SetText(unknown ? "-" : std::to_string(std::min<std::ptrdiff_t>(online, 99)));
    friendsOnlineBadge->color = online > 0 && !unknown ? SomebodyOnline : NobodyOnline;
}

void MPMainMenu::TakeClan(const MasterServerAnswer &answer) {
    std::shared_ptr<ClanInfo> &own = MPClient::Instance->myClanInfo;
    // Another clan gets a fresh object, so that members and details of the former one don't
    // linger. With the same id the object stays and keeps what was loaded.
    if (own->clanId != answer.clan) own = std::make_shared<ClanInfo>();
    own->summaryReceived = true;
    if (answer.clan < 1) {
        // Without a clan a negative revision is kept as it is, as the sign that the player was
        // removed.
        if (answer.clanRevision < 0) clanUpdatesCount = answer.clanRevision;
        return;
    }
    own->clanId = answer.clan;
    own->updates = answer.clanRevision;
    own->tag = answer.clanTag;
    own->color = answer.clanColor;
    own->memberCount = answer.clanMembers;
    own->onlineCount = static_cast<int>(answer.membersOnline.size());
    TakeClanNews(answer.clanRevision > 0 ? answer.clanNews : 0);
    if (own->detailsLoaded) TakeMembersOnline(*own, answer);
}

void MPMainMenu::TakeClanNews(int count) {
    count = std::max(count, 0);
    // News that follow a count of 0 are added to the number on the key: 2 there and 3 new make 5.
    // If some were waiting already, the new count replaces it.
    if (count > 0) oldClanUpdatesCount = clanUpdatesCount > 0 ? count : oldClanUpdatesCount + count;
    clanUpdatesCount = count;
}

/// Only those who are online are named: the others grow older.
void MPMainMenu::TakeMembersOnline(ClanInfo &own, const MasterServerAnswer &answer) {
    // Seconds between two answers by the service's clock: from 1000 to 1015 makes 15. A clock that
    // runs backwards adds nothing, and a long gap adds an hour at most.
    const int passed = std::clamp(answer.time - std::exchange(lastListTime, answer.time), 0, 3600);
    for (ClanMember &member : own.members) {
        if (&member == own.GetLocalMember()) continue;
        const auto online = std::ranges::find(answer.membersOnline, member.playerId, &MasterServerAnswer::Member::id);
        const bool found = online != answer.membersOnline.end();
        // Whoever is not named must not pass for online. Last seen 5 seconds ago plus 15 passed
        // would be 20, within the limit of 30, so it is raised to 31.
        member.secondsSinceActive =
            found ? online->secondsSinceActive : std::max(member.secondsSinceActive + passed, OnlineWithin + 1);
        member.currentServer = found ? online->server : 0;
    }
    // The id is kept across the updates instead of the row, and the row is looked up anew after
    // each, so that the selection points to a row that the page has now.
    const ClanMemberRow *shown = clanMembers->selectedClanMember.Get();
    const int shownId = shown ? shown->memberId : 0;
    clanPage->UpdateOnlineMembers(false);
    if (shownId == 0) return;
    if (!clanPage->GetMemberRow(shownId)) return friends->HideFriendInfo();
    clanPage->UpdateOnlineMembers(true);
    ClanMemberRow *row = clanPage->GetMemberRow(shownId);
    clanMembers->selectedClanMember = row;
    if (row) clanMembers->ShowClanMember(*row);
}

}
