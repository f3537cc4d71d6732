#pragma once

#include <iterator>

/// The businesses one can rob, by the number that scenes, messages and stored progress give them.
namespace game::business {

enum Number : int {
    GasStation,
    SecondGasStation,
    BetCenter,
    JewelryStore,
    Casino,
    CentralBank,
    WatchShop,
    BlueCorp,
    StationA, // of the police, as the next
    StationB,
    Last = StationB
};
constexpr int Count = Last + 1;

/// What players read, and the stars for a robbery without a flaw or for catching everybody.
struct Facts {
    const char *name;
    int stars;
};
constexpr Facts facts[]{{"Gas Station", 1}, {"Gas Station", 1}, {"Bet Center", 2}, {"Jewelry Store", 2}, {"Casino", 3},
    {"Central Bank", 3}, {"Watch Shop", 2}, {"Blue Corp", 3}, {"Death Wish A", 3}, {"Death Wish B", 3}};
static_assert(std::size(facts) == Count);

constexpr bool IsStation(int number) { return number == StationA || number == StationB; }
constexpr bool IsGasStation(int number) { return number == GasStation || number == SecondGasStation; }

}
