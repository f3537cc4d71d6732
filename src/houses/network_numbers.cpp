/*
 * Numbers the doors and shared parts of the houses, counting down from HighestNumber through the
 * houses in order. The work is done on the first successful call and then kept. As a number
 * depends on all that was counted before it, one door, loot object or part more or less in an
 * early house shifts the numbers of everything after it.
 */
#include "houses/network_numbers.h"

#include "houses/house_heist_table.h"
#include "houses/house_interiors_data.h"

#include <algorithm>
#include <set>

namespace game {

namespace {

constexpr int HighestNumber = 3197;

/// Parts that no interact area gathers but that are shared all the same.
struct FurtherPart {
    int house, object, part;
};
constexpr FurtherPart furtherParts[]{{1, 15, 0}, {1, 15, 1}, {1, 236, 0}, {2, 407, 0}, {2, 530, 0}, {3, 491, 0},
    {3, 491, 1}, {5, 412, 0}, {6, 424, 0}, {6, 438, 0}, {7, 535, 0}, {7, 535, 1}, {9, 299, 0}, {9, 299, 1}, {11, 0, 0},
    {11, 0, 1}, {12, 266, 0}, {14, 417, 0}, {15, 653, 0}, {16, 419, 0}, {18, 345, 0}, {19, 20, 0}, {19, 64, 0},
    {19, 64, 1}, {19, 500, 0}, {20, 65, 0}, {20, 535, 0}, {20, 535, 1}, {20, 613, 0}, {23, 0, 0}, {23, 0, 1},
    {27, 12, 0}, {27, 246, 0}, {28, 0, 0}, {28, 0, 1}, {28, 27, 0}, {28, 249, 0}, {28, 250, 0}, {30, 309, 0},
    {30, 309, 1}, {33, 23, 0}, {38, 0, 0}, {38, 0, 1}, {42, 419, 0}, {42, 419, 1}, {43, 0, 0}, {43, 0, 1}, {45, 0, 0},
    {45, 0, 1}, {45, 57, 0}, {46, 49, 0}, {46, 74, 0}, {46, 74, 1}, {46, 486, 0}, {48, 88, 0}, {48, 88, 1},
    {49, 93, 0}};

// The picture before this house's safe is a door and a part at once, under one number
constexpr int CoverHouse = 33, CoverObject = 23;

std::vector<std::vector<NetworkNumber>> Count(const std::vector<HouseInteriorLayout> &layouts) {
    std::vector<HouseHeistData> robberies;
    HouseHeistTable::Create(robberies);
    std::vector<std::vector<NetworkNumber>> all(layouts.size());
    int next = HighestNumber;
    for (std::size_t house = 0; house < layouts.size(); ++house) {
        // Loot objects are left out of the parts that areas name, but not out of the doors or
        // further parts. There must be a robbery for each layout, or at() throws.
        std::set<int> loot;
        for (const HouseLootData &thing : robberies.at(house).loot)
            loot.insert(thing.objectId);

        // The set also drops pairs that several areas name. Starting at 3197, {4, -1}, {4, 0} and
        // {9, 0} would get 3197, 3196 and 3195.
        std::set<std::pair<int, int>> targets; // object and part, a door before its parts
        for (const HeistInteriorFixture &door : layouts[house].doors)
            targets.insert({door.objectIndex, -1});
        for (const HeistLootSpot &area : layouts[house].interactAreas)
            for (std::size_t i = 0; i + 1 < area.parts.size(); i += 2)
                if (!loot.contains(area.parts[i])) targets.insert({area.parts[i], area.parts[i + 1]});
        for (const FurtherPart &part : furtherParts)
            if (part.house == static_cast<int>(house)) targets.insert({part.object, part.part});
        // next is not lowered here, so the first target of the loop below gets the same number.
        // That is the cover's part only as long as nothing in this house sorts before it.
        if (house == CoverHouse) all[house].push_back({CoverObject, -1, next});

        for (const auto &[object, part] : targets)
            all[house].push_back({object, part, next--});
    }
    return all;
}

}

const std::vector<NetworkNumber> &NetworkNumbersOf(int house) {
    static std::vector<std::vector<NetworkNumber>> numbers;
    // With empty interior data the result stays empty and is counted again at the next call. Once
    // it is filled, later changes to the layouts have no effect.
    if (numbers.empty()) numbers = Count(HouseInteriorsData::Instance->interiorData);
    static const std::vector<NetworkNumber> none;
    return house >= 0 && static_cast<std::size_t>(house) < numbers.size() ? numbers[static_cast<std::size_t>(house)]
                                                                          : none;
}

}
