/*
 * Runs the layer of dialogs about players and gathers what awaits the player's attention. Once a
 * second it drops requests left unanswered, refreshes the open dialogs and rewrites the line on
 * the minimap and the keys of the big map. OpenLayer covers the game screen and HidePlayersList
 * uncovers it, with playersListShown marking the time between. Dialogs report their closing to
 * PlayersListDialogClosed, which chooses what follows. Friend requests and clan invites go through
 * a common question, and pendingRequestPlayer remembers whom the answer is for.
 */
#include "ui/players_dialogs.h"

#include "admin/admin_panel.h"
#include "core/game_colors.h"
#include "core/game_controller.h"
#include "core/player_data.h"
#include "engine/time.h"
#include "engine/ui.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/mp_players_list.h"
#include "multiplayer/sphere_zone.h"
#include "player/the_player.h"
#include "ui/block_dialog.h"
#include "ui/clan_info_dialog.h"
#include "ui/dialogs_ui.h"
#include "ui/game_screen.h"
#include "ui/map_ui_manager.h"
#include "ui/player_info_dialog.h"
#include "ui/players_list_dialog.h"
#include "ui/pm_chat_dialog.h"
#include "ui/report_dialog.h"
#include "ui/rewards_dialog.h"

#include <algorithm>

namespace game {

namespace {

// The big map's keys, in units
constexpr float KeysY = -17.67257f, RewardsX = 168.1f, FirstKeyX = 231.475f, KeyWidth = 63.375f;
constexpr float ScrollsFrom = 360, BeyondKeys = 30;
constexpr float AnswerWithin = 15; // seconds

MPPlayersList &Players() { return *Client().playersList; }

bool HasAsked(int player) { return Players().GetPlayerData(player).isFriend == relation::RequestReceived; }
bool HasInvited(int player) {
    // Each player has a bit of his own in clanInvites. The connection is checked first, so a bit
    // left by somebody who is gone does not count.
    return Players().IsPlayerConnected(player) && Client().myPlayerData().clanInvites & MPPlayerData::InviteBit(player);
}

int CountPlayers(bool (*which)(int player)) {
    int count = 0;
    // Player numbers start at 1 and include Count() itself, which leaves 0 free to mean nobody in
    // FirstPlayer.
    for (int player = 1; player <= Players().Count(); ++player)
        count += which(player);
    return count;
}
/// 0: none.
int FirstPlayer(bool (*which)(int player)) {
    for (int player = 1; player <= Players().Count(); ++player)
        if (which(player)) return player;
    return 0;
}

// Gives "1 message" and "2 messages". A count of 0 keeps the singular, but the callers hide the
// key or use another text then.
std::string Counted(int count, const char *what) { return std::to_string(count) + " " + what + (count > 1 ? "s" : ""); }

void HideBigMap() {
    if (MapUIManager *map = MapUIManager::Instance.Get(); map && map->BigMapActive()) map->HideBigMap(false);
}

template <class Dialog> void Close(const Ref<Dialog> &dialog) {
    // Merely switches the object off, without the dialog's own Hide, so PlayersListDialogClosed is
    // not called and no other dialog follows.
    if (dialog) dialog->Object().SetActive(false);
}

}

void PlayersDialogs::OnCreated() { Instance = *this; }

void PlayersDialogs::OnStart() {
    if (!Online()) return;
    if (playersListButton) playersListButton->SetActive(true);
    if (buttonsScroll) buttonsScroll->Object().SetActive(true);
}

void PlayersDialogs::OnFrame() {
    if (!Online() || Time::Now() - lastSecondTick < 1) return;
    lastSecondTick = Time::Now();
    // Runs before the refresh, so that an open dialog shows a relation put back in this same tick.
    GiveUpWaiting();
    if (playersListShown) UpdatePlayersDialogs();
    UpdateMiniNotifications();
}

/// Whichever is open follows what happens on the server.
void PlayersDialogs::UpdatePlayersDialogs() {
    if (playersListDialog->active) playersListDialog->UpdatePlayersList();
    if (playerInfoDialog->active) playerInfoDialog->UpdateInfo(playerInfoDialog->player);
    if (clanInfoDialog->active) clanInfoDialog->Show(0);
    if (pmChatDialog->active) pmChatDialog->UpdateInfo();
}

/// A request that the server never answers would lock its keys for ever.
void PlayersDialogs::GiveUpWaiting() {
    // One more than the count, because the slots are indexed by player number and slot 0 goes
    // unused. Players already there keep their entries.
    standings.resize(static_cast<std::size_t>(Players().Count()) + 1);
    for (int player = 1; player <= Players().Count(); ++player) {
        Standing &before = standings[static_cast<std::size_t>(player)];
        // A reference into the client's own data, so putting the old relation back below takes
        // effect everywhere it is read.
        int &now = Players().GetPlayerData(player).isFriend;
        const bool waits = now == relation::BlockSent || now == relation::AcceptanceSent;
        // The entry stands still while a request waits and thus holds the last settled relation
        // and its time. If that was noted at second 100, the first tick after second 115 brings it
        // back.
        if (waits && Time::Now() - before.since > AnswerWithin) now = before.relation;
        if (!waits) before = {now, Time::Now()};
    }
    int &waiting = Client().myPlayerData().clanAction;
    if (waiting == clan_action::None) {
        // Moved along on each tick without a pending action, so the wait is measured from the last
        // tick before the action began.
        clanActionSince = Time::Now();
    } else if (Time::Now() - clanActionSince > AnswerWithin) {
        waiting = clan_action::None;
        // Code 0 counts as a failure, which frees the player dialog from its waiting state.
        ClanOptionsResponseReceived(0);
    }
}

// What waits for an answer

int PlayersDialogs::FriendRequestCount() const { return CountPlayers(HasAsked); }
int PlayersDialogs::ClanInviteCount() const { return CountPlayers(HasInvited); }

void PlayersDialogs::UpdateMiniNotifications() {
    MapUIManager *map = MapUIManager::Instance.Get();
    if (!map || !Online() || !pmChatDialog) return;
    const int requests = FriendRequestCount(), invites = ClanInviteCount(), unread = pmChatDialog->unreadMessages;
    const Rewards rewards = CountRewards();

    // The line grows from right to left, as each later part is put in front. Read from the left it
    // shows danger, wanted players, waiting messages and then rewards.
    std::string line = rewards.mark >= 1 ? "<sprite=15>" : "";
    // Requests, invites and unread messages share one number: 1, 0 and 2 give 3.
    if (const int waiting = requests + invites + unread; waiting > 0)
        line = "<sprite=8>" + std::to_string(waiting) + line;
    // Counted for cops alone; for anybody else the number is 0 and the part is left out.
    if (const int wanted = player::IsCop() ? Players().TotalWantedPlayers() : 0; wanted > 0)
        line = "<sprite=1>" + std::to_string(wanted) + line;
    const bool endangered = std::any_of(map->highRiskAreas.begin(), map->highRiskAreas.end(),
        [](const auto &area) { return area.currentArea && area.currentArea->ContainsPoint(player::Place()); });
    if (endangered)
        line = "<sprite=5 color=#" + GameColors::ColorToHexString(GameColors::Instance->robberRed) + ">" + line;
    if (bigMapHighRiskLabel) bigMapHighRiskLabel->SetActive(endangered);
    map->miniNotifications->SetText(line);
    // An empty line is switched off, as is any line while the minimap is not showing.
    map->miniNotifications->SetEnabled(!line.empty() && map->MiniMapActive());

    rewardsButton->Object().SetActive(true);
    // The rewards key has a fixed place and is always on; the others line up after it.
    rewardsButton->SetAnchoredPosition({RewardsX, KeysY});
    rewardsButtonText->SetText(rewards.ready < 1 ? "Rewards" : Counted(rewards.ready, "reward"));
    float x = FirstKeyX;
    // Keys that are off take no room, so the rest close up from the left. The order of the calls
    // below is the order on screen.
    const auto place = [&x](UiRect &key, bool on) {
        key.Object().SetActive(on);
        if (!on) return;
        key.SetAnchoredPosition({x, KeysY});
        x += KeyWidth;
    };
    newMessagesButtonText->SetText(Counted(unread, "message"));
    newFriendsButtonText->SetText(Counted(requests, "request"));
    clanInvitesButtonText->SetText(Counted(invites, "invite"));
    place(*newMessagesButton, unread > 0);
    place(*newFriendsButton, requests > 0);
    place(*clanInvitesButton, invites > 0);
    const MPPlayerInfo *me = Client().myPlayerInfo();
    place(*adminButton, me && me->isAdmin == 1);

    // Here x is where the next key would go. Two keys give 358.225 and still fit, while a third
    // gives 421.6 and turns scrolling on.
    buttonsScroll->horizontal = x >= ScrollsFrom;
    // Without scrolling the player could not bring back a row that was left shifted, so it returns
    // to the start.
    if (!buttonsScroll->horizontal) buttonsScrollContent->SetAnchoredPosition({0, 0});
    buttonsScrollContent->SetWidth(x - BeyondKeys);
}

/// A video that can be watched counts as one.
PlayersDialogs::Rewards PlayersDialogs::CountRewards() const {
    const DialogsUI *dialogs = DialogsUI::Instance.Get();
    RewardsDialog *dialog = dialogs ? dialogs->rewardsDialog.Get() : nullptr;
    const MPPlayerStats *stats = PlayerData::Instance->multiplayerStats.get();
    // Without the dialog or the statistics both counts are 0, so the key reads "Rewards" and the
    // line gets no rewards icon.
    if (!dialog || !stats) return {};
    dialog->CheckIfFull();
    const int team = Number(player::Team());
    const bool video = GameController::Instance->RewardsVideoAvailable();
    // An open dialog is shown anew only when the video has come or gone since, not on each tick.
    if (dialog->IsActiveAndEnabled() && dialog->HaveVideo() != video) dialog->Show();
    // The bool adds 0 or 1: two rewards and a video make 3.
    return {stats->CountUnstartedRewards(team, false) + video, stats->CountUnstartedRewards(team, true) + video};
}

void PlayersDialogs::Ask(const char *title, const std::string &text, void (PlayersDialogs::*accept)(),
    void (PlayersDialogs::*reject)(), void (PlayersDialogs::*close)()) {
    DialogsUI &dialogs = *DialogsUI::Instance;
    dialogs.AskInsteadOfMap();
    dialogs.ShowSmallDialog(title, text, "Accept", "Decline", true);
    // The handlers get no player passed to them, which is why callers set pendingRequestPlayer
    // before asking.
    dialogs.SmallDialogConfirmEvent.Add(this, accept);
    dialogs.SmallDialogCancelEvent.Add(this, reject);
    dialogs.SmallDialogCloseEvent.Add(this, close);
}

void PlayersDialogs::ShowFriendRequest() {
    // One request is shown at a time, the lowest player number first; the others keep counting on
    // the key until their turn.
    const int player = FirstPlayer(HasAsked);
    if (player == 0) return;
    pendingRequestPlayer = KnownPlayer(player);
    Ask("Friend Request", Players().GetDisplayName(player, true, true) + " wants to be friends with you!",
        &PlayersDialogs::OnFriendRequestDialogAccept, &PlayersDialogs::OnFriendRequestDialogReject,
        &PlayersDialogs::OnFriendRequestDialogClose);
}

void PlayersDialogs::OnFriendRequestDialogAccept() {
    // The question may stay open for long. If he has left meanwhile, no answer is sent, so it
    // cannot reach somebody else under his number.
    if (pendingRequestPlayer.IsThere()) Client().SendFriendRequestResponse(pendingRequestPlayer.number, true);
}
void PlayersDialogs::OnFriendRequestDialogReject() {
    if (pendingRequestPlayer.IsThere()) Client().SendFriendRequestResponse(pendingRequestPlayer.number, false);
}
void PlayersDialogs::OnFriendRequestDialogClose() { Tell(&MapUIManager::ShowBigMap); }

void PlayersDialogs::ShowClanInvite() {
    const int player = FirstPlayer(HasInvited);
    if (player == 0) return;
    pendingRequestPlayer = KnownPlayer(player);
    // The clan is the one the inviting player is in now; if the list does not hold it, a dash
    // stands for its name.
    const auto clan = Client().clanList.FindClanById(Players().GetPlayerInfo(player)->playerClan);
    Ask("Clan Invite",
        Players().GetDisplayName(player, true, true) + " has invited you in his clan " +
            (clan ? Label::Plain(clan->name) : "-"),
        &PlayersDialogs::OnClanInviteDialogAccept, &PlayersDialogs::OnClanInviteDialogReject,
        &PlayersDialogs::OnClanInviteDialogClose);
}

void PlayersDialogs::OnClanInviteDialogAccept() {
    if (pendingRequestPlayer.IsThere()) Client().SendClanInviteResponse(pendingRequestPlayer.number, true);
}
void PlayersDialogs::OnClanInviteDialogReject() {
    if (pendingRequestPlayer.IsThere()) Client().SendClanInviteResponse(pendingRequestPlayer.number, false);
}
void PlayersDialogs::OnClanInviteDialogClose() { Tell(&MapUIManager::ShowBigMap); }

void PlayersDialogs::ShowRewardsDialog() { Tell(&DialogsUI::ShowRewardsDialog); }

void PlayersDialogs::ShowUnreadPM() {
    // Asked before the layer opens, so with nothing unread the map stays as it is.
    if (!pmChatDialog->ShowUnreadPM()) return;
    // Must come before Show, since opening the layer switches off the dialogs in the list.
    OpenLayer();
    pmChatDialog->Show(0);
}

// The players list and what opens from it

/// The map makes room, and the game stays hidden.
void PlayersDialogs::OpenLayer() {
    // Covered before the map goes away, or the game would show through in between. This also runs
    // with the layer already open, when a dialog leads back to the list.
    GameScreen::Cover(*this);
    HideBigMap();
    CloseDialogs();
    canvasPlayersList->SetEnabled(true);
    playersListShown = true;
}

void PlayersDialogs::CloseDialogs() {
    for (const Ref<SceneObject> &dialog : dialogs)
        dialog->SetActive(false);
}

void PlayersDialogs::ShowPlayersList() {
    OpenLayer();
    playersListDialog->UpdatePlayersList();
    playersListDialog->Show();
}

void PlayersDialogs::HidePlayersList(bool reopenMap) {
    // ShowAdminPanel calls this whether or not the list is open; without the check, the screen
    // would be uncovered with no cover before it.
    if (!playersListShown) return;
    playersListShown = false;
    canvasPlayersList->SetEnabled(false);
    CloseDialogs();
    // The map returns before the cover is lifted, the reverse of OpenLayer.
    if (reopenMap) Tell(&MapUIManager::ShowBigMap);
    GameScreen::Uncover(*this);
}

void PlayersDialogs::ShowPlayerInfoDialog(int player) {
    // He may have left between the drawing of the list and the press on his row.
    if (!Players().IsPlayerConnected(player)) return;
    playersListDialog->Hide();
    playerInfoDialog->Show(player);
}

void PlayersDialogs::ShowPMChatDialog(int player) { pmChatDialog->Show(player); }
void PlayersDialogs::ShowBlockDialog(int player) { blockDialog->Show(player); }
void PlayersDialogs::ShowReportDialog(int player) { reportDialog->Show(player); }

void PlayersDialogs::ShowClanInfoDialog(int clan) {
    if (!Client().clanList.ContainsClan(clan)) return;
    playersListDialog->Hide();
    // The clan can be opened from the list or from a player's information, so both make way.
    Close(playerInfoDialog);
    clanInfoDialog->Show(clan);
}

void PlayersDialogs::ClanOptionsResponseReceived(int code) {
    // Code 1 is success and any other a failure. With the dialog closed the answer is dropped, and
    // its next Show clears the waiting flag once no clan action is pending.
    if (playerInfoDialog && playerInfoDialog->active) playerInfoDialog->ClanOptionsResponseReceived(code == 1);
}

void PlayersDialogs::PlayersListDialogClosed(int next) {
    // Values not named here, such as AnotherDialog, do nothing: the caller opens the next dialog
    // itself.
    if (next == PlayerInformation) {
        Close(reportDialog);
        Close(pmChatDialog);
        // Goes back to the player looked at last, whose number the dialog keeps while closed, and
        // starts at its main buttons.
        playerInfoDialog->Show(playerInfoDialog->player);
    } else if (next == PlayersList) {
        ShowPlayersList();
    } else if (next == BackToPlay) {
        HidePlayersList(false);
    }
}

// Administration

void PlayersDialogs::ShowAdminPanel() {
    // Covers in the panel's own name before HidePlayersList lifts the cover of the list, so the
    // screen does not come free in between.
    GameScreen::Cover(*adminPanelDialog);
    HidePlayersList(false);
    HideBigMap();
    adminPanelDialog->ShowPanel();
}

void PlayersDialogs::HideAdminPanel(bool reopenMap) {
    if (!adminPanelDialog) return;
    adminPanelDialog->HidePanel();
    // As with the list, the map comes back before the cover is lifted.
    if (reopenMap) Tell(&MapUIManager::ShowBigMap);
    GameScreen::Uncover(*adminPanelDialog);
}

}
