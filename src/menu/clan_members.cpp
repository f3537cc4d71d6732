#include "menu/clan_members.h"

namespace game {

bool ClanMemberRow::IsOnline() const {
    Unbuilt("ClanMemberRow::IsOnline");
    return false;
}

void ClanMembers::ShowClanMember(ClanMemberRow &) { Unbuilt("ClanMembers::ShowClanMember"); }

}
