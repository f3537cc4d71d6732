#pragma once

#include "core/game.h"

namespace game {
class PlayerObjective;
}

namespace content {

using namespace game;

/// Says without words where something has to be done: a green place on the floor with soft light over it and an arrow,
/// and the thing itself gleams. Who stands there sees all of it turn to gold.
void MarkObjective(SceneObject &object, PlayerObjective &objective);

}
