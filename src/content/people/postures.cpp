/*
 * Sets the parts of a `Figure` for one moment of a clip, as building blocks for classes that
 * derive from `Postures`. Hips and trunk go before the hands: `In` and `Along` return plain values
 * for a bone as it is at the call, so a later bend would spoil them. Most lengths are meant for
 * 1.82 m and scaled by `size`, and sideways values are mirrored with `Sign`.
 */
#include "content/people/postures.h"

namespace content {

// On the feet

void Postures::Standing(Figure &f, float t, float liveliness, bool arms) {
    // The sine flattens the tops of the wave, so the weight rests on a leg for a while before it
    // goes over. With `liveliness` 0 the shift vanishes and the breathing remains.
    const float breath = Wave(t * 2), shift = std::sin(Wave(t) * 1.4f) * liveliness;
    // Trunk and head undo the roll of the hips: 1.4 - 2.2 + 0.8 = 0 times `shift`, so the head
    // stays level while the weight moves.
    f.Hips({0.02f * shift, -0.003f - 0.002f * shift * shift, 0.004f * Wave(t, 0.2f)}, {0, 2 * shift, 1.4f * shift});
    f.Bend({1.5f + 1.3f * breath, -1.5f * shift, -2.2f * shift});
    f.Look({0.5f - breath, 5 * Wave(t, 0.15f) * liveliness, 0.8f * shift});
    f.Stand(Side::Left, woman ? 0.085f : 0.115f, 0.02f, 9);
    f.Stand(Side::Right, woman ? 0.085f : 0.12f, -0.015f, 13);
    if (!arms) return;
    for (Side side : Both) {
        f.Shrug(side, breath * 0.8f);
        f.Arm(side, 3 + 1.5f * shift * Sign(side), (woman ? 11 : 9) + breath, 15 + 2 * Wave(t, 0.3f), 14);
        f.Fingers(side, 0.3f, 0.7f);
    }
}

// The hips go 5.5 cm over the bearing leg, and the trunk leans against their roll: 5.5 - 9 + 2
// leaves -1.5 degrees at the head.
void Postures::OnOneLeg(Figure &f, Side side, float t) {
    const float s = Sign(side), breath = Wave(t * 2), sway = Wave(t, 0.1f);
    f.Hips({(0.055f + 0.004f * sway) * s, -0.012f, 0}, {-2, -6 * s, (5.5f + 0.4f * sway) * s});
    f.Bend({3 + 1.2f * breath, 5 * s, (-9 - 0.6f * sway) * s});
    f.Look({-1 - breath, 0, 2 * s});
    const Side loose = side == Side::Left ? Side::Right : Side::Left;
    f.Stand(side, woman ? 0.06f : 0.08f, -0.02f, 8);
    f.Stand(loose, woman ? 0.12f : 0.16f, 0.1f, 24, 4);
}

/// Bare hands, ready for anything.
void Postures::ReadyHands(Figure &f, float breath) {
    for (Side side : Both) {
        const float s = Sign(side);
        f.Hand(side,
            f.In(bone::UpperChest, Vec3(0.13f * s, -0.1f + 0.005f * breath, side == Side::Left ? 0.36f : 0.27f) * size),
            f.Along(bone::UpperChest, {-0.25f * s, 0.35f, 0.9f}), f.Along(bone::UpperChest, {0, 1, -0.3f}),
            {0.7f, -1, -0.2f});
        f.Fingers(side, 0.6f, 0.4f);
    }
}

void Postures::HangingArm(Figure &f, Side side, float t) {
    f.Arm(side, 2 + 1.5f * Wave(t, 0.3f), woman ? 10 : 8, 16 + 2 * Wave(t, 0.2f), 14);
    f.Fingers(side, 0.32f, 0.6f);
}

void Postures::HandOnHip(Figure &f, Side side) {
    const float s = Sign(side);
    // The last vector, for the elbow, is not mirrored by `s`: its x counts outwards on either
    // side.
    f.Hand(side, f.In(bone::Hips, Vec3(0.185f * s, 0.07f, 0.03f) * size),
        f.Along(bone::Hips, {-0.45f * s, -0.7f, 0.3f}), f.Along(bone::Hips, {-0.2f * s, 0.4f, -0.9f}), {1, 0, -0.7f});
    f.Fingers(side, 0.4f);
}

void Postures::HandInPocket(Figure &f, Side side) {
    const float s = Sign(side);
    // Deep enough to vanish in the cloth
    f.Hand(side, f.In(bone::Hips, Vec3((woman ? 0.118f : 0.126f) * s, -0.01f, -0.014f) * size),
        f.Along(bones::UpperLeg(side), {0, -1, 0.1f}), f.Along(bone::Hips, {0, 0.3f, 1}), {0.9f, -0.2f, -0.9f});
    f.Fingers(side, 0.1f, 1);
}

// Each wrist lies beyond the middle of the chest, the left one 4 cm lower and 4 cm closer to it,
// so that the forearms do not run through each other. This gives the place alone; the caller sets
// the hand.
Vec3 Postures::FoldedWrist(const Figure &f, Side side) const {
    const bool under = side == Side::Left;
    return f.In(
        bone::UpperChest, Vec3(under ? 0.05f : -0.085f, under ? -0.125f : -0.085f, under ? 0.195f : 0.235f) * size);
}

void Postures::CuffedArms(Figure &f) {
    for (Side side : Both) {
        f.Shrug(side, -3, 10);
        f.Hand(side, f.In(bone::Chest, (CuffsPlace + CuffedWrist(side)) * size),
            f.Along(bone::Chest, CuffedFingers(side)), f.Along(bone::Chest, CuffedThumb(side)), {0.8f, -0.6f, -0.4f});
        f.Fingers(side, 0.45f);
    }
}

// At the head

void Postures::AtHead(Figure &f, Side side, Vec3 wrist, Vec3 fingers, Vec3 thumb, Vec3 elbow) {
    f.Hand(side, f.In(bone::Head, wrist * size), f.Along(bone::Head, fingers), f.Along(bone::Head, thumb), elbow);
}

void Postures::HandsBehindHead(Figure &f, float forward) {
    for (Side side : Both) {
        // The left hand lies 1.5 cm further back, so that the two do not share one place.
        const float s = Sign(side), behind = side == Side::Left ? -0.135f : -0.12f;
        f.Shrug(side, 22);
        AtHead(f, side, {0.105f * s, 0.075f, behind + 0.03f}, {-0.95f * s, 0.22f, -0.12f}, {0.2f * s, -1, 0},
            {1, 0.45f, forward});
        f.Fingers(side, 0.15f);
    }
}

void Postures::Speak(Figure &f, float t) {
    // Two quick waves out of step make the syllables, the slow factor makes the pauses. The sum
    // can fall to -0.35, which the lower bound turns into a closed mouth.
    f.Jaw(std::max(0.0f, 0.3f + 0.3f * Wave(t * 13) + 0.35f * Wave(t * 8, 0.4f)) * Smooth(0.8f + Wave(t * 3, 0.2f)));
}

// On the ground

void Postures::Kneel(Figure &f, float sway) {
    f.Hips({sway, (0.5f - 0.98f) * size, 0}, {-2, 0, 0});
    for (Side side : Both) {
        f.Foot(side, Vec3(0.11f * Sign(side), 0.148f, -0.4f) * size, {68, 0, 0}, {0, -1, 0.8f});
        f.Toes(side, 62);
    }
}

void Postures::KneelOnOne(Figure &f, Side knee, float lean) {
    const float s = Sign(knee);
    f.Hips({0, (0.5f - 0.98f) * size, 0}, {lean, 0, 0});
    f.Foot(knee, Vec3(0.11f * s, 0.148f, -0.4f) * size, {68, 0, 0}, {0, -1, 0.8f});
    f.Toes(knee, 62);
    f.Stand(knee == Side::Left ? Side::Right : Side::Left, 0.13f * size, 0.37f * size, 8);
}

void Postures::Prone(Figure &f, float up) {
    // `Hips` takes a shift from the standing pose, so the build's own hip height is subtracted to
    // leave them 0.125 m above the ground, times `size`, plus `up`.
    f.Hips({0, (0.125f + up) * size - skeleton.standing[bone::Hips].position.y, -0.1f * size}, {89, 0, 0});
    for (Side side : Both)
        f.Foot(side, Vec3(0.13f * Sign(side), 0.075f, -0.98f) * size, {148, 10 * Sign(side), 0}, {0, -1, 0});
}

void Postures::Supine(Figure &f, float z, float pitch) {
    f.Hips({0, 0.115f * size - skeleton.standing[bone::Hips].position.y, z * size}, {pitch, 0, 0});
}

// Parts of the body

std::vector<int> Postures::Trunk() {
    return {
        bone::Spine, bone::Chest, bone::UpperChest, bone::Neck, bone::Head, bone::LeftShoulder, bone::RightShoulder};
}

std::vector<int> Postures::FingerBones() {
    std::vector<int> all;
    // Relies on the numbering: the fingers of both hands stand together from `LeftThumb1` to just
    // before `UpperChest`. A bone inserted between them would be taken for a finger.
    for (int bone = bone::LeftThumb1; bone < bone::UpperChest; bone++)
        all.push_back(bone);
    return all;
}

std::vector<int> Postures::UpperBody() {
    std::vector<int> all = Trunk();
    for (Side side : Both)
        all.insert(all.end(), {bones::UpperArm(side), bones::LowerArm(side), bones::Hand(side)});
    for (int bone : FingerBones())
        all.push_back(bone);
    return all;
}

MotionPtr Postures::Blow(const char *name, Vec3 trunk, Vec3 head) {
    return Record(
        name, 0.48f, false,
        [&](Figure &f, float, float t) {
            // The blow is full after 0.15 * 0.48 s, about 0.07 s, and fades to nothing by the end,
            // so that the clip ends in the pose in which it began.
            const float blow = Through({{0, 0}, {0.15f, 1}, {0.5f, 0.75f}, {1, 0}}, t);
            f.Bend(trunk * blow);
            f.Look(head * blow);
            f.Shrug(Side::Left, 8 * blow);
            f.Shrug(Side::Right, 8 * blow);
        },
        Trunk());
}

}
