/*
 * Declares the sounds of a house as shared clips, with the floor's creaks as a list.
 */
#pragma once

#include "core/game.h"

namespace content {

using namespace game;

/// Inside houses.
class HouseSounds {
public:
    static ClipPtr Fridge(); // these two repeat
    static ClipPtr Clock();
    static ClipPtr DoorOpens();
    static ClipPtr DoorShuts();
    static const std::vector<ClipPtr> &FloorCreaks();
};

}
