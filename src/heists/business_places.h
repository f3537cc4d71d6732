#pragma once

#include "core/game.h"

#include <algorithm>

namespace game {

class CustomTrigger;

/// Where somebody stands or something happens, and which way he looks. On the floor, unless said otherwise.
struct HeistSpot {
    Vec3 position = Zero;
    Vec3 angles = Zero; // degrees
};

/// A box along the world's axes.
struct HeistZone {
    Vec3 centre = Zero, size = Zero;
    bool Contains(Vec3 place, float margin = 0) const {
        const Vec3 away = glm::abs(place - centre) - size * 0.5f;
        return size != Zero && std::max({away.x, away.y, away.z}) <= margin;
    }
};

/// A jewel or a watch in a glass case.
struct JewelleryData {
    Vec3 jewel = Zero;                                    // where it lies
    int triIndex = 0, triCount = 0, triIndexAdjusted = 0; // in the index list of all jewels' mesh: first entry, entries
    int cashValue = 0;                                    // dollars
    bool destroyed = false;                               // taken
};

/// A glass case. The panes lie in one mesh in the order of the cases, the jewels in another, case by case.
struct GlassData {
    HeistZone zone; // in front of it; no two zones touch
    std::vector<JewelleryData> jewellery;
    int triIndex = 0, triCount = 0, triIndexAdjusted = 0; // of the pane
    bool destroyed = false;                               // broken
    Ref<CustomTrigger> glassTrigger;                      // made from the zone
    Ref<BoxCollider> glassCollider;                       // comes with the panes

    Vec3 Above() const; // the jewels, where one looks: the button hangs there
};

/// Where everything stands that the robberies of one business need, on both sides. What moves, breaks or vanishes comes
/// by itself: it carries the business's number and its own (`SpecialObject::heistId`, `elementId`).
/// A business has only some of this.
struct BusinessPlaces {
    Vec3 centre = Zero; // its middle, from which all distances are measured

    // Those who belong there
    std::vector<HeistSpot> workerSpawn; // the clerk, or nobody
    std::vector<std::string> workerCharacters;
    std::vector<HeistSpot> heistActorSpawn;   // clerks when one plays online
    std::vector<HeistSpot> otherActorsSpawns; // guards first, then those of SWAT who watch the vault
    std::vector<HeistSpot> securitySpawns;
    std::vector<HeistSpot> randomCops, staticCops, copsSpawns; // of a police station
    HeistSpot ejectPos;                                        // before a vault

    // Those who come
    std::vector<HeistSpot> swatSpawns, fbiSpawns;
    std::vector<HeistSpot> swatProtectPos, fbiProtectPos; // what they guard
    std::vector<HeistSpot> robbersSpawns, copCheckpoints; // when the player is a cop

    // What has to be done; 1 m above the floor
    Vec3 plantBombObjective = Zero, collectObjective = Zero;
    Vec3 plantDrillObjective = Zero;
    Vec3 startHackingObjective = Zero;
    Vec3 cashRegister1 = Zero, cashRegister2 = Zero;
    std::vector<GlassData> jewelleryData;

    // Zones
    HeistZone heistTrigger; // the whole inside
    HeistZone heistTrigger2, heistTrigger3;
    HeistZone objectiveTrigger, collectTrigger, exitTrigger;
    HeistZone bombTrigger;
    HeistZone vaultTrigger; // online: who is in it when the vault closes is put to `ejectPos`
    HeistZone customTrigger1, customTrigger2, customTrigger3; // rooms of a police station, in the order of the way

    // In the street
    HeistSpot policeCarsSpawn, policeCarsCheckpoint, robbersCarSpawn, fbiCarSpawn;
    HeistSpot playerSpawn;                       // where a cop's mission begins; the middle of the body
    HeistSpot sceneCamera, cameraPos2, uiCamera; // of the scene with which it begins
};

}
