#include "content/scenes/game_scene.h"

#include "characters/single_player_characters.h"
#include "characters/singleplayer.h"
#include "content/city/city.h"
#include "core/game_manager.h"
#include "player/character_info.h"
#include "player/player_objective.h"
#include "player/player_position.h"
#include "world/pool_manager.h"

namespace content {

namespace {

/// Teammates appear beside the player, wherever he comes back.
void MakeCrew(Scene& scene)
{
    constexpr Vec3 ToFeet{0, -1, 0};
    SceneObject& root = SceneObject::New("Crew", nullptr, &scene);
    SinglePlayerCharacters& crew = root.Add<SinglePlayerCharacters>();
    for (const city::Spot& spot : city::TheCity().crewSpots) crew.robberSpawns.emplace_back(root.AddChild("Spawn", spot.position + ToFeet, FromAngles(0, spot.yaw, 0)));
    crew.copSpawns = crew.robberSpawns;
}

}

void MakeManagers(GameScene& game)
{
    game.gameManager = &SceneObject::New("Game manager", nullptr, &game.scene).Add<GameManager>();
    SceneObject::New("Single-player game", nullptr, &game.scene).Add<Singleplayer>([&](Singleplayer& single) {
        single.SetEnabled(false);
        single.readyToSetupPlayer = game.vehicleStreamer ? 0 : 1; // nobody to wait for
    });
    SceneObject::New("Pools", nullptr, &game.scene).Add<PoolManager>();
    MakeCrew(game.scene);
}

void ConnectManagers(GameScene& game)
{
    GameManager& manager = *game.gameManager;
    manager.playerController = *game.playerController;
    manager.Player = *game.player;
    manager.playerPosition = *game.playerPosition;
    manager.playerCharacterInfo = *game.playerCharacter;
    manager.playerObjective = *game.playerObjective;
}

}
