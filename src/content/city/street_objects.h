#pragma once

#include "content/city/city.h"
#include "engine/object.h"
#include "world/pool_manager.h"

#include <vector>

namespace engine {
class Light;
}
namespace game {
class PropsMeshCombine;
}

namespace content::city {

/// Switches the lamps of a piece with the hour, and the windows of the whole city.
class NightLamps : public engine::Component {
public:
    std::vector<engine::Ref<engine::Light>> lamps;
    std::vector<engine::Ref<engine::SceneObject>> glows; // shown with them

    void Switch(bool on);

private:
    void OnEnabled() override;
    void OnDisabled() override;
};

/// A thing that falls when it is hit. It is drawn with the others of its piece, whose triangles it knows.
engine::SceneObject &PlaceBreakable(engine::SceneObject &parent, const PlacedThing &thing,
    game::PropsMeshCombine &combined, int firstCorner, int corners, NightLamps &night);

/// What a vehicle's blow sounds like.
void AddCrashSound(engine::SceneObject &root);

/// What flies about when such things break.
std::vector<game::PoolManager::PropFxTemplate> BreakEffects();

}
