#pragma once

#include "content/people/look.h"

#include "engine/animation.h"

#include <array>

namespace content {

enum class Side { Left, Right };
inline float Sign(Side side) { return side == Side::Left ? -1.0f : 1.0f; }

/// Faces and masks are told apart on a phone: heads are drawn larger than true proportions would have them.
constexpr float HeadScale = 1.25f;

/// The bones of one build as they stand: feet on the ground at the origin, looking along z, arms half raised to the
/// sides.
///
/// All bones of trunk, head and legs stand along the model's axes. Bones of arms and hands look along the limb (z), the
/// thumb's side up (y). So a hand with no rotation at all in the world points its fingers forward, thumb up, as if it
/// held a pistol straight ahead, and a foot with none stands flat and points forward.
struct Skeleton {
    struct Bone {
        const char *name;
        int parent;             // -1: the model
        Vec3 offset = Zero;     // from the parent, in the parent's axes
        Quat turn = NoRotation; // seen from the parent
    };
    std::array<Bone, bone::Count> bones;
    std::array<Pose, bone::Count> standing; // in the model
    float height;                           // to the top of a head of true size
    float sole;                             // height of the ankles above the ground

    static const Skeleton &Of(Build build);

    /// Where a point of the skin is drawn that follows this bone. Heads, hands and feet grow, limbs thicken; bones
    /// stay, and with them all steps and grips.
    Vec3 Grown(Vec3 point, int bone) const;
    float Crown() const { return Grown({0, height, 0}, bone::Head).y; }
};

// Bones by side, so that limbs can be written once.
namespace bones {
inline int Pick(Side side, int left, int right) { return side == Side::Left ? left : right; }
inline int UpperLeg(Side side) { return Pick(side, bone::LeftUpperLeg, bone::RightUpperLeg); }
inline int LowerLeg(Side side) { return Pick(side, bone::LeftLowerLeg, bone::RightLowerLeg); }
inline int Foot(Side side) { return Pick(side, bone::LeftFoot, bone::RightFoot); }
inline int Toes(Side side) { return Pick(side, bone::LeftToes, bone::RightToes); }
inline int Shoulder(Side side) { return Pick(side, bone::LeftShoulder, bone::RightShoulder); }
inline int UpperArm(Side side) { return Pick(side, bone::LeftUpperArm, bone::RightUpperArm); }
inline int LowerArm(Side side) { return Pick(side, bone::LeftLowerArm, bone::RightLowerArm); }
inline int Hand(Side side) { return Pick(side, bone::LeftHand, bone::RightHand); }
/// Finger 0 is the thumb, 4 the little one; joints 0 to 2.
inline int Finger(Side side, int finger, int joint) {
    return Pick(side, bone::LeftThumb1, bone::RightThumb1) + finger * 3 + joint;
}
}

}
