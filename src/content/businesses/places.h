#pragma once

#include "heists/business.h"

namespace content {

/// Where everything stands in the business of that number, in the world.
game::BusinessPlaces PlacesOf(int business);
game::HeistSounds SoundsOf(int business);

}
