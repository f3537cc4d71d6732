#include "content/scenes/game_scene.h"

namespace content {

void MakeVehicles(GameScene&) {}

void ConnectVehicles(GameScene&) {}

}
