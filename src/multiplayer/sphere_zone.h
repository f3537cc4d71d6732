/*
 * A ball-shaped zone that tests points by squared distance, without a root.
 */
#pragma once

#include "engine/math.h"

namespace game {

struct SphereZone {
    engine::Vec3 center = engine::Zero;
    float radius = 0;
    bool shownOnMap = false;

    /* The edge is outside, so radius 0 contains nothing. */
    bool ContainsPoint(engine::Vec3 point) const { return engine::SquaredDistance(point, center) < radius * radius; }
};

}
