#pragma once

#include "core/game.h"

namespace game {

/// Finds a crew member's way through the doors of houses.
class HouseInteriorAI : public Component {};

}
