#include "content/scenes/game_scene.h"

namespace content {

void MakeWeapons(GameScene&) {}

void ConnectWeapons(GameScene&) {}

}
