#pragma once

#include "engine/math.h"

#include <string>
#include <vector>

namespace content::houses {

using namespace engine;

/// The houses share fourteen floor plans.
struct Plan {
    struct Area { // seen from above
        Vec2 low, high;
        bool Contains(Vec2 at) const { return at.x > low.x && at.x < high.x && at.y > low.y && at.y < high.y; }
    };
    struct Room {
        int storey = 0;
        std::string kind;
        std::vector<Area> floors;
    };
    struct Rail {
        Vec2 from, to;
    };
    struct Gap { // in a wall, without a door
        int storey = 0;
        Vec2 from{0, 0}, to{0, 0};
        float bottom = 0, top = 0;
    };
    std::vector<int> houses;
    std::vector<Room> rooms;
    std::vector<Gap> gaps;
    std::vector<Rail> rails; // round the opening above the stairs
    Vec2 stairsFoot{0, 0}, stairsHead{0, 0};
    float stairsWidth = 1;

    int RoomAt(Vec3 place) const; // -1: none
    Area Opening() const;         // above the stairs
    float FloorOf(int storey) const;
};

const Plan &PlanOf(int house);
int PlaceInPlan(int house); // among those that share it

}
