/*
 * Collects the drawn poses of smooth physics bodies that are awake and not carried along by a body
 * above them.
 */
#include "engine/drawing.h"
#include "engine/physics_world.h"

namespace engine::drawing {

// Appends without clearing, so a list used again has to be emptied first.
void FindSmoothBodies(std::vector<SmoothPose> &found) {
    const PhysicsWorld *world = PhysicsWorld::Existing();
    if (!world) return;
    const auto isCarried = [&](const SceneObject &object, const Body &body) { // and is drawn along with his vehicle
        return body.IsKinematic() && object.Parent() && world->BodyAbove(*object.Parent());
    };
    for (const auto &[object, body] : world->Bodies()) {
        if (!body->smooth || body->IsAsleep() || isCarried(*object, *body)) continue;
        found.push_back({object, body->DrawnPose()});
    }
}

}
