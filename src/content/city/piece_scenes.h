#pragma once

#include "engine/object.h"
#include "engine/scene.h"

#include <memory>
#include <vector>

namespace engine {
class Material;
}
namespace game {
class MapStreamer;
class SceneStreamer;
}

namespace content::city {

/// Every piece of the city is a scene of its own, made beside the game and put together in slices.
void RegisterPieceScenes();

/// Tells the streamers which pieces there are.
void ListPieces(game::SceneStreamer &scenes, game::MapStreamer &map);

/// Volumes in which a player who is faster than the loading is held until the ground is there.
void GuardPieces(engine::SceneObject &root, game::MapStreamer &map);

/// Puts everything near a place into a scene at once, without streamers: for pictures.
void BuildSurroundings(engine::Scene &scene, engine::Vec3 place, float within);

/// Builds the mesh for walkers and drivers beside the game, once per program.
void PrepareNavigation();

/// What is there whatever is loaded: the sea and its bed.
void BuildSea(engine::Scene &scene);

/// The picture that all buildings and streets share.
std::shared_ptr<engine::Material> CityMaterial();
std::shared_ptr<engine::Material> WaterMaterial();

}
