#include "menu/friends_page.h"

namespace game {

bool FriendRowInfo::IsOnline() const {
    Unbuilt("FriendRowInfo::IsOnline");
    return false;
}
void FriendRowInfo::ShowInfo() { Unbuilt("FriendRowInfo::ShowInfo"); }

void FriendsPage::ShowFriendInfo(FriendRowInfo &) { Unbuilt("FriendsPage::ShowFriendInfo"); }
void FriendsPage::HideFriendInfo() { Unbuilt("FriendsPage::HideFriendInfo"); }
void FriendsPage::ConnectToFriendGame() { Unbuilt("FriendsPage::ConnectToFriendGame"); }
void FriendsPage::ShowUnfriendConfirmation() { Unbuilt("FriendsPage::ShowUnfriendConfirmation"); }
void FriendsPage::ConfirmUnfriend() { Unbuilt("FriendsPage::ConfirmUnfriend"); }

}
