#include "content/scenes/game_scene.h"

namespace content {

void MakeManagers(GameScene&) {}

void ConnectManagers(GameScene&) {}

}
