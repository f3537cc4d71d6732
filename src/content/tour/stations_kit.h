#pragma once

#include "content/tour/tour.h"

namespace content {

/// Pages made of the kit, over the main menu.
void ShowPages(Tour &tour);

}
