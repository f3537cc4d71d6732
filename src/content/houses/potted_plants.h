#pragma once

#include "content/houses/recipes.h"
#include "houses/house_interior_layout.h"

namespace content::houses {

/// What the layout has forgotten: a pot for a plant without one, a plant for an empty pot. Drawn with what is there,
/// from its own place on; none when nothing is missing.
std::shared_ptr<Mesh> MissingHalf(const game::HeistPropPlacement &object, const game::HouseInteriorLayout &layout);

}
