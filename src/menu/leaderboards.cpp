#include "menu/leaderboards.h"

namespace game {

void Leaderboards::ShowLeaderboard(int) { Unbuilt("Leaderboards::ShowLeaderboard"); }

}
