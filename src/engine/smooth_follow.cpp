/*
 * Draws an object between its last two step poses: OnStep moves latest into before and reads the
 * new one, and Drawn blends them by the step's fraction. Objects are listed only while enabled.
 */
#include "engine/smooth_follow.h"

#include "engine/time.h"

#include <algorithm>

namespace engine {

static const bool isLast = (SetHookOrder<SmoothFollow>(1000), true); // after whatever moves the object

static std::vector<SmoothFollow *> &Followers() {
    static auto &followers = *new std::vector<SmoothFollow *>;
    return followers;
}

const std::vector<SmoothFollow *> &SmoothFollow::All() { return Followers(); }

void SmoothFollow::OnEnabled() {
    // Both start equal, so the first frames do not blend from an old pose.
    before = latest = Place();
    Followers().push_back(this);
}

void SmoothFollow::OnDisabled() { std::erase(Followers(), this); }

void SmoothFollow::OnStep() {
    before = latest;
    latest = Place();
}

Pose SmoothFollow::Place() const {
    // The parent's position comes off here because Drawn adds the carrier's drawn one instead.
    const SceneObject *parent = Object().Parent();
    return {parent ? Position() - parent->Position() : Position(), Rotation()};
}

Pose SmoothFollow::Drawn(Vec3 carrierDrawn) const {
    Pose drawn = Place();
    constexpr float Jump = 3; // metres in a step: it was put there
    const float t = Time::StepFraction();
    // A move since the last step, or one from 0 to 4 metres within it, shows at once.
    if (Distance(before.position, latest.position) < Jump && Distance(drawn.position, latest.position) < 1e-3f) {
        drawn.position = Lerp(before.position, latest.position, t);
        if (Nearly(drawn.rotation, latest.rotation)) drawn.rotation = Nlerp(before.rotation, latest.rotation, t);
    }
    drawn.position += carrierDrawn;
    return drawn;
}

}
