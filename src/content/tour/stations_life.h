#pragma once

#include "content/tour/tour.h"

namespace content {

/// A robber wades too deep into the sea, drowns, and comes back at the next spawn point.
void Drown(Tour &tour);

}
