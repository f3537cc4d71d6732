#pragma once

#include "core/game.h"

namespace game {

/// One object of an inside: a copy of one of the house creator's models.
struct HeistPropPlacement {
    int modelId = 0, roomId = 0;
    Vec3 position = Zero, rotation = Zero, scale = One; // local to the house; degrees
    int materialIndex = 0;
};

/// A volume that offers the parts of objects near it.
struct HeistLootSpot {
    Vec3 position = Zero;
    float yaw = 0;
    Vec3 scale = One;
    Vec3 triggerCenter = Zero, triggerSize = One; // in its own frame
    std::vector<int> parts;                       // pairs: object, part of that object
};

/// How a door opens, and where it leads when it leads out.
struct HeistInteriorFixture {
    int objectIndex = 0;
    std::vector<bool> movePos, moveRot; // for each leaf
    std::vector<Vec3> openPos, openRot;
    bool hasTeleport = false;
    Vec3 teleportPosition = Zero, teleportRotation = Zero; // local to the house
};

/// The inside of one house.
struct HouseInteriorLayout {
    Vec3 position = Zero, rotation = Zero; // of its root, in the world
    Vec3 areaCenter = Zero, areaSize = Zero;
    std::vector<HeistPropPlacement> objects;
    std::vector<HeistLootSpot> interactAreas;
    std::vector<HeistInteriorFixture> doors;
    std::vector<Vec3> waitingSpots; // in the world; the first is the middle of the group

    Vec3 ToWorld(Vec3 local) const { return position + FromAngles(rotation) * local; }
};

}
