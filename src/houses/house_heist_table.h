#pragma once

#include "core/game.h"

namespace game {

enum class HouseLootState : int { Hidden = 0, Available = 1, Stolen = 2 };
enum class HouseSafeState : int { Unavailable = 0, Available, Mounted, Cracking, Cracked, Stolen };

struct HouseLootData {
    int objectId = 0; // in the house's list of objects
    bool isRandom = false;
    int cashValue = 0;
    HouseLootState state = HouseLootState::Available;
};

struct HouseSafeData {
    int objectId = 0;
    int cashValue = 0;
    Vec3 safePosition = Zero, safeSize = Zero; // in the world
    Vec3 drillLocalPosition = Zero, drillLocalEulerAngles = Zero;
    bool hiddenByInteractable = false;
    HouseSafeState state = HouseSafeState::Available;
    float crackProgress = 0; // 0 to 1
    float availableCash = 0;
    RoutineHandle cracking;
};

/// What can be stolen in one house, and how far its robbery has come.
struct HouseHeistData {
    bool serverSynced = false;
    float heistStartTime = 0; // game time; 0: not started
    int stolenMoney = 0;
    Vec3 areaCenter = Zero, areaHalfSize = Zero; // in the world
    std::vector<HouseLootData> loot;
    std::vector<HouseSafeData> safes;
};

class HouseHeistTable {
public:
    static void Create(std::vector<HouseHeistData> &houses);
};

}
