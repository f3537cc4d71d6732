/*
 * Records the clips of a hovering figure with a scythe and joins them into one shared plan. Within
 * a clip `Float` comes first because it sets the hips, then trunk and head, then the hands, since
 * `HoldScythe` asks where the upper arm is. In the plan, hovering and chasing fill the lowest
 * layer, the strokes lie over it, and hits are added on top.
 */
#include "content/people/clips.h"
#include "content/people/postures.h"

namespace content {

namespace {

/// He hangs in the air, feet hidden by his cloak, and reaps with both hands.
class Reaper : public Postures {
public:
    Reaper() : Postures(Build::Male) {}
    using Postures::Blow;

    // The hands are placed in the figure's own space and not on a bone as in `Postures`, so the
    // scythe keeps its path while the trunk sways.
    MotionPtr Hovering() {
        return Record("Idle", 4, true, [&](Figure &f, float, float t) {
            Float(f, 0.1f + 0.035f * Wave(t), 4, t);
            f.Bend({20 + 2 * Wave(t, 0.2f), 6 * Wave(t), 0});
            f.Look({4, 14 * Wave(t, 0.1f), 7 * Wave(t)});
            HoldScythe(f, {0.36f, 1.22f + 0.03f * Wave(t, 0.1f), 0.26f}, {0.1f, 1, 0.06f}, {-0.25f, 0, 1}, false);
            Claw(f, {-0.36f, 1.05f + 0.03f * Wave(t, 0.3f), 0.3f}, {-0.1f, -0.15f, 1}, t);
        });
    }

    MotionPtr Chasing() { // the free hand reaches for his victim
        return Record("Running", 1.6f, true, [&](Figure &f, float, float t) {
            Float(f, 0.12f + 0.03f * Wave(t), 26, t);
            f.Bend({18 + 2 * Wave(t), 10, 0});
            // Lean and bend add up to about 44 degrees forward; -34 lifts the face again to about
            // 10.
            f.Look({-34, -6 + 4 * Wave(t), 4 * Wave(t)});
            HoldScythe(
                f, {0.44f, 1.08f + 0.02f * Wave(t, 0.2f), 0.08f}, {0.3f, 0.72f, -0.62f}, {0.35f, 0.2f, 0.9f}, false);
            Claw(f, {-0.22f, 1.36f + 0.04f * Wave(t, 0.15f), 0.72f}, {0.1f, 0.15f, 1}, t);
        });
    }

    /// From the right to the left; it strikes after half a second.
    MotionPtr Reaping() {
        return Record("Attack1", 1.15f, false, [&](Figure &f, float time, float t) {
            // The keys are seconds; 0 is straight ahead and positive is to the right. He draws
            // back to 128, passes 8 at 0.5 s with the arms stretched farthest, and swings through
            // to -80.
            const float angle = Through(
                {{0, 40}, {0.27f, 128}, {0.34f, 124}, {0.5f, 8}, {0.62f, -74}, {0.75f, -80}, {1.15f, 20}}, time);
            const float reach = Through({{0, 0.3f}, {0.3f, 0.3f}, {0.5f, 1}, {0.7f, 0.6f}, {1.15f, 0.3f}}, time);
            Float(f, 0.1f - 0.05f * reach, 6 + 10 * reach, t);
            // At 128 degrees the trunk turns 54 to the right and the head 41 back, so that he
            // keeps looking nearly ahead.
            f.Bend({14 + 10 * reach, angle * 0.42f, 0});
            f.Look({-8, -angle * 0.32f, 0});
            const Vec3 along = FromAngles(6, angle, 0) * Forward;
            const Vec3 place = Vec3(0.03f, 1.2f - 0.08f * reach, 0.1f) +
                               FromAngles(0, angle * 0.62f, 0) * Vec3(0.04f, 0, 0.3f + 0.12f * reach);
            HoldScythe(f, place, along, FromAngles(0, angle - 90, 0) * Forward, true);
        });
    }

    /// Over the head and down; it strikes after 0.7 seconds.
    MotionPtr Felling() {
        return Record("Attack2", 1.5f, false, [&](Figure &f, float time, float t) {
            const float angle =
                Through({{0, 8}, {0.42f, -62}, {0.52f, -60}, {0.7f, 92}, {0.85f, 106}, {1, 100}, {1.5f, 8}}, time);
            // Maps the swing from -62 to 106, a span of 168 degrees, to 0 to 1. At the strike, 92
            // gives 0.92.
            const float down = Clamp01((angle + 62) / 168);
            const float high = Through({{0, 0}, {0.42f, 1}, {0.52f, 1}, {0.7f, 0}}, time);
            Float(f, 0.1f + 0.16f * high - 0.06f * down, Lerp(-8, 18, down), t);
            f.Bend({Lerp(-16, 34, down), 0, 0});
            f.Look({Lerp(14, -22, down), 0, 0});
            const Vec3 place =
                Lerp(Vec3(0.08f, 1.2f, 0.34f), Vec3(0.1f, 1.86f, 0.12f), high) + Vec3(0, 0, 0.16f * down * (1 - high));
            // At angle 0 the shaft stands upright and the blade looks ahead. At the strike the
            // shaft lies almost level to the front and the blade looks down.
            HoldScythe(f, place, FromAngles(angle - 90, 0, 0) * Forward, FromAngles(angle, 0, 0) * Forward, true);
        });
    }

private:
    void Float(Figure &f, float up, float lean, float t) {
        f.Hips({0, up, 0}, {lean, 0, 0});
        for (Side side : Both) {
            const float s = Sign(side);
            // The ankles hang from the hips instead of standing on the ground, so the legs trail
            // when he leans. The quarter waves of opposite sign let the feet swing against each
            // other.
            f.Ankle(side, f.In(bone::Hips, {0.08f * s, -0.8f, -0.1f - 0.05f * s + 0.02f * Wave(t, 0.25f * s)}),
                f.At(bone::Hips).rotation * FromAngles(50, 0, 0), f.Along(bone::Hips, Forward));
        }
    }

    /// The shaft runs through the fists, the blade beyond the thumbs and the way the fingers point.
    void HoldScythe(Figure &f, Vec3 place, Vec3 along, Vec3 blade, bool both) {
        along = Normalized(along);
        const Vec3 fingers = Normalized(ProjectOnPlane(blade, along));
        const Quat turn = LookRotation(fingers, along);
        // `place` is a point on the shaft, and the wrist lies back from it by `ScytheGrip`.
        // `BuildReaper` hangs the scythe on the hand at the same offset; if the two differed, the
        // shaft would miss its planned path.
        f.Hand(Side::Right, place - turn * ScytheGrip, fingers, along, {1, -0.7f, -0.3f});
        f.Fingers(Side::Right, 0.8f, 0.7f);
        if (!both) return;
        const Vec3 lower = place - along * 0.4f;
        const Vec3 reach = Normalized(ProjectOnPlane(lower - f.At(bone::LeftUpperArm).position, along));
        // The grip is that of the right hand, so its x is flipped for the left.
        f.Hand(Side::Left, lower - LookRotation(reach, along) * (ScytheGrip * Vec3(-1, 1, 1)), reach, along,
            {0.8f, -1, -0.3f});
        f.Fingers(Side::Left, 0.8f, 0.7f);
    }

    void Claw(Figure &f, Vec3 wrist, Vec3 fingers, float t) {
        f.Hand(Side::Left, wrist, fingers, {1, 0.2f, 0}, {1, -0.5f, -0.3f});
        f.Fingers(Side::Left, 0.3f + 0.1f * Wave(t * 2), 0.3f, 0.2f + 0.1f * Wave(t * 2, 0.3f));
    }
};

}

std::shared_ptr<const AnimatorPlan> ReaperPlan() {
    static const std::shared_ptr<const AnimatorPlan> plan = [] {
        using Test = AnimatorPlan::Condition::Test;
        Reaper make;
        auto made = std::make_shared<AnimatorPlan>();
        made->parameters = {{"Idle", 1}, {"Running", 0}, {"AttackType", 1}, {"Attack", 0}, {"Hit", 0}};
        enum { Body, Attacks, Blows, LayerCount };
        made->layers.resize(LayerCount);
        made->AddState(Body, "Idle", make.Hovering()).ways = {{"Running", {{"Running"}}, 0.4f}};
        made->AddState(Body, "Running", make.Chasing()).ways = {{"Idle", {{"Running", Test::Off}}, 0.5f}};
        // The narrower way stands first, as the second asks for the trigger alone: `AttackType` 2
        // leads to "Attack2", other values to "Attack1".
        made->AddState(Attacks, "None", nullptr).ways = {
            {"Attack2", {{"Attack", Test::Triggered}, {"AttackType", Test::Equals, 2}}, 0.12f},
            {"Attack1", {{"Attack", Test::Triggered}}, 0.12f}};
        made->AddState(Attacks, "Attack1", make.Reaping()).ways = {{"None", {}, 0.3f, 1}};
        made->AddState(Attacks, "Attack2", make.Felling()).ways = {{"None", {}, 0.3f, 1}};
        // Additive, so a hit shakes the trunk without breaking off a stroke or the hovering below.
        made->layers[Blows].additive = true;
        made->AddState(Blows, "None", nullptr);
        made->AddState(Blows, "Hit", make.Blow("Hit", {-16, 14, 5}, {20, -10, 8})).ways = {{"None", {}, 0.05f, 1}};
        made->layers[Blows].anyState = {{"Hit", {{"Hit", Test::Triggered}}, 0.03f}};
        return made;
    }();
    return plan;
}

}
