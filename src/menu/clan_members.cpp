#include "menu/clan_members.h"

namespace game {

bool ClanMemberRow::IsOnline() const {
    Unbuilt("ClanMemberRow::IsOnline");
    return false;
}

void ClanMembers::ShowClanMember(ClanMemberRow &) { Unbuilt("ClanMembers::ShowClanMember"); }
void ClanMembers::ShowPromoteConfirmation() { Unbuilt("ClanMembers::ShowPromoteConfirmation"); }
void ClanMembers::ShowDemoteConfirmation() { Unbuilt("ClanMembers::ShowDemoteConfirmation"); }
void ClanMembers::ShowKickConfirmation() { Unbuilt("ClanMembers::ShowKickConfirmation"); }
void ClanMembers::ConfirmClanOption(int) { Unbuilt("ClanMembers::ConfirmClanOption"); }

}
