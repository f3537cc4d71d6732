/*
 * Fills the list of friends from the service's answers, judges from two clocks who is online, and
 * runs the dialog in which the player joins a friend's game or ends the friendship. An answer is
 * taken in batches: TakeSome goes on from the same next until it returns false, then EndTaking
 * settles surplus rows, stale statuses and the open dialog. Rows are kept and reused, so used
 * tells whether one stands for a friend. selectedFriend says whose dialog is open, and while
 * friendActionRoutine runs, the dialog's actions are refused.
 */
#include "menu/friends_page.h"

#include "core/game_colors.h"
#include "core/player_data.h"
#include "engine/time.h"
#include "menu/blocked_page.h"
#include "menu/clan_members.h"
#include "menu/games_page.h"
#include "menu/master_server_answer.h"
#include "menu/menu_rows.h"
#include "menu/mp_friend_info_dialog.h"
#include "menu/mp_main_menu.h"

#include <ranges>

namespace game {

namespace {

constexpr float OnlineWithin = 30; // seconds
constexpr const char *Online = "<sprite=9> Online", *Offline = "<sprite=10> Offline";

std::string NameOf(const MasterServerAnswer::Friend &one) {
    const std::string name = Label::Plain(one.name);
    if (one.clan < 1) return name;
    const std::string tag = "[" + Label::Plain(one.tag) + "]";
    return (GameColors::IsHexColor(one.color) ? "<color=#" + one.color + ">" + tag + "</color> " : tag + " ") + name;
}

}

// A row

void FriendRowInfo::UpdateFriendRowInfo(
    MPMainMenu &menu, int id, const std::string &name, int secondsSinceActive, int server) {
    mpMainMenu = menu;
    friendId = id;
    // Turned into a moment of the local clock, so that the status ages without new answers: at
    // 100.7 with 20 seconds since his last activity this is 80, and IsOnline holds until 110.
    friendLastActive = static_cast<int>(std::floor(Time::Now())) - secondsSinceActive;
    friendCurrentServer = server;
    friendName->SetText(name);
    AdjustStatus(IsOnline());
    friendStatus->color = friendStatusVal ? colors::White : Color(0.5f, 0.5f, 0.5f);
}

bool FriendRowInfo::IsOnline() const { return Time::Now() - static_cast<float>(friendLastActive) <= OnlineWithin; }

// Both stamps are the service's time, so their difference is how long the row has gone without an
// update. A row stamped 1000 is offline when the newest answer says 1031, whatever the game clock
// tells.
bool FriendRowInfo::IsOnlineEx(int timestamp) const {
    return timestamp - lastUpdateTimestamp <= static_cast<int>(OnlineWithin) && IsOnline();
}

void FriendRowInfo::AdjustStatus(bool online) {
    friendStatus->SetText(online ? game::Online : Offline);
    friendStatusVal = online;
}

void FriendRowInfo::ShowInfo() {
    if (mpMainMenu) mpMainMenu->friends->ShowFriendInfo(*this);
}

// The list

MPMainMenu &FriendsPage::Menu() const { return Object().Need<MPMainMenu>(); }

void FriendsPage::OnFrame() {
    if (friendsContainer) menu_rows::ShowNear(*friendsContainer, friendRows);
}

bool FriendsPage::TakeSome(const MasterServerAnswer &answer, bool optimized, std::size_t &next) {
    if (next == 0) taken = 0;
    const std::size_t rowsBefore = friendRows.size();
    const std::size_t end = std::min(answer.friends.size(), next + menu_rows::MostFilled);
    // Two limits per call: entries looked at and rows newly made, the latter read off the growth
    // of friendRows.
    while (next < end && friendRows.size() < rowsBefore + menu_rows::MostNew) {
        const MasterServerAnswer::Friend &one = answer.friends[next++];
        const auto listed = [&](const Ref<FriendRowInfo> &row) { return row->used && row->friendId == one.id; };
        // Rows before taken already hold friends from this answer, so only those behind are
        // searched. A skipped entry advances next but not taken, which is why the two are counted
        // apart.
        if (optimized && std::ranges::none_of(friendRows | std::views::drop(taken), listed))
            continue; // a new one waits for the next whole list
        FriendRowInfo &row =
            menu_rows::At(friendRows, taken++, &FriendRowInfo::friendId, one.id, friendRow, *friendsContainer);
        row.lastUpdateTimestamp = answer.time;
        row.UpdateFriendRowInfo(Menu(), one.id, NameOf(one), one.secondsSinceActive, one.server);
        row.used = true;
    }
    for (std::size_t i = 0; i < friendRows.size(); ++i)
        menu_rows::Place(*friendRows[i], Menu().rowHeight, i);
    return next < answer.friends.size();
}

void FriendsPage::EndTaking(const MasterServerAnswer &answer, bool optimized) {
    if (optimized) {
        for (const Ref<FriendRowInfo> &row : friendRows) {
            // Relies on online rows standing before the others; the first one not shown as online
            // ends the search.
            if (!row->used || !row->friendStatusVal) break;
            if (!row->IsOnlineEx(answer.time)) row->AdjustStatus(false);
        }
    } else {
        // A whole list fills row i from entry i, so the rows from its size on are left over. They
        // are switched off and kept for later.
        for (std::size_t i = answer.friends.size(); i < friendRows.size(); ++i) {
            friendRows[i]->used = false;
            friendRows[i]->Object().SetActive(false);
        }
        friendsContainer->SetHeight(Menu().rowHeight * static_cast<float>(answer.friends.size()));
    }
    if (!selectedFriend) return;
    if (selectedFriend->used)
        selectedFriend->ShowInfo();
    else
        HideFriendInfo(); // he is no friend any more
}

// The dialog

void FriendsPage::ShowFriendInfo(FriendRowInfo &row) {
    if (friendActionRoutine || Menu().blocked->blockActionRoutine) return;
    const ServerRowInfo *server = Menu().games->FindPrivateServer(row.friendCurrentServer);
    if (selectedFriend == &row) {
        friendInfoDialog->UpdateInfo(row, server);
    } else {
        selectedFriend = row;
        friendInfoDialog->Show(row, server);
    }
    Menu().mainPanel->SetActive(false);
}

void FriendsPage::HideFriendInfo() {
    friendInfoDialog->Hide(false);
    Menu().mainPanel->SetActive(Menu().games->passwordServerId == 0); // else his game's password is asked for
    selectedFriend = nullptr;
    // The dialog serves clan members too, so both selections end with it.
    Menu().clanMembers->selectedClanMember = nullptr;
}

void FriendsPage::ConnectToFriendGame() {
    if (friendActionRoutine) return;
    const auto join = [this](int server) {
        // Looked up again at the press, so a game that has left the list since is simply not
        // joined.
        if (ServerRowInfo *row = Menu().games->FindPrivateServer(server)) row->ConnectToServer();
    };
    if (selectedFriend) join(selectedFriend->friendCurrentServer);
    if (const ClanMemberRow *member = Menu().clanMembers->selectedClanMember.Get()) join(member->memberCurrentServer);
}

void FriendsPage::ShowUnfriendConfirmation() {
    if (!friendActionRoutine && !Menu().blocked->blockActionRoutine && selectedFriend)
        friendInfoDialog->ShowPanel(MPFriendInfoDialog::Unfriend);
}

void FriendsPage::ConfirmUnfriend() {
    if (!friendActionRoutine && selectedFriend) PlayerData::Instance->Start(friendActionRoutine, SendUnfriendRequest());
}

Routine FriendsPage::SendUnfriendRequest() {
    MenuRequest request(Menu(), *friendInfoDialog);
    request.Ask("unfriend.php", {{"fid", std::to_string(selectedFriend->friendId)}});
    co_await request.Answered();
    // While the answer was awaited, EndTaking may have closed the dialog and emptied
    // selectedFriend, so it is tested again. ShowFriendInfo selects nobody else meanwhile.
    if (request.Accepted() && selectedFriend) RemoveFriendRow();
}

void FriendsPage::RemoveFriendRow() {
    const float rowHeight = Menu().rowHeight;
    menu_rows::Remove(friendRows, *selectedFriend, rowHeight);
    friendsContainer->SetHeight(rowHeight * static_cast<float>(--friendsCount));
    if (friendsCount == 0) Menu().ShowMessage("You don't have any friends yet!", false);
    Menu().ShowFriendsOnline(
        std::ranges::count_if(friendRows, [](const auto &row) { return row->used && row->friendStatusVal; }));
    // Last, because it empties selectedFriend, which the removal above needs.
    HideFriendInfo();
}

}
