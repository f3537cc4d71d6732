/*
 * Poses a character's limbs and upper body during the animator's inverse kinematics pass. Callers
 * set handles, weights and an aim angle or point beforehand; the pass only reads them while
 * ikActive is set. Animation changes decide whether the character is aiming. If so, the upper body
 * is bent first, then vehicle and handcuffs are updated, and last the limbs go to their handles.
 */
#include "player/ik_controller.h"

#include "engine/animation.h"
#include "engine/time.h"
#include "player/character_animations.h"
#include "player/character_body.h"
#include "player/character_handcuffs.h"
#include "player/character_info.h"
#include "vehicles/vehicle_info.h"
#include "weapons/character_weapons.h"

namespace game {

namespace {

constexpr float AimDistance = 10, AimRate = 10, MenuAim = -5;

/// Tilts a bone up or down towards the point; its heading stays.
void BendBoneTowards(SceneObject &bone, Vec3 point, float weight) {
    const Vec3 way = point - bone.Position();
    // The turn from the level direction to the real one is pure tilt. Weight 0 leaves the bone as
    // it is, 1 applies the whole tilt.
    bone.SetRotation(Slerp(NoRotation, FromToRotation(Flat(way), way), weight) * bone.Rotation());
}

}

void IKController::OnSetUp() {
    characterAnimations = Object().GetAbove<CharacterAnimations>();
    if (CharacterInfo *info = Object().GetAbove<CharacterInfo>()) info->ikController = this;
}

void IKController::OnCreated() {
    ikActive = false;
    // Needs the reference that OnSetUp finds; without it there is neither a listener nor bones.
    if (!characterAnimations) return;
    characterAnimations->OnAnimationChange.Add(this, &IKController::HandleAnimationChange);
    const CharacterBoneHierarchy *bones = characterAnimations->characterInfo->boneHierarchy.Get();
    if (!bones) return;
    spineBone = (*bones)[bone::Spine];
    chestBone = (*bones)[bone::Chest];
    upperChestBone = (*bones)[bone::UpperChest];
}

Animator *IKController::animator() const { return characterAnimations ? characterAnimations->animator.Get() : nullptr; }

void IKController::ActivateIK() { ikActive = true; }

void IKController::DeactivateIK(bool clear) {
    ikActive = false;
    // Without clear, handles and weights stay, so ActivateIK resumes the same pose.
    if (!clear) return;
    for (Ref<SceneObject> *handle : {&rightHandIKH, &leftHandIKH, &rightElbowIKH, &leftElbowIKH, &rightFootIKH,
             &leftFootIKH, &rightKneeIKH, &leftKneeIKH})
        *handle = nullptr;
    rightHandWeight = leftHandWeight = rightElbowWeight = leftElbowWeight = rightFootWeight = leftFootWeight =
        rightKneeWeight = leftKneeWeight = 0;
    aiming = false;
}

void IKController::SetIKWeight(IKGoal goal, SceneObject *handle, float weight) {
    switch (goal) {
    case IKGoal::LeftFoot:
        leftFootIKH = handle, leftFootWeight = weight;
        break;
    case IKGoal::RightFoot:
        rightFootIKH = handle, rightFootWeight = weight;
        break;
    case IKGoal::LeftHand:
        leftHandIKH = handle, leftHandWeight = weight;
        break;
    case IKGoal::RightHand:
        rightHandIKH = handle, rightHandWeight = weight;
        break;
    }
}

void IKController::SetIKWeight(IKHint hint, SceneObject *handle, float weight) {
    switch (hint) {
    case IKHint::LeftKnee:
        leftKneeIKH = handle, leftKneeWeight = weight;
        break;
    case IKHint::RightKnee:
        rightKneeIKH = handle, rightKneeWeight = weight;
        break;
    case IKHint::LeftElbow:
        leftElbowIKH = handle, leftElbowWeight = weight;
        break;
    case IKHint::RightElbow:
        rightElbowIKH = handle, rightElbowWeight = weight;
        break;
    }
}

// Halved, then limited: 40 gives 20, and 80 gives 30. It has effect only while aimTarget is zero.
void IKController::SetAimAngle(float degrees) { currentAimAngle = Clamp(degrees * 0.5f, -30, 30); }
// Takes precedence over the angle until an animation change ends the aiming.
void IKController::SetAimAngle(Vec3 point) { aimTarget = point - Up * 0.35f; }

bool IKController::HoldsWeapon() const {
    const CharacterInfo *info = characterAnimations->characterInfo.Get();
    return info && info->weapons && info->weapons->currentWeapon;
}

void IKController::HandleAnimationChange() {
    // The pose alone is not enough: without a weapon in hand the upper body is not bent.
    aiming = characterAnimations->HasAdditive(AdditiveFlag::Aiming) && HoldsWeapon();
    if (aiming) return; // the target stays
    aimTarget = Zero;
    // In the menu an armed character counts as aiming without the aiming pose, at a fixed angle
    // slightly below level.
    if (mainMenuOffset && HoldsWeapon()) {
        aiming = true;
        currentAimAngle = MenuAim;
    }
}

void IKController::OnInverseKinematics(Animator &animator) {
    if (!ikActive) return;
    // Comes before the handles are read, so those that hang from the bent bones are taken at their
    // new places. OnCreated fills the three bones together, so the spine is tested for all.
    if (aiming && spineBone) BendToAim(animator);
    // Both run ahead of the goals, so that handles or weights changed by them count in this same
    // pass.
    if (vehicleCharacter) vehicleCharacter->UpdateCharacter();
    if (handcuffs) handcuffs->UpdateHandcuffs();

    const auto goal = [&](Animator::Goal which, const Ref<SceneObject> &handle, float weight) {
        // A handle that is gone or has no weight leaves the limb to the animation.
        if (weight > 0 && handle) animator.SetGoal(which, handle->Position(), weight, handle->Rotation(), weight);
    };
    const auto hint = [&](Animator::Hint which, const Ref<SceneObject> &handle, float weight) {
        if (weight > 0 && handle) animator.SetHint(which, handle->Position(), weight);
    };
    goal(Animator::Goal::RightHand, rightHandIKH, rightHandWeight);
    goal(Animator::Goal::LeftHand, leftHandIKH, leftHandWeight);
    hint(Animator::Hint::RightElbow, rightElbowIKH, rightElbowWeight);
    hint(Animator::Hint::LeftElbow, leftElbowIKH, leftElbowWeight);
    goal(Animator::Goal::RightFoot, rightFootIKH, rightFootWeight);
    goal(Animator::Goal::LeftFoot, leftFootIKH, leftFootWeight);
    hint(Animator::Hint::RightKnee, rightKneeIKH, rightKneeWeight);
    hint(Animator::Hint::LeftKnee, leftKneeIKH, leftKneeWeight);
}

void IKController::BendToAim(Animator &animator) {
    // A frame of 0.02 seconds covers a fifth of the remaining way. The limit of 1 keeps a slow
    // frame from overshooting.
    const float fraction = std::min(1.0f, Time::Delta() * AimRate);
    if (aimTarget != Zero) {
        aimPoint += (aimTarget - aimPoint) * fraction;
    } else {
        // The angle is negated because a positive turn about the x axis looks down.
        aimRotation = Slerp(aimRotation, FromAngles(-currentAimAngle, 0, 0), fraction);
        // Even without a target the point is kept current, so that a new target is approached from
        // where he looks now.
        aimPoint = chestBone->Position() + Rotation() * aimRotation * Forward * AimDistance;
    }
    struct Bend {
        Ref<SceneObject> object;
        int bone;
        float weight;
    };
    // From the spine upwards, because turning a lower bone carries the upper ones along and would
    // spoil a bend already made there. With the default weights only the chest bends.
    const Bend bends[] = {{spineBone, bone::Spine, spineAimWeight}, {chestBone, bone::Chest, chestAimWeight},
        {upperChestBone, bone::UpperChest, upperChestAimWeight}};
    for (const Bend &bend : bends)
        if (bend.weight > 0 && bend.object) BendBoneTowards(*bend.object, aimPoint, bend.weight);
    for (const Bend &bend : bends)
        if (bend.weight > 0 && bend.object) animator.SetBoneRotation(bend.bone, bend.object->LocalRotation());
}

}
