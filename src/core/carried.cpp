/*
 * Sets up the rounds a team starts with, and reads and writes single digits of the packed item
 * counts. `At` and `Set` both go through `Digits`, so they agree on the length.
 */
#include "core/carried.h"

#include "core/weapons.h"
#include "core/weapons_catalog.h"

#include <algorithm>

namespace game {

// Parentheses matter: braces would make a list of these two numbers.
WeaponNumbers NoWeapons() { return WeaponNumbers(WeaponsCatalog::WeaponsCount, weapon::NotOwned); }

WeaponNumbers FirstWeapons(Team team, bool online) {
    WeaponNumbers rounds = NoWeapons();
    // Weapon 1 is at index 0.
    const auto own = [&](int weapon, int many) { rounds.at(static_cast<std::size_t>(weapon - 1)) = many; };
    if (team == Team::Robbers) {
        for (const int weapon : {weapon::Pistol2, weapon::MicroSmg, weapon::Ak47u})
            own(weapon, weapon::OwnedFromStart);
    } else {
        own(weapon::Glock, weapon::OwnedFromStart);
        own(weapon::CopShotgun, 60);
        if (online) own(weapon::M416, weapon::OwnedFromStart);
        own(weapon::Taser, 5);
        own(weapon::Handcuffs, 1);
    }
    return rounds;
}

static std::string Digits(int packed) {
    std::string digits = std::to_string(std::max(packed, 0));
    // Brings every number to eight digits, so 1000000 reads as 10000000 and positions 1 to 7
    // exist.
    digits.resize(std::to_string(ItemCounts::None).size(), '0');
    digits.front() = '1'; // keeps the length
    return digits;
}

int ItemCounts::At(int position) const {
    const std::string digits = Digits(packed);
    return position > 0 && position < static_cast<int>(digits.size()) ? digits[static_cast<std::size_t>(position)] - '0'
                                                                      : 0;
}

void ItemCounts::Set(int position, int count) {
    std::string digits = Digits(packed);
    if (position < 1 || position >= static_cast<int>(digits.size())) return;
    // One digit holds at most 9: setting position 2 of 10000000 to 12 gives 10900000.
    digits[static_cast<std::size_t>(position)] = static_cast<char>('0' + std::clamp(count, 0, 9));
    packed = std::stoi(digits);
}

}
