/*
 * Keeps the list of blocked players on screen and sends the requests that block a friend or
 * unblock a listed player. A row asks the page before it opens its question, and the page
 * remembers that row in selectedBlockedRow, so one question is open at a time. Confirming starts
 * SendBlockPlayerRequest in blockActionRoutine, and while that runs no new question, cancel or
 * second request is accepted. An accepted answer changes the list at once through AddBlocked or
 * RemoveBlockedRow, whereas TakeBlocked fills it from a whole answer.
 */
#include "menu/blocked_page.h"

#include "core/player_data.h"
#include "engine/text.h"
#include "menu/friends_page.h"
#include "menu/master_server_answer.h"
#include "menu/menu_rows.h"
#include "menu/mp_friend_info_dialog.h"
#include "menu/mp_main_menu.h"

namespace game {

// A friend blocked here is sent as FromFriends, 40, so his row keeps blockType 40 - 10 = 30.
constexpr int LowestBlock = 10; // relations above it block; what is more tells how

// A row

void BlockedRowInfo::UpdateBlockedRowInfo(MPMainMenu &menu, const std::string &id, const std::string &relation,
    const std::string &nameThen, const std::string &nameNow) {
    // Set before HideConfirmPanel is called below, which does nothing without a menu.
    mpMainMenu = menu;
    blockedId = ToInt(id);
    blockType = ToInt(relation) - LowestBlock;
    blockedName->SetText(nameThen == nameNow
                             ? nameThen
                             : nameThen + " <color=#969696>(<i>aka</i> <color=white>" + nameNow + "</color>)</color>");
    HideConfirmPanel();
}

void BlockedRowInfo::ShowConfirmPanel() {
    // Asked before anything opens: the page refuses while a request runs, and otherwise closes the
    // question that was open before, which may be this row's own.
    if (!mpMainMenu || !mpMainMenu->blocked->ShowUnblockConfirm(*this)) return;
    unblockButton->SetActive(false);
    confirmPanelUI.used = true;
    confirmPanelUI.confirmMessage->SetEnabled(false);
    confirmPanelUI.confirmButton->SetActive(true);
    confirmPanelUI.cancelButton->SetActive(true);
    confirmPanelUI.confirmPanel->SetActive(true);
}

void BlockedRowInfo::HideConfirmPanel() {
    // The order of the tests matters. CancelUnblockPlayer clears the page's selection, so a row
    // without an open question must stop before it, or it would drop the selection of another row.
    if (mpMainMenu && confirmPanelUI.used && mpMainMenu->blocked->CancelUnblockPlayer()) ClosePanel();
}

void BlockedRowInfo::ClosePanel() {
    confirmPanelUI.used = false;
    confirmPanelUI.confirmPanel->SetActive(false);
    unblockButton->SetActive(true);
}

void BlockedRowInfo::ConfirmButtonPressed() {
    if (mpMainMenu && confirmPanelUI.used) mpMainMenu->blocked->ConfirmUnblockPlayer();
}

void BlockedRowInfo::ConfirmMessage(const std::string &text) {
    if (!confirmPanelUI.used) return;
    // Both buttons give way to the message, so the question can't be answered twice.
    // SetInteractable brings back only the cancel button.
    confirmPanelUI.confirmButton->SetActive(false);
    confirmPanelUI.cancelButton->SetActive(false);
    confirmPanelUI.confirmMessage->SetText(text);
    confirmPanelUI.confirmMessage->SetEnabled(true);
}

/// After a failure the question can be left.
void BlockedRowInfo::SetInteractable(bool on) {
    if (confirmPanelUI.used) confirmPanelUI.cancelButton->SetActive(on);
}

// The list

MPMainMenu &BlockedPage::Menu() const { return Object().Need<MPMainMenu>(); }

void BlockedPage::OnFrame() {
    if (blockedContainer) menu_rows::ShowNear(*blockedContainer, blockedRows);
}

BlockedRowInfo &BlockedPage::RowAt(std::size_t number, int id) {
    BlockedRowInfo &row =
        menu_rows::At(blockedRows, number, &BlockedRowInfo::blockedId, id, blockedRow, *blockedContainer);
    menu_rows::Place(row, Menu().rowHeight, number);
    row.used = true;
    return row;
}

void BlockedPage::TakeBlocked(const MasterServerAnswer &answer) {
    std::size_t number = 0;
    for (const MasterServerAnswer::Blocked &one : answer.blocked) {
        RowAt(number++, ToInt(one.id))
            .UpdateBlockedRowInfo(Menu(), one.id, one.relation, Label::Plain(one.nameThen), Label::Plain(one.nameNow));
    }
    // Rows beyond the answer are kept but switched off. With 5 rows and 3 blocked players, number
    // ends at 3, rows 3 and 4 are hidden, and the container becomes 3 rows high.
    for (; number < blockedRows.size(); ++number) {
        blockedRows[number]->used = false;
        blockedRows[number]->Object().SetActive(false);
    }
    blockedContainer->SetHeight(Menu().rowHeight * static_cast<float>(answer.blocked.size()));
}

// Blocking a friend

void BlockedPage::ShowBlockConfirmation() {
    FriendsPage &friends = *Menu().friends;
    if (!friends.friendActionRoutine && !blockActionRoutine && friends.selectedFriend)
        friends.friendInfoDialog->ShowPanel(MPFriendInfoDialog::Block);
}

void BlockedPage::ConfirmBlockPlayer() {
    if (!blockActionRoutine && Menu().friends->selectedFriend)
        PlayerData::Instance->Start(blockActionRoutine, SendBlockPlayerRequest(FromFriends));
}

void BlockedPage::AddBlocked(int id, const std::string &name, int blockType) {
    const auto number = static_cast<std::size_t>(blockedCount++);
    // The same name goes in twice, so the row shows no second name.
    RowAt(number, id).UpdateBlockedRowInfo(Menu(), std::to_string(id), std::to_string(blockType), name, name);
    blockedContainer->SetHeight(Menu().rowHeight * static_cast<float>(blockedCount));
}

// Unblocking

bool BlockedPage::ShowUnblockConfirm(BlockedRowInfo &row) {
    if (blockActionRoutine) return false;
    // This calls back into CancelUnblockPlayer, which sets selectedBlockedRow to null, so the new
    // row can be stored only afterwards.
    if (selectedBlockedRow) selectedBlockedRow->HideConfirmPanel();
    selectedBlockedRow = row;
    return true;
}

bool BlockedPage::CancelUnblockPlayer() {
    if (blockActionRoutine || !selectedBlockedRow) return false;
    selectedBlockedRow = nullptr;
    return true;
}

void BlockedPage::ConfirmUnblockPlayer() {
    if (!blockActionRoutine && selectedBlockedRow)
        PlayerData::Instance->Start(blockActionRoutine, SendBlockPlayerRequest(Unblock));
}

// Runs within the request's routine, where CancelUnblockPlayer refuses and HideConfirmPanel would
// leave the question open; hence the direct ClosePanel. Removing the last row takes the count from
// 1 to 0, which also brings up the message.
void BlockedPage::RemoveBlockedRow() {
    const float rowHeight = Menu().rowHeight;
    selectedBlockedRow->ClosePanel(); // the next one who is blocked may get this row
    menu_rows::Remove(blockedRows, *selectedBlockedRow, rowHeight);
    selectedBlockedRow = nullptr;
    blockedContainer->SetHeight(rowHeight * static_cast<float>(--blockedCount));
    if (blockedCount == 0) Menu().ShowMessage("You don't have any blocked players yet!", false);
}

// Both ask the service in the same way

Routine BlockedPage::SendBlockPlayerRequest(int blockType) {
    FriendsPage &friends = *Menu().friends;
    const bool blocks = blockType > 0;
    // Copied before the wait, because the selected friend may be another one, or none, when the
    // answer comes.
    const int whom = blocks ? friends.selectedFriend->friendId : selectedBlockedRow->blockedId;
    RequestPanel &panel = blocks ? static_cast<RequestPanel &>(*friends.friendInfoDialog) : *selectedBlockedRow;
    MenuRequest request(Menu(), panel);
    request.Get("blockplayer.php", {{"player1", std::to_string(PlayerData::Instance->GetMultiplayerId())},
                                       {"aid", PlayerData::Instance->GetMultiplayerUId()},
                                       {"player2", std::to_string(whom)}, {"blocktype", std::to_string(blockType)}});
    co_await request.Answered();
    if (!request.Accepted()) co_return;
    if (!blocks) {
        RemoveBlockedRow();
    } else if (friends.selectedFriend) {
        // The name is read from the friend's row, so this has to come before RemoveFriendRow.
        AddBlocked(whom, friends.selectedFriend->friendName->Text(), blockType);
        friends.RemoveFriendRow();
    }
}

}
