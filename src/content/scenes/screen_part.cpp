#include "content/scenes/game_scene.h"

namespace content {

void MakeScreen(GameScene&) {}

void ConnectScreen(GameScene&) {}

}
