#pragma once

#include "content/scenes/screen.h"

namespace game {
class ControlsCustomizations;
class MainMenu;
}

namespace content {

/// The screen where the player moves and sizes his own controls: a copy of each stands in its true place.
ControlsCustomizations &MakeControlsEditor(Scene &scene, MainMenu &menu);

}
