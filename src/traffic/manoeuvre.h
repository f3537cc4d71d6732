#pragma once

#include "core/game.h"
#include "engine/navigation.h"

#include <memory>

namespace game {

constexpr float CirclePerWheelbase = 2.4f; // its radius, with the wheels turned by 25 degrees

/// A bit of a way with the wheels turned fully or not at all.
struct Leg {
    float steer = 0;  // 1: to the right
    float length = 0; // metres; below 0 backwards
};

/// How a driver gets back onto his way where a bend is too narrow for his car or another one stands before him: to and
/// fro, as short as it goes.
class Manoeuvre {
public:
    /// He does not begin forwards when `barred` is above 0, nor backwards below.
    Manoeuvre(const VehicleInfo &car, float turningCircle, const std::vector<Vec3> &way, AreaMask ground, float barred);
    ~Manoeuvre();
    bool LookAround();     // a little of it; true when he knows
    std::vector<Leg> legs; // none when there is no room

private:
    class Search;
    std::unique_ptr<Search> search;
};

}
