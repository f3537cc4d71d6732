#pragma once

#include "content/houses/plans.h"
#include "content/houses/recipes.h"
#include "houses/house_interior_layout.h"

#include <map>
#include <optional>

namespace content::houses {

using namespace game;

/// The room that an object of a house takes up, local to the house.
Box BoundsOf(const HeistPropPlacement &object);

/// What can't stay where the layout has it, by its number, and where it goes instead. A pillow in the air comes to a
/// bed or sofa of its room, and what hangs right above something falls onto it; clothes and loot stay behind the doors
/// of their furniture. Where no place is given, nothing is shown: nor is a window behind a wardrobe.
std::map<int, std::optional<Pose>> Rearranged(const HouseInteriorLayout &layout, const Plan &plan);

}
