/*
 * Holds the values of weapons and items and two small rules of the shop. Weapons are written as
 * compact rows whose flags are unpacked into full definitions at the first call; the static
 * lookups then hand out references into tables that live as long as the program. A catalogue that
 * somebody constructs copies those weapons and makes its own items, so changing it leaves the
 * shared values alone.
 */
#include "core/weapons_catalog.h"

#include "core/items.h"

#include <algorithm>

namespace game {

namespace {

// Each flag is a bit of its own, so that a row can join several with |. `Usual` is 1 + 2 + 4 + 8 =
// 15.
enum : unsigned {
    ForRobbers = 1,
    ForCops = 2,
    InShop = 4,
    ForMaster = 8, // counts for the weapon master
    FreeForCops = 16,
    FreeForRobbers = 32,
    SoldSingly = 64,
    ForBoth = ForRobbers | ForCops,
    Usual = ForBoth | InShop | ForMaster
};

/// In the order of `weapon`.
const std::array<WeaponDefinition, weapon::Count> &Weapons() {
    // `reach` stands last because it has a default: rows that end with their menu place reach 150.
    struct Row {
        const char *name;
        float damage;
        int magazine, magPrice, unlockPrice;
        unsigned flags;
        float fireRate, reloadTime, copDiscount;
        int bulletsPerShot, menuPlace;
        float reach = 150;
    };
    // A row's position is its weapon's number. The compiler does not notice two rows that have
    // changed places, so a new weapon goes to the same place here as in the enum.
    static constexpr std::array<Row, weapon::Count> rows{{
        {"Hands", 0, 0, 0, 0, ForBoth | ForMaster, 0, 0, 0, 1, 0, 0},
        {"Glock", 11, 15, 90, 1900, Usual | FreeForCops, 0.25f, 3.5f, 50, 1, 4},
        {"Pistol2", 11, 15, 90, 1500, Usual | FreeForRobbers, 0.25f, 3.5f, 50, 1, 5},
        {"Deagle", 35, 7, 160, 5000, Usual, 0.4f, 3.5f, 50, 1, 6},
        {"Micro_SMG", 11, 30, 180, 4200, Usual | FreeForRobbers, 0.14f, 3.5f, 50, 1, 7},
        {"MP7", 11, 30, 180, 4900, Usual, 0.13f, 3, 50, 1, 8},
        {"MP5SmallF", 11, 30, 180, 6000, Usual, 0.125f, 3.5f, 50, 1, 9},
        {"R90", 11, 50, 240, 6900, Usual, 0.13f, 3.5f, 50, 1, 11},
        {"Shotgun", 5, 5, 70, 2900, Usual, 1, 1, 50, 6, 12, 60},
        {"CopShotgun", 5, 5, 70, 3900, Usual | FreeForCops, 0.5f, 1, 50, 6, 13, 60},
        {"M416", 13.33333f, 30, 260, 6400, Usual, 0.13f, 3.5f, 50, 1, 15},
        {"M4", 13.33333f, 30, 260, 6700, Usual, 0.13f, 3.5f, 50, 1, 16},
        {"SCAR", 13.33333f, 30, 260, 10000, Usual, 0.13f, 2.5f, 50, 1, 18},
        {"Sniper", 60, 7, 200, 10000, Usual, 2, 3.5f, 50, 1, 19, 400},
        {"Taser", 5, 1, 100, 1500, ForCops | InShop | FreeForCops, 1, 3, 50, 1, 3, 9},
        {"AK47U", 13.33333f, 30, 260, 4000, Usual, 0.14f, 3.5f, 50, 1, 14},
        {"GrenadeGun", 16.66667f, 6, 800, 30000, ForBoth | ForMaster | SoldSingly, 0.8f, 0, 0, 1, 20, 150},
        {"Grenade", 16.66667f, 2, 700, 1400, ForBoth | SoldSingly, 2, 0, 0, 1, 2, 150},
        {"StunGrenade", 16.66667f, 2, 1000, 2000, ForCops | SoldSingly, 2, 0, 0, 1, 1, 150},
        {"G36C", 13.33333f, 30, 260, 4000, Usual, 0.13f, 3.5f, 50, 1, 17},
        {"UMP", 11, 30, 180, 6000, Usual, 0.125f, 3.5f, 50, 1, 10},
        {"Handcuffs", 4.166667f, 9999, 0, 0, ForBoth, 0.25f, 1, 0, 1, 0, 2.2f},
    }};
    static_assert(
        [] {
            // Row 0 is left out of the comparison, as the bare hands share place 0 with the
            // handcuffs.
            for (std::size_t i = 1; i < rows.size(); ++i)
                for (std::size_t k = 1; k < i; ++k)
                    if (rows[i].menuPlace == rows[k].menuPlace) return false;
            return true;
        }(),
        "of two weapons with one place, a list shows only one");
    static const auto weapons = [] {
        std::array<WeaponDefinition, weapon::Count> made;
        std::ranges::transform(rows, made.begin(), [](const Row &row) {
            const auto is = [&](unsigned flag) { return (row.flags & flag) != 0; };
            return WeaponDefinition{.name = row.name,
                .damage = row.damage,
                .maxAmmo = row.magazine,
                .magPrice = row.magPrice,
                .unlockPrice = row.unlockPrice,
                .availableForRobbers = is(ForRobbers),
                .availableForCops = is(ForCops),
                .freeForCops = is(FreeForCops),
                .freeForRobbers = is(FreeForRobbers),
                .inShop = is(InShop),
                .fireRate = row.fireRate,
                .reloadTime = row.reloadTime,
                .countsForWeaponMaster = is(ForMaster),
                .copDiscount = row.copDiscount,
                .bulletsPerShot = row.bulletsPerShot,
                .menuPlace = row.menuPlace,
                .reach = row.reach,
                .soldSingly = is(SoldSingly)};
        });
        return made;
    }();
    return weapons;
}

// Fields that are not set here keep their defaults, so both teams may have each item and none is
// free.
WeaponDefinition MakeItem(const char *name, int most, int price, bool inShop) {
    WeaponDefinition item;
    item.name = name;
    item.maxAmmo = most;
    item.magPrice = price;
    item.inShop = inShop;
    return item;
}

}

// An item's place is its number without the sign: the drill in place 3 is item -3. The empty
// definition in place 0 keeps the two in step.
WeaponsCatalog::WeaponsCatalog() : weapons(Weapons()) {
    items = {WeaponDefinition(), MakeItem("Armour", 2, 500, true), MakeItem("C4", 2, 2500, true),
        MakeItem("Drill", 1, 1250, true), MakeItem("Fuel", 2, 100, true), MakeItem("MedKit", 2, 500, true),
        MakeItem("Drugs", 2, 0, false)};
}

// A negative number turns into a huge index, so `at` throws for it as it does for one past the
// end.
const WeaponDefinition &WeaponsCatalog::Weapon(int number) { return Weapons().at(static_cast<std::size_t>(number)); }

// Takes numbers from 0 down to -6; a positive one wraps to a huge index and `at` throws.
const WeaponDefinition &WeaponsCatalog::Item(int number) {
    static const WeaponsCatalog catalog;
    return catalog.items.at(static_cast<std::size_t>(-number));
}

// The percentage is the part that is paid: 50 of 1900 makes 950. Fractions of a dollar are cut
// off.
int ShopPrice(int full, bool free, float percent) {
    return free ? 0 : percent > 0 ? static_cast<int>(percent / 100 * static_cast<float>(full)) : full;
}

// A drill leaves the player with 1 and C4 with 2, whatever he had; other items go up by one. No
// upper limit is applied here.
int ItemsAfterPurchase(int item, int before) { return item == item::Drill ? 1 : item == item::C4 ? 2 : before + 1; }

}
