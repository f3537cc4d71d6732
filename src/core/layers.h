#pragma once

/// Layers of scene objects.
namespace game::layer {

enum : int {
    Default = 0,
    Hedge = 1, // solid for people, vehicles drive through
    IgnoreRaycast = 2,
    Water = 4,
    Interface = 5,
    Buildings = 8,
    Drill = 9,
    StreetProps = 10,
    DestructibleParts = 11,
    VehicleCollider = 12,
    VehicleColliderFC = 13,
    Terrain = 14,
    CityDetail = 15,
    Vehicle = 16,
    Character = 17,
    VehiclePushCollider = 18,
    WheelCollider = 19,
    Trigger = 20,
    PlayerPosition = 21,
    IgnoreExplosionRaycast = 22,
    InteriorCollider = 23,
    Ragdoll = 24,
    Hands = 25,
    InteriorProps = 26,
    MpCharCollider = 27,
    InteriorLoading = 28,
    Pictures = 29,
    BlockGuard = 30, // meets the player's marker only
    MovieCamera = 31 // stops at walls and ground only
};

}
