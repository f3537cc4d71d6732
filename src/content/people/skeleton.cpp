/*
 * Turns two tables of body measures into the skeletons that bodies are built on. Make places the
 * bones in the model from the hips outwards and derives from those places each bone's offset and
 * turn within its parent, so the two forms agree. Skeleton::Of hands out the results, and Grown
 * tells where a skin point is drawn while the bone it follows stays put.
 */
#include "content/people/skeleton.h"

namespace content {

namespace {

/// Joints of the right side, in the model. The left side mirrors them.
struct Proportions {
    float height, sole;
    Vec3 hips, spine, chest, upperChest, neck, head, eye, jaw;
    Vec3 hip, knee, ankle, ball; // of the leg
    Vec3 collar, shoulder;
    float upperArm, lowerArm, hand; // lengths; the hand's as a factor
};

constexpr Proportions Male{1.82f, 0.085f, {0, 0.98f, 0}, {0, 1.08f, -0.012f}, {0, 1.2f, -0.015f}, {0, 1.32f, -0.02f},
    {0, 1.5f, -0.025f}, {0, 1.575f, -0.008f}, {0.032f, 1.685f, 0.075f}, {0, 1.625f, 0.02f}, {0.095f, 0.93f, 0},
    {0.102f, 0.505f, 0.008f}, {0.108f, 0.085f, -0.015f}, {0.114f, 0.022f, 0.115f}, {0.025f, 1.44f, -0.01f},
    {0.184f, 1.422f, -0.02f}, 0.285f, 0.255f, 1.0f};

constexpr Proportions Female{1.71f, 0.08f, {0, 0.93f, 0}, {0, 1.025f, -0.01f}, {0, 1.135f, -0.012f},
    {0, 1.245f, -0.018f}, {0, 1.41f, -0.022f}, {0, 1.48f, -0.006f}, {0.03f, 1.585f, 0.07f}, {0, 1.528f, 0.018f},
    {0.093f, 0.88f, 0}, {0.094f, 0.478f, 0.008f}, {0.098f, 0.08f, -0.012f}, {0.103f, 0.02f, 0.105f},
    {0.022f, 1.355f, -0.008f}, {0.156f, 1.335f, -0.018f}, 0.262f, 0.235f, 0.9f};

// Indexed by bone number, so the order has to follow `bone`. UpperChest is named in Make instead,
// as its number comes after the fingers.
const char *const TrunkNames[] = {"Hips", "LeftUpperLeg", "RightUpperLeg", "LeftLowerLeg", "RightLowerLeg", "LeftFoot",
    "RightFoot", "Spine", "Chest", "Neck", "Head", "LeftShoulder", "RightShoulder", "LeftUpperArm", "RightUpperArm",
    "LeftLowerArm", "RightLowerArm", "LeftHand", "RightHand", "LeftToes", "RightToes", "LeftEye", "RightEye", "Jaw"};
// Left side first, then finger * 3 + joint: the right ring finger's middle joint is entry 3 * 3 +
// 1 = 10, RightRing2.
const char *const FingerNames[2][15] = {
    {"LeftThumb1", "LeftThumb2", "LeftThumb3", "LeftIndex1", "LeftIndex2", "LeftIndex3", "LeftMiddle1", "LeftMiddle2",
        "LeftMiddle3", "LeftRing1", "LeftRing2", "LeftRing3", "LeftLittle1", "LeftLittle2", "LeftLittle3"},
    {"RightThumb1", "RightThumb2", "RightThumb3", "RightIndex1", "RightIndex2", "RightIndex3", "RightMiddle1",
        "RightMiddle2", "RightMiddle3", "RightRing1", "RightRing2", "RightRing3", "RightLittle1", "RightLittle2",
        "RightLittle3"}};

Vec3 Mirror(Vec3 v, Side side) { return {v.x * Sign(side), v.y, v.z}; }

Skeleton Make(const Proportions &p) {
    Skeleton made;
    made.height = p.height;
    made.sole = p.sole;
    // A parent must be set before its children, because its pose is read here. The trunk has no
    // turns, so there an offset is a plain difference: the man's spine stands 1.08 - 0.98 = 0.1
    // above his hips. The hips have no parent and keep their place in the model.
    auto set = [&](int number, const char *name, int parent, Vec3 place, Quat turn = NoRotation) {
        made.standing[number] = {place, turn};
        made.bones[number] = {name, parent, place, turn};
        if (parent < 0) return;
        const Pose &above = made.standing[parent];
        made.bones[number].offset = Inverse(above.rotation) * (place - above.position);
        made.bones[number].turn = Inverse(above.rotation) * turn;
    };
    auto trunk = [&](int number, int parent, Vec3 place, Quat turn = NoRotation) {
        set(number, TrunkNames[number], parent, place, turn);
    };

    trunk(bone::Hips, -1, p.hips);
    trunk(bone::Spine, bone::Hips, p.spine);
    trunk(bone::Chest, bone::Spine, p.chest);
    set(bone::UpperChest, "UpperChest", bone::Chest, p.upperChest);
    trunk(bone::Neck, bone::UpperChest, p.neck);
    trunk(bone::Head, bone::Neck, p.head);
    trunk(bone::Jaw, bone::Head, p.jaw);
    for (Side side : {Side::Left, Side::Right}) {
        trunk(bones::Pick(side, bone::LeftEye, bone::RightEye), bone::Head, Mirror(p.eye, side));
        trunk(bones::UpperLeg(side), bone::Hips, Mirror(p.hip, side));
        trunk(bones::LowerLeg(side), bones::UpperLeg(side), Mirror(p.knee, side));
        trunk(bones::Foot(side), bones::LowerLeg(side), Mirror(p.ankle, side));
        trunk(bones::Toes(side), bones::Foot(side), Mirror(p.ball, side));

        // The arms point 45 degrees down and outwards, with y, the thumb's side, to the front. The
        // man's right elbow comes to 0.184 + 0.285 * 0.707 = 0.386 across and 1.422 - 0.202 =
        // 1.220 high.
        const Vec3 along = Normalized(Mirror({1, -1, 0}, side));
        const Quat arm = LookRotation(along, Forward);
        const Vec3 shoulder = Mirror(p.shoulder, side), elbow = shoulder + along * p.upperArm,
                   wrist = elbow + along * p.lowerArm;
        trunk(bones::Shoulder(side), bone::UpperChest, Mirror(p.collar, side));
        trunk(bones::UpperArm(side), bones::Shoulder(side), shoulder, arm);
        trunk(bones::LowerArm(side), bones::UpperArm(side), elbow, arm);
        trunk(bones::Hand(side), bones::LowerArm(side), wrist, arm);

        // In the hand: z along the fingers, y to the thumb, the palm looks to -x on the right hand
        static constexpr Vec3 Knuckles[5] = {{-0.014f, 0.022f, 0.022f}, {0, 0.03f, 0.09f}, {0.002f, 0.009f, 0.094f},
            {0, -0.012f, 0.089f}, {-0.003f, -0.031f, 0.08f}};
        static constexpr float Joints[5][2] = {
            {0.04f, 0.032f}, {0.042f, 0.026f}, {0.046f, 0.029f}, {0.042f, 0.027f}, {0.034f, 0.021f}};
        const Vec3 thumb = Normalized(Mirror({-0.48f, 0.48f, 0.74f}, side));
        // The cross product of two mirrored vectors is the reverse of the mirrored product. The
        // extra sign undoes that, so the left thumb turns as the exact mirror image of the right
        // one.
        const Vec3 awayFromPalm = Mirror({0.55f, 0.75f, -0.2f}, side) * Sign(side);
        const Quat thumbTurn = LookRotation(thumb, glm::cross(thumb, awayFromPalm));
        for (int finger = 0; finger < 5; finger++) {
            // Places advance in the hand's own axes; `arm` and the wrist bring them into the
            // model. Each length leads to the next joint, so three joints need only two.
            Vec3 place = Mirror(Knuckles[finger], side) * p.hand;
            const Quat turn = finger == 0 ? thumbTurn : NoRotation;
            for (int joint = 0; joint < 3; joint++) {
                const int number = bones::Finger(side, finger, joint);
                set(number, FingerNames[side == Side::Right][finger * 3 + joint],
                    joint ? number - 1 : bones::Hand(side), wrist + arm * place, arm * turn);
                if (joint < 2) place += turn * Vec3(0, 0, Joints[finger][joint] * p.hand);
            }
        }
    }
    return made;
}

}

Vec3 Skeleton::Grown(Vec3 point, int bone) const {
    constexpr float Hands = 1.2f, Feet = 1.12f, Arms = 1.1f, Legs = 1.08f;
    // Scales in the bone's own axes around its joint, so the joint itself does not move and one
    // direction can be spared.
    const auto about = [&](int joint, Vec3 size) {
        const Pose &pose = standing[static_cast<std::size_t>(joint)];
        return pose.position + pose.rotation * (size * (Inverse(pose.rotation) * (point - pose.position)));
    };
    switch (bone) {
    case bone::Head:
    case bone::Jaw:
    case bone::LeftEye:
    case bone::RightEye:
        // Jaw and eyes also grow around the head's joint, which keeps the face together. The man's
        // crown rises from 1.82 to 1.575 + 1.25 * 0.245 = 1.881.
        return about(bone::Head, Vec3(HeadScale));
    case bone::LeftUpperArm:
    case bone::RightUpperArm:
    case bone::LeftLowerArm:
    case bone::RightLowerArm:
        // z runs along the arm, so it thickens without getting longer. Leg bones stand along the
        // model's axes, where that direction is y.
        return about(bone, {Arms, Arms, 1});
    case bone::LeftUpperLeg:
    case bone::RightUpperLeg:
    case bone::LeftLowerLeg:
    case bone::RightLowerLeg:
        return about(bone, {Legs, 1, Legs});
    case bone::LeftFoot:
    case bone::LeftToes:
    case bone::RightFoot:
    case bone::RightToes: { // soles stay on the ground
        const bool left = bone == bone::LeftFoot || bone == bone::LeftToes;
        // Foot and toes share one centre, the ground below the ankle, so they grow as one piece
        // and height 0 stays 0.
        const Vec3 ankle = Flat(standing[left ? bone::LeftFoot : bone::RightFoot].position);
        return ankle + Feet * (point - ankle);
    }
    default:
        return bone == bone::LeftHand || bone == bone::RightHand ||
                       (bone >= bone::LeftThumb1 && bone < bone::UpperChest)
                   ? about(bone, Vec3(Hands))
                   : point;
    }
}

// Both are made on the first call and live until the program ends, so callers may keep the
// reference.
const Skeleton &Skeleton::Of(Build build) {
    static const Skeleton male = Make(Male), female = Make(Female);
    return build == Build::Female ? female : male;
}

}
