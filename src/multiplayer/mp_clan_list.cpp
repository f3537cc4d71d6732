/*
 * Finds clans and their members and edits them in place. A member list has two layouts: online, a
 * player's place is his number minus one and may be empty, while offline the list is searched for
 * an account. LocalId supplies the id that fits the layout in use, and a question about rights
 * runs from HasPermission through GetLocalPermissions and GetLocalMember to GetMemberById.
 */
#include "multiplayer/mp_clan_list.h"

#include "core/game_controller.h"
#include "core/player_data.h"
#include "multiplayer/mp_client.h"

#include <algorithm>

namespace game {

// Ranks count from 1, so rank 1 reads rankNames[0], while 0 or a rank past the end gives the dash.
std::string ClanInfo::GetRankName(int rank) const {
    return rank >= 1 && rank <= static_cast<int>(rankNames.size()) ? rankNames[static_cast<std::size_t>(rank - 1)]
                                                                   : "-";
}

static int LocalId() {
    if (Online()) return MPClient::Instance->myPlayerId;
    return PlayerData::Instance->GetMultiplayerId();
}

ClanMember *ClanInfo::GetMemberById(int id) {
    // The player at this device belongs to no other clan.
    if (id < 1 || (id == LocalId() && MPClient::Instance->myClanInfo->clanId != clanId)) return nullptr;
    if (Online()) {
        // Id 3 must find playerId 3 in members[2]; a place that RemoveMember emptied holds 0 and
        // so counts as nobody.
        const bool there =
            id <= static_cast<int>(members.size()) && members[static_cast<std::size_t>(id - 1)].playerId == id;
        return there ? &members[static_cast<std::size_t>(id - 1)] : nullptr;
    }
    const auto found = std::ranges::find(members, id, &ClanMember::playerId);
    return found == members.end() ? nullptr : &*found;
}

ClanMember *ClanInfo::GetLocalMember() { return GetMemberById(LocalId()); }

int ClanInfo::GetLocalPermissions() {
    const ClanMember *member = clanId ? GetLocalMember() : nullptr;
    return member && member->rank >= 1 && member->rank <= static_cast<int>(rankPermissions.size())
               ? rankPermissions[static_cast<std::size_t>(member->rank - 1)]
               : 0;
}

// Each right is one bit: a rank with 5, binary 101, has Invite and KickSame but not KickLower.
bool ClanInfo::HasPermission(ClanPermission permission) {
    return GetLocalPermissions() >> (static_cast<int>(permission) % 32) & 1;
}

std::shared_ptr<ClanInfo> MPClanList::GetClanAt(int index) const {
    return index >= 0 && index < Count() ? clanList[static_cast<std::size_t>(index)] : nullptr;
}

std::shared_ptr<ClanInfo> MPClanList::FindClanById(int clanId) const {
    const auto found = std::ranges::find_if(clanList, [&](const auto &clan) { return clan->clanId == clanId; });
    return found == clanList.end() ? nullptr : *found;
}

/// What the server tells of a clan that is known already replaces its summary only.
void MPClanList::AddOrUpdateClan(const ClanInfo &clan) {
    // A known clan is changed inside its shared object, so whoever already holds the pointer sees
    // the new summary.
    const auto held = FindClanById(clan.clanId);
    if (!held) {
        clanList.push_back(std::make_shared<ClanInfo>(clan));
        return;
    }
    held->summaryReceived = clan.summaryReceived;
    held->detailsLoaded = clan.detailsLoaded;
    held->updates = clan.updates;
    held->name = clan.name;
    held->tag = clan.tag;
    held->color = clan.color;
    held->totalLevel = clan.totalLevel;
}

void MPClanList::RemoveClan(int clanId) {
    if (const auto clan = FindClanById(clanId)) std::erase(clanList, clan);
}

void MPClanList::SetMemberRank(ClanInfo &clan, int playerNumber, int rank) {
    if (playerNumber < 1 || playerNumber > static_cast<int>(clan.members.size())) return;
    ClanMember &member = clan.members[static_cast<std::size_t>(playerNumber - 1)];
    // Without the number GetMemberById would still take the place for an empty one.
    member.playerId = playerNumber;
    member.rank = rank;
}

void MPClanList::RemoveMember(ClanInfo &clan, int playerNumber) {
    // The place is reset, not erased, because the players behind it are found by their index.
    if (playerNumber >= 1 && playerNumber <= static_cast<int>(clan.members.size()))
        clan.members[static_cast<std::size_t>(playerNumber - 1)] = {};
}

}
