/*
 * Turns the text of a login answer into MPPlayerStats and returns the account's number. The answer
 * is checked first, and only then are the statistics reset and filled in: plain numbers, weapons,
 * achievements and rewards. Lists start from default values and are overlaid with what the answer
 * holds. A nickname in the answer is also passed on to PlayerData, whose instance must exist by
 * then.
 */
#include "core/player_stats_parser.h"

#include "core/carried.h"
#include "core/key_value_answer.h"
#include "core/name_validator.h"
#include "core/player_data.h"
#include "engine/text.h"
#include "multiplayer/mp_player_stats.h"

namespace game {

namespace {

constexpr int Valid = 1337, NoList = -122; // the second stands in place of a list that is absent

void Fill(std::vector<int> &entries, const std::vector<std::string> &fields) {
    // The list never grows, and an unreadable field keeps the entry it would have replaced.
    for (std::size_t i = 0; i < entries.size() && i < fields.size(); ++i)
        entries[i] = ToInt(fields[i], entries[i]);
}

void ParseWeapons(const KeyValueAnswer &answer, const std::string &team, const WeaponNumbers &first,
    std::vector<int> &weapons, std::vector<int> &kills) {
    // Weapons start from the first equipment, whereas kills keep the length and values they came
    // with. That length must not exceed the number of weapons, as the loop below uses one index
    // for both.
    weapons.assign(first.begin(), first.end());
    const std::string weaponsKey = team + "_weapons", killsKey = team + "_weapon_master";
    if (answer.Int(weaponsKey) != NoList) Fill(weapons, answer.List(weaponsKey));
    if (answer.Int(killsKey) != NoList) Fill(kills, answer.List(killsKey));
    for (std::size_t i = 0; i < kills.size(); ++i)
        if (kills[i] < 0 && weapons[i] >= 0) kills[i] = 0;
}

void ParseRewards(const KeyValueAnswer &answer, const std::string &key, bool TimedRewardDefinition::*applies,
    std::vector<int> &rewards) {
    const auto &definitions = TimedRewardDefinitions::All();
    // Three numbers are kept per reward, but the answer has two. Reward 1 reads fields 2 and 3:
    // the first goes to places 3 and 4, the second to place 5.
    rewards.assign(definitions.size() * 3, 0);
    if (answer.Int(key) == NoList) return;
    const std::vector<std::string> fields = answer.List(key);
    for (std::size_t i = 0; i < definitions.size() && 2 * i + 1 < fields.size(); ++i) {
        // A reward of the other team is left at 0, but its pair of fields still counts, so later
        // rewards keep their places.
        if (!(definitions[i].*applies)) continue;
        rewards[3 * i] = rewards[3 * i + 1] = ToInt(fields[2 * i]);
        rewards[3 * i + 2] = ToInt(fields[2 * i + 1]);
    }
}

}

int PlayerStatsParser::Parse(const std::string &text, MPPlayerStats &stats) {
    const KeyValueAnswer answer(text);
    const std::optional<int> id = ReadInt(answer.Text("id"));
    // These checks come before ResetStats, so a refused answer leaves the old statistics
    // untouched.
    if (!answer || answer.Int("valid") != Valid || !id) return -1;
    stats.ResetStats();

    const auto take = [&](const std::string &name, int &robbers, int &cops) {
        robbers = answer.Int("robber_" + name);
        cops = answer.Int("cop_" + name);
    };
    take("money", stats.robberMoney, stats.copMoney);
    take("kills", stats.robberKills, stats.copKills);
    take("houses_value", stats.robberHousesValue, stats.copHousesValue);
    take("businesses_value", stats.robberBusinessesValue, stats.copBusinessesValue);
    // Asked for first, so that an absent field keeps the value from ResetStats.
    if (answer.Has("robber_s_weapons")) stats.robberSpecialWeapons = answer.Int("robber_s_weapons");
    if (answer.Has("cop_s_weapons")) stats.copSpecialWeapons = answer.Int("cop_s_weapons");
    ParseWeapons(answer, "robber", FirstWeapons(Team::Robbers, true), stats.robberWeapons, stats.robberWeaponsKills);
    ParseWeapons(answer, "cop", FirstWeapons(Team::Cops, true), stats.copWeapons, stats.copWeaponsKills);

    stats.scoreAchievements.resize(PlayerData::Instance->mpScoreAchievementsInfo.size());
    std::fill(stats.scoreAchievements.begin(), stats.scoreAchievements.end(), 0);
    if (answer.Int("score_achievements") != NoList) Fill(stats.scoreAchievements, answer.List("score_achievements"));
    // The first two achievements may not lag behind the totals: a stored 500 with 800 robber money
    // becomes 800. The second does the same with cop kills. Both need the totals read above.
    if (stats.scoreAchievements.size() > 0)
        stats.scoreAchievements[0] = std::max(stats.scoreAchievements[0], stats.robberMoney);
    if (stats.scoreAchievements.size() > 1)
        stats.scoreAchievements[1] = std::max(stats.scoreAchievements[1], stats.copKills);

    ParseRewards(answer, "robber_rewards", &TimedRewardDefinition::forRobbers, stats.robberRewards);
    ParseRewards(answer, "cop_rewards", &TimedRewardDefinition::forCops, stats.copRewards);

    if (const std::string nickname = answer.Text("nickname"); !nickname.empty())
        PlayerData::Instance->SetMultiplayerName(NameValidator::DecodeNameEscapes(nickname));
    return *id;
}

}
