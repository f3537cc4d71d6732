/*
 * Joins a game, from a row, by quick join or with a password, and opens the dialog for creating
 * one. ConnectToServer on a row is the way they share: it connects at once, or opens the password
 * panel when the server is locked and no password is stored. Quick join runs as a routine over the
 * same rows, one attempt at a time, until one succeeds or none is left. passwordServerId,
 * clientGamePassword and the selected friend or clan member tie the password panel to the place it
 * was opened from.
 */
#include "menu/games_page.h"

#include "core/game_controller.h"
#include "core/name_validator.h"
#include "core/player_data.h"
#include "engine/input.h"
#include "engine/time.h"
#include "menu/clan_members.h"
#include "menu/friends_page.h"
#include "menu/loading_screen.h"
#include "menu/main_dialog.h"
#include "menu/menu_button.h"
#include "menu/mp_create_game_dialog.h"
#include "menu/mp_friend_info_dialog.h"
#include "menu/mp_main_menu.h"
#include "multiplayer/mp_client.h"
#include "ui/key_lock.h"

/// Every way into a game.
namespace game {

namespace {

constexpr Color Normal{47 / 255.0f, 60 / 255.0f, 92 / 255.0f, 146 / 255.0f},
    Refused{82 / 255.0f, 35 / 255.0f, 35 / 255.0f, 146 / 255.0f};

/// The client keeps its dialogs to itself meanwhile.
class Trying {
public:
    explicit Trying(MPClient &client) : client(client) { client.quickConnecting = true; }
    // Clears the flag on every way out of the routine; left set, it would make QuickConnectPressed
    // refuse for good.
    ~Trying() { client.quickConnecting = false; }

private:
    MPClient &client;
};

void Say(const std::string &title, const std::string &text, Vec2 size) {
    GameController::Instance->mainDialog->ShowMessage(
        "<color=red>" + title + "</color>", text, "OK", size.x, size.y, MainDialog::Nothing);
}

}

WayIntoGame::~WayIntoGame() {
    const bool carriesOn = MPClient::Instance && MPClient::Instance->IsConnecting();
    const GameController *game = GameController::Instance.Get();
    if (!carriesOn && game && game->loading) game->loading->HideLoadingScreen();
}

void ServerRowInfo::ConnectToServer() {
    MPClient &client = *MPClient::Instance;
    if (!serverLocked || !client.clientGamePassword.empty())
        client.ConnectToServer(serverAddress, serverPort, serverMaxPlayers, serverVpsId, transportSettings);
    else if (client.mpMainMenu)
        client.mpMainMenu->games->ShowGamePasswordPanel(serverId);
}

// Quick join: one server after the other until one lets him in

void GamesPage::QuickConnectPressed() {
    MPClient &client = *MPClient::Instance;
    if (client.quickConnecting || !PlayerData::Instance->multiplayerLoggedIn || recommendedRows.empty()) return;
    quickConnectRoutine.Stop();
    Start(quickConnectRoutine, QuickConnectRoutine());
}

Routine GamesPage::QuickConnectRoutine() {
    constexpr float BetweenAttempts = 0.5f; // seconds
    MPClient &client = *MPClient::Instance;
    const KeyLock lock(Menu().mainButtons.quickJoin);
    const WayIntoGame way;
    std::optional<Trying> trying(client);
    std::vector<int> excludeServers;
    bool searchInRecommended = true;
    float connectDelay = 0; // game clock
    // The wait is in the loop's step, so continue also lets a frame pass.
    for (;; co_await NextFrame()) {
        const bool underWay = client.IsConnecting() && !client.IsConnected();
        // Pushed on while an attempt runs, so the half second counts from its end: if it fails at
        // 20.0, the next starts at 20.5 at the earliest.
        if (underWay) connectDelay = Time::Now() + BetweenAttempts;
        if (underWay || Time::Now() < connectDelay || !Menu().masterServerIdle) continue; // half-filled lists
        if (client.IsConnected()) break;
        // The first time nothing is found, the ranking changes from score to players and the loop
        // goes on; the second time it ends.
        if (ServerRowInfo *server = ChooseServer(searchInRecommended, excludeServers)) {
            server->ConnectToServer();
            // Each server gets one attempt, which is what lets the search come to an end.
            excludeServers.push_back(server->serverId);
            connectDelay = Time::Now() + BetweenAttempts;
        } else if (!std::exchange(searchInRecommended, false)) {
            break;
        }
    }
    // Before the message below, so the client no longer holds its dialogs back when it appears.
    trying.reset();
    if (client.IsConnected()) co_return;
    Say("Connection failed!",
        "Failed to connect with the server! Please try again later or try another server! Sorry for that!", {320, 180});
}

ServerRowInfo *GamesPage::ChooseServer(bool recommended, const std::vector<int> &tried) const {
    const bool inClan = MPClient::Instance->myClanInfo->clanId > 0;
    // The flag changes the ranking alone, so in either round all open games not yet tried are
    // candidates, those with score 0 too. Of equal ones the later wins.
    const auto key = [recommended](const ServerRowInfo &row) {
        return recommended ? row.recommendedScore : row.serverPlayersOnline;
    };
    ServerRowInfo *best = nullptr;
    for (const Ref<ServerRowInfo> &row : serverRows) {
        const bool open = row->used && !row->IsFull() && !row->serverLocked && (!row->clansOnlyServer || inClan);
        if (!open || std::ranges::count(tried, row->serverId) > 0) continue;
        if (!best || key(*row) >= key(*best)) best = row.Get();
    }
    return best;
}

// Games with a password

/// The way to the game may have led through the dialog of a friend or a clan member.
bool GamesPage::ComesFromSomebody() const {
    return Menu().friends->selectedFriend || Menu().clanMembers->selectedClanMember;
}

void GamesPage::ShowGamePasswordPanel(int serverId) {
    // The dialog is just hidden, not left through HideFriendInfo: the selection has to last so
    // that HideGamePasswordPanel knows where to return.
    if (ComesFromSomebody())
        Menu().friends->friendInfoDialog->Hide(false);
    else
        Menu().mainPanel->SetActive(false);
    passwordServerId = serverId;
    gamePasswordPanel.passwordInputImage->color = Normal;
    gamePasswordPanel.passwordInput->Set("");
    MPClient::Instance->clientGamePassword.clear();
    gamePasswordPanel.panel->SetActive(true);
    if (Input::KeysInUse()) gamePasswordPanel.passwordInput->Focus();
}

void GamesPage::HideGamePasswordPanel() {
    gamePasswordPanel.panel->SetActive(false);
    if (ComesFromSomebody())
        Menu().friends->friendInfoDialog->Show();
    else
        Menu().mainPanel->SetActive(true);
    // Zero means closed to HideFriendInfo too, which keeps the main panel hidden until then.
    passwordServerId = 0;
}

void GamesPage::ConnectToGamePassword() {
    if (passwordServerId == 0) return;
    const std::string password = gamePasswordPanel.passwordInput->Text();
    // A refused password leaves the panel open, marked red, for another try.
    if (!NameValidator::IsValidGamePassword(password)) {
        gamePasswordPanel.passwordInputImage->color = Refused;
        return;
    }
    // If the game has left the list, the panel closes without an attempt.
    if (ServerRowInfo *server = FindPrivateServer(passwordServerId)) {
        // Stored before connecting: with it empty, ConnectToServer would open this panel again
        // instead.
        MPClient::Instance->clientGamePassword = password;
        server->ConnectToServer();
    }
    HideGamePasswordPanel();
}

// A game of one's own

void GamesPage::ShowCreateGameDialog() {
    constexpr int LeastLevel = 10, InAnyTeam = -1;
    if (!PlayerData::Instance->GSAuthenticated())
        return Say("Not signed in!",
            "You need to sign in with your account in order to create private games! Check settings!", {320, 180});
    if (!PlayerData::Instance->IsLevelReached(LeastLevel, InAnyTeam))
        return Say("Level 10 needed!",
            "New players can not create private games! Please reach Level 10 at any of the teams, then you will be "
            "able "
            "to create private games!",
            {340, 210});
    // Not before both tests have passed, so a refusal leaves the menu as it was.
    Menu().mainPanel->SetActive(false);
    mpCreateGameDialog->Show(Menu());
}

void GamesPage::HideCreateGameDialog() {
    Menu().mainPanel->SetActive(true);
    mpCreateGameDialog->Object().SetActive(false);
}

}
