#include "ui/players_dialogs.h"

#include "core/game_controller.h"
#include "engine/time.h"
#include "engine/ui.h"
#include "ui/game_screen.h"
#include "ui/map_ui_manager.h"

namespace game {

void PlayersDialogs::OnCreated() { Instance = *this; }

void PlayersDialogs::OnStart() {
    if (!Online()) return;
    if (playersListButton) playersListButton->SetActive(true);
    if (canvasPlayersList) canvasPlayersList->Object().SetActive(true);
}

void PlayersDialogs::OnFrame() {
    if (!Online() || Time::Now() - lastSecondTick < 1) return;
    lastSecondTick = Time::Now();
    if (playersListShown) UpdatePlayersDialogs();
    UpdateMiniNotifications();
}

/// Whichever is open follows the server once a second.
void PlayersDialogs::UpdatePlayersDialogs() { Unbuilt("PlayersDialogs::UpdatePlayersDialogs"); }

// What waits for an answer

void PlayersDialogs::UpdateMiniNotifications() { Unbuilt("PlayersDialogs::UpdateMiniNotifications"); }

int PlayersDialogs::FriendRequestCount() const {
    Unbuilt("PlayersDialogs::FriendRequestCount");
    return 0;
}

int PlayersDialogs::ClanInviteCount() const {
    Unbuilt("PlayersDialogs::ClanInviteCount");
    return 0;
}

void PlayersDialogs::ShowFriendRequest() { Unbuilt("PlayersDialogs::ShowFriendRequest"); }
void PlayersDialogs::OnFriendRequestDialogAccept() { Unbuilt("PlayersDialogs::OnFriendRequestDialogAccept"); }
void PlayersDialogs::OnFriendRequestDialogReject() { Unbuilt("PlayersDialogs::OnFriendRequestDialogReject"); }
void PlayersDialogs::OnFriendRequestDialogClose() { Unbuilt("PlayersDialogs::OnFriendRequestDialogClose"); }
void PlayersDialogs::ShowClanInvite() { Unbuilt("PlayersDialogs::ShowClanInvite"); }
void PlayersDialogs::OnClanInviteDialogAccept() { Unbuilt("PlayersDialogs::OnClanInviteDialogAccept"); }
void PlayersDialogs::OnClanInviteDialogReject() { Unbuilt("PlayersDialogs::OnClanInviteDialogReject"); }
void PlayersDialogs::OnClanInviteDialogClose() { Unbuilt("PlayersDialogs::OnClanInviteDialogClose"); }
void PlayersDialogs::ShowRewardsDialog() { Unbuilt("PlayersDialogs::ShowRewardsDialog"); }
void PlayersDialogs::ShowUnreadPM() { Unbuilt("PlayersDialogs::ShowUnreadPM"); }

// The players list and what opens from it

void PlayersDialogs::OpenLayer() {
    GameScreen::Cover(*this);
    MapUIManager *map = MapUIManager::Instance.Get();
    if (map && map->BigMapActive()) map->HideBigMap(false);
    canvasPlayersList->SetEnabled(true);
}

void PlayersDialogs::ShowPlayersList() { Unbuilt("PlayersDialogs::ShowPlayersList"); }

void PlayersDialogs::HidePlayersList(bool) {
    if (playersListShown) Unbuilt("PlayersDialogs::HidePlayersList");
}

void PlayersDialogs::ShowPlayerInfoDialog(int) { Unbuilt("PlayersDialogs::ShowPlayerInfoDialog"); }
void PlayersDialogs::ShowPMChatDialog(int) { Unbuilt("PlayersDialogs::ShowPMChatDialog"); }
void PlayersDialogs::ShowBlockDialog(int) { Unbuilt("PlayersDialogs::ShowBlockDialog"); }
void PlayersDialogs::ShowReportDialog(int) { Unbuilt("PlayersDialogs::ShowReportDialog"); }
void PlayersDialogs::ShowClanInfoDialog(int) { Unbuilt("PlayersDialogs::ShowClanInfoDialog"); }
void PlayersDialogs::ClanOptionsResponseReceived(int) { Unbuilt("PlayersDialogs::ClanOptionsResponseReceived"); }
void PlayersDialogs::PlayersListDialogClosed(int) { Unbuilt("PlayersDialogs::PlayersListDialogClosed"); }
void PlayersDialogs::ShowAdminPanel() { Unbuilt("PlayersDialogs::ShowAdminPanel"); }

void PlayersDialogs::HideAdminPanel(bool) {
    if (canvasPlayersList && canvasPlayersList->IsEnabled()) Unbuilt("PlayersDialogs::HideAdminPanel");
}

}
