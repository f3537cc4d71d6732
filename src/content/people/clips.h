#pragma once

#include "content/people/figure.h"

namespace content {

/// Everything people can do, by name, recorded once for each build.
///
/// The parameters are those that the game's characters push: "Idle", "Walking", "Jogging", "Running", "Crouching",
/// "Aiming", "Blinded", "Tasered", "OtherAnimation", "Gender", "Weapon", "HitNo", and the triggers "Hit", "Fire",
/// "Jump". Besides: "Pace", how fast the feet go against their own speed (`StepPace` sets it), "Grips": both hands are
/// closed round something, "Seat", "Task", "Manner" and "Gait" with the numbers below, "Afraid": runs in panic and
/// calls for help, "Cuffed", and "HitFrom": where the next "Hit" comes from. "Startled", "RiseFromBack",
/// "RiseFromBelly", "GetInLeft", "GetInRight", "GetOutLeft" and "GetOutRight" are triggers.
std::shared_ptr<const AnimatorPlan> PersonPlan(Build build);

/// How somebody stands who has nothing in hand.
enum class Manner {
    Plain,
    AtEase,
    FoldedArms,
    OnHip,
    ReadingPhone, // it is not in the hand by itself
    LookingAround,
    PoliceStance,
    GuardStance,
    Leaning // on the window sill of a car at the right
};
/// How somebody walks who has nothing in hand.
enum class Stride { Plain, Bent, HandsInPockets, Hurried };
enum class Task { None, Planting, Drilling, Hacking, FillingBag, CrackingSafe, Reviving, Cuffing };
enum class SeatKind { None, Driving, Riding, TruckDriving, Piloting };
enum class HitFrom { Anywhere, Front, Back, Left, Right };

/// The reaper of the mansion, on a man's skeleton: "Idle", "Running", "AttackType" 1 or 2, and the triggers "Attack"
/// and "Hit". His scythe hangs on the right hand: the shaft runs along y through `ScytheGrip`, the blade's tip looks
/// along z.
std::shared_ptr<const AnimatorPlan> ReaperPlan();
constexpr Vec3 ScytheGrip{-0.032f, 0, 0.075f};

/// Metres a second at which the feet of a walk stand still on the ground.
constexpr float BentSpeed = 1.05f, HurriedSpeed = 1.45f;
constexpr float WalkSpeed = 1.25f, JogSpeed = 3.4f, RunSpeed = 4.8f, CrouchWalkSpeed = 1.0f;

}
