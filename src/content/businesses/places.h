#pragma once

#include "heists/business_places.h"

namespace content {

/// Where everything stands in the business of that number, in the world.
game::BusinessPlaces PlacesOf(int business);

}
