#pragma once

#include "content/people/skeleton.h"
#include "content/weapons/models.h"

namespace content::weapons {

// The first-person hands and weapon move by two plans that start the same state at the same time: one for the arms,
// which also carries the weapon, one for the weapon's own parts. Both know the switches "idle", "fire", "reload",
// "reload_done", "throw", "empty". Their state "Reload" is what the reloading rules wait for; a shotgun's goes round
// once for each shell.

/// For the animator of the arms. Its objects: the bones of the male skeleton, standing with the eyes where the camera
/// is, and "Mount".
std::shared_ptr<const AnimatorPlan> HandsPlan(int weapon);
/// For the animator of the weapon model, whose parts are objects of their own names.
std::shared_ptr<const AnimatorPlan> PartsPlan(int weapon);
/// For the whole view: "Sway" moves with the steps, "Sway/Lift" shows and hides.
std::shared_ptr<const AnimatorPlan> ViewPlan();

/// Seconds that the arms need for a reload, or for one shell of a shotgun. With the pause after it (half a second, or
/// the plan's "reload_hold") it takes what the catalogue promises.
float ReloadLength(int weapon);

/// Where the eyes are above the feet of the skeleton that moves the arms, and the pivot round which the view sways.
Vec3 Eyes();
constexpr Vec3 SwayPivot{0.1f, -0.16f, 0.32f};

}
