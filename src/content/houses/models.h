#pragma once

#include "core/game.h"

namespace content::houses {

/// Templates of all house models by their number. A mesh is made when its model is first placed, and lives as long as
/// the templates.
std::vector<game::Template> MakeModels(const std::shared_ptr<engine::Material> &plain);

/// What one walks on where stairs of that length, height and width rise towards +x, for even steps.
void AddRamp(engine::SceneObject &solid, engine::Vec3 size);

}
