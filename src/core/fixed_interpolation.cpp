/*
 * Keeps the times of the last two physics steps in two alternating slots and derives each frame's
 * factor from them.
 */
#include "core/fixed_interpolation.h"

#include "engine/object.h"
#include "engine/time.h"

namespace game {

static const bool isFirst = (SetHookOrder<FixedInterpolation>(-1000), true); // others read it in their frames

void FixedInterpolation::OnStart() {
    stepTimes[0] = stepTimes[1] = 0;
    newestIndex = 0;
}

void FixedInterpolation::OnStep() {
    newestIndex = 1 - newestIndex;
    stepTimes[newestIndex] = Time::Now();
}

void FixedInterpolation::OnFrame() {
    const float newest = stepTimes[newestIndex], older = stepTimes[1 - newestIndex];
    // Steps at 1.00 and 1.02 give 0.5 at 1.03; equal times would divide by zero.
    InterpolationFactor = newest == older ? 1 : (Time::Now() - newest) / (newest - older);
}

}
