#include "core/weapons_catalog.h"

#include "core/items.h"

#include <algorithm>

namespace game {

namespace {

// name, damage, magazine, magazine's price, price to unlock, robbers, cops, free for cops, free for robbers, in the
// shop, seconds between shots, seconds to reload, counts for the weapon master, cops' discount, bullets a shot, place
// in lists, reach, sold singly
const std::array<WeaponDefinition, weapon::Count> Weapons{{
    {"Hands", 0, 0, 0, 0, true, true, false, false, false, 0, 0, true, 0, 1, 0, 0},
    {"Glock", 11, 15, 90, 1900, true, true, true, false, true, 0.25f, 3.5f, true, 50, 1, 4},
    {"Pistol2", 11, 15, 90, 1500, true, true, false, true, true, 0.25f, 3.5f, true, 50, 1, 5},
    {"Deagle", 35, 7, 160, 5000, true, true, false, false, true, 0.4f, 3.5f, true, 50, 1, 6},
    {"Micro_SMG", 11, 30, 180, 4200, true, true, false, true, true, 0.14f, 3.5f, true, 50, 1, 7},
    {"MP7", 11, 30, 180, 4900, true, true, false, false, true, 0.13f, 3, true, 50, 1, 8},
    {"MP5SmallF", 11, 30, 180, 6000, true, true, false, false, true, 0.125f, 3.5f, true, 50, 1, 9},
    {"R90", 11, 50, 240, 6900, true, true, false, false, true, 0.13f, 3.5f, true, 50, 1, 11},
    {"Shotgun", 5, 5, 70, 2900, true, true, false, false, true, 1, 1, true, 50, 6, 12, 60},
    {"CopShotgun", 5, 5, 70, 3900, true, true, true, false, true, 0.5f, 1, true, 50, 6, 13, 60},
    {"M416", 13.33333f, 30, 260, 6400, true, true, false, false, true, 0.13f, 3.5f, true, 50, 1, 15},
    {"M4", 13.33333f, 30, 260, 6700, true, true, false, false, true, 0.13f, 3.5f, true, 50, 1, 16},
    {"SCAR", 13.33333f, 30, 260, 10000, true, true, false, false, true, 0.13f, 2.5f, true, 50, 1, 18},
    {"Sniper", 60, 7, 200, 10000, true, true, false, false, true, 2, 3.5f, true, 50, 1, 19, 400},
    {"Taser", 5, 1, 100, 1500, false, true, true, false, true, 1, 3, false, 50, 1, 3, 9},
    {"AK47U", 13.33333f, 30, 260, 4000, true, true, false, false, true, 0.14f, 3.5f, true, 50, 1, 14},
    {"GrenadeGun", 16.66667f, 6, 800, 30000, true, true, false, false, false, 0.8f, 0, true, 0, 1, 20, 150, true},
    {"Grenade", 16.66667f, 2, 700, 1400, true, true, false, false, false, 2, 0, false, 0, 1, 2, 150, true},
    {"StunGrenade", 16.66667f, 2, 1000, 2000, false, true, false, false, false, 2, 0, false, 0, 1, 1, 150, true},
    {"G36C", 13.33333f, 30, 260, 4000, true, true, false, false, true, 0.13f, 3.5f, true, 50, 1, 17},
    {"UMP", 11, 30, 180, 6000, true, true, false, false, true, 0.125f, 3.5f, true, 50, 1, 10},
    {"Handcuffs", 4.166667f, 9999, 0, 0, true, true, false, false, false, 0.25f, 1, false, 0, 1, 0, 2.2f},
}};

WeaponDefinition MakeItem(const char *name, int most, int price, bool inShop) {
    WeaponDefinition item;
    item.name = name;
    item.maxAmmo = most;
    item.magPrice = price;
    item.inShop = inShop;
    return item;
}

}

WeaponsCatalog::WeaponsCatalog() : weapons(Weapons) {
    items = {WeaponDefinition(), MakeItem("Armour", 2, 500, true), MakeItem("C4", 2, 2500, true),
        MakeItem("Drill", 1, 1250, true), MakeItem("Fuel", 2, 100, true), MakeItem("MedKit", 2, 500, true),
        MakeItem("Drugs", 2, 0, false)};
}

const WeaponDefinition &WeaponsCatalog::Weapon(int number) { return Weapons.at(static_cast<std::size_t>(number)); }

const WeaponDefinition &WeaponsCatalog::Item(int number) {
    static const WeaponsCatalog catalog;
    return catalog.items.at(static_cast<std::size_t>(-number));
}

int ShopPrice(int full, bool free, float percent) {
    return free ? 0 : percent > 0 ? static_cast<int>(percent / 100 * static_cast<float>(full)) : full;
}

int ItemsAfterPurchase(int item, int before) { return item == item::Drill ? 1 : item == item::C4 ? 2 : before + 1; }

}
