#pragma once

#include "core/game.h"

namespace content {

/// Soft and dark below whatever stands in the menus, where a low sun would let it hover. Half its width and length.
void DarkenGround(game::SceneObject &thing, engine::Vec2 half);

}
