#pragma once

#include "content/vehicles/vehicle_tree.h"

namespace content {

/// Red and blue flash in turn on a parked car, without the game's own siren.
void FlashSirens(const VehicleTree &tree);

}
