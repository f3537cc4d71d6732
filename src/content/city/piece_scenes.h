#pragma once

#include "engine/object.h"
#include "engine/scene.h"

#include <deque>
#include <future>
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

struct Piece;

/// Every piece of the city is a scene of its own, made beside the game and put together in slices.
void RegisterPieceScenes();
inline bool keepsPieces = false; // what they look like is computed once: for tests, which begin many games

/// Tells the streamers which pieces there are.
void ListPieces(game::SceneStreamer &scenes, game::MapStreamer &map);

/// Volumes in which a player who is faster than the loading is held until the ground is there.
void GuardPieces(engine::SceneObject &root, game::MapStreamer &map);

/// Everything near a place, without streamers: for pictures. Its shapes are computed beside the game.
class Surroundings {
public:
    Surroundings(engine::Vec3 place, float within);
    bool BuildNext(engine::Scene &scene); // one piece, if its shapes are ready; tells whether others follow

private:
    std::deque<std::pair<int, std::future<std::shared_ptr<Piece>>>> coming;
};
void BuildSurroundings(engine::Scene &scene, engine::Vec3 place, float within); // all at once

/// Builds the mesh for walkers and drivers beside the game, once per program.
void PrepareNavigation();

/// What is there whatever is loaded: the sea and its bed.
void BuildSea(engine::Scene &scene);

/// The picture that all buildings and streets share.
std::shared_ptr<engine::Material> CityMaterial();
std::shared_ptr<engine::Material> WaterMaterial();

}
