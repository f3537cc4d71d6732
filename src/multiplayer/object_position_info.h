#pragma once

#include "engine/math.h"

namespace game {

/// One sampled place of a thrown object.
struct ObjectPositionInfo {
    int objectNumber = 0, ownerNumber = 0; // the grenade's online number, its owner's player number
    engine::Vec3 position = engine::Zero, rotation = engine::Zero; // degrees
    float timestamp = 0;
};

/// A remote player's throw.
struct GrenadeThrowMsg {
    int playerNumber = 0, grenadeNumber = 0;
    int kind = 0; // 1 grenade, 2 stun grenade
    int grenadesLeft = 0;
    engine::Vec3 position = engine::Zero;
};

}
