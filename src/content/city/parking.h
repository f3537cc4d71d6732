#pragma once

#include "content/city/city.h"

namespace content::city {

/// Room for one parked car at the kerb of the streets without traffic, facing the way one drives there.
std::vector<Spot> KerbPlaces();

/// The nearest level, empty round of ground of that radius, off the streets.
Spot FreeRound(Vec2 near, float radius);

}
