#include "content/scenes/game_scene.h"

namespace content {

void MakeControls(GameScene&) {}

void ConnectControls(GameScene&) {}

}
