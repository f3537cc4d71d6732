#pragma once

#include "core/game.h"

namespace game {

/// One number for each weapon that can be owned; that of weapon 1 comes first.
struct WeaponNumbers : std::vector<int> {
    using std::vector<int>::vector;
};
WeaponNumbers NoWeapons();
WeaponNumbers FirstWeapons(Team team, bool online); // rounds with which everybody begins

/// How many of each item somebody carries, in one number as it is stored and sent: digits behind a leading 1. A short
/// one reads as if zeros followed.
struct ItemCounts {
    static constexpr int None = 10000000, NoneOnline = 1000000; // with which everybody begins

    int packed = None;
    int At(int position) const; // by `item::Position`
    void Set(int position, int count);
};

}
