#pragma once

#include "content/tour/tour.h"

namespace content {

/// For who is in a house: takes one thing that the list of its robbery names, by its real key.
void StealLoot(Tour &tour, int house, int object, bool pictures = false);

void LeaveHouse(Tour &tour, int house, std::size_t door = 0);

}
