#pragma once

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

/// Weapon numbers that rules name.
namespace weapon {
enum : int { Hands = 0, Sniper = 13, Taser = 14, GrenadeGun = 16, Grenade = 17, StunGrenade = 18, Handcuffs = 21 };
constexpr int NotOwned = -1337, OwnedFromStart = 990; // ammunition
}

/// Items have negative numbers where weapons have positive ones.
namespace item {
enum : int { Armour = -1, C4 = -2, Drill = -3, Fuel = -4, MedKit = -5, Drugs = -6 };
/// Digit of the packed item counts, from the left.
enum Position : int { DrugsAt = 2, MedKitAt = 3, FuelAt = 4, DrillAt = 5, C4At = 6, ArmourAt = 7 };
}

}
