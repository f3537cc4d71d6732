#pragma once

#include "content/tour/tour.h"

namespace content {

/// A shooting range on the beach: every weapon in hand, grenades in flight, and what they do to a parked car.
void VisitRange(Tour &tour);

}
