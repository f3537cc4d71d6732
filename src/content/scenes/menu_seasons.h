#pragma once

#include "core/game.h"

namespace engine {
class Scene;
}

namespace game {
class MainMenu;
}

namespace content {

using namespace game;

/// What the menu's stage wears besides: evening haze, a plain sky for slow machines, pumpkins, snow.
void DressMenuStage(Scene &scene, MainMenu &menu);

}
