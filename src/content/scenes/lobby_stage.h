#pragma once

#include "core/game.h"
#include "engine/jobs.h"

#include <array>

/// Where players of an online game choose a side: a yard behind old houses, and the square before a police station. It
/// stands high above the city, which is not to be seen from there.
namespace content {

using namespace game;

struct LobbyStage {
    SceneObject *root = nullptr, *camera = nullptr;
    std::array<SceneObject *, 2> places{}; // of whom one chooses, by team
};

void PrepareLobbyStage(Preparation &ready); // its houses, beside the game
LobbyStage MakeLobbyStage(Scene &scene);

}
