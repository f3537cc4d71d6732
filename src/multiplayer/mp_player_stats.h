#pragma once

#include "core/carried.h"

#include <array>
#include <vector>

namespace game {

/// A reward that comes back after a while, for one team or both.
struct TimedRewardDefinition {
    int minutes = 0, amount = 0, most = 0; // until the next one; how many come, and how many one can have
    int weapon = 0;                        // 0: drugs
    bool forRobbers = true, forCops = true;
    bool full = false; // the player can carry no more of it now
};
/// The table of timed rewards.
struct TimedRewardDefinitions {
    static std::array<TimedRewardDefinition, 4> &All();
};

/// The account's online statistics.
class MPPlayerStats {
public:
    explicit MPPlayerStats(int playerId) : playerId(playerId) {}
    bool operator==(const MPPlayerStats &) const = default;

    int playerId;
    int robberMoney = 0, robberKills = 0, robberHousesValue = 0, robberBusinessesValue = 0;
    int copMoney = 0, copKills = 0, copHousesValue = 0, copBusinessesValue = 0;
    int robberSpecialWeapons = ItemCounts::NoneOnline, copSpecialWeapons = ItemCounts::NoneOnline;
    std::vector<int> robberWeapons = NoWeapons(), copWeapons = NoWeapons(); // one number for each
    std::vector<int> robberWeaponsKills = NoWeapons(), copWeaponsKills = NoWeapons();
    std::vector<int> robberRewards = NoRewards(), copRewards = NoRewards(); // end time, remaining value, claim state
    std::vector<int> scoreAchievements;

    void ResetStats();
    void AdjustRewardEntries(int now);
    bool HasReward(int team, int index) const;
    int GetRewardProgress(int team, int index) const;
    void AddRewardClaimState(int team, int index, int delta);
    void AddRewardProgress(int team, int index, int delta);
    void SetRewardProgress(int team, int index, int value);
    int GetRewardValue(int team, int index) const; // 0 to 2: how far it is claimed
    int CountUnstartedRewards(int team, bool skipFull) const;
    bool HasRewardReady(int team) const;
    void AddScoreAchievement(int index, int delta);

private:
    static std::vector<int> NoRewards() { return std::vector<int>(TimedRewardDefinitions::All().size() * 3); }
    std::vector<int> *RewardsOf(int team);
    const std::vector<int> *RewardsOf(int team) const { return const_cast<MPPlayerStats *>(this)->RewardsOf(team); }
};

}
