#pragma once

#include "core/world_numbers.h"

#include <array>
#include <string>

namespace game {

struct WeaponDefinition {
    std::string name;
    float damage = 0;
    int maxAmmo = 0;                   // a weapon's magazine; the most of an item one can carry
    int magPrice = 0, unlockPrice = 0; // dollars
    bool availableForRobbers = true, availableForCops = true;
    bool freeForCops = false, freeForRobbers = false;
    bool inShop = false;
    float fireRate = 0, reloadTime = 0; // seconds
    bool countsForWeaponMaster = false;
    float copDiscount = 0; // percent
    int bulletsPerShot = 0;
};

/// The 22 weapons and 6 items with their values. Every instance is a copy of its own.
class WeaponsCatalog {
public:
    static constexpr int WeaponsCount = 21;

    WeaponsCatalog();
    std::array<WeaponDefinition, 22> weapons; // by weapon number; 0 is the bare hands
    std::array<WeaponDefinition, 7> items;    // by item number; 0 stays empty
};

}
