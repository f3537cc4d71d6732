#pragma once

#include "engine/scene.h"

namespace content {

/// What administrators see of their powers: ten pages beside ten keys.
void MakeAdminPanel(engine::Scene &scene);

}
