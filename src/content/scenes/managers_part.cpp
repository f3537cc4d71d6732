/*
 * Makes the objects that run a game rather than appear in it: the managers, the spawn places of
 * the player's crew, and the rules about which physics layers meet. A ScenePart holds both steps:
 * MakeManagers creates the objects, and ConnectManagers then gives the GameManager its references
 * to the player's parts, which must exist by that time.
 */
#include "content/scenes/game_scene.h"

#include "characters/single_player_characters.h"
#include "characters/singleplayer.h"
#include "content/city/city.h"
#include "core/layers.h"
#include "engine/physics.h"
#include "engine/sound.h"
#include "houses/interiors.h"
#include "player/character_info.h"
#include "player/game_manager.h"
#include "player/player_objective.h"
#include "player/player_position.h"
#include "world/pool_manager.h"

namespace content {

namespace {

/// Teammates appear beside the player, wherever he comes back.
void MakeCrew(Scene &scene) {
    constexpr Vec3 ToFeet{0, -1, 0};
    SceneObject &root = SceneObject::New("Crew", nullptr, &scene);
    SinglePlayerCharacters &crew = root.Add<SinglePlayerCharacters>();
    const auto &spots = city::TheCity().crewSpots;
    for (std::size_t i = 0; i < spots.size(); ++i) {
        // Spots come in threes, and the middle one of each three is left out: of six, 0, 2, 3 and
        // 5 remain.
        if (i % 3 == 1) continue; // behind him, where the view from outside is
        crew.robberSpawns.emplace_back(
            root.AddChild("Spawn", spots[i].position + ToFeet, FromAngles(0, spots[i].yaw, 0)));
    }
    // Copied after the loop, so that both sides share one complete list of the same objects.
    crew.copSpawns = crew.robberSpawns;
}

/// Volumes wait for people, vehicles and the player's marker, not for the ground they stand on. Who falls lies among
/// standing people's feet.
void SeparateLayers() {
    for (int standing :
        {layer::Default, layer::Hedge, layer::IgnoreRaycast, layer::Water, layer::Buildings, layer::StreetProps,
            layer::DestructibleParts, layer::Terrain, layer::CityDetail, layer::WheelCollider, layer::Ragdoll}) {
        Physics::SetLayersMeet(layer::Trigger, standing, false);
        Physics::SetLayersMeet(layer::PlayerPosition, standing, false);
    }
    for (int other : {layer::Trigger, layer::InteriorCollider, layer::InteriorProps}) // a house has thousands of these
        Physics::SetLayersMeet(layer::Trigger, other, false);
    // Sets this layer's pairs with all 32 layers, so that just the player's marker can meet it,
    // whatever was set before.
    for (int other = 0; other < 32; ++other)
        Physics::SetLayersMeet(layer::BlockGuard, other, other == layer::PlayerPosition);
    for (int other : {layer::Character, layer::VehicleCollider})
        Physics::SetLayersMeet(layer::PlayerPosition, other, false);
    Physics::SetLayersMeet(layer::Ragdoll, layer::Character, false);
    Sound::SetWalls(Bits(layer::Default, layer::Terrain, layer::Buildings, layer::InteriorCollider));
}

}

static void MakeManagers(GameScene &game) {
    SeparateLayers();
    game.gameManager = &SceneObject::New("Game manager", nullptr, &game.scene).Add<GameManager>();
    // The component alone is switched off; its object stays active.
    SceneObject::New("Single-player game", nullptr, &game.scene).Add<Singleplayer>().SetEnabled(false);
    SceneObject::New("Interiors", nullptr, &game.scene).Add<InteriorsManager>();
    SceneObject::New("Pools", nullptr, &game.scene).Add<PoolManager>();
    MakeCrew(game.scene);
}

void ConnectManagers(GameScene &game) {
    // gameManager was stored by MakeManagers. The other pointers are followed as they are, so the
    // parts that fill them have to come before this step.
    GameManager &manager = *game.gameManager;
    manager.playerController = *game.playerController;
    manager.Player = *game.player;
    manager.playerPosition = *game.playerPosition;
    manager.playerCharacterInfo = *game.playerCharacter;
    manager.playerObjective = *game.playerObjective;
}

static const ScenePart part{80, MakeManagers, ConnectManagers};

}
