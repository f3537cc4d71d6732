#pragma once

#include "engine/math.h"

#include <vector>

/// Where the 52 houses stand over their insides.
namespace content::city {

using engine::Vec2;
using engine::Vec3;

/// Kept free for the house with the number of its place in the list.
struct HouseGround {
    Vec2 low, high;
};

/// Where one comes out of a door: the middle of the body, looking away from the house.
struct HouseExit {
    int house, exit;
    Vec3 point;
    float heading;
};

struct HouseWalls {
    int house, storey;
    Vec2 low, high;
};

/// Where police wait for whoever is inside.
struct WaitingPlace {
    int house;
    Vec2 place;
};

extern const std::vector<HouseGround> houseGrounds;
extern const std::vector<HouseExit> houseExits;
extern const std::vector<HouseWalls> houseWalls;
extern const std::vector<WaitingPlace> waitingPlaces;

}
