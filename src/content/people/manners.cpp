/*
 * Builds body-language clips: each method describes a pose at a moment t of the clip in a lambda
 * and hands it to Record with a name, a length and whether it loops. A pose starts with hips,
 * trunk, head and feet, often through helpers such as Planted and Glance, and ends with the arms,
 * because many hand goals are points relative to the chest, hips or head. Looped clips feed Wave
 * whole multiples of t, so the last pose meets the first. MannerClips gathers the standing clips,
 * while those for fear and custody are fetched one by one.
 */
#include "content/people/clips.h"
#include "content/people/gait.h"
#include "content/people/postures.h"

namespace content {

namespace {

/// How people stand about, and how they behave in fear and in custody.
class Manners : public Postures {
public:
    explicit Manners(Build build) : Postures(build) {}

    // Standing about

    MotionPtr AtEase() {
        // The lambda refers to this object instead of copying it, so it may run only while the
        // Manners lives. That matters most for functions such as PanicRun, whose Manners is a
        // temporary that ends with the call.
        return Record("AtEase", 8, true, [&](Figure &f, float, float t) {
            OnOneLeg(f, Side::Left, t);
            Glance(f, t, 28);
            HangingArm(f, Side::Left, t);
            HandInPocket(f, Side::Right);
        });
    }

    MotionPtr FoldedArms() {
        return Record("FoldedArms", 7, true, [&](Figure &f, float, float t) {
            OnOneLeg(f, Side::Right, t);
            Glance(f, t, 22);
            for (Side side : Both) {
                const bool under = side == Side::Left; // tucked in below the other arm, which rests on this one
                // The directions are given along the chest's own axes, so the folded arms stay
                // with it when the trunk sways. -Sign(side) sends each hand towards the opposite
                // side. The left one points back by 0.9, in under the right arm, and the right one
                // by just 0.35, so that it stays outside.
                f.Hand(side, FoldedWrist(f, side),
                    f.Along(bone::UpperChest, {-Sign(side), under ? 0.15f : 0.2f, under ? -0.9f : -0.35f}),
                    f.Along(bone::UpperChest, {0, 1, 0.2f}), {0.9f, -0.7f, 0.2f});
                f.Fingers(side, under ? 0.15f : 0.35f, 0.95f); // thumbs in
            }
        });
    }

    MotionPtr OnHip() {
        return Record("OnHip", 7, true, [&](Figure &f, float, float t) {
            OnOneLeg(f, Side::Right, t);
            Glance(f, t, -26);
            HandOnHip(f, Side::Right);
            HangingArm(f, Side::Left, t);
        });
    }

    MotionPtr ReadingPhone() { // the left hand holds it, as on the phone
        return Record("ReadingPhone", 9, true, [&](Figure &f, float, float t) {
            // 0 while he reads, 1 while he looks up: of the 9 seconds that is from 0.72 * 9 = 6.5
            // to 0.84 * 9 = 7.6. The same value straightens the back, lifts and turns the head and
            // raises the phone by 2 cm, so these cannot drift apart.
            const float up = Through({{0, 0}, {0.66f, 0}, {0.72f, 1}, {0.84f, 1}, {0.9f, 0}}, t, true);
            OnOneLeg(f, Side::Right, t);
            f.Bend({8 - 4 * up, 0, 9});
            f.Look({Lerp(30, -2, up), Lerp(-6, 24, up), 0});
            f.Hand(Side::Left, f.In(bone::UpperChest, Vec3(-0.1f, -0.17f + 0.02f * up, 0.27f) * size),
                {0.25f, 0.62f, 0.72f}, {-1, 0.2f, 0.2f}, {0.45f, -1, -0.25f});
            // The quick wave gives the taps, and max drops its negative half so that the thumb
            // rests between them. The slow wave groups the taps into bursts, and 1 - up stops them
            // while he looks up.
            const float typing = std::max(0.0f, Wave(t * 23)) * Smooth(0.5f + Wave(t * 3)) * (1 - up);
            f.Fingers(Side::Left, 0.4f, 0.2f + 0.5f * typing);
            HandInPocket(f, Side::Right);
        });
    }

    MotionPtr LookingAround() { // the eyes go first, the shoulders follow
        return Record("LookingAround", 7, true, [&](Figure &f, float, float t) {
            const auto turn = [](float at) {
                return Through(
                    {{0, 0}, {0.07f, 0}, {0.17f, 1}, {0.36f, 0.9f}, {0.52f, -1}, {0.72f, -0.9f}, {0.86f, 0}}, at, true);
            };
            // The trunk reads the same curve 0.035 of the clip later, about a quarter of a second
            // in 7. Just after the start its argument is negative, which does no harm: the curve
            // loops and is 0 on both sides of the seam, from 0.86 round to 0.07.
            const float body = turn(t - 0.035f), head = turn(t);
            f.Hips({0.02f * body, -0.006f, 0}, {0, 9 * body, 1.5f * body});
            f.Bend({2 + Wave(t * 2), 16 * body, -2 * body});
            // The head's turn gives back part of what the trunk adds: with both at 1 it is 48 - 8
            // = 40. While the trunk still lags at 0 it is the full 48.
            f.Look({-3, 48 * head - 8 * body, 0});
            f.Stand(Side::Left, woman ? 0.085f : 0.12f, 0.04f, 12);
            f.Stand(Side::Right, woman ? 0.085f : 0.12f, -0.05f, 16);
            for (Side side : Both) {
                f.Arm(side, 4 + 7 * body * Sign(side), woman ? 11 : 9, 18 + 5 * std::abs(body), 14);
                f.Fingers(side, 0.35f, 0.6f);
            }
        });
    }

    MotionPtr PoliceStance() { // thumbs in the belt, eyes on the street
        return Record("PoliceStance", 8, true, [&](Figure &f, float, float t) {
            Planted(f, t, 0.17f);
            Glance(f, t, 34);
            for (Side side : Both) {
                const float s = Sign(side);
                f.Shrug(side, 2, -6);
                // x grows to his right, so multiplying it by s mirrors one set of numbers for both
                // hands. A change to y or z moves both alike.
                f.Hand(side, f.In(bone::Hips, Vec3(0.195f * s, 0.1f, 0.075f) * size), {-0.3f * s, -0.85f, 0.35f},
                    {-0.85f * s, 0.3f, 0.3f}, {1, -0.1f, -0.6f});
                f.Fingers(side, 0.4f, 0);
            }
        });
    }

    MotionPtr GuardStance() { // one hand round the other's wrist
        return Record("GuardStance", 8, true, [&](Figure &f, float, float t) {
            Planted(f, t, 0.19f);
            Glance(f, t, -30);
            for (Side side : Both) {
                const float s = Sign(side);
                const bool over = side == Side::Right;
                // Both wrists lie close to the middle, and the right one is 3.5 cm higher (0.05
                // against 0.015) and 3.5 cm further forward (0.2 against 0.165). Bring the two
                // sets closer together and the hands run into each other.
                f.Hand(side,
                    f.In(bone::Hips,
                        Vec3((over ? 0.06f : 0.035f) * s, over ? 0.05f : 0.015f, over ? 0.2f : 0.165f) * size),
                    {-0.75f * s, -0.65f, 0.05f}, {-0.65f * s, 0.75f, 0.1f}, {1, -0.5f, -0.35f});
                f.Fingers(side, over ? 0.45f : 0.3f, 0.3f);
            }
        });
    }

    MotionPtr Leaning() { // the right hand on the sill of a car's window, the legs crossed
        return Record("Leaning", 8, true, [&](Figure &f, float, float t) {
            // Not scaled by size, unlike the hand goals in PoliceStance: the car is equally high
            // for a small person and a tall one.
            constexpr Vec3 Sill{0.5f, 1.0f, -0.02f};
            f.Hips({0.075f + 0.004f * Wave(t), -0.016f, 0}, {-3, 8, -4});
            f.Bend({4 + 1.2f * Wave(t * 2), 2, -9});
            Glance(f, t, -26);
            f.Stand(Side::Left, 0.06f, -0.02f, 10);
            // Stand counts sideways distance outwards from the middle. A negative one therefore
            // takes the right foot across to the left, 0.17 against the left foot's 0.06, and it
            // passes in front, at 0.12 against -0.02.
            f.Stand(Side::Right, -0.17f, 0.12f, -4, 46);
            f.Shrug(Side::Right, 12);
            f.Hand(Side::Right, Sill, {0.75f, -0.3f, 0.55f}, {-0.5f, 0.1f, 0.85f}, {0.5f, -0.2f, -1});
            f.Fingers(Side::Right, 0.2f, 0.1f);
            HandOnHip(f, Side::Left);
        });
    }

    // In fear

    MotionPtr Panic() { // arms up, a look back now and then
        Gait gait{RunSpeed, 0.58f, 0.27f, 0.34f};
        gait.width = 0.05f, gait.lift = 0.15f, gait.tuck = 0.22f, gait.strike = 2, gait.push = 50;
        gait.drop = 0.1f, gait.bounce = 0.04f, gait.lean = 10, gait.turn = 13, gait.tilt = 4, gait.sway = 0.012f;
        // The clip spans several strides so that the look back comes once in four of them and not
        // at every step.
        constexpr int Cycles = 4;
        return Record("PanicRun", gait.cycle * Cycles, true, [&, gait](Figure &f, float, float t) {
            const float step = t * Cycles;
            // Only the fraction of step goes to the gait, so the stride repeats four times in the
            // clip. At t = 1 step is 4 and its fraction 0, the phase the clip began with.
            gait.Pose(f, step - std::floor(step));
            // Counted in strides, the head starts to turn at 0.45 * 4 = 1.8, is fully round from
            // 2.4 to 2.9 and faces forward again at 3.4.
            const float back = Through({{0, 0}, {0.45f, 0}, {0.6f, 1}, {0.72f, 1}, {0.85f, 0}}, t, true);
            f.Look({-10 + 3 * Wave(step * 2), 62 * back, 5 * Wave(step)});
            f.Jaw(0.7f);
            for (Side side : Both) {
                // The phases 0.1 and 0.6 are half a stride apart, so one arm rises as the other
                // falls. The shake runs three times as fast and is the same for both hands.
                const float beat = Wave(step, side == Side::Left ? 0.1f : 0.6f), shake = Wave(step * 3, 0.2f);
                f.Shrug(side, 20 + 4 * beat);
                f.Arm(side, 140 + 14 * beat, 36, 58 + 18 * beat, 10, {-12 + 8 * shake, 0, 0});
                f.Fingers(side, 0.12f);
            }
        });
    }

    MotionPtr Calling() { // through the hands, then with a wave
        return Record("CallForHelp", 3.6f, true, [&](Figure &f, float, float t) {
            // Blends between two poses, 0 for hands at the mouth and 1 for waving. Weights for the
            // first pose use shout, so the two always add up to 1.
            const float wave = Through({{0, 0}, {0.36f, 0}, {0.52f, 1}, {0.82f, 1}, {0.98f, 0}}, t, true),
                        shout = 1 - wave;
            f.Hips({0.03f * Wave(t), -0.03f - 0.01f * Wave(t * 4), 0}, {0, 6 * Wave(t), 0});
            f.Bend({10 * shout - 4 * wave, 5 * Wave(t), -4 * wave});
            f.Look({-14, 8 * Wave(t, 0.2f), 0});
            f.Jaw(Through({{0, 0.3f}, {0.08f, 1}, {0.2f, 1}, {0.25f, 0.2f}, {0.3f, 1}, {0.42f, 0.9f}, {0.5f, 0.2f},
                              {0.6f, 1}, {0.8f, 0.9f}, {0.9f, 0.2f}},
                t, true));
            f.Stand(Side::Left, 0.13f, 0.12f, 8);
            f.Stand(Side::Right, 0.14f, -0.1f, 16);
            // Taken after Look, so the hands stay by the mouth when the head moves. The index is
            // the bool waves below: 0 is the left side, 1 the right.
            const Vec3 byMouth[2] = {f.In(bone::Head, Vec3(-0.085f, -0.04f, 0.1f) * size),
                f.In(bone::Head, Vec3(0.085f, -0.04f, 0.1f) * size)};
            const Vec3 high = Vec3(0.34f + 0.17f * Wave(t * 7), 1.93f, 0.12f) * size,
                       out = Vec3(-0.4f, 1.12f, 0.22f) * size;
            for (Side side : Both) {
                const float s = Sign(side);
                const bool waves = side == Side::Right;
                f.Shrug(side, waves ? 8 + 14 * wave : 8 * shout);
                Vec3 wrist = Lerp(byMouth[waves], waves ? high : out, wave);
                // The straight way from mouth to wave would lead through the head. The sine is 0
                // at both ends, so neither pose shifts, and it pushes the wrist 10 cm outwards
                // halfway, at wave = 0.5.
                wrist.x += 0.1f * s * std::sin(wave * Pi); // round the head, not through it
                f.Hand(side, wrist,
                    Lerp(Vec3(-0.12f * s, 0.65f, 0.7f),
                        waves ? Vec3(0.3f * Wave(t * 7, 0.08f), 1, 0.1f) : Vec3(-0.6f, 0.3f, 0.7f), wave),
                    Lerp(Vec3(0.1f * s, 0.75f, -0.65f), waves ? Vec3(-1, 0, 0.2f) : Vec3(-0.2f, 1, 0), wave),
                    {0.75f, -1, 0.25f});
                f.Fingers(side, 0.18f - 0.1f * wave, 0.2f);
            }
        });
    }

    MotionPtr Startled() { // ducks, hands before the face, one step back and home again
        return Record("Startled", 0.95f, false, [&](Figure &f, float, float t) {
            // This clip does not loop, so fright and back both start and end at 0. Every term
            // below that departs from plain standing hangs on them or on lift, which lets the clip
            // begin and end in the same stance.
            const float fright = Through({{0, 0}, {0.14f, 1}, {0.5f, 0.8f}, {1, 0}}, t);
            const float back = Through({{0, 0}, {0.08f, 0}, {0.24f, 1}, {0.66f, 1}, {0.9f, 0}, {1, 0}}, t);
            // Two hops of the foot, timed by the keys of back: it leaves between 0.08 and 0.24 and
            // returns between 0.66 and 0.9. At t = 0.16 the first quotient is 0.5, its sine 1 and
            // the lift the full 7 cm. Clamp01 holds each quotient at 0 or 1 outside its span,
            // where the sine vanishes and the foot stays down. Change the keys of back and these
            // numbers must follow, or the foot slides.
            const float lift =
                0.07f * (std::sin(Pi * Clamp01((t - 0.08f) / 0.16f)) + std::sin(Pi * Clamp01((t - 0.66f) / 0.24f)));
            f.Hips({0, -0.1f * fright, -0.07f * fright - 0.05f * back}, {6 * fright, -10 * fright, 0});
            f.Bend({16 * fright, -6 * fright, 0});
            f.Look({-4 * fright, 14 * fright, 6 * fright});
            f.Jaw(0.8f * fright);
            f.Stand(Side::Left, 0.115f, 0.02f, 9);
            // With back at 1 the foot stands 0.03 + 0.27 = 0.3 m behind, and the hips follow by
            // only 5 cm.
            const Vec3 ankle{0.12f + 0.03f * back, skeleton.sole + lift, -0.03f - 0.27f * back};
            f.Foot(Side::Right, ankle, {lift * 220, 13 + 10 * back, 0});
            for (Side side : Both) {
                const bool near = side == Side::Left;
                f.Shrug(side, 22 * fright, 6 * fright);
                f.Arm(side, Lerp(4, near ? 66 : 52, fright), Lerp(10, 14, fright), Lerp(16, near ? 98 : 112, fright),
                    Lerp(14, 34, fright), {-38 * fright, 0, 0});
                f.Fingers(side, Lerp(0.3f, 0.05f, fright));
            }
        });
    }

    // In custody

    MotionPtr InCuffs() {
        return Record("CuffedIdle", 5, true, [&](Figure &f, float, float t) {
            Standing(f, t, 0.7f, false);
            f.Bend({9 + Wave(t * 2), 0, 0});
            f.Look({20 + 3 * Wave(t, 0.3f), 14 * Wave(t), 0});
            CuffedArms(f);
        });
    }

    MotionPtr LedAway() {
        Gait gait{WalkSpeed, 1.0f, 0.63f, 0.47f};
        gait.width = woman ? 0.06f : 0.085f, gait.turn = 4, gait.tilt = 2.5f, gait.lift = 0.05f, gait.push = 34;
        gait.drop = 0.045f, gait.bounce = 0.022f, gait.lean = 12;
        // One stride makes up the whole clip, so t is the gait's phase as it is. The gait is
        // copied into the lambda, as in Panic.
        return Record("CuffedWalk", gait.cycle, true, [&, gait](Figure &f, float, float t) {
            gait.Pose(f, t);
            f.Look({14, 0, 0});
            // Comes after gait.Pose, so the cuffs have the last word on where the arms are.
            CuffedArms(f);
        });
    }

private:
    /// Turns the head away for a while and back, on top of how it is held.
    void Glance(Figure &f, float t, float yaw) {
        // Nothing happens until 0.3; then the head goes to yaw, swings past the middle to about a
        // third of it on the other side, and is back at 0.88. With yaw 28 that is 28, then -9.8.
        // The sign of yaw picks the side looked at first.
        const float there = Through(
            {{0, 0}, {0.3f, 0}, {0.37f, 1}, {0.58f, 0.9f}, {0.66f, -0.35f}, {0.8f, -0.3f}, {0.88f, 0}}, t, true);
        f.Look({-1 + 1.5f * Wave(t * 2, 0.3f), yaw * there, 0});
    }

    /// Feet apart, chest out.
    void Planted(Figure &f, float t, float apart) {
        const float breath = Wave(t * 2), sway = Wave(t);
        // The hips tilt with the sway and the trunk below leans three times as far against it,
        // which keeps the head above the feet.
        f.Hips({0.006f * sway, -0.0065f, 0.005f}, {-2, 0, 0.3f * sway});
        f.Bend({-1 + 1.2f * breath, 0, -0.9f * sway});
        f.Stand(Side::Left, apart * size, 0.01f, 16);
        f.Stand(Side::Right, apart * size, -0.01f, 16);
    }
};

}

// One Manners serves the whole list, since its clips differ by nothing but the method that makes
// them.
std::vector<MotionPtr> MannerClips(Build build) {
    Manners make(build);
    return {make.AtEase(), make.FoldedArms(), make.OnHip(), make.ReadingPhone(), make.LookingAround(),
        make.PoliceStance(), make.GuardStance(), make.Leaning()};
}

MotionPtr PanicRun(Build build) { return Manners(build).Panic(); }
MotionPtr CallForHelp(Build build) { return Manners(build).Calling(); }
MotionPtr Startled(Build build) { return Manners(build).Startled(); }
MotionPtr CuffedIdle(Build build) { return Manners(build).InCuffs(); }
MotionPtr CuffedWalk(Build build) { return Manners(build).LedAway(); }

}
