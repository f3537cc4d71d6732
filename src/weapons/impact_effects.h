#pragma once

#include "core/game.h"

namespace game {

class SelfDisable;

/// What bullets leave on one kind of surface.
struct ImpactEffects {
    std::string SurfaceTag = "Untagged";
    Template effect;
    std::vector<Ref<SelfDisable>> pool = std::vector<Ref<SelfDisable>>(10);
    int current = 0;

    void Spawn(Vec3 position, float seconds);
};

}
