#pragma once

#include "content/tour/tour.h"

namespace content {

/// Both teams seen from outside, a fall, and the teammate who goes on.
void PlayWithCrew(Tour &tour);

}
