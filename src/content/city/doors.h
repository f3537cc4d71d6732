#pragma once

#include "content/city/city.h"

namespace engine {
class SceneObject;
}
namespace game {
class MapStreamerBuilding;
}

namespace content::city {

/// Hangs the doors of a building that can be entered, and says which inside it holds.
void HangDoors(engine::SceneObject &building, const OpenBuilding &open, game::MapStreamerBuilding &streamed);

}
