#pragma once

#include "content/city/city.h"

namespace engine {
class Scene;
class SceneObject;
}
namespace game {
class MapStreamerBuilding;
}

namespace content::city {

// A `DoorPlace` describes an entrance. Everything about it is made from that: the door with its leaves, areas and
// shared number where its building is built, and the link through it for those whom the mesh leads.

constexpr float OpeningHeight = 2.7f; // of what stands open, and of garages

int SharedNumber(const DoorPlace &door); // under which online players know it

/// For the whole city at once, whatever part of it is loaded.
void LinkDoors(engine::Scene &scene);

/// Hangs the doors of a building that can be entered, and says which inside it holds.
void HangDoors(engine::SceneObject &building, const OpenBuilding &open, game::MapStreamerBuilding &streamed);

}
