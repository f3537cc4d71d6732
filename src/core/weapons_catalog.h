#pragma once

#include "core/game.h"
#include "core/weapons.h"

#include <array>
#include <string>

namespace game {

/// The game and its server go by the same values.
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
    int menuPlace = 0;       // in lists of all weapons, from 0
    float reach = 150;       // metres
    bool soldSingly = false; // others by the magazine

    // Rounds from the shop: with the weapon itself, at each further purchase, and until when it sells any
    int FirstRounds() const { return soldSingly ? maxAmmo : 2 * maxAmmo; }
    int MoreRounds() const { return soldSingly ? 1 : maxAmmo; }
    int MostRounds() const { return soldSingly ? maxAmmo : weapon::OwnedFromStart; }
};

/// The weapons and items with their values. Every instance is a copy of its own.
class WeaponsCatalog {
public:
    static constexpr int WeaponsCount = weapon::Count - 1; // that one can own: all but the bare hands

    WeaponsCatalog();
    std::array<WeaponDefinition, weapon::Count> weapons; // by weapon number; 0 is the bare hands
    std::array<WeaponDefinition, 7> items;               // by item number; 0 stays empty

    static const WeaponDefinition &Weapon(int number);
    static const WeaponDefinition &Item(int number); // below 0, as in `item`
};

int ShopPrice(int full, bool free, float percent); // 0 percent: all of it
int ItemsAfterPurchase(int item, int before);

}
