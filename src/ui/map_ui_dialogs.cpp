/*
 * Entry points for the map's online side: friend requests, clan invites, messages, the list of
 * players and the admin panel. Nearly all of them only pass their own name to `Unbuilt`.
 * `UpdateMiniNotifications` and `HideAdminPanel` can also be called in a game alone, where they
 * get by without it.
 */
#include "ui/map_ui_manager.h"

#include "core/game_controller.h"
#include "engine/ui.h"

namespace game {

/// Alone nobody writes.
void MapUIManager::UpdateMiniNotifications() {
    // Only an online game gets to this call; the label is emptied and switched off below.
    if (Online()) Unbuilt("MapUIManager::UpdateMiniNotifications");
    miniNotifications->SetText("");
    miniNotifications->SetEnabled(false);
}

int MapUIManager::FriendRequestCount() const {
    Unbuilt("MapUIManager::FriendRequestCount");
    // The count is 0, which a caller reads as no requests.
    return 0;
}

int MapUIManager::ClanInviteCount() const {
    Unbuilt("MapUIManager::ClanInviteCount");
    return 0;
}

void MapUIManager::ShowFriendRequest() { Unbuilt("MapUIManager::ShowFriendRequest"); }

void MapUIManager::OnFriendRequestDialogAccept() { Unbuilt("MapUIManager::OnFriendRequestDialogAccept"); }

void MapUIManager::OnFriendRequestDialogReject() { Unbuilt("MapUIManager::OnFriendRequestDialogReject"); }

void MapUIManager::OnFriendRequestDialogClose() { Unbuilt("MapUIManager::OnFriendRequestDialogClose"); }

void MapUIManager::ShowClanInvite() { Unbuilt("MapUIManager::ShowClanInvite"); }

void MapUIManager::OnClanInviteDialogAccept() { Unbuilt("MapUIManager::OnClanInviteDialogAccept"); }

void MapUIManager::OnClanInviteDialogReject() { Unbuilt("MapUIManager::OnClanInviteDialogReject"); }

void MapUIManager::OnClanInviteDialogClose() { Unbuilt("MapUIManager::OnClanInviteDialogClose"); }

void MapUIManager::ShowRewardsDialog() { Unbuilt("MapUIManager::ShowRewardsDialog"); }

void MapUIManager::ShowUnreadPM() { Unbuilt("MapUIManager::ShowUnreadPM"); }

void MapUIManager::ShowPlayersList() { Unbuilt("MapUIManager::ShowPlayersList"); }

void MapUIManager::HidePlayersList(bool) { Unbuilt("MapUIManager::HidePlayersList"); }

void MapUIManager::ShowPlayerInfoDialog(int) { Unbuilt("MapUIManager::ShowPlayerInfoDialog"); }

void MapUIManager::ShowPMChatDialog(int) { Unbuilt("MapUIManager::ShowPMChatDialog"); }

void MapUIManager::ShowBlockDialog(int) { Unbuilt("MapUIManager::ShowBlockDialog"); }

void MapUIManager::ShowReportDialog(int) { Unbuilt("MapUIManager::ShowReportDialog"); }

void MapUIManager::ShowClanInfoDialog(int) { Unbuilt("MapUIManager::ShowClanInfoDialog"); }

void MapUIManager::ClanOptionsResponseReceived(int) { Unbuilt("MapUIManager::ClanOptionsResponseReceived"); }

void MapUIManager::PlayersListDialogClosed(int) { Unbuilt("MapUIManager::PlayersListDialogClosed"); }

void MapUIManager::ShowAdminPanel() { Unbuilt("MapUIManager::ShowAdminPanel"); }

void MapUIManager::HideAdminPanel(bool) {
    // Nothing to do when the canvas is missing or switched off, so this may be called without
    // knowing whether the panel was ever open.
    if (canvasPlayersList && canvasPlayersList->IsEnabled()) Unbuilt("MapUIManager::HideAdminPanel");
}

/// Once a second, whichever is open.
void MapUIManager::UpdatePlayersDialogs() { Unbuilt("MapUIManager::UpdatePlayersDialogs"); }

}
