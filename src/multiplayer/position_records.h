#pragma once

#include "engine/math.h"

#include <cstdint>

namespace game {

// Records of what moves, as they travel and as their receivers keep them. `timestamp` is the sender's clock, which
// begins anew after 655 s; `lastUpdate` the receiver's game time, which stays at home.

struct PlayerPositionInfo {
    std::uint8_t forPlayer = 0;
    engine::Vec3 position = engine::Zero;
    float rotation = 0; // yaw
    std::int8_t aim = 0;
    std::uint8_t movementType = 0, otherAnimation = 0;
    float timestamp = 0;
    double lastUpdate = 0;
    void CopyFrom(const PlayerPositionInfo &other) { *this = other; }
};

/// Bits of `movementType`; one of the first four is always set.
namespace movement {
enum : int { Idle = 1, Walks = 2, Jogs = 4, Runs = 8, Jumped = 16, Crouches = 32, InTheAir = 64, Teleport = 128 };
}

struct VehiclePositionInfo {
    std::uint8_t forVehicle = 0, compressed = 0;
    engine::Vec3 position = engine::Zero;
    engine::Quat rotation = engine::NoRotation;
    engine::Vec3 angles = engine::Zero; // travel instead of the rotation when it is compressed
    engine::Vec3 velocity = engine::Zero, avelocity = engine::Zero;
    float velMagnitude = -1, revs = 0; // the first: not yet computed
    std::uint8_t actions = 0;
    float timestamp = 0;
    double lastUpdate = 0;
    void CopyFrom(const VehiclePositionInfo &other) { *this = other; }
};

/// Bits of `actions`.
namespace driving {
enum : int {
    Left = 1,
    Right = 2,
    Reverses = 4,
    Brakes = 8,
    Handbrake = 16,
    PartialBurnout = 32,
    FullBurnout = 64, // both: revs without gear
    Vanishes = 128    // server only
};
}

/// A thrown thing or the movie camera.
struct ObjectPositionInfo {
    enum Kind : int { Other = 0, Grenade = 1, StunGrenade = 2, MovieCamera = 3 };
    std::uint8_t kind = Other, objectId = 0, ownerId = 0;          // the grenade's online number, its thrower
    engine::Vec3 position = engine::Zero, rotation = engine::Zero; // degrees
    float timestamp = 0;
    double lastUpdate = 0;
};

}
