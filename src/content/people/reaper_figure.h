#pragma once

#include "content/people/person.h"

namespace content {

/// The reaper of the mansion: a hooded robe that hangs in the air, and his scythe. `belongings` are what he wears and
/// carries besides his body.
Person BuildReaper(SceneObject &root, std::vector<Ref<MeshRenderer>> &belongings);

/// Black smoke around the place of its object.
void AddMist(SceneObject &object);

}
