#include "content/scenes/game_scene.h"

namespace content {

void BuildSingleplayerScene(Scene&) {}

}
