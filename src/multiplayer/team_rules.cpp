/*
 * Decides which team somebody may join and whether the teams are even enough, from the settings
 * and head counts alone.
 */
#include "multiplayer/team_rules.h"

namespace game {

int AvailableTeam(const ServerInfo &settings, int mostPlayers, const TeamSizes &sizes, int clan) {
    constexpr int MostAhead = 3; // players that one team may have more than the other
    const int half = mostPlayers / 2;
    if (settings.clansOnly) {
        if (clan < 1) return NoTeam;
        // A clan stays together.
        if (sizes.clanRobbers > sizes.clanCops) return sizes.robbers >= half ? NoTeam : OnlyRobbers;
        // A clan with equally many on both sides, or none yet, goes on to the general rules.
        if (sizes.clanCops > sizes.clanRobbers) return sizes.cops >= half ? NoTeam : OnlyCops;
    }
    if (!settings.teamBalance) return BothTeams;
    // With 5 cops, 8 robbers are still fine; at 9 only cops may join.
    if (sizes.robbers > sizes.cops + MostAhead) return OnlyCops;
    if (sizes.cops > sizes.robbers + MostAhead) return OnlyRobbers;
    if (sizes.robbers >= half) return OnlyCops;
    return sizes.cops < half ? BothTeams : OnlyRobbers;
}

bool AreTeamsBalanced(const ServerInfo &settings, int mostPlayers, int robbers, int cops) {
    if (!settings.teamBalance) return true;
    if ((robbers >= 1 && cops == 0) || (robbers >= 6 && cops < 2)) return false;
    // Of 16 players, 8 robbers need at least 5 cops.
    return robbers < mostPlayers / 2 || cops > mostPlayers / 4;
}

}
