#pragma once

#include "core/game.h"

namespace game {

/// The best players and clans.
class Leaderboards : public Component {
public:
    // Set with the scene
    Ref<SceneObject> leaderboardsPage;

    int leaderboardView = 0; // 0 players, 1 clans
    RoutineHandle leaderboardRoutine;

    void ShowLeaderboard(int view);
};

}
