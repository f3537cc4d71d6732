#pragma once

namespace engine {
class SceneObject;
}

namespace content {

/// The ten businesses that can be robbed online.
void MakeOnlineRobberies(engine::SceneObject &root);

}
