#pragma once

#include "core/game.h"
#include "engine/scene.h"

namespace content {

/// The page of the main menu on which players dress their characters, on a canvas of its own. The stage must stand.
engine::SceneObject &MakeCharactersPage(engine::Scene &scene);

}
