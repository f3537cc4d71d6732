#include "content/scenes/game_scene.h"

namespace content {

void MakePlayer(GameScene&) {}

void ConnectPlayer(GameScene&) {}

}
