#include "core/weapons_catalog.h"

namespace game {

namespace {

// name, damage, magazine, magazine's price, price to unlock, robbers, cops, free for cops, free for robbers, in the
// shop, seconds between shots, seconds to reload, counts for the weapon master, cops' discount, bullets a shot
const std::array<WeaponDefinition, 22> Weapons{{
    {"Hands", 0, 0, 0, 0, true, true, false, false, false, 0, 0, true, 0, 1},
    {"Glock", 11, 15, 90, 1900, true, true, true, false, true, 0.25f, 3.5f, true, 50, 1},
    {"Pistol2", 11, 15, 90, 1500, true, true, false, true, true, 0.25f, 3.5f, true, 50, 1},
    {"Deagle", 35, 7, 160, 5000, true, true, false, false, true, 0.4f, 3.5f, true, 50, 1},
    {"Micro_SMG", 11, 30, 180, 4200, true, true, false, true, true, 0.14f, 3.5f, true, 50, 1},
    {"MP7", 11, 30, 180, 4900, true, true, false, false, true, 0.13f, 3, true, 50, 1},
    {"MP5SmallF", 11, 30, 180, 6000, true, true, false, false, true, 0.125f, 3.5f, true, 50, 1},
    {"R90", 11, 50, 240, 6900, true, true, false, false, true, 0.13f, 3.5f, true, 50, 1},
    {"Shotgun", 5, 5, 70, 2900, true, true, false, false, true, 1, 1, true, 50, 6},
    {"CopShotgun", 5, 5, 70, 3900, true, true, true, false, true, 0.5f, 1, true, 50, 6},
    {"M416", 13.33333f, 30, 260, 6400, true, true, false, false, true, 0.13f, 3.5f, true, 50, 1},
    {"M4", 13.33333f, 30, 260, 6700, true, true, false, false, true, 0.13f, 3.5f, true, 50, 1},
    {"SCAR", 13.33333f, 30, 260, 10000, true, true, false, false, true, 0.13f, 2.5f, true, 50, 1},
    {"Sniper", 60, 7, 200, 10000, true, true, false, false, true, 2, 3.5f, true, 50, 1},
    {"Taser", 5, 1, 100, 1500, false, true, true, false, true, 1, 3, false, 50, 1},
    {"AK47U", 13.33333f, 30, 260, 4000, true, true, false, false, true, 0.14f, 3.5f, true, 50, 1},
    {"GrenadeGun", 16.66667f, 6, 800, 30000, true, true, false, false, false, 0.8f, 0, true, 0, 1},
    {"Grenade", 16.66667f, 2, 700, 1400, true, true, false, false, false, 2, 0, false, 0, 1},
    {"StunGrenade", 16.66667f, 2, 1000, 2000, false, true, false, false, false, 2, 0, false, 0, 1},
    {"G36C", 13.33333f, 30, 260, 4000, true, true, false, false, true, 0.13f, 3.5f, true, 50, 1},
    {"UMP", 11, 30, 180, 6000, true, true, false, false, true, 0.125f, 3.5f, true, 50, 1},
    {"Handcuffs", 4.166667f, 9999, 0, 0, true, true, false, false, false, 0.25f, 1, false, 0, 1},
}};

WeaponDefinition Item(const char *name, int most, int price, bool inShop) {
    WeaponDefinition item;
    item.name = name;
    item.maxAmmo = most;
    item.magPrice = price;
    item.inShop = inShop;
    return item;
}

}

WeaponsCatalog::WeaponsCatalog() : weapons(Weapons) {
    items = {WeaponDefinition(), Item("Armour", 2, 500, true), Item("C4", 2, 2500, true), Item("Drill", 1, 1250, true),
        Item("Fuel", 2, 100, true), Item("MedKit", 2, 500, true), Item("Drugs", 2, 0, false)};
}

}
