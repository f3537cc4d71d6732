/*
 * Poses a skeleton by code and records the result as clips for one build. Each method that returns
 * a clip hands Record a name, a length, whether it loops, and a lambda that sets the figure for a
 * moment t between 0 and 1. Work and seats compute their pose from waves and tracks over t, while
 * getting up and getting in or out go through a few key poses with PassThrough. The functions at
 * the end make a Deeds for the build asked for and return its clips in a fixed order.
 */
#include "content/people/clips.h"
#include "content/people/postures.h"

namespace content {

namespace {

/// Work, getting up, getting in and out. Things that hands reach for stand where they stand for both builds.
class Deeds : public Postures {
public:
    // The lambdas below reach `size`, `skeleton` and the shared poses through this object, so they
    // must not run after it is gone. Positions multiplied by `size` belong to the body and grow
    // with it; those without are fixed places in metres, such as a table top or a dial.
    explicit Deeds(Build build) : Postures(build) {}

    // Work

    MotionPtr Planting() { // something knee-high against a wall, 0.6 m ahead
        // In the looping clips Wave gets t only in whole multiples, here 1, 2 and 4, so that the
        // pose at t = 1 meets the one at t = 0. A factor like 2.5 would make the clip jump at each
        // repeat.
        return Record("Planting", 3, true, [&](Figure &f, float, float t) {
            // The max cuts off the lower half of the quick wave, which leaves single pushes with
            // rests between them; the slow factor varies their strength. A press of 1 moves the
            // right hand from z = 0.4 to 0.43 and bends the back 2 degrees further.
            const float press = std::max(0.0f, Wave(t * 4)) * Smooth(1.2f + Wave(t) * 1.5f);
            KneelOnOne(f, Side::Right, 12);
            f.Bend({26 + 2 * press, -4, 0});
            f.Look({2 + 5 * Wave(t), 5 * Wave(t, 0.3f), 0});
            // Nothing here depends on t: the hand stays on its spot while the head and the other
            // hand move.
            f.Hand(
                Side::Left, {-0.13f, 0.56f, 0.47f}, {0.25f, 0.35f, 0.9f}, {0.25f, 0.9f, -0.3f}, {0.8f, -0.8f, -0.2f});
            f.Fingers(Side::Left, 0.35f, 0.3f);
            // The phase of 0.2 between x and y leads the hand round a small loop; with equal
            // phases it would slide to and fro on a diagonal.
            f.Hand(Side::Right, {0.1f + 0.03f * Wave(t * 2, 0.2f), 0.62f + 0.03f * Wave(t * 2), 0.4f + 0.03f * press},
                {-0.2f, -0.05f, 1}, {-0.75f, 0.6f, -0.1f}, {0.8f, -0.6f, -0.3f});
            f.Fingers(Side::Right, 0.75f, 0.5f, 0.1f);
        });
    }

    MotionPtr Drilling() { // leans on a drill at the height of the chest
        return Record("Drilling", 2, true, [&](Figure &f, float, float t) {
            // The quick tremble of the machine and the slow lean into it. The lean runs from 0 to
            // 1 as Wave goes from -1 to 1.
            const float shake = Wave(t * 23), push = 0.5f + 0.5f * Wave(t);
            f.Hips({0, -0.1f, 0.05f + 0.02f * push}, {10, -12, 0});
            f.Bend({12 + 2 * push, 4 + 0.5f * shake, 0});
            f.Look({-4, 8, 3});
            f.Stand(Side::Left, 0.1f, 0.3f, 4);
            f.Stand(Side::Right, 0.15f, -0.36f, 30, 14);
            // Both hands are placed from this one point, so they tremble and advance together and
            // keep their grip. At push = 1 it lies at z = 0.49 instead of 0.46, and the hips come
            // 0.02 m after it.
            const Vec3 drill{0.02f, 1.17f + 0.003f * shake, 0.46f + 0.03f * push};
            f.Shrug(Side::Right, 8);
            f.Hand(Side::Right, drill + Vec3(0.04f, -0.03f, -0.12f), {-0.1f, 0.1f, 1}, {-0.1f, 1, -0.1f},
                {1, -0.35f, -0.5f});
            f.Fingers(Side::Right, 0.75f, 0.6f, 0.4f);
            f.Hand(Side::Left, drill + Vec3(-0.07f, 0.0f, 0.02f), {0.75f, 0.1f, 0.65f}, {-0.2f, 0.95f, 0.1f},
                {0.9f, -0.7f, 0});
            f.Fingers(Side::Left, 0.6f, 0.4f);
        });
    }

    MotionPtr Hacking() { // keys at 1.05 m, a screen above them
        return Record("Hacking", 4, true, [&](Figure &f, float, float t) {
            // 0 while he types, 1 while he reads the screen. Between 0.4 and 0.48 of the loop the
            // head lifts from 16 to -4 degrees and the back from 14 to 10; by 0.74 both are down
            // again.
            const float reads = Through({{0, 0}, {0.4f, 0}, {0.48f, 1}, {0.66f, 1}, {0.74f, 0}}, t, true);
            Standing(f, t, 0.4f, false);
            f.Bend({14 - 4 * reads, 3 * Wave(t), 0});
            f.Look({Lerp(16, -4, reads), 7 * Wave(t, 0.3f), 0});
            for (Side side : Both) {
                // The phase of 0.37 keeps the right hand from striking together with the left.
                const float s = Sign(side), own = side == Side::Left ? 0 : 0.37f;
                // Reading fades the strokes out: at reads = 1 tap is 0 and the fingers rest,
                // though the hands go on drifting sideways with the slower wave below.
                const float tap = Wave(t * 15, own) * (1 - reads);
                f.Hand(side, {(0.13f + 0.025f * Wave(t * 5, own)) * s, 1.11f + 0.008f * tap, 0.33f},
                    {-0.15f * s, -0.18f, 1}, {-s, 0.15f, 0}, {0.75f, -1, -0.35f});
                f.Fingers(side, 0.3f + 0.08f * tap, 0.15f, 0.3f - 0.1f * tap);
            }
        });
    }

    MotionPtr FillingBag() { // from a table 0.9 m high into the bag at the left hip
        return Record("FillingBag", 1.5f, true, [&](Figure &f, float, float t) {
            // No key leads back to the table: with the closing `true` the track runs on from 1 at
            // 0.62 to its first key, so the hand is there again when the loop starts anew.
            const float in =
                Through({{0, 0}, {0.12f, 0}, {0.5f, 1}, {0.62f, 1}}, t, true); // 0 on the table, 1 in the bag
            // Hips, back and head share the turn to the left, by 8, 24 and 26 degrees from table
            // to bag, while the feet stay where they are.
            f.Hips({-0.02f * in, -0.05f, -0.02f}, {14 - 5 * in, -4 - 8 * in, 0});
            f.Bend({24 - 8 * in, 8 - 24 * in, 0});
            f.Look({10 + 6 * in, 10 - 26 * in, 0});
            f.Stand(Side::Left, 0.16f, 0.06f, 12);
            f.Stand(Side::Right, 0.15f, -0.1f, 18);
            Vec3 right = Lerp(Vec3(0.16f, 0.98f, 0.5f), Vec3(-0.2f, 1.0f, 0.32f), in);
            // Lifts the hand over the edge of the bag. The sine is 0 at both ends, so table and
            // bag are still met exactly; halfway, at in = 0.5, y is 0.99 + 0.13 = 1.12.
            right.y += 0.13f * std::sin(in * Pi);
            f.Hand(Side::Right, right, Lerp(Vec3(-0.1f, -0.35f, 1), Vec3(-0.75f, -0.8f, 0.2f), in),
                Lerp(Vec3(-1, 0.1f, 0), Vec3(-0.6f, 0.5f, 0.6f), in), {1, -0.5f, -0.4f});
            // Timed against `in`: the fingers close by 0.12, before the hand leaves the table,
            // hold until it arrives at 0.5, and open by 0.6, before it starts back at 0.62.
            // Whoever shifts one track must shift the other.
            f.Fingers(
                Side::Right, Through({{0, 0.2f}, {0.12f, 0.65f}, {0.5f, 0.65f}, {0.6f, 0.1f}, {0.9f, 0.1f}}, t, true));
            // The bag sinks by 1.5 cm when the right hand is in it.
            f.Hand(Side::Left, {-0.36f, 0.97f - 0.015f * in, 0.2f}, {0.1f, -0.3f, 1}, {0.3f, 0.9f, 0.3f},
                {1, -0.3f, -0.7f});
            f.Fingers(Side::Left, 0.75f, 0.7f);
        });
    }

    MotionPtr CrackingSafe() { // the ear at the door, the right hand at the dial
        return Record("CrackingSafe", 5, true, [&](Figure &f, float, float t) {
            // One way, back past the middle, then partly forth again, with a rest after each turn.
            // From 0.7 the track goes back to -1 across the end of the loop.
            const float dial =
                Through({{0, -1}, {0.22f, 1}, {0.3f, 1}, {0.48f, -0.3f}, {0.56f, -0.3f}, {0.78f, 0.7f}, {0.86f, 0.7f}},
                    t, true);
            KneelOnOne(f, Side::Left, 16);
            f.Bend({22 + Wave(t * 2), 16, 0});
            // With the door ahead, turning the head far to the right brings the left ear to it.
            f.Look({-4, 58, 4});
            // Only a direction depends on the dial, not the place, so the hand turns on the spot.
            // Its x comes to -0.45 - 0.48 * dial: -0.93 at dial = 1 and 0.03 at dial = -1.
            f.Hand(Side::Right, {0.17f, 0.8f, 0.37f}, {-0.1f, 0.05f, 1}, Vec3(-0.45f + 0.8f * -dial * 0.6f, 0.9f, 0),
                {0.9f, -0.8f, -0.2f});
            f.Fingers(Side::Right, 0.5f, 0.45f, 0.35f);
            f.Hand(Side::Left, {-0.27f, 0.8f, 0.47f}, {-0.15f, 0.95f, 0.15f}, {0.95f, 0.1f, 0}, {0.9f, -0.7f, -0.2f});
            f.Fingers(Side::Left, 0.08f);
        });
    }

    MotionPtr Reviving() { // presses the chest of somebody who lies across, 0.45 m ahead
        return Record("Reviving", 1.1f, true, [&](Figure &f, float, float t) {
            // Two presses a loop, with peaks at t = 0.25 and 0.75. The power makes them short with
            // a longer release: halfway down the cosine, at t = 0.125, press is only 0.35. Its
            // base can't go below 0, which a power of 1.5 needs.
            const float press = std::pow(0.5f - 0.5f * std::cos(t * 4 * Pi), 1.5f);
            Kneel(f, 0);
            // Has to follow Kneel, so that these hips and the feet below hold instead of its own.
            // The hips come 0.46 m below their standing height at size 1.
            f.Hips({0, (0.52f - 0.98f) * size, 0.07f}, {17 + 2 * press, 0, 0});
            for (Side side : Both)
                f.Foot(side, Vec3(0.11f * Sign(side), 0.148f, -0.4f) * size, {68, 0, 0}, {0, -1, 0.8f});
            f.Bend({24 + 8 * press, 0, 0});
            // Takes back most of what the bending back adds, so the head doesn't nod with each
            // press.
            f.Look({6 - 6 * press, 0, 0});
            for (Side side : Both) {
                // The right hand lies on the left one, 2.5 cm higher. Both sink by 5 cm at full
                // press, the left from 0.32 to 0.27, and so stay on each other.
                const float s = Sign(side), over = side == Side::Right ? 0.025f : 0;
                f.Hand(side, {0.03f * s, 0.32f + over - 0.05f * press, 0.41f}, {-0.8f * s, -0.1f, 0.75f},
                    {-0.6f * s, 0.1f, -0.7f}, {1, -0.1f, -0.4f});
                f.Fingers(side, side == Side::Right ? 0.35f : 0.1f);
            }
        });
    }

    MotionPtr Cuffing() { // the hands of somebody who stands before him with his back turned
        return Record("Cuffing", 2, true, [&](Figure &f, float, float t) {
            // One snap for each wrist, with peaks at 0.38 and 0.8.
            const float snap =
                Through({{0, 0}, {0.3f, 0}, {0.38f, 1}, {0.5f, 0}, {0.72f, 0}, {0.8f, 1}, {0.92f, 0}}, t, true);
            f.Hips({0, -0.035f, 0}, {4, 0, 0});
            f.Bend({14, -6 + 3 * Wave(t), 0});
            // Glances up once, from 14 to 4 degrees at 0.6, in the pause between the two snaps.
            f.Look({14 - 10 * Through({{0, 0}, {0.5f, 0}, {0.6f, 1}, {0.7f, 0}}, t, true), 0, 0});
            f.Stand(Side::Left, 0.12f, 0.14f, 6);
            f.Stand(Side::Right, 0.15f, -0.12f, 20);
            f.Hand(
                Side::Left, {-0.09f, 0.98f, 0.37f}, {0.35f, 0.05f, 0.95f}, {0.3f, 0.95f, -0.1f}, {0.9f, -0.8f, -0.3f});
            f.Fingers(Side::Left, 0.6f, 0.5f);
            // At each snap the hand goes 3 cm inwards and down while its fingers close from 0.45
            // to 0.75. The left hand keeps its hold all the time.
            f.Hand(Side::Right, {0.12f - 0.03f * snap, 1.0f - 0.03f * snap, 0.35f}, {-0.35f, -0.15f, 0.95f},
                {-0.5f, 0.8f, 0}, {0.9f, -0.7f, -0.3f});
            f.Fingers(Side::Right, 0.45f + 0.3f * snap, 0.4f + 0.3f * snap);
        });
    }

    // Up again: the body stands where its hips lay

    MotionPtr RiseFromBack() {
        return Record("RiseFromBack", 1.9f, false, [&](Figure &f, float, float t) {
            // Each entry is a moment and the whole pose for it, in rising order from 0 to 1. The
            // last one is plain standing, so the clip ends upright over the origin.
            PassThrough(f,
                {{0,
                     [&](Figure &f) {
                         // The lying pose comes first, and head, legs and arms are then set on top
                         // of it. Called later, it could undo them.
                         Supine(f, -0.05f, -88);
                         f.Look({6, 10, 0});
                         for (Side side : Both) {
                             const float s = Sign(side);
                             f.Foot(side, Vec3(0.13f * s, 0.06f, 0.82f) * size, {-66, 12 * s, 0}, {0.1f * s, 1, 0.2f});
                             f.Hand(side, Vec3(0.34f * s, 0.05f, -0.1f) * size, {0.2f * s, -0.05f, 1}, {-s, 0.1f, 0.1f},
                                 {1, 0, -0.2f});
                             f.Fingers(side, 0.25f);
                         }
                     }},
                    {0.36f,
                        [&](Figure &f) {
                            // Hips takes an offset from the standing skeleton. Subtracting the
                            // standing height therefore puts the hips 0.13 m times size above the
                            // ground: he sits.
                            f.Hips({0, 0.13f * size - skeleton.standing[bone::Hips].position.y, -0.1f}, {-14, 10, 0});
                            f.Bend({34, 8, 0});
                            f.Look({4, 0, 0});
                            f.Foot(Side::Left, Vec3(-0.13f, 0.085f, 0.34f) * size, {0, -6, 0}, {-0.1f, 1, 0.2f});
                            f.Foot(Side::Right, Vec3(0.14f, 0.085f, 0.26f) * size, {0, 8, 0}, {0.15f, 1, 0.2f});
                            // Props him up from behind, flat on the ground, while the right hand
                            // reaches forward.
                            f.Hand(Side::Left, Vec3(-0.3f, 0.05f, -0.3f) * size, {-0.7f, -0.1f, -0.5f},
                                {-0.5f, 0.1f, 0.8f}, {0.6f, 0, -1});
                            f.Hand(Side::Right, Vec3(0.22f, 0.42f, 0.3f) * size, {-0.2f, 0.1f, 1}, {-0.8f, 0.5f, 0},
                                {1, -0.5f, 0});
                            f.Fingers(Side::Left, 0.05f);
                            f.Fingers(Side::Right, 0.3f);
                        }},
                    {0.66f,
                        [&](Figure &f) {
                            // A deep squat: the back leans forward over the feet, which are now
                            // drawn in from z = 0.34 and 0.26 to about 0.14 and -0.02.
                            f.Hips({-0.02f, -0.52f * size, -0.06f}, {34, 0, 0});
                            f.Bend({34, 6, 0});
                            f.Look({-22, 0, 0});
                            f.Stand(Side::Left, 0.13f * size, 0.14f * size, 10);
                            f.Stand(Side::Right, 0.14f * size, -0.02f * size, 14, 26);
                            // The hands push on the thighs. In gives a point that goes with the
                            // bone, so hips and feet must be set before it is asked; otherwise the
                            // hand would aim at where the thigh was.
                            f.Hand(Side::Left, f.In(bone::LeftUpperLeg, Vec3(-0.02f, -0.38f, 0.1f) * size),
                                {0.5f, -0.4f, 0.7f}, {0.7f, 0.4f, -0.1f}, {1, -0.2f, -0.3f});
                            f.Hand(Side::Right, f.In(bone::RightUpperLeg, Vec3(0.02f, -0.38f, 0.1f) * size),
                                {-0.5f, -0.4f, 0.7f}, {-0.7f, 0.4f, -0.1f}, {1, -0.2f, -0.3f});
                            for (Side side : Both)
                                f.Fingers(side, 0.3f);
                        }},
                    {1, [&](Figure &f) { Standing(f, 0, 1); }}},
                t);
        });
    }

    MotionPtr RiseFromBelly() {
        return Record("RiseFromBelly", 1.8f, false, [&](Figure &f, float, float t) {
            // Both palms on the ground, shared by the first three poses. Only `forward` changes,
            // from 0.34 to 0.3 to 0.24, so the hands keep their width and height and come slightly
            // nearer as the trunk rises.
            const auto onHands = [&](Figure &f, float forward) {
                for (Side side : Both) {
                    const float s = Sign(side);
                    f.Hand(side, Vec3(0.24f * s, 0.05f, forward) * size, {-0.1f * s, -0.05f, 1}, {-s, 0.05f, 0},
                        {1, 0.6f, -0.6f});
                    f.Fingers(side, 0.05f);
                }
            };
            PassThrough(f,
                {{0,
                     [&](Figure &f) {
                         Prone(f, 0);
                         f.Look({-16, 24, 0});
                         onHands(f, 0.34f);
                     }},
                    {0.2f,
                        [&](Figure &f) { // the hips rise round the knees
                            // The hips go up and back, to z = -0.24 and then -0.42 in the next
                            // pose, before they come forward again over the standing foot. The
                            // feet stay behind at about -0.9 meanwhile.
                            f.Hips({0, (0.41f - 0.98f) * size, -0.24f * size}, {74, 0, 0});
                            f.Bend({-6, 0, 0});
                            f.Look({-34, 8, 0});
                            for (Side side : Both)
                                f.Foot(
                                    side, Vec3(0.125f * Sign(side), 0.11f, -0.95f) * size, {100, 0, 0}, {0, -1, 0.2f});
                            onHands(f, 0.3f);
                        }},
                    {0.38f,
                        [&](Figure &f) { // on hands and knees
                            f.Hips({0, (0.5f - 0.98f) * size, -0.42f * size}, {58, 0, 0});
                            f.Bend({12, 0, 0});
                            f.Look({-38, 0, 0});
                            for (Side side : Both) {
                                f.Foot(side, Vec3(0.12f * Sign(side), 0.13f, -0.9f) * size, {76, 0, 0}, {0, -1, 0.2f});
                                // Bends the toes against the ground, since the foot is pitched by
                                // 76 degrees and stands on its tip.
                                f.Toes(side, 60);
                            }
                            onHands(f, 0.24f);
                        }},
                    {0.66f,
                        [&](Figure &f) { // one foot stands
                            f.Hips({0, (0.56f - 0.98f) * size, -0.28f}, {30, 0, 0});
                            f.Bend({30, -6, 0});
                            f.Look({-22, 0, 0});
                            // The left foot now stands nearly under the body, while the right one
                            // still trails at z = -0.72. The left hand leans on the left thigh and
                            // so comes after this line.
                            f.Stand(Side::Left, 0.12f * size, 0.04f * size, 8);
                            f.Foot(Side::Right, Vec3(0.12f, 0.15f, -0.72f) * size, {64, 0, 0}, {0, -0.8f, 0.8f});
                            f.Toes(Side::Right, 58);
                            f.Hand(Side::Left, f.In(bone::LeftUpperLeg, Vec3(-0.02f, -0.38f, 0.1f) * size),
                                {0.5f, -0.4f, 0.7f}, {0.7f, 0.4f, -0.1f}, {1, -0.2f, -0.3f});
                            f.Hand(Side::Right, Vec3(0.3f, 0.46f, 0.1f) * size, {0, -0.4f, 0.9f}, {-0.9f, 0.2f, 0},
                                {1, -0.2f, -0.5f});
                            for (Side side : Both)
                                f.Fingers(side, 0.3f);
                        }},
                    {1, [&](Figure &f) { Standing(f, 0, 1); }}},
                t);
        });
    }

    // In vehicles: the model's origin lies on the seat

    void Sitting(Figure &f, float t, bool drives) {
        // Places the hips 0.1 m times size above the seat, whatever the standing height of the
        // build. AtTruckWheel and Piloting do the same with a more upright pelvis.
        f.Hips({0, 0.1f * size - skeleton.standing[bone::Hips].position.y, 0}, {-18, 0, 0});
        f.Bend({8 + 0.8f * Wave(t), 0, 0});
        // A driver keeps his eyes on the road, within 3 degrees; a passenger looks about, by 12.
        f.Look({8, drives ? 3 * Wave(t) : 12 * Wave(t), 0});
        for (Side side : Both) {
            const float s = Sign(side);
            f.Foot(side, Vec3(0.12f * s, -0.25f, 0.58f) * size, {-28, 8 * s, 0}, {0.12f * s, 1, 0.3f});
            // The driver's hands hold the wheel. The passenger's lie on his thighs, which is why
            // the foot, and with it the leg, is set first.
            if (drives)
                f.Hand(side, Vec3(0.17f * s, 0.4f, 0.43f) * size, {-0.35f * s, 0.25f, 0.9f}, {-0.5f * s, 0.85f, -0.1f},
                    {0.7f, -1, -0.1f});
            else
                f.Hand(side, f.In(bones::UpperLeg(side), Vec3(0, -0.28f, 0.1f) * size), {-0.2f * s, -0.1f, 1},
                    {-s, 0.1f, 0}, {1, -0.6f, -0.6f});
            f.Fingers(side, drives ? 0.72f : 0.2f, 0.4f);
        }
    }

    MotionPtr Seated(bool drives) {
        // `drives` is copied, because the parameter is gone once this method returns; a reference
        // to it would not last as long as the lambda.
        return Record(
            drives ? "Driving" : "Riding", 4, true, [&, drives](Figure &f, float, float t) { Sitting(f, t, drives); });
    }

    MotionPtr AtTruckWheel() { // upright, over a big flat wheel
        return Record("TruckDriving", 4, true, [&](Figure &f, float, float t) {
            f.Hips({0, 0.1f * size - skeleton.standing[bone::Hips].position.y, 0}, {-6, 0, 0});
            f.Bend({8 + 0.8f * Wave(t), 2 * Wave(t, 0.2f), 0});
            f.Look({6, 6 * Wave(t), 0});
            for (Side side : Both) {
                const float s = Sign(side);
                // The feet are lower and nearer than in a car, -0.36 and 0.46 against -0.25 and
                // 0.58, as on a higher seat.
                f.Foot(side, Vec3(0.14f * s, -0.36f, 0.46f) * size, {-16, 8 * s, 0}, {0.14f * s, 1, 0.3f});
                // Hands 0.44 m apart, and turned flatter than at a car's wheel.
                f.Hand(side, {0.22f * s, 0.36f, 0.36f}, {-0.25f * s, 0.2f, 0.95f}, {-0.85f * s, 0.5f, 0.1f},
                    {0.9f, -0.9f, -0.1f});
                f.Fingers(side, 0.72f, 0.5f);
            }
        });
    }

    MotionPtr Piloting() { // a stick between the knees, a lever at the left
        return Record("Piloting", 5, true, [&](Figure &f, float, float t) {
            f.Hips({0, 0.1f * size - skeleton.standing[bone::Hips].position.y, 0}, {-10, 0, 0});
            f.Bend({8 + 0.8f * Wave(t * 2), 0, 0});
            f.Look({6 + 5 * Wave(t), 16 * Wave(t, 0.3f), 0});
            for (Side side : Both) {
                const float s = Sign(side);
                f.Foot(side, Vec3(0.16f * s, -0.3f, 0.54f) * size, {-24, 6 * s, 0}, {0.25f * s, 1, 0.3f});
            }
            // The stick sways by 12 mm, three times a loop sideways and twice forward, so that the
            // path doesn't look like a plain circle.
            f.Hand(Side::Right, {0.07f + 0.012f * Wave(t * 3), 0.2f, 0.3f + 0.012f * Wave(t * 2)},
                {-0.45f, -0.1f, 0.9f}, {-0.15f, 1, 0.1f}, {1, -0.5f, -0.4f});
            // The lever moves in height only, by 15 mm once a loop.
            f.Hand(Side::Left, {-0.3f, 0.08f + 0.015f * Wave(t, 0.4f), 0.2f}, {0.1f, -0.2f, 1}, {0.85f, 0.5f, 0.1f},
                {0.7f, -0.2f, -1});
            for (Side side : Both)
                f.Fingers(side, 0.75f, 0.6f);
        });
    }

    /// From beside the car, past its open door; the wheel is on the left.
    void Enter(Figure &f, Side door, float t) {
        // `out` mirrors everything for the two doors: -1 at the left, 1 at the right, so x = 0.92
        // * out is always outside the car. The origin lies on the seat, hence a ground 0.44 m
        // below it.
        const float out = Sign(door), ground = -0.44f;
        const bool drives = door == Side::Left;
        const Side outer = door, inner = drives ? Side::Right : Side::Left;
        // For a foot flat on the ground: the yaw is given as for the right door and mirrored here.
        // Callers add skeleton.sole to the ground, as the target is the ankle and not the sole.
        const auto foot = [&](Figure &f, Side side, Vec3 ankle, float yaw) {
            f.Foot(side, ankle, {0, yaw * out, 0}, {0.2f * out, 0.6f, 1});
        };
        PassThrough(f,
            {{0,
                 [&](Figure &f) {
                     Standing(f, 0, 1);
                     // Moves the standing figure beside the seat and down to the ground; the extra
                     // 2 cm leave the knees slightly bent. The feet have to be placed anew, since
                     // Standing set them round the origin.
                     f.Hips({0.92f * out, ground - 0.02f, -0.02f}, {0, -20 * out, 0});
                     foot(f, outer, {1.02f * out, ground + skeleton.sole, -0.06f}, -8);
                     foot(f, inner, {0.8f * out, ground + skeleton.sole, 0.02f}, -26);
                 }},
                {0.34f,
                    [&](Figure &f) { // ducks, the inner leg goes first
                        f.Hips({0.6f * out, ground - 0.3f * size, -0.06f}, {18, -12 * out, 6 * out});
                        f.Bend({30, -8 * out, 8 * out});
                        f.Look({-16, 0, 0});
                        foot(f, outer, {0.92f * out, ground + skeleton.sole, -0.02f}, -6);
                        // Already inside, 0.34 m above the ground, while the outer foot still
                        // carries him.
                        f.Foot(inner, {0.12f * out, -0.1f, 0.46f}, {-10, 0, 0}, {0, 1, 0.3f});
                        f.Hand(outer, {0.62f * out, 0.62f, 0.42f}, {-0.2f * out, 0.5f, 0.8f},
                            {-0.6f * out, 0.6f, -0.4f}, {1, -0.7f, 0});
                        f.Hand(inner, {0.16f * out, 0.44f, 0.42f}, {-0.1f * out, 0.2f, 1}, {0.3f * out, 0.9f, 0},
                            {0.7f, -1, 0});
                        for (Side side : Both)
                            f.Fingers(side, 0.5f);
                    }},
                {0.64f,
                    [&](Figure &f) { // sits, one foot still outside
                        // The hips are almost at their place, 0.08 m from the middle and 2 cm
                        // times size above the final height, so the last part only settles them
                        // and draws in the outer leg.
                        f.Hips({0.08f * out, 0.12f * size - skeleton.standing[bone::Hips].position.y, -0.02f},
                            {-8, 18 * out, 2 * out});
                        f.Bend({20, -10 * out, 0});
                        f.Look({6, 14 * out, 0});
                        f.Foot(outer, {0.62f * out, -0.2f, 0.44f}, {-8, 20 * out, 0}, {0.3f * out, 1, 0.2f});
                        // Close to where Sitting wants this foot, at -0.12 * out and z = 0.58, so
                        // it hardly slides in the last part.
                        f.Foot(inner, Vec3(-0.1f * out, -0.25f, 0.56f) * size, {-26, 0, 0}, {0, 1, 0.3f});
                        f.Hand(outer, {0.5f * out, 0.36f, 0.36f}, {0.2f * out, 0.2f, 1}, {-0.5f * out, 0.8f, 0},
                            {1, -0.7f, 0});
                        f.Hand(inner, {-0.14f * out, 0.4f, 0.42f}, {0.2f * out, 0.25f, 0.9f},
                            {0.4f * out, 0.85f, -0.1f}, {0.7f, -1, -0.1f});
                        for (Side side : Both)
                            f.Fingers(side, 0.5f);
                    }},
                {1, [&](Figure &f) { Sitting(f, 0, drives); }}},
            t);
    }

    MotionPtr GetIn(Side door) {
        // Ends in Sitting at time 0, which is also the first pose of "Driving" or "Riding", so the
        // seat clip can follow without a jump.
        return Record(door == Side::Left ? "GetInLeft" : "GetInRight", 1.3f, false,
            [&, door](Figure &f, float, float t) { Enter(f, door, t); });
    }

    MotionPtr GetOut(Side door) {
        // Getting in played backwards and a little faster: at t = 0.36 he is in the pose for 0.64,
        // with one foot out. A change to Enter therefore changes both ways.
        return Record(door == Side::Left ? "GetOutLeft" : "GetOutRight", 1.1f, false,
            [&, door](Figure &f, float, float t) { Enter(f, door, 1 - t); });
    }
};

}

// The order is that of Task without None: Reviving has the value 6 and stands at index 5. A new
// task should take the same place in both.
std::vector<MotionPtr> TaskClips(Build build) {
    Deeds make(build);
    return {make.Planting(), make.Drilling(), make.Hacking(), make.FillingBag(), make.CrackingSafe(), make.Reviving(),
        make.Cuffing()};
}

// In the order of SeatKind without None, with Driving at index 0 and Piloting at 3.
std::vector<MotionPtr> SeatClips(Build build) {
    Deeds make(build);
    return {make.Seated(true), make.Seated(false), make.AtTruckWheel(), make.Piloting()};
}

// Clips that run once: the startle, made outside Deeds, then both ways of getting up, then the
// doors, left before right.
std::vector<MotionPtr> SuddenClips(Build build) {
    Deeds make(build);
    return {Startled(build), make.RiseFromBack(), make.RiseFromBelly(), make.GetIn(Side::Left), make.GetIn(Side::Right),
        make.GetOut(Side::Left), make.GetOut(Side::Right)};
}

}
