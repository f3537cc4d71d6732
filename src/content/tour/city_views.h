#pragma once

#include "content/tour/tour.h"

namespace content {

/// The city's sights, without a game going on in it.
void LookAtCity(Tour &tour);

}
