#pragma once

#include "content/houses/joiner.h"
#include "content/houses/plans.h"
#include "houses/house_interior_layout.h"

namespace content::houses {

/// What the mansion shows to its guests on the ground floor: ceilings with beams, chandeliers with candles, and busts
/// and round trees in the corners. Places are local to the house.
struct GrandRooms {
    std::vector<Plan::Area> ceilings;
    std::vector<Vec3> chandeliers;
    std::vector<Vec3> corners; // where busts and trees stand

    GrandRooms(const Plan &plan, const game::HouseInteriorLayout &layout);
    void Draw(Mesh &mesh, const Plan &plan) const;
};

constexpr float CornerPieceHalf = 0.24f, CornerPieceHeight = 1.7f;

}
