#pragma once

#include "engine/object.h"

namespace content::holidays {

/// A show of half a minute over the beach, with the stand that sells it. The answer is the stand, which is there at
/// Christmas only.
engine::SceneObject &MakeFireworks(engine::SceneObject &parent);

}
