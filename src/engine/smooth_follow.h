#pragma once

#include "engine/object.h"

#include <vector>

namespace engine {

/// For a camera that is moved in physics steps behind a vehicle: it keeps to the place where the vehicle is drawn,
/// and its own way and turning are drawn between the last two steps. Its parent stands where the carrier does.
class SmoothFollow : public Component {
public:
    Ref<SceneObject> carrier;

    static const std::vector<SmoothFollow *> &All(); // that are switched on
    Pose Drawn(Vec3 carrierDrawn) const;

private:
    Pose Place() const; // as seen from the parent, in the world's directions
    void OnEnabled() override;
    void OnDisabled() override;
    void OnStep() override;
    Pose before, latest; // at the ends of the last two steps' hooks
};

}
