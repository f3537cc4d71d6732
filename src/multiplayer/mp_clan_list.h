#pragma once

#include <memory>
#include <string>
#include <vector>

namespace game {

/// Bits of a rank's rights.
enum class ClanPermission : int { Invite, KickLower, KickSame, Promote, Demote, Edit };

struct ClanMember {
    int playerId = 0; // in the menu the account, in the game the player's number; 0: an empty place
    int rank = 0;     // 1 is the highest
    std::string name;
    int orderKey = 0;
    int robberKills = 0, robberMoney = 0, copKills = 0, copMoney = 0;
    int robberKillsMonth = 0, robberMoneyMonth = 0, copKillsMonth = 0, copMoneyMonth = 0;
    int robberKillsClans = 0, robberMoneyClans = 0, copKillsClans = 0, copMoneyClans = 0;
    int robberMonthKillsClans = 0, robberMonthMoneyClans = 0, copMonthKillsClans = 0, copMonthMoneyClans = 0;
    int secondsSinceActive = 0, currentServer = 0;
};

class ClanInfo {
public:
    bool summaryReceived = false, detailsLoaded = false;
    int clanId = 0; // 0: none
    int updates = 0;
    int memberCount = 0, onlineCount = 0;
    std::string name, motto, description;
    int descriptionPublic = 0;
    std::string tag, color = "FFFFFF";
    int focusTeam = 0; // 0 both, 1 robbers, 2 cops
    int logPublic = 0;
    std::vector<ClanMember> members; // in the game one place for each player of the server
    int rankCount = 0;
    std::vector<std::string> rankNames;
    std::vector<int> rankPermissions;
    int robberKillsMonth = 0, robberMoneyMonth = 0, robberKills = 0, robberMoney = 0;
    int copKillsMonth = 0, copMoneyMonth = 0, copKills = 0, copMoney = 0;
    int robberKillsClans = 0, robberMoneyClans = 0, copKillsClans = 0, copMoneyClans = 0;
    int robberMonthKillsClans = 0, robberMonthMoneyClans = 0, copMonthKillsClans = 0, copMonthMoneyClans = 0;
    int totalLevel = 0, robberLevel = 0, copLevel = 0;
    std::string clanLog;

    std::string GetRankName(int rank) const; // "-" when there is none
    ClanMember *GetMemberById(int id);
    ClanMember *GetLocalMember();
    int GetLocalPermissions();
    bool HasPermission(ClanPermission permission);
};

/// The clans of the players on the server.
class MPClanList {
public:
    std::vector<std::shared_ptr<ClanInfo>> clanList;

    int Count() const { return static_cast<int>(clanList.size()); }
    bool ContainsClan(int clanId) const { return clanId != 0 && FindClanById(clanId); }
    std::shared_ptr<ClanInfo> GetClanAt(int index) const;
    std::shared_ptr<ClanInfo> FindClanById(int clanId) const;
    void Clear() { clanList.clear(); }
    void AddOrUpdateClan(const ClanInfo &clan);
    void RemoveClan(int clanId);
    static void SetMemberRank(ClanInfo &clan, int playerNumber, int rank);
    static void RemoveMember(ClanInfo &clan, int playerNumber);
};

}
