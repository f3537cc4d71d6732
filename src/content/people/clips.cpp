/*
 * Builds the animation plan that people of one build share. The motions are written as small
 * functions that pose a figure for a phase t running from 0 to 1, and Record turns each into a
 * named clip with a length, a loop flag and sometimes a limited set of bones. MakePlan then files
 * these clips, with others made elsewhere, as states in five layers, and lists the conditions that
 * lead from state to state. Control reaches a clip through named parameters such as Walking or
 * OtherAnimation. The order in which states are added matters, because the first open way wins.
 */
#include "content/people/clips.h"

#include "content/people/gait.h"
#include "content/people/postures.h"

namespace content {

namespace {

/// What people do of their own accord and at the game's command.
class Choreography : public Postures {
public:
    explicit Choreography(Build build) : Postures(build) {}
    using Postures::Blow;

    using Shared = MotionPtr;

    // Standing and going

    Shared Idle() {
        return Record("Idle", 6, true, [&](Figure &f, float, float t) { Standing(f, t, 1); });
    }

    // The small breath, 0.003 on the hips and 0.8 degrees on the back, is passed on to ReadyHands
    // as well, so that the weapon hands move in time with the chest. The feet are placed apart,
    // left ahead and right behind.
    Shared AimIdle() {
        return Record("AimIdle", 3, true, [&](Figure &f, float, float t) {
            const float breath = Wave(t);
            f.Hips({0, -0.055f + 0.003f * breath, 0.01f}, {2, 0, 0});
            f.Bend({5 + 0.8f * breath, 0, 0});
            f.Look({-3, 0, 0});
            f.Stand(Side::Left, 0.13f, 0.16f, 6);
            f.Stand(Side::Right, 0.14f, -0.14f, 22);
            ReadyHands(f, breath);
        });
    }

    // The clip lasts exactly one cycle of the gait, so the loop joins where the stride repeats.
    // The pose holds the gait by reference, and callers pass temporaries, so it may be used only
    // while this call is running.
    Shared Going(const char *name, const Gait &gait) {
        return Record(name, gait.cycle, true, [&](Figure &f, float, float t) { gait.Pose(f, t); });
    }

    // The base of four other walks: bent, hurried, pocket and aiming start from a copy and replace
    // or scale some fields. A change here therefore reaches them wherever they don't set the field
    // themselves. The first two values are the speed and the length of the cycle in seconds.
    Gait Walk() const {
        Gait gait{WalkSpeed, 1.04f, 0.62f, 0.46f};
        gait.width = woman ? 0.05f : 0.075f;
        gait.turn = woman ? 8 : 6;
        gait.tilt = woman ? 5 : 2.5f;
        gait.lift = 0.06f;
        gait.drop = 0.021f, gait.bounce = 0.022f;
        gait.out = woman ? 10 : 8;
        gait.push = 38;
        return gait;
    }

    // Turn and tilt are scaled instead of set, so the difference between the builds survives: turn
    // becomes 8 * 0.7 = 5.6 for a woman and 6 * 0.7 = 4.2 for a man, tilt 4 and 2. The speed and
    // the cycle are set together; changing one alone alters the length of the stride.
    Gait BentWalk() const { // short steps, eyes on the ground
        Gait gait = Walk();
        gait.speed = BentSpeed, gait.cycle = 0.98f, gait.lift = 0.055f, gait.push = 28, gait.strike = 10;
        gait.drop = 0.04f, gait.bounce = 0.012f, gait.lean = 17, gait.turn *= 0.7f, gait.tilt *= 0.8f;
        gait.swing = 14, gait.swingMiddle = 14, gait.elbow = 34, gait.elbowMore = 6;
        return gait;
    }

    // Turn grows by a fifth, to 9.6 for a woman and 7.2 for a man. Width, tilt, lift and push stay
    // as in Walk.
    Gait HurriedWalk() const {
        Gait gait = Walk();
        gait.speed = HurriedSpeed, gait.cycle = 0.94f, gait.lean = 7, gait.turn *= 1.2f;
        gait.swing = 34, gait.elbow = 40, gait.elbowMore = 20, gait.fist = 0.6f;
        return gait;
    }

    Shared PocketWalk() {
        const Gait gait = Walk();
        // The gait poses the whole figure first and the shoulders and hands follow, so that the
        // pockets have the last word over the swinging arms. The hands must also come after the
        // hips have moved, or they would be left behind by them.
        return Record("PocketWalk", gait.cycle, true, [&, gait](Figure &f, float, float t) {
            gait.Pose(f, t);
            for (Side side : Both) {
                f.Shrug(side, 5);
                HandInPocket(f, side);
            }
        });
    }

    // Turn, tilt and bounce are cut well below those of Walk to keep the upper body steady, and
    // the elbows are bent to 70 while the arms hardly swing. The speed and cycle remain those of
    // Walk.
    Gait AimWalk() const {
        Gait gait = Walk();
        gait.turn = 3, gait.tilt = 1.5f, gait.swing = 5, gait.swingMiddle = 22, gait.elbow = 70, gait.lean = 6;
        gait.drop = 0.065f, gait.bounce = 0.008f;
        return gait;
    }

    Gait Jog() const {
        Gait gait{JogSpeed, 0.7f, 0.33f, 0.4f};
        gait.width = 0.05f, gait.lift = 0.07f, gait.tuck = 0.17f, gait.strike = 8, gait.push = 48;
        gait.drop = 0.075f, gait.bounce = 0.035f, gait.lean = 8, gait.turn = 9, gait.tilt = 3, gait.sway = 0.01f;
        gait.swing = 30, gait.swingMiddle = -4, gait.elbow = 72, gait.elbowMore = 22, gait.out = 12, gait.fist = 0.6f;
        return gait;
    }

    Gait Run() const {
        Gait gait{RunSpeed, 0.62f, 0.26f, 0.33f};
        gait.width = 0.04f, gait.lift = 0.15f, gait.tuck = 0.26f, gait.strike = 2, gait.push = 52;
        gait.drop = 0.095f, gait.bounce = 0.04f, gait.lean = 14, gait.turn = 12, gait.tilt = 3, gait.sway = 0.006f;
        gait.swing = 48, gait.swingMiddle = 0, gait.elbow = 80, gait.elbowMore = 26, gait.out = 14, gait.fist = 0.75f;
        return gait;
    }

    Gait CrouchWalk() const {
        Gait gait{CrouchWalkSpeed, 1.05f, 0.62f, 0.52f};
        gait.width = 0.12f, gait.lift = 0.08f, gait.strike = 6, gait.push = 35, gait.drop = 0.58f, gait.bounce = 0.008f;
        gait.back = 0.22f, gait.lean = 55, gait.turn = 5, gait.tilt = 2, gait.swing = 8, gait.swingMiddle = 34,
        gait.elbow = 55, gait.out = 14;
        return gait;
    }

    Shared CrouchIdle() {
        return Record("CrouchIdle", 4, true, [&](Figure &f, float, float t) {
            const float breath = Wave(t); // sits on his right heel
            // Hips are given as an offset from standing, not as a height, and are multiplied by
            // the size of the figure, as are the feet below. Scaling one without the other would
            // pull the right heel away from the seat on smaller people.
            f.Hips({0, (-0.715f + 0.003f * breath) * size, -0.2f * size}, {14, 0, 0});
            f.Bend({26 + breath, 0, 0});
            f.Look({-34, 0, 0});
            f.Stand(Side::Left, 0.15f * size, 0.2f * size, 10);
            f.Foot(Side::Right, Vec3(0.12f, 0.148f, -0.27f) * size, {68, 0, 0}, {0.25f, -0.3f, 1});
            f.Toes(Side::Right, 62);
            ReadyHands(f, breath);
        });
    }

    Shared Jump() {
        return Record("Jump", 0.8f, false, [&](Figure &f, float, float t) {
            // How far the figure is in the air, from 0 to 1. The first factor rises while t goes
            // from 0.1 to 0.22, the second falls from 0.75 to 0.88. In this clip of 0.8 seconds
            // that means leaving the ground at 0.08 s and being fully down again at about 0.7 s.
            const float air = Smooth((t - 0.1f) / 0.12f) * (1 - Smooth((t - 0.75f) / 0.13f));
            // Knees give twice: 0.12 before the leap and 0.16 on landing. The first and last keys
            // are equal, so the clip ends in the posture it began with. The back and head derive
            // from it: at 0.16 the hips pitch 4 + 9.6 = 13.6 degrees, the back bends 23.2 and the
            // head looks up by 16 to keep facing forward.
            const float squat =
                Through({{0, 0.03f}, {0.08f, 0.12f}, {0.2f, -0.01f}, {0.75f, 0}, {0.86f, 0.16f}, {1, 0.03f}}, t);
            f.Hips({0, -squat + 0.03f * air, 0}, {4 + squat * 60, 0, 0});
            f.Bend({squat * 120 + 4, 0, 0});
            f.Look({-squat * 100, 0, 0});
            for (Side side : Both) {
                const float front = side == Side::Left ? 1 : -1;
                // In the air the legs part: the left foot goes to height 0.32 and 0.06 ahead, the
                // right to 0.20 and 0.22 behind. The pitch below follows the same sign, 24 - 20 =
                // 4 degrees for the left foot and 24 + 20 = 44 for the right.
                const Vec3 ground{0.11f * Sign(side), skeleton.sole, -0.015f},
                    up{0.1f * Sign(side), 0.26f + 0.06f * front, 0.14f * front - 0.08f};
                f.Foot(side, Lerp(ground, up, air), {air * (24 - 20 * front), 6 * Sign(side), 0});
                f.Arm(side,
                    Through({{0, 0}, {0.08f, -35}, {0.25f, 55}, {0.7f, 25}, {0.88f, -10}, {1, 4}}, t) +
                        12 * front * air,
                    12 + 24 * air, 30 + 30 * air, 10);
                f.Fingers(side, 0.4f);
            }
        });
    }

    // What happens to people

    Shared Tasered() {
        return Record("Tasered", 0.5f, true, [&](Figure &f, float, float t) {
            // Two tremors with different whole multiples of t, 7 and 9. They drift against each
            // other and so don't look like one regular shake, yet both come back to their start
            // when the half-second loop ends. A fractional multiple would make the loop jump.
            const float shake = Wave(t * 7), other = Wave(t * 9, 0.3f);
            f.Hips({0.008f * shake, -0.1f + 0.006f * other, -0.02f}, {-6 + shake, 0, 2 * other});
            f.Bend({-8 + 2 * other, 3 * shake, 3 * other});
            f.Look({-24 + 3 * shake, 4 * other, 8});
            f.Jaw(0.8f);
            for (Side side : Both) {
                f.Stand(side, 0.12f, side == Side::Left ? 0.08f : -0.05f, 2, 20);
                f.Shrug(side, 16);
                f.Arm(side, 14 + 3 * shake, 20 + 3 * other, 78 + 4 * shake, 26, {34, 0, 0});
                f.Fingers(side, 0.75f + 0.08f * other, 0.2f, 0.5f);
            }
        });
    }

    Shared Blinded() {
        return Record(
            "Blinded", 1.6f, true,
            [&](Figure &f, float, float t) {
                // The hips stay at rest because this clip is limited to the upper body, and the
                // legs go on with what the body layer plays. The bends of the back and head come
                // before the hands, which are placed relative to the head.
                f.Hips({0, 0, 0}, {0, 0, 0});
                f.Bend({26 + 4 * Wave(t), 7 * Wave(t, 0.2f), 3 * Wave(t, 0.4f)});
                f.Look({20 + 3 * Wave(t * 2), 8 * Wave(t), 0});
                f.Shrug(Side::Left, 8);
                f.Shrug(Side::Right, 8);
                // Forearms over the eyes
                AtHead(f, Side::Right, {0.03f, 0.06f, 0.155f}, {-0.6f, 0.75f, 0.1f}, {-0.75f, -0.6f, 0.2f},
                    {0.6f, -0.35f, 0.7f});
                // The left hand sits 0.04 lower and 0.02 farther from the face than the right,
                // which keeps the two forearms from occupying the same space.
                AtHead(f, Side::Left, {0.055f, 0.02f, 0.175f}, {-0.6f, 0.75f, 0.05f}, {-0.75f, -0.6f, 0.2f},
                    {0.6f, -0.4f, 0.7f});
                for (Side side : Both)
                    f.Fingers(side, 0.2f);
            },
            UpperBody());
    }

    Shared Fire() {
        return Record(
            "Fire", 0.2f, false,
            [&](Figure &f, float, float t) {
                // The kick is 0 at both ends and peaks at a fifth of the clip, 0.04 s after the
                // shot. This suits the additive layer it is used in: at its start and end the clip
                // adds nothing, so it can be blended in and out without a lasting shift of aim.
                const float kick = Through({{0, 0}, {0.2f, 1}, {1, 0}}, t);
                f.Bend({-3.5f * kick, 2.5f * kick, 0});
                f.Look({2 * kick, -2 * kick, 0});
                f.Shrug(Side::Right, 4 * kick, -7 * kick);
            },
            Trunk());
    }

    // Giving up

    Shared Surrender1() {
        return Record("Surrender1", 3, true, [&](Figure &f, float, float t) {
            Standing(f, t, 0.4f, false);
            f.Look({-3, 4 * Wave(t), 0});
            for (Side side : Both) {
                // The hands tremble 0.3 of a wave apart, so that they don't move up and down as
                // one piece. The place of the hand is scaled by size afterwards, while its
                // directions are not, since they carry no length.
                const float shake = 0.006f * Wave(t * 5, side == Side::Left ? 0 : 0.3f);
                const float s = Sign(side);
                f.Shrug(side, 12);
                f.Hand(side, Vec3(0.36f * s, 1.66f + shake, 0.1f) * size, {0.12f * s, 1, 0.08f}, {-s, 0.1f, 0},
                    {0.8f, -0.8f, 0.1f});
                f.Fingers(side, 0.05f);
            }
        });
    }

    Shared Surrender2() {
        return Record("Surrender2", 3, true, [&](Figure &f, float, float t) {
            Standing(f, t, 0.4f, false);
            f.Look({8 + 2 * Wave(t), 0, 0});
            HandsBehindHead(f);
        });
    }

    Shared Surrender3() {
        return Record("Surrender3", 3, true, [&](Figure &f, float, float t) {
            Kneel(f, 0.012f * Wave(t));
            f.Bend({4 + Wave(t), 0, 0});
            f.Look({12 + 2 * Wave(t), 0, 0});
            HandsBehindHead(f);
        });
    }

    Shared Surrender4() {
        return Record("Surrender4", 3.4f, true, [&](Figure &f, float, float t) {
            Prone(f, 0.0f);
            f.Bend({-3 - Wave(t), 0, 0});
            f.Look({-14, 28, 0});
            HandsBehindHead(f, 0.1f);
        });
    }

    Shared Hide() {
        return Record("Hide", 1.5f, true, [&](Figure &f, float, float t) {
            // The slow wave changes the strength of the fast one between 0.6 - 0.4 = 0.2 and 0.6 +
            // 0.4 = 1, so the shivering comes in fits without ever stopping altogether.
            const float shake = Wave(t * 8) * (0.6f + 0.4f * Wave(t));
            f.Hips({0.003f * shake, -0.56f * size, -0.1f}, {14, 0, 0});
            f.Bend({58 + 2 * Wave(t), 0, shake});
            f.Look({30, 0, 0.8f * shake});
            f.Stand(Side::Left, 0.11f, 0.1f, 10, 28);
            f.Stand(Side::Right, 0.12f, -0.04f, 14, 38);
            for (Side side : Both) {
                const float s = Sign(side);
                f.Shrug(side, 18, 10);
                AtHead(f, side, {0.095f * s, 0.2f, 0.02f}, {-0.75f * s, 0.35f, -0.55f}, {0, -0.2f, -1},
                    {0.7f, -0.3f, 0.8f});
                f.Fingers(side, 0.25f);
            }
        });
    }

    // Dances: two beats a second

    Shared Dance1() { // side to side, with elbows
        return Record("Dance1", 2, true, [&](Figure &f, float, float t) {
            const float side = Wave(t), beat = std::abs(Wave(t, 0.25f));
            f.Hips({0.085f * side, -0.035f - 0.035f * beat, 0}, {0, 10 * side, 5 * side});
            f.Bend({4, -14 * side, -9 * side});
            f.Look({-2 + 6 * beat, 6 * side, 4 * side});
            // At most one of the two clamped values is above zero at a time. With side at 0.5 the
            // left foot gets 15 and the right 0, with side at -0.5 the other way round, so the
            // weight passes from leg to leg.
            f.Stand(Side::Left, 0.15f, 0, 14, 30 * Clamp01(side));
            f.Stand(Side::Right, 0.15f, 0, 14, 30 * Clamp01(-side));
            for (Side one : Both) {
                const float s = Sign(one), up = Wave(t * 2, one == Side::Left ? 0 : 0.5f);
                f.Arm(one, 28 + 16 * up, 24 + 8 * side * s, 92 + 14 * up, 10);
                f.Fingers(one, 0.7f);
            }
        });
    }

    Shared Dance2() { // the twist
        return Record("Dance2", 1, true, [&](Figure &f, float, float t) {
            const float twist = Wave(t);
            f.Hips({0, -0.09f - 0.012f * Wave(t * 2), 0}, {-4, 24 * twist, 0});
            // Turns against the hips. At the end of the twist the hips give 24 degrees, the back
            // -42 and the head 14; added up the spine this leaves the chest at -18 and the face at
            // -4, so the face stays almost forward.
            f.Bend({8, -42 * twist, 0});
            f.Look({-4, 14 * twist, 0});
            for (Side side : Both) {
                const float s = Sign(side);
                f.Foot(side, {0.12f * s, skeleton.sole + 0.035f, 0}, {18, 26 * twist + 8 * s, 0});
                f.Toes(side, 18);
                f.Arm(side, 34 + 26 * twist * s, 24, 88, 0);
                f.Fingers(side, 0.65f);
            }
        });
    }

    Shared Dance3() { // the machine: poses with stops between
        return Record("Dance3", 4, true, [&](Figure &f, float, float t) {
            // Steps through the values, holding each for 72 percent of its step and moving to the
            // next during the following 22 percent. With eight values in four seconds a step lasts
            // half a second: 0.36 s of standing and 0.11 s of motion. Every list in this dance has
            // eight values, which keeps the joints in step; an empty list would divide by zero.
            auto stops = [&](std::initializer_list<float> values) {
                const int count = static_cast<int>(values.size());
                const float at = t * count;
                // The remainder matters at both ends of the list. At t = 1 the position is 8 and
                // becomes 0, and after the last value the next one is the first, so the loop
                // closes. At t = 0.1 the position is 0.8, so the move from the first value to the
                // second is a little over a third through, before smoothing.
                const int i = static_cast<int>(at) % count;
                return Lerp(
                    values.begin()[i], values.begin()[(i + 1) % count], Smooth((at - std::floor(at) - 0.72f) / 0.22f));
            };
            const float turn = stops({-28, 0, 28, 28, 0, -28, 10, -10});
            f.Hips({0, -0.03f, 0}, {0, turn * 0.2f, 0});
            f.Bend({stops({0, 22, 0, 0, 0, 14, 0, 0}), turn, 0});
            f.Look({stops({0, 10, 0, -12, 0, 0, 8, 0}), -turn * 0.6f, stops({0, 0, 14, 0, 0, -14, 0, 0})});
            f.Stand(Side::Left, 0.14f, 0, 6);
            f.Stand(Side::Right, 0.14f, 0, 6);
            f.Arm(Side::Left, stops({0, 0, 60, 60, 0, 0, 40, 0}), stops({78, 78, 20, 20, 78, 78, 10, 78}), 90,
                stops({-90, 90, 0, 0, 90, -90, 0, -90}));
            f.Arm(Side::Right, stops({60, 20, 0, 0, 60, 60, 0, 0}), stops({15, 15, 78, 78, 10, 15, 78, 78}), 90,
                stops({0, 0, 90, -90, 0, 0, -90, 90}));
            for (Side side : Both)
                f.Fingers(side, 0);
        });
    }

    Shared Dance4() { // hands up and hop
        return Record("Dance4", 1, true, [&](Figure &f, float, float t) {
            // The positive half of the wave is the hop and the negative half the landing, so the
            // two are never above zero together, and there are two hops in the one-second loop.
            const float hop = std::max(0.0f, Wave(t * 2)), land = std::max(0.0f, -Wave(t * 2));
            const float rise = 0.1f * hop, side = Wave(t);
            f.Hips({0.02f * side, rise - 0.05f - 0.05f * land, 0}, {0, 0, 2 * side});
            f.Bend({-2 + 8 * land, 0, -3 * side});
            f.Look({-12 + 14 * land, 0, 4 * side});
            f.Jaw(0.5f);
            for (Side one : Both) {
                const float s = Sign(one);
                // At the top the feet are 0.095 + 0.03 = 0.125 up while the hips have risen by
                // 0.1, so the knees bend slightly in the air. With hop at 0 both additions vanish
                // and the feet are back on the floor.
                f.Foot(one, {0.11f * s, skeleton.sole + rise * 0.95f + 0.03f * hop, -0.015f}, {30 * hop, 8 * s, 0});
                f.Shrug(one, 20);
                f.Hand(one,
                    Vec3((0.3f + 0.05f * Wave(t * 2, 0.2f)) * s + 0.09f * side, 1.86f + rise - 0.08f * land, 0.12f) *
                        size,
                    {0.1f * s + 0.25f * side, 1, 0.1f}, {-s, 0, -0.2f}, {1, -0.4f, 0.2f});
                f.Fingers(one, 0.1f);
            }
        });
    }

    Shared Dance5() { // low and loose, arms crossing
        return Record("Dance5", 2, true, [&](Figure &f, float, float t) {
            // The beat dips four times in the two-second loop, beginning at 0. The cross value
            // runs from 0 to 1 and moves each hand sideways from 0.36 on its own side to 0.36 -
            // 0.44 = -0.08, just past the middle of the chest.
            const float beat = 0.5f - 0.5f * std::cos(t * 8 * Pi), side = Wave(t),
                        cross = 0.5f + 0.5f * Wave(t * 2, 0.1f);
            f.Hips({0.05f * side, -0.1f - 0.07f * beat, -0.03f}, {8, 8 * side, 3 * side});
            f.Bend({16 + 10 * beat, -14 * side, 8 * side});
            f.Look({-14 + 8 * beat, 10 * side, -6 * side});
            f.Stand(Side::Left, 0.2f, 0.06f, 20);
            f.Stand(Side::Right, 0.2f, -0.05f, 24);
            for (Side one : Both) {
                // The hands are kept 0.08 apart in height, so one forearm passes above the other
                // when they cross. Their places are given in the frame of the upper chest, so the
                // hips and back have to be posed first.
                const float s = Sign(one), high = one == Side::Left ? 0.06f : -0.02f;
                f.Hand(one,
                    f.In(bone::UpperChest,
                        Vec3((0.36f - 0.44f * cross) * s, -0.06f + high + 0.08f * beat, 0.3f + 0.06f * cross) * size),
                    {-0.5f * s, 0.25f, 0.8f}, {0.2f * s, 1, 0}, {1, -0.5f, 0.1f});
                f.Fingers(one, 0.55f, 0.1f, 0.1f);
            }
        });
    }

    Shared Dance6() { // a finger to the lamps, then to the floor
        return Record("Dance6", 2, true, [&](Figure &f, float, float t) {
            // Equal neighbouring keys are the pauses at the lamps and at the floor; the rest is
            // the swing between. The curve wraps, so after the key at 0.92 it returns to the first
            // one by the end of the loop. Halving and shifting turns its -1 to 1 into 0 to 1.
            const float up = 0.5f + 0.5f * Through({{0, 1}, {0.14f, 1}, {0.3f, -1}, {0.42f, -1}, {0.5f, 1}, {0.64f, 1},
                                                       {0.8f, -1}, {0.92f, -1}},
                                               t, true),
                        beat = std::abs(Wave(t * 2));
            f.Hips({-0.07f + 0.13f * up, -0.04f - 0.03f * beat, 0}, {0, 12 - 24 * up, 8 * up - 4});
            f.Bend({10 - 12 * up, 20 - 30 * up, -10 * up + 4});
            f.Look({8 - 20 * up, -20 + 45 * up, 0});
            f.Stand(Side::Left, 0.19f, 0, 12, 34 * up);
            f.Stand(Side::Right, 0.19f, 0, 18, 34 * (1 - up));
            const Vec3 high = Vec3(0.52f, 1.82f, 0.1f) * size, low = Vec3(-0.26f, 0.93f, 0.24f) * size;
            Vec3 hand = Lerp(low, high, up);
            // A straight line from low to high would lead the hand close past the chest. The sine
            // is 0 at both ends and 1 in the middle, so halfway the hand is carried 0.24 farther
            // forward and the two pointing poses stay as they are.
            hand.z += 0.24f * std::sin(up * Pi);
            // Pointing the hand along the line from the shoulder to the hand keeps it in line with
            // the arm. It uses the shoulder as already moved by the hips and back, so this has to
            // come after them.
            f.Hand(Side::Right, hand, hand - f.At(bone::RightUpperArm).position,
                Lerp(Vec3(0, 0.3f, 1), Vec3(-1, 0.5f, 0), up), {1, -0.4f, -0.2f});
            f.Fingers(Side::Right, 0.95f, 0.6f, 0);
            HandOnHip(f, Side::Left);
        });
    }

    Shared Dance7() { // stiff arms past the hips, this way and that
        return Record("Dance7", 1, true, [&](Figure &f, float, float t) {
            const float arms = Wave(t), hips = -Wave(t, 0.04f);
            f.Hips({0.095f * hips, -0.045f, 0}, {0, 0, 7 * hips});
            f.Bend({4, 0, -10 * hips});
            f.Look({0, 0, 3 * hips});
            f.Stand(Side::Left, 0.13f, 0, 6);
            f.Stand(Side::Right, 0.13f, 0, 6);
            const bool front = Wave(t, 0.25f) > 0;
            const float depth = 18 * Wave(t, 0.25f);
            for (Side side : Both) {
                // The sign makes both arms swing to the same side: at the full wave one stands at
                // 8 + 40 = 48 degrees and the other at 8 - 40 = -32. The depth has opposite signs
                // for the two, so when one arm passes in front of the body the other passes behind
                // it.
                f.Arm(side, side == Side::Left ? depth + 4 : -depth + 4, 8 + 40 * arms * Sign(side), 6, front ? 6 : 0);
                f.Fingers(side, 0.95f);
            }
        });
    }

    Shared Dance8() { // low kicks with folded arms
        return Record("Dance8", 1, true, [&](Figure &f, float, float t) {
            // Highest when t is a quarter and three quarters, which is where the left and the
            // right kick reach their peaks, so the body rises with both kicks.
            const float hop = std::abs(Wave(t));
            f.Hips({0, (-0.44f + 0.07f * hop) * size, -0.08f}, {0, 5 * Wave(t), 0});
            f.Bend({10, 0, 3 * Wave(t)});
            f.Look({-10, 0, 0});
            for (Side side : Both) {
                // Negative halves are cut off, so a leg waits under the body while the other
                // kicks, half a loop apart. The factor 1.3 carries the wave past 1, which holds
                // the leg stretched for a moment instead of touching the end and turning back at
                // once.
                const float s = Sign(side),
                            kick = Smooth(std::max(0.0f, Wave(t, side == Side::Left ? 0 : 0.5f)) * 1.3f);
                const Vec3 under{0.1f * s, skeleton.sole + 0.05f, -0.02f},
                    out{0.17f * s, skeleton.sole + 0.1f, 0.56f * size};
                f.Foot(
                    side, Lerp(under, out, kick), {Lerp(30, -35, kick), 20 * s * (1 - kick), 0}, {0.45f * s, 0.5f, 1});
                // Each wrist lies across the middle on the opposite side. The left is 0.05 lower
                // and 0.04 nearer to the chest than the right, so the right forearm lies over it.
                const Vec3 wrist = f.In(bone::UpperChest,
                    Vec3(-0.1f * s, side == Side::Left ? -0.03f : 0.02f, side == Side::Left ? 0.25f : 0.29f) * size);
                f.Hand(side, wrist, f.Along(bone::UpperChest, {-s, 0, -0.25f}), f.Along(bone::UpperChest, {0, 1, 0}),
                    {1, -0.2f, 0.6f});
                f.Fingers(side, 0.3f);
            }
        });
    }

    // With others, and alone

    Shared Singing() {
        return Record("Singing", 4, true, [&](Figure &f, float, float t) {
            Standing(f, t, 1.2f, false);
            f.Bend({-2 + 4 * Wave(t * 2), 6 * Wave(t), 3 * Wave(t * 2, 0.2f)});
            f.Look({-8 + 6 * Wave(t * 2, 0.1f), 8 * Wave(t), 4 * Wave(t * 2)});
            // The mouth opens at uneven intervals to avoid a mechanical look. The curve wraps from
            // the last key, 0.1 at 0.94, to the first, 0.2 at 0, so the jaw doesn't snap when the
            // loop restarts.
            f.Jaw(Through({{0, 0.2f}, {0.08f, 0.9f}, {0.2f, 0.3f}, {0.27f, 0.8f}, {0.4f, 0.1f}, {0.5f, 1},
                              {0.68f, 0.8f}, {0.75f, 0.2f}, {0.84f, 0.7f}, {0.94f, 0.1f}},
                t, true));
            AtHead(f, Side::Left, {-0.055f, -0.055f, 0.17f}, {0.9f, -0.15f, 0.25f}, {0.3f, 0.85f, -0.45f},
                {0.8f, -1, 0.3f});
            f.Fingers(Side::Left, 0.8f, 0.5f);
            const float reach =
                0.5f + 0.5f * Through({{0, -1}, {0.25f, 0.4f}, {0.5f, 1}, {0.72f, 0.8f}, {0.9f, -0.8f}}, t, true);
            f.Hand(Side::Right, Vec3(0.3f + 0.2f * reach, 1.08f + 0.4f * reach, 0.3f) * size,
                {0.4f, 0.1f + 0.7f * reach, 0.6f}, {0.5f, 0.3f, -0.8f}, {0.8f, -1, -0.3f});
            f.Fingers(Side::Right, 0.15f);
        });
    }

    // The kind must be 1, 2 or 3, as it picks the name from the table without a check. The pose
    // takes it by value. Standing and Speak run first and the branches then set the head and hands
    // on top.
    Shared Talking(int kind) {
        static constexpr const char *Names[] = {"Talking1", "Talking2", "Talking3"};
        return Record(Names[kind - 1], kind == 2 ? 5.0f : 4.0f, true, [&, kind](Figure &f, float, float t) {
            Standing(f, t, 1, false);
            Speak(f, t);
            if (kind == 1) { // both hands tell the size of it
                f.Look({2 + 3 * Wave(t * 2), 5 * Wave(t), 3 * Wave(t * 3)});
                for (Side side : Both) {
                    // How far apart the hands are. At 0 each is 0.14 from the middle, at 1 it is
                    // 0.27, so the gap grows from 0.28 to 0.54 before scaling by size, and the
                    // hands rise by 0.07.
                    const float s = Sign(side), wide = Through({{0, 0}, {0.12f, 0.7f}, {0.3f, 0.3f}, {0.45f, 1},
                                                                   {0.65f, 0.9f}, {0.8f, 0.1f}},
                                                    t, true);
                    f.Hand(side, Vec3((0.14f + 0.13f * wide) * s, 1.1f + 0.07f * wide, 0.3f) * size,
                        {-0.15f * s, 0.25f, 1}, {0.5f * s, 1, 0}, {0.7f, -1, -0.3f});
                    f.Fingers(side, 0.25f);
                }
            } else if (kind == 2) { // one hand counts the reasons, the other rests on the hip
                f.Look({4 * Wave(t * 2), 9 * Wave(t), 2});
                const float beat =
                    Through({{0, 0}, {0.1f, 1}, {0.2f, 0}, {0.3f, 1}, {0.42f, 0}, {0.55f, 1}, {0.7f, 0.2f}}, t, true);
                f.Hand(Side::Right, Vec3(0.2f, 1.18f + 0.1f * beat, 0.3f - 0.03f * beat) * size, {-0.25f, 0.75f, 0.6f},
                    {-0.2f, 0.5f, -0.8f}, {0.7f, -1, -0.2f});
                f.Fingers(Side::Right, 0.85f, 0.5f, 0);
                HandOnHip(f, Side::Left);
            } else { // listens with folded arms, nods, shrugs
                // Nothing happens until 0.55 of the loop, then the arms open by 0.66 and fold
                // again by 0.88. The same value fades the nodding out and blends both the place
                // and the directions of the hands, so the arms arrive at each pose as a whole.
                const float shrug = Through({{0, 0}, {0.55f, 0}, {0.66f, 1}, {0.76f, 0.9f}, {0.88f, 0}}, t, true);
                f.Look({4 + 5 * Wave(t * 4) * (1 - shrug), 4 * Wave(t), 8 * shrug});
                for (Side side : Both) {
                    const float s = Sign(side);
                    f.Shrug(side, 14 * shrug);
                    const Vec3 folded = FoldedWrist(f, side), open = Vec3(0.36f * s, 1.12f, 0.24f) * size;
                    f.Hand(side, Lerp(folded, open, shrug),
                        Lerp(Vec3(-s, 0.12f, -0.2f), Vec3(0.6f * s, 0.2f, 0.8f), shrug),
                        Lerp(Vec3(0, 1, 0.2f), Vec3(0.9f * s, 0.3f, -0.5f), shrug), {0.9f, -0.7f, 0.2f});
                    f.Fingers(side, 0.3f * (1 - shrug) + 0.1f);
                }
            }
        });
    }

    Shared PhoneTalking() {
        return Record("PhoneTalking", 6, true, [&](Figure &f, float, float t) {
            Standing(f, t, 1.3f, false);
            Speak(f, t);
            f.Look({3 + 3 * Wave(t * 2), 12 * Wave(t), -9});
            AtHead(
                f, Side::Left, {-0.112f, -0.03f, 0.055f}, {0.12f, 0.97f, -0.2f}, {-0.1f, -0.2f, -1}, {0.7f, -1, 0.35f});
            f.Fingers(Side::Left, 0.42f, 0.3f);
            // The argument runs from -0.4 to 1.4, beyond both ends of the smoothing. The free hand
            // therefore rests at the side for a while and stays up for a while, instead of
            // swinging without a pause.
            const float talk = Smooth(0.5f + Wave(t) * 0.9f);
            f.Hand(Side::Right,
                Lerp(Vec3(0.27f, 0.84f, 0.02f), Vec3(0.27f, 1.1f + 0.04f * Wave(t * 4), 0.28f), talk) * size,
                Lerp(Vec3(0.1f, -1, 0.1f), Vec3(0.15f, 0.35f, 1), talk),
                Lerp(Vec3(-0.2f, 0, 1), Vec3(0.8f, 0.6f, 0), talk), {0.6f, -0.6f, -0.8f});
            f.Fingers(Side::Right, 0.25f);
        });
    }

    // On the ground

    Shared Sit(int kind) {
        // The kind must be from 1 to 4, since it indexes this table unchecked; in the switch below
        // 4 is handled by the default.
        static constexpr const char *Names[] = {"Sit1", "Sit2", "Sit3", "Sit4"};
        return Record(Names[kind - 1], 5, true, [&, kind](Figure &f, float, float t) {
            // The hips are moved by an offset from their standing height, so a wanted height has
            // the standing one subtracted. At size 1, with hips that stand at 0.95, low is 0.13
            // and the offset is 0.13 - 0.95 = -0.82.
            const float breath = Wave(t), hips = skeleton.standing[bone::Hips].position.y, low = 0.13f * size;
            const auto ankle = [&](float x, float y, float z) { return Vec3(x, y, z) * size; };
            // A common gaze for the upright seats. The leaning one and the one with a raised knee
            // replace it in their own cases.
            f.Look({breath, 7 * Wave(t, 0.3f), 0});
            switch (kind) {
            case 1: // cross-legged
                f.Hips({0, low - hips, -0.08f}, {-4, 0, 0});
                f.Bend({14 + 1.5f * breath, 0, 0});
                for (Side side : Both) {
                    const float s = Sign(side);
                    // Each foot goes to the other side. The left one is 0.1 farther forward and a
                    // little higher than the right, so the shins cross without meeting.
                    f.Foot(side,
                        ankle(-0.1f * s, side == Side::Left ? 0.075f : 0.06f, side == Side::Left ? 0.26f : 0.16f),
                        {20, -62 * s, 62 * s}, {1.3f * s, 0.35f, 0.5f});
                    // The hand is placed in the frame of the lower leg, so the foot has to be set
                    // first; otherwise the hand would go to where the shin was before the legs
                    // were folded.
                    f.Hand(side, f.In(bones::LowerLeg(side), Vec3(-0.02f * s, 0.075f, 0.0f)),
                        {0.25f * s, -0.45f, 0.85f}, {-s, 0.3f, 0.2f}, {1, -0.4f, -0.5f});
                    f.Fingers(side, 0.3f);
                }
                break;
            case 2: // legs out, leaning back
                f.Hips({0, low - hips, 0}, {-20, 0, 0});
                f.Bend({-4 + 1.5f * breath, 0, 0});
                f.Look({20 + breath, 8 * Wave(t, 0.3f), 0});
                for (Side side : Both) {
                    const float s = Sign(side);
                    f.Foot(side, ankle(side == Side::Left ? -0.03f : 0.09f, side == Side::Left ? 0.16f : 0.06f, 0.8f),
                        {-62, 12 * s, 0}, {0, 1, 0.2f});
                    f.Hand(side, Vec3(0.24f * s, 0.045f, -0.43f) * size, {0.5f * s, -0.1f, -0.9f},
                        {0.9f * s, 0.1f, 0.5f}, {0.5f, 0, -1});
                    f.Fingers(side, 0.05f);
                }
                break;
            case 3: // on the heels
                f.Hips({0, 0.335f * size - hips, -0.06f}, {-2, 0, 0});
                f.Bend({5 + 1.2f * breath, 0, 0});
                for (Side side : Both) {
                    const float s = Sign(side);
                    f.Foot(side, ankle(0.085f * s, 0.075f, -0.13f), {166, 0, 0}, {0.12f * s, -0.5f, 1});
                    // Rests on the thigh, and so again depends on the leg being placed beforehand.
                    // The offset is scaled by size to stay on the same part of a shorter thigh.
                    f.Hand(side, f.In(bones::UpperLeg(side), Vec3(0.01f * s, -0.24f, 0.105f) * size),
                        {-0.25f * s, -0.2f, 0.95f}, {-s, 0.1f, -0.2f}, {1, -0.5f, -0.8f});
                    f.Fingers(side, 0.15f);
                }
                break;
            default: // one knee up, an arm on it
                f.Hips({0, low - hips, -0.06f}, {-12, 6, 0});
                f.Bend({20 + 1.5f * breath, -6, 0});
                f.Look({-4 + breath, 10 * Wave(t, 0.3f), 0});
                f.Foot(Side::Right, ankle(0.12f, 0.085f, 0.33f), {0, 8, 0}, {0.1f, 1, 0.2f});
                f.Foot(Side::Left, ankle(0.02f, 0.065f, 0.27f), {20, 60, -62}, {-1.3f, 0.3f, 0.5f});
                f.Hand(Side::Right, f.In(bone::RightLowerLeg, {0.0f, 0.09f, 0.1f}), {-0.35f, -0.55f, 0.75f},
                    {-0.9f, 0.2f, -0.2f}, {1, -0.1f, 0});
                f.Hand(Side::Left, Vec3(-0.3f, 0.045f, -0.24f) * size, {-0.7f, -0.1f, -0.6f}, {-0.6f, 0.1f, 0.8f},
                    {0.6f, 0, -1});
                f.Fingers(Side::Right, 0.35f);
                f.Fingers(Side::Left, 0.05f);
                break;
            }
        });
    }

    Shared Lay1() { // on the back, propped on the elbows
        return Record("Lay1", 5, true, [&](Figure &f, float, float t) {
            const float breath = Wave(t);
            Supine(f, -0.16f, -58);
            f.Bend({14 + breath, 0, 0});
            f.Look({26 + breath, 10 * Wave(t, 0.2f), 0});
            f.Foot(Side::Left, Vec3(-0.12f, 0.085f, 0.42f) * size, {0, -4, 0}, {0, 1, 0.1f});
            f.Foot(Side::Right, Vec3(0.1f, 0.06f, 0.68f) * size, {-60, 14, 0}, {0, 1, 0.2f});
            for (Side side : Both) {
                const float s = Sign(side);
                f.Hand(side, Vec3(0.16f * s, 0.05f, -0.3f) * size, {-0.3f * s, -0.05f, 1}, {-s, 0.1f, -0.3f},
                    {0.3f, -1, -1});
                f.Fingers(side, 0.2f);
            }
        });
    }

    Shared Lay2() { // on the belly, chin up, feet in the air
        return Record("Lay2", 4, true, [&](Figure &f, float, float t) {
            Prone(f, 0.02f);
            f.Bend({-42 + Wave(t), 0, 0});
            f.Look({-32 + 2 * Wave(t), 5 * Wave(t, 0.3f), 0});
            for (Side side : Both) {
                const float s = Sign(side), kick = Wave(t * 2, side == Side::Left ? 0 : 0.4f);
                // Read before the foot is set, while the leg still lies as Prone left it. The foot
                // is then placed relative to this knee. Its z is divided by size because the whole
                // vector is multiplied by size again: with size 0.9 and the knee at -0.45, -0.5 -
                // 0.24 = -0.74 gives -0.666, which is 0.216 behind the knee.
                const Vec3 knee = f.At(bones::LowerLeg(side)).position;
                f.Foot(side, Vec3(0.1f * s, 0.36f + 0.05f * kick, knee.z / size - 0.24f + 0.08f * kick) * size,
                    {225 + 20 * kick, 0, 0}, {0.1f * s, -1, -0.3f});
                // The hands follow the head, in place and in direction, so they hold the chin
                // while it sways. This works only because the back and head were posed above.
                f.Hand(side, f.In(bone::Head, Vec3(0.055f * s, -0.035f, 0.1f) * size),
                    f.Along(bone::Head, {0.3f * s, 0.85f, -0.3f}), f.Along(bone::Head, {-0.3f * s, 0.2f, -0.8f}),
                    {0.8f, -1, 0.9f});
                f.Fingers(side, 0.45f);
            }
        });
    }

    Shared Lay3() { // on the back, hands under the head
        return Record("Lay3", 5, true, [&](Figure &f, float, float t) {
            Supine(f, -0.2f, -88);
            f.Bend({2 + 1.2f * Wave(t), 0, 0});
            f.Look({10, 6 * Wave(t, 0.3f), 0});
            f.Foot(Side::Left, Vec3(-0.02f, 0.17f, 0.7f) * size, {-68, -8, 0}, {0, 1, 0.2f});
            f.Foot(Side::Right, Vec3(0.06f, 0.06f, 0.7f) * size, {-66, 14, 0}, {0, 1, 0.2f});
            HandsBehindHead(f, 0.5f);
        });
    }

    Shared Sleep() { // curled up on the right side
        return Record("Sleep", 5, true, [&](Figure &f, float, float t) {
            const float breath = Wave(t);
            // Lies along z with the head behind, looks to the left.
            f.Hips({0, 0.185f * size - skeleton.standing[bone::Hips].position.y, -0.15f}, Zero);
            // Turns the whole body at once. The places of feet and hands below are taken in the
            // frames of the hips and head, so they turn along; placed before this they would stay
            // where an upright body has them.
            f.Tilt(LookRotation({-1, 0.05f, 0}, {0, 0, -1}));
            f.Bend({20 + 2 * breath, 0, 0});
            f.Look({16, 0, 6});
            for (Side side : Both) {
                // He lies on his right side, so the left limbs are the upper ones. They get other
                // offsets than the lower limbs, which keeps the legs and hands from lying inside
                // each other.
                const bool upper = side == Side::Left;
                const Vec3 ankle = f.In(
                    bone::Hips, Vec3(upper ? -0.06f : 0.09f, upper ? -0.5f : -0.62f, upper ? 0.06f : -0.1f) * size);
                f.Ankle(
                    side, ankle, f.At(bone::Hips).rotation * FromAngles(52, 0, 0), f.Along(bone::Hips, {0, 0.3f, 1}));
                f.Hand(side,
                    f.In(bone::Head, Vec3(upper ? 0.03f : 0.1f, upper ? -0.1f : -0.02f, upper ? 0.24f : 0.12f) * size),
                    f.Along(bone::Head, upper ? Vec3(0.2f, 0.9f, 0.3f) : Vec3(0, 0.9f, -0.3f)),
                    f.Along(bone::Head, upper ? Vec3(0, 0.2f, -1) : Vec3(0, 0, 1)), {0.3f, -1, 0.8f});
                f.Fingers(side, 0.35f);
            }
        });
    }

    /// Hands closed round a weapon; where they are is told by its handles.
    Shared Grip(bool twoHanded) {
        // The pose ignores time, so the clip is a held posture and its length has no effect on how
        // it looks. It is limited to the finger bones and leaves the arms to other clips.
        return Record(
            twoHanded ? "GripLong" : "GripShort", 1, true,
            [&](Figure &f, float, float) {
                f.Fingers(Side::Right, 0.62f, 0.75f, 0.34f);
                f.Fingers(Side::Left, twoHanded ? 0.5f : 0.66f, 0.55f);
            },
            FingerBones());
    }
};

using Test = AnimatorPlan::Condition::Test;

std::shared_ptr<const AnimatorPlan> MakePlan(Build build) {
    Choreography make(build);
    auto plan = std::make_shared<AnimatorPlan>();
    // The names must match those used in the conditions below and by whoever sets them. The values
    // are the starting ones: Idle is on, so a new person has an open way to standing, and Pace is
    // 1. The triggers of the sudden clips are added further down.
    plan->parameters = {{"Idle", 1}, {"Walking", 0}, {"Jogging", 0}, {"Running", 0}, {"Crouching", 0}, {"Aiming", 0},
        {"Blinded", 0}, {"Tasered", 0}, {"OtherAnimation", 0}, {"Gender", 0}, {"Weapon", 0}, {"HitNo", 0}, {"Hit", 0},
        {"Fire", 0}, {"Jump", 0}, {"Pace", 1}, {"Seat", 0}, {"Grips", 0}, {"Manner", 0}, {"Task", 0}, {"Afraid", 0},
        {"Cuffed", 0}, {"HitFrom", 0}, {"Gait", 0}};
    enum { Body, Leaps, Hands, Arms, Blows, LayerCount };
    // The layers are all created before references to them are taken. Resizing later could move
    // them and leave body, hands, arms and blows pointing at freed memory.
    plan->layers.resize(LayerCount);

    // The whole body. Of the ways from any state the first that is open counts.
    AnimatorPlan::Layer &body = plan->layers[Body];
    body.name = "Body";
    // Adds a state to the body layer and, if there are conditions, a way into it from any state.
    // The order of calls is therefore the order of precedence. Without conditions no such way is
    // made, which lets Idle exist from the beginning while its own way is added much later.
    auto state = [&](const char *name, std::shared_ptr<const Clip> clip, std::vector<AnimatorPlan::Condition> when,
                     float fade, bool feet = false) {
        AnimatorPlan::State &made = plan->AddState(Body, name, std::move(clip));
        if (feet) made.speedParameter = "Pace";
        if (!when.empty()) body.anyState.push_back({name, std::move(when), fade});
    };
    state("Idle", make.Idle(), {}, 0);
    // Comes first among the ways from any state, so a shock wins over sitting, surrendering and
    // walking alike.
    state("Tasered", make.Tasered(), {{"Tasered"}}, 0.08f);
    // One state for each clip; the parameter counts them from 1.
    const auto choice = [&](const char *parameter, const std::vector<MotionPtr> &clips, float fade,
                            const std::vector<AnimatorPlan::Condition> &also = {}) {
        // Index 2, for example, becomes the state for the value 3, and 0 matches no clip. The
        // extra conditions are appended to each clip, so all of them must hold together with the
        // number.
        for (std::size_t i = 0; i < clips.size(); i++) {
            std::vector<AnimatorPlan::Condition> when = {{parameter, Test::Equals, static_cast<float>(i + 1)}};
            when.insert(when.end(), also.begin(), also.end());
            state(clips[i]->name.c_str(), clips[i], std::move(when), fade);
        }
    };
    // Seats come before tasks: with both parameters set the person sits. Both also precede the
    // game's other animations and all movement.
    choice("Seat", SeatClips(build), 0.2f);
    choice("Task", TaskClips(build), 0.3f);
    // The place in this list is the code the game uses, so the order must not change. Counting
    // from 2, Surrender1 is 2, Hide 6, Dance1 7, Singing 15, Sit1 20 and Sleep 27. An entry put in
    // the middle would shift all codes after it; a new one belongs at the end.
    const std::pair<const char *, std::shared_ptr<const Clip>> others[] = {{"Surrender1", make.Surrender1()},
        {"Surrender2", make.Surrender2()}, {"Surrender3", make.Surrender3()}, {"Surrender4", make.Surrender4()},
        {"Hide", make.Hide()}, {"Dance1", make.Dance1()}, {"Dance2", make.Dance2()}, {"Dance3", make.Dance3()},
        {"Dance4", make.Dance4()}, {"Dance5", make.Dance5()}, {"Dance6", make.Dance6()}, {"Dance7", make.Dance7()},
        {"Dance8", make.Dance8()}, {"Singing", make.Singing()}, {"Talking1", make.Talking(1)},
        {"Talking2", make.Talking(2)}, {"Talking3", make.Talking(3)}, {"PhoneTalking", make.PhoneTalking()},
        {"Sit1", make.Sit(1)}, {"Sit2", make.Sit(2)}, {"Sit3", make.Sit(3)}, {"Sit4", make.Sit(4)},
        {"Lay1", make.Lay1()}, {"Lay2", make.Lay2()}, {"Lay3", make.Lay3()}, {"Sleep", make.Sleep()}};
    float number = 2; // the game's codes: 0 is none, 1 concerns the held weapon only
    for (auto &[name, clip] : others)
        state(name, clip, {{"OtherAnimation", Test::Equals, number++}}, 0.35f);

    // For crouching and aiming, 0 asks for off, 1 for on, and a negative number leaves the matter
    // open by adding no condition.
    auto going = [&](const char *name, std::shared_ptr<const Clip> clip, const char *movement, int crouching,
                     int aiming) {
        std::vector<AnimatorPlan::Condition> when = {{movement}};
        if (crouching >= 0) when.push_back({"Crouching", crouching ? Test::On : Test::Off});
        if (aiming >= 0) when.push_back({"Aiming", aiming ? Test::On : Test::Off});
        const bool still = std::string_view(movement) == "Idle";
        // Idle was already added as the first state, so here it gets only its way in, with a
        // slightly longer fade, and the clip passed for it is not used. Another call to state
        // would make a second state of the same name.
        if (body.states.front().name != name)
            state(name, std::move(clip), std::move(when), 0.2f, !still);
        else
            body.anyState.push_back({name, std::move(when), 0.25f});
    };
    const std::vector<AnimatorPlan::Condition> atRest = {
        {"Idle"}, {"Crouching", Test::Off}, {"Aiming", Test::Off}, {"Weapon", Test::Less, 1}};
    // The special cases stand ahead of plain movement, since they ask for more and the plain ways
    // would also be open. Cuffs have clips for standing and walking only: a cuffed person who jogs
    // gets the ordinary jog.
    state("CuffedIdle", CuffedIdle(build), {{"Cuffed"}, {"Idle"}}, 0.25f);
    state("CuffedWalk", CuffedWalk(build), {{"Cuffed"}, {"Walking"}}, 0.2f, true);
    state("PanicRun", PanicRun(build), {{"Afraid"}, {"Running"}, {"Weapon", Test::Less, 1}}, 0.2f, true);
    // A frightened person at rest also meets the conditions for Manner and for Idle, so this way
    // must be added before both.
    std::vector<AnimatorPlan::Condition> helpless = atRest;
    helpless.push_back({"Afraid"});
    state("CallForHelp", CallForHelp(build), helpless, 0.3f);
    choice("Manner", MannerClips(build), 0.6f, atRest);
    going("Idle", nullptr, "Idle", 0, 0);
    going("AimIdle", make.AimIdle(), "Idle", 0, 1);
    going("CrouchIdle", make.CrouchIdle(), "Idle", 1, -1);
    const std::pair<Stride, MotionPtr> strides[] = {{Stride::Bent, make.Going("BentWalk", make.BentWalk())},
        {Stride::HandsInPockets, make.PocketWalk()}, {Stride::Hurried, make.Going("HurriedWalk", make.HurriedWalk())}};
    // These come before the plain walk, whose conditions hold for them too. Any other value of
    // Gait, or a weapon in hand, falls through to Walk. The parameter is compared with the number
    // of the enumerator, so whoever sets it must use the same numbers.
    for (const auto &[stride, clip] : strides)
        state(clip->name.c_str(), clip,
            {{"Gait", Test::Equals, static_cast<float>(stride)}, {"Walking"}, {"Crouching", Test::Off},
                {"Aiming", Test::Off}, {"Weapon", Test::Less, 1}},
            0.2f, true);
    going("Walk", make.Going("Walk", make.Walk()), "Walking", 0, 0);
    going("AimWalk", make.Going("AimWalk", make.AimWalk()), "Walking", 0, 1);
    going("CrouchWalk", make.Going("CrouchWalk", make.CrouchWalk()), "Walking", 1, -1);
    // Jogging and running have no variants for crouching or aiming, so both are left open. The
    // movement alone decides.
    going("Jog", make.Going("Jog", make.Jog()), "Jogging", -1, -1);
    going("Run", make.Going("Run", make.Run()), "Running", -1, -1);

    plan->layers[Leaps].name = "Leaps";
    std::vector<AnimatorPlan::Way> leaps = {{"Jump", {{"Jump", Test::Triggered}}, 0.08f}};
    const std::vector<MotionPtr> sudden = SuddenClips(build);
    // Each clip brings its own trigger, named like the clip, so a clip added to SuddenClips needs
    // no further entry here. The names must not repeat a parameter from the list above, or its
    // starting value would be overwritten with 0.
    for (const MotionPtr &clip : sudden) {
        plan->parameters[clip->name] = 0; // each has a trigger of its own name
        leaps.push_back({clip->name, {{clip->name, Test::Triggered}}, 0.12f});
    }
    // Leaps begin from None alone, and the other states of the layer lead only back to it. A jump
    // or gesture under way is therefore not cut short by another one.
    plan->AddState(Leaps, "None", nullptr).ways = leaps;
    plan->AddState(Leaps, "Jump", make.Jump()).ways = {{"None", {}, 0.15f, 1}};
    // Two ways back: at the end of the clip, or as soon as the person is no longer idle. The
    // second has a longer fade, 0.5, so that setting off in the middle of a gesture doesn't jerk
    // the body. Jump has no such way and plays out.
    for (const MotionPtr &clip : sudden)
        plan->AddState(Leaps, clip->name, clip).ways = {{"None", {}, 0.25f, 1}, {"None", {{"Idle", Test::Off}}, 0.5f}};

    // Fingers round a weapon
    AnimatorPlan::Layer &hands = plan->layers[Hands];
    hands.name = "Hands";
    hands.bones = Choreography::FingerBones();
    plan->AddState(Hands, "Free", nullptr);
    plan->AddState(Hands, "Short", make.Grip(false));
    plan->AddState(Hands, "Long", make.Grip(true));
    // Grips is asked first and closes the hands even with no weapon. Otherwise the number decides:
    // 0 leaves the fingers free, 1 is the short grip, 2 and more the long one.
    hands.anyState = {{"Short", {{"Grips"}}, 0.15f}, {"Free", {{"Weapon", Test::Less, 1}}, 0.15f},
        {"Short", {{"Weapon", Test::Equals, 1}}, 0.15f}, {"Long", {{"Weapon", Test::Greater, 1}}, 0.15f}};

    // Over whatever the legs do
    AnimatorPlan::Layer &arms = plan->layers[Arms];
    arms.name = "Arms";
    arms.bones = Choreography::UpperBody();
    plan->AddState(Arms, "Free", nullptr);
    plan->AddState(Arms, "Blinded", make.Blinded());
    // A shock takes precedence over blindness. With both on, the first way is shut by Tasered and
    // the second by Blinded, so the third frees the arms within 0.1 and the shaking of the body
    // layer shows. When the shock ends and the person is still blinded, the first opens again.
    arms.anyState = {{"Blinded", {{"Blinded"}, {"Tasered", Test::Off}}, 0.15f},
        {"Free", {{"Blinded", Test::Off}}, 0.4f}, {"Free", {{"Tasered"}}, 0.1f}};

    // On top of everything
    AnimatorPlan::Layer &blows = plan->layers[Blows];
    blows.name = "Blows";
    blows.additive = true;
    // His own shot does not end his stagger.
    const auto shot = [] { return AnimatorPlan::Way{"Fire", {{"Fire", Test::Triggered}}, 0.02f}; };
    // The shot is offered here and in Fire itself, but not in the hit states. In Fire it stands
    // first, so rapid shots restart the kick instead of waiting for the clip to end.
    plan->AddState(Blows, "None", nullptr).ways = {shot()};
    // Opposite blows are mirrored. Front and back have all signs reversed; left and right keep the
    // first angle and reverse the other two, since the body folds forward either way but turns and
    // leans to opposite sides. A change to one of a pair should be carried over to the other.
    const std::pair<const char *, MotionPtr> hits[] = {{"Hit1", make.Blow("Hit1", {-13, 24, 7}, {14, -10, 6})},
        {"Hit2", make.Blow("Hit2", {16, -24, -7}, {-8, 10, -6})},
        {"HitFront", make.Blow("HitFront", {-15, 44, 18}, {15, -24, -13})},
        {"HitBack", make.Blow("HitBack", {15, -44, -18}, {-15, 24, 13})},
        {"HitLeft", make.Blow("HitLeft", {5, 20, -17}, {3, -14, 20})},
        {"HitRight", make.Blow("HitRight", {5, -20, 17}, {3, 14, -20})}};
    for (const auto &[name, clip] : hits)
        plan->AddState(Blows, name, clip).ways = {{"None", {}, 0.05f, 1}};
    plan->AddState(Blows, "Fire", make.Fire()).ways = {shot(), {"None", {}, 0.02f, 1}};
    // Raised before use, so HitFront answers to 1, HitBack to 2, HitLeft to 3 and HitRight to 4.
    // At 0 the direction is unknown to these ways and the numbered hits below decide.
    float from = 0; // as `HitFrom` counts
    for (const char *name : {"HitFront", "HitBack", "HitLeft", "HitRight"})
        blows.anyState.push_back({name, {{"Hit", Test::Triggered}, {"HitFrom", Test::Equals, ++from}}, 0.03f});
    blows.anyState.push_back({"Hit2", {{"Hit", Test::Triggered}, {"HitNo", Test::Equals, 2}}, 0.03f});
    // Has no condition besides the trigger and so must stay last: it takes the hits that neither a
    // direction nor HitNo 2 has claimed. Placed earlier it would swallow all of them.
    blows.anyState.push_back({"Hit1", {{"Hit", Test::Triggered}}, 0.03f});
    return plan;
}

}

std::shared_ptr<const AnimatorPlan> PersonPlan(Build build) {
    // Both plans are made on the first call, whichever build is asked for, and kept until the
    // program ends. Initialization of a local static runs once even if several threads arrive
    // together. All people of a build share one constant plan, so nothing about a single person
    // may be stored in it.
    static const std::shared_ptr<const AnimatorPlan> male = MakePlan(Build::Male), female = MakePlan(Build::Female);
    return build == Build::Female ? female : male;
}

}
