#include "content/scenes/game_scene.h"

namespace content {

void MakeWorld(GameScene&) {}

void ConnectWorld(GameScene&) {}

}
