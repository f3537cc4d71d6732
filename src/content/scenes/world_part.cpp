/*
 * Sets up the city around the game in two steps. MakeWorld creates doors, sea and the streamers
 * that know the city's pieces; ConnectWorld then hands spawns, effects and the player's position
 * to objects that must exist by that time, among them the streamer from the first step.
 * AddDaylight stands apart and gives a scene its first sun, ambient light and fog.
 */
#include "content/scenes/game_scene.h"

#include "content/city/city.h"
#include "content/city/doors.h"
#include "content/city/piece_scenes.h"
#include "content/city/street_objects.h"
#include "engine/graphics.h"
#include "player/game_manager.h"
#include "player/player_position.h"
#include "world/map_streamer.h"
#include "world/scene_streamer.h"

namespace content {

/// Until the time of day takes over.
void AddDaylight(Scene &scene) {
    SceneObject &sun = SceneObject::New("Sun", nullptr, &scene);
    sun.SetRotation(FromAngles(48, 35, 0));
    auto &light = sun.Add<Light>();
    light.kind = Light::Kind::Sun;
    light.color = {1, 0.95f, 0.86f};
    light.strength = 1.05f;

    // The air is one shared object and not part of the scene, so these values replace whatever was
    // set before.
    Environment &air = Environment::Get();
    air.ambientSky = {0.72f, 0.74f, 0.80f};
    air.ambientEquator = {0.84f, 0.84f, 0.86f};
    air.ambientGround = {0.34f, 0.31f, 0.28f};
    air.fogColor = {0.70f, 0.81f, 0.91f};
    air.fogStart = 130; // metres; a piece's ground may end 280 m away
    // Full fog comes 5 m before the 280 m at which ground may end, so the edge is hidden.
    air.fogEnd = 275;
    // A sky that is already there stays.
    if (!air.sky) air.sky = std::make_shared<Material>(Material::Kind::Sky);
}

// Appends to the list without emptying it, so a second call with the same spots would double them.
static void MakeSpawns(
    GameScene &game, const char *name, const std::vector<city::Spot> &spots, std::vector<Ref<SceneObject>> &into) {
    SceneObject &root = SceneObject::New(name, nullptr, &game.scene);
    for (const city::Spot &spot : spots)
        into.emplace_back(root.AddChild("Spawn", spot.position, FromAngles(0, spot.yaw, 0)));
}

static void MakeWorld(GameScene &game) {
    city::PrepareNavigation();
    city::LinkDoors(game.scene);
    city::BuildSea(game.scene);
    // Has to stay without a parent: ConnectWorld looks for the streamer on root objects only.
    SceneObject &streamers = SceneObject::New("Streamers", nullptr, &game.scene);
    auto &map = streamers.Add<MapStreamer>();
    city::ListPieces(streamers.Add<SceneStreamer>(), map);
    city::GuardPieces(streamers, map);
}

static void ConnectWorld(GameScene &game) {
    if (game.gameManager) {
        MakeSpawns(game, "Robber spawns", city::TheCity().robberSpawns, game.gameManager->robberSpawns);
        MakeSpawns(game, "Cop spawns", city::TheCity().copSpawns, game.gameManager->copSpawns);
    }
    for (PoolManager *pool : game.scene.All<PoolManager>()) {
        pool->carCrashSound = Template("Crash sound", city::AddCrashSound);
        pool->destructiblePropsFxTemplates = city::BreakEffects();
    }
    if (!game.playerPosition) return;
    for (SceneObject *root : game.scene.Roots())
        if (auto *streamer = root->Get<SceneStreamer>()) streamer->playerPosition = game.playerPosition;
}

static const ScenePart part{10, MakeWorld, ConnectWorld};

}
