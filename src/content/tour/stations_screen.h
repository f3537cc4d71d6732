#pragma once

#include "content/tour/tour.h"

namespace content {

/// Weapons menu and shop, wounds, death and the next life, the other team, and back to the menu.
void ReadTheScreen(Tour &tour);

}
