#pragma once

#include "multiplayer/server_info.h"

namespace game {

/// How many play on each side. Game and server judge by the same rules.
struct TeamSizes {
    int robbers = 0, cops = 0;
    int clanRobbers = 0, clanCops = 0; // of the clan of who asks
};

enum AvailableTeams : int { NoTeam = -1, OnlyRobbers = 0, OnlyCops = 1, BothTeams = 2 };

/// `clan`: of who asks, where only clans play; otherwise any number above 0.
int AvailableTeam(const ServerInfo &settings, int mostPlayers, const TeamSizes &sizes, int clan);
bool AreTeamsBalanced(const ServerInfo &settings, int mostPlayers, int robbers, int cops);

/// What a cop earns for a robber whom he kills or helped to catch, in dollars.
struct KillRewards {
    static constexpr int RobberWithLoot = 1000, AnybodyElse = 500, Help = 300;
};

}
