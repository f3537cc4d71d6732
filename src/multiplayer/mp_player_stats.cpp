/*
 * Keeps an account's online statistics and answers what its timed rewards are up to. Each team has
 * a flat list with three numbers for each reward, in the order of TimedRewardDefinitions::All: end
 * time at index * 3, remaining value after it, claim state last. AdjustRewardEntries works out the
 * remaining values from the end times, and CountUnstartedRewards and HasRewardReady judge by them.
 */
#include "multiplayer/mp_player_stats.h"

#include "core/player_data.h"
#include "core/weapons.h"

#include <algorithm>
#include <cstdint>
#include <limits>

namespace game {

namespace {
constexpr int ReadyAfter = 240; // remaining value from which a reward can be claimed
}

std::array<TimedRewardDefinition, 4> &TimedRewardDefinitions::All() {
    // The place in this table is the reward's index in both lists, and NoRewards takes their
    // length from its size. Reordering it would give stored numbers to other rewards.
    static std::array<TimedRewardDefinition, 4> all{{{120, 1, 2, 0, true, false},
        {120, 1, 2, weapon::StunGrenade, false, true}, {120, 1, 2, weapon::Grenade}, {1440, 2, 6, weapon::GrenadeGun}}};
    return all;
}

void MPPlayerStats::ResetStats() {
    MPPlayerStats fresh(playerId);
    // A fresh object has no achievements at all, and AddScoreAchievement ignores indexes beyond
    // the list; so the length is kept and the scores become 0.
    fresh.scoreAchievements.resize(scoreAchievements.size());
    *this = fresh;
}

std::vector<int> *MPPlayerStats::RewardsOf(int team) {
    return team == 0 ? &robberRewards : team == 1 ? &copRewards : nullptr;
}

void MPPlayerStats::AdjustRewardEntries(int now) {
    for (std::vector<int> *list : {&robberRewards, &copRewards})
        for (std::size_t i = 0; i + 2 < list->size(); i += 3) {
            // Counted in 64 bits, since the difference and the factor can leave the range of int.
            // With an end time of 1000, at 940 the value is 60, or 240 once the claim state is
            // above 0.
            const std::int64_t left = (std::int64_t((*list)[i]) - now) * ((*list)[i + 2] > 0 ? 4 : 1);
            (*list)[i + 1] = static_cast<int>(
                std::clamp<std::int64_t>(left, std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
        }
}

bool MPPlayerStats::HasReward(int team, int index) const { return GetRewardValue(team, index) > 0; }

int MPPlayerStats::GetRewardValue(int team, int index) const {
    const auto *list = RewardsOf(team);
    // The whole triple must exist: index 3 needs at least 12 numbers. An unknown team or index
    // reads as 0.
    return list && index >= 0 && static_cast<std::size_t>(index * 3 + 2) < list->size()
               ? (*list)[static_cast<std::size_t>(index) * 3 + 2]
               : 0;
}

int MPPlayerStats::GetRewardProgress(int team, int index) const {
    const auto *list = RewardsOf(team);
    return list && index >= 0 && static_cast<std::size_t>(index * 3 + 2) < list->size()
               ? (*list)[static_cast<std::size_t>(index) * 3 + 1]
               : 0;
}

void MPPlayerStats::AddRewardClaimState(int team, int index, int delta) {
    auto *list = RewardsOf(team);
    if (!list || index < 0 || static_cast<std::size_t>(index * 3 + 2) >= list->size()) return;
    int &state = (*list)[static_cast<std::size_t>(index) * 3 + 2];
    // A state of 2 raised by 1 stays 2, and 1 lowered by 3 becomes 0.
    state = std::clamp(state + delta, 0, 2);
}

// Leaves the end time alone, so the next AdjustRewardEntries replaces the result.
void MPPlayerStats::AddRewardProgress(int team, int index, int delta) {
    auto *list = RewardsOf(team);
    if (list && index >= 0 && static_cast<std::size_t>(index * 3 + 2) < list->size())
        (*list)[static_cast<std::size_t>(index) * 3 + 1] += delta;
}

void MPPlayerStats::SetRewardProgress(int team, int index, int value) {
    auto *list = RewardsOf(team);
    if (!list || index < 0 || static_cast<std::size_t>(index * 3 + 2) >= list->size()) return;
    (*list)[static_cast<std::size_t>(index) * 3] = (*list)[static_cast<std::size_t>(index) * 3 + 1] = value;
}

static bool AppliesTo(const TimedRewardDefinition &definition, int team) {
    return team == 0 ? definition.forRobbers : team == 1 && definition.forCops;
}

int MPPlayerStats::CountUnstartedRewards(int team, bool skipFull) const {
    int count = 0;
    for (int i = 0; i < static_cast<int>(TimedRewardDefinitions::All().size()); ++i) {
        const TimedRewardDefinition &definition = TimedRewardDefinitions::All()[static_cast<std::size_t>(i)];
        // Each condition that holds adds 1. A value of 0 or below counts as not started.
        count += AppliesTo(definition, team) && !(skipFull && definition.full) && GetRewardProgress(team, i) < 1;
    }
    return count;
}

bool MPPlayerStats::HasRewardReady(int team) const {
    const auto &definitions = TimedRewardDefinitions::All();
    for (int i = 0; i < static_cast<int>(definitions.size()); ++i) {
        const auto &definition = definitions[static_cast<std::size_t>(i)];
        // A value of 240 is not enough yet, 241 is, and a claim state above 0 rules the reward
        // out.
        if (AppliesTo(definition, team) && GetRewardProgress(team, i) > ReadyAfter && !HasReward(team, i)) return true;
    }
    return false;
}

void MPPlayerStats::AddScoreAchievement(int index, int delta) {
    if (index < 0 || index >= static_cast<int>(scoreAchievements.size())) return;
    constexpr int Online = 1;
    int &score = scoreAchievements[static_cast<std::size_t>(index)];
    score += delta;
    // Hands over the new total, not the difference.
    PlayerData::Instance->SetAchievementScore(Online, index, score);
}

}
