#pragma once

#include "core/game.h"

namespace game {

/// Tells how far the frame lies between the last two physics steps. Runs before all other frame hooks.
class FixedInterpolation : public Component {
public:
    float stepTimes[2] = {0, 0};
    int newestIndex = 0;
    static inline float InterpolationFactor = 1;

private:
    void OnStart() override;
    void OnStep() override;
    void OnFrame() override;
};

}
