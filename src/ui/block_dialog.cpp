/*
 * Asks for confirmation before a player is blocked or unblocked, then passes the request to
 * MPClient. Show keeps the player's number and a KnownPlayer and words the dialog by the present
 * block state. SaveButtonPressed relies on both, so Show has to come first.
 */
#include "ui/block_dialog.h"

#include "engine/ui.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/mp_players_list.h"
#include "multiplayer/protocol/social_messages.h"
#include "ui/multiplayer_ui.h"
#include "ui/players_dialogs.h"

namespace game {

void BlockDialog::Show(int number) {
    const MPPlayersList &players = *MPClient::Instance->playersList;
    player = number;
    playerName = players.GetDisplayName(player, true, true);
    known = KnownPlayer(player);
    const bool blocked = players.IsBlocked(player);
    titleText->SetText((blocked ? "<b>UNBLOCK</b> " : "<b>BLOCK</b> ") + playerName);
    infoMessage->SetText(
        blocked ? "<b>Are you sure you want to UNBLOCK this player?</b>\n<size=12>Nickname, level, stats and character "
                  "will be revealed and you both will be able too identify each other!</size>"
                : "<b>Are you sure you want to BLOCK this player?</b>\n<size=12>Nickname, level, stats and character "
                  "will be changed to random so he will not know who you are, neither you will know who is he!</size>");
    blockButtonText->SetText(blocked ? "Unblock" : "Block");
    active = true;
    Object().SetActive(true);
}

void BlockDialog::Hide(int next) {
    active = false;
    Object().SetActive(false);
    Tell(&PlayersDialogs::PlayersListDialogClosed, next);
}

void BlockDialog::SaveButtonPressed() {
    Hide(PlayersDialogs::BackToPlay);
    MPClient &client = *MPClient::Instance;
    const MPPlayersList &players = *client.playersList;
    // The dialog is already closed by now; if `known` no longer finds the player, nothing is sent
    // and no chat line appears.
    if (!known.IsThere()) return;
    // The block state is read anew, so the request reverses what holds at the press: 0 lifts a
    // block, BlockAll sets one.
    client.SendBlockRequest(player, players.IsBlocked(player) ? 0 : static_cast<int>(relation::BlockAll));
    Tell(&MultiplayerUI::AddChatMessage, 0, ChatColor::Orange, "Please wait...", 0);
}

}
