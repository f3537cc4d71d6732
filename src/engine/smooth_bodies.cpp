#include "engine/drawing.h"
#include "engine/physics_world.h"

namespace engine::drawing {

void FindSmoothBodies(std::vector<SmoothPose> &found) {
    const PhysicsWorld *world = PhysicsWorld::Existing();
    if (!world) return;
    for (const auto &[object, body] : world->Bodies()) {
        if (!body->smooth || body->IsAsleep()) continue;
        found.push_back({object, body->DrawnPose()});
    }
}

}
