#include "menu/mp_friend_info_dialog.h"

namespace game {

void MPFriendInfoDialog::Show() { Unbuilt("MPFriendInfoDialog::Show"); }
void MPFriendInfoDialog::Show(const FriendRowInfo &, const ServerRowInfo *) { Unbuilt("MPFriendInfoDialog::Show"); }
void MPFriendInfoDialog::Show(const ClanMemberRow &, const ServerRowInfo *) { Unbuilt("MPFriendInfoDialog::Show"); }
void MPFriendInfoDialog::Hide(bool) { Unbuilt("MPFriendInfoDialog::Hide"); }
void MPFriendInfoDialog::UpdateInfo(const FriendRowInfo &, const ServerRowInfo *) {
    Unbuilt("MPFriendInfoDialog::UpdateInfo");
}
void MPFriendInfoDialog::UpdateInfo(const ClanMemberRow &, const ServerRowInfo *) {
    Unbuilt("MPFriendInfoDialog::UpdateInfo");
}
void MPFriendInfoDialog::ShowPanel(int) { Unbuilt("MPFriendInfoDialog::ShowPanel"); }
void MPFriendInfoDialog::HidePanel(int) { Unbuilt("MPFriendInfoDialog::HidePanel"); }
void MPFriendInfoDialog::ShowMessage(const std::string &) { Unbuilt("MPFriendInfoDialog::ShowMessage"); }
void MPFriendInfoDialog::HideMessage() { Unbuilt("MPFriendInfoDialog::HideMessage"); }
void MPFriendInfoDialog::SetInteractable(bool) { Unbuilt("MPFriendInfoDialog::SetInteractable"); }
void MPFriendInfoDialog::ConfirmationCancel() { Unbuilt("MPFriendInfoDialog::ConfirmationCancel"); }
void MPFriendInfoDialog::ShowClanOptions() { Unbuilt("MPFriendInfoDialog::ShowClanOptions"); }
int MPFriendInfoDialog::GetSelectedPromoteRank(const ClanMemberRow &) const {
    Unbuilt("MPFriendInfoDialog::GetSelectedPromoteRank");
    return {};
}
int MPFriendInfoDialog::GetSelectedDemoteRank(const ClanMemberRow &) const {
    Unbuilt("MPFriendInfoDialog::GetSelectedDemoteRank");
    return {};
}
std::string MPFriendInfoDialog::GetKickReason() const {
    Unbuilt("MPFriendInfoDialog::GetKickReason");
    return {};
}

}
