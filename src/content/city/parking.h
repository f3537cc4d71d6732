#pragma once

#include "content/city/city.h"

#include <optional>

namespace content::city {

constexpr float ParkingLength = 7; // metres

/// Room for one parked car at the kerb of the streets without traffic, facing the way one drives there.
std::vector<Spot> KerbPlaces();

/// The nearest level, empty round of that radius off the streets, where nobody is put: on squares and yards if there is
/// one.
std::optional<Spot> OpenGround(Vec2 near, float radius, float within);

/// No building stands between the two places.
bool InSight(Vec2 from, Vec2 to);

}
