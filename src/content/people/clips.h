#pragma once

#include "content/people/figure.h"

namespace content {

/// Everything people can do, by name, recorded once for each build.
///
/// The parameters are those that the game's characters push: "Idle", "Walking", "Jogging", "Running", "Crouching",
/// "Aiming", "Blinded", "Tasered", "OtherAnimation", "Gender", "Weapon", "HitNo", and the triggers "Hit", "Fire",
/// "Jump". Besides: "Pace", how fast the feet go against their own speed (`StepPace` sets it), "Seat": 0 none, 1 behind
/// a wheel, 2 beside it, and "Grips": both hands are closed round something.
std::shared_ptr<const AnimatorPlan> PersonPlan(Build build);

/// Metres a second at which the feet of a walk stand still on the ground.
constexpr float WalkSpeed = 1.25f, JogSpeed = 3.4f, RunSpeed = 4.8f, CrouchWalkSpeed = 1.0f;

}
