#include "menu/mp_main_menu.h"

#include "menu/blocked_page.h"
#include "menu/clan_members.h"
#include "menu/friends_page.h"
#include "menu/games_page.h"
#include "menu/leaderboards.h"
#include "menu/stats_page.h"
#include "multiplayer/mp_client.h"

namespace game {

void MPMainMenu::OnSetUp() {
    games = Get<GamesPage>();
    friends = Get<FriendsPage>();
    blocked = Get<BlockedPage>();
    stats = Get<StatsPage>();
    leaderboards = Get<Leaderboards>();
    clanMembers = Get<ClanMembers>();
}

void MPMainMenu::OnCreated() {
    if (!Instance) Instance = this;
    if (MPClient *client = MPClient::Instance.Get()) {
        client->mpMainMenu = this;
        client->myClanInfo = std::make_shared<ClanInfo>();
    }
}

void MPMainMenu::MainButtons::SetInteractable(bool) { Unbuilt("MPMainMenu::MainButtons::SetInteractable"); }
void MPMainMenu::ShowPage(int) { Unbuilt("MPMainMenu::ShowPage"); }
void MPMainMenu::HideCurrentPage() { Unbuilt("MPMainMenu::HideCurrentPage"); }
void MPMainMenu::ShowMessage(const std::string &, bool) { Unbuilt("MPMainMenu::ShowMessage"); }
void MPMainMenu::HideMessage() { Unbuilt("MPMainMenu::HideMessage"); }
void MPMainMenu::LayoutMainButtons() { Unbuilt("MPMainMenu::LayoutMainButtons"); }
void MPMainMenu::OpenUpdatePage() { Unbuilt("MPMainMenu::OpenUpdatePage"); }
void MPMainMenu::OnAccountChange() { Unbuilt("MPMainMenu::OnAccountChange"); }

bool MPMainMenu::PauseMasterServer(bool) {
    Unbuilt("MPMainMenu::PauseMasterServer");
    return true;
}
void MPMainMenu::ResumeMasterServer() { Unbuilt("MPMainMenu::ResumeMasterServer"); }
void MPMainMenu::RestartMasterServer() { Unbuilt("MPMainMenu::RestartMasterServer"); }

std::string MPMainMenu::TimeToString(int seconds) {
    constexpr int Minute = 60, Hour = 3600, Day = 86400;
    const auto text = [](int number, const char *unit) {
        return std::to_string(number) + " " + unit + (number == 1 ? " ago" : "s ago");
    };
    const auto started = [seconds](int unit) { return seconds / unit + (seconds % unit > 0 ? 1 : 0); };
    if (seconds <= Minute) return std::to_string(seconds) + " seconds ago";
    if (seconds <= Hour) return text(started(Minute), "minute");
    if (seconds <= Day) return text(std::clamp(started(Hour) - 1, 1, 24), "hour");
    return text(std::clamp(started(Day), 1, 999), "day");
}

}
