#pragma once

#include "content/icons/icons.h"

namespace content::icons {

/// The sign of a business on the map: red for who robs it, blue for who defends it.
SpritePtr ForBusiness(int business, bool defended);

}
