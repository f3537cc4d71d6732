#include "content/scenes/game_scene.h"

#include "core/game_manager.h"
#include "player/character_info.h"
#include "player/player_objective.h"
#include "player/player_position.h"

namespace content {

void MakeManagers(GameScene& game)
{
    game.gameManager = &SceneObject::New("Game manager", nullptr, &game.scene).Add<GameManager>();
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
