#pragma once

#include "core/game.h"

namespace game {
class MainMenu;
}

/// Pages that the home page leads to. Each lies on the menu's own canvas and leads back to it.
namespace content {

using namespace game;

SceneObject &MakeSettingsPage(SceneObject &canvas, MainMenu &menu);
SceneObject &MakeAchievementsPage(SceneObject &canvas, MainMenu &menu);

}
