#pragma once

#include "content/houses/joiner.h"
#include "houses/house_interior_layout.h"

namespace content::houses {

/// Framed pictures, and towels in bathrooms, where a wall has room for them: no long one stays bare. Local to the
/// house.
void HangPictures(Mesh &mesh, int house, const game::HouseInteriorLayout &layout);

}
