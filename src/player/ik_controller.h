/*
 * Keeps the handles, weights and aim state that other code sets at any time and the animator's
 * inverse kinematics pass later reads. Setting them moves nothing by itself: ActivateIK must have
 * been called, and bending also needs aiming.
 */
#pragma once

#include "core/game.h"

namespace game {

class CharacterAnimations;
class CharacterHandcuffsV2;
class VehicleCharacter;

enum class IKGoal : int { LeftFoot = 0, RightFoot = 1, LeftHand = 2, RightHand = 3 };
enum class IKHint : int { LeftKnee = 0, RightKnee = 1, LeftElbow = 2, RightElbow = 3 };

/// Pulls hands, feet, elbows and knees to their handles and bends the upper body to where the character aims.
class IKController : public Component {
public:
    bool ikActive = false;
    Ref<CharacterAnimations> characterAnimations;
    Ref<SceneObject> rightHandIKH, leftHandIKH, rightElbowIKH, leftElbowIKH, rightFootIKH, leftFootIKH, rightKneeIKH,
        leftKneeIKH;
    // Each belongs to the handle of the same name and has effect only above zero.
    float rightHandWeight = 0, leftHandWeight = 0, rightElbowWeight = 0, leftElbowWeight = 0, rightFootWeight = 0,
          leftFootWeight = 0, rightKneeWeight = 0, leftKneeWeight = 0;
    bool aiming = false, mainMenuOffset = false;
    float currentAimAngle = 0; // degrees, positive looks up
    Quat aimRotation = NoRotation;
    // The first slides towards the second. A zero aimTarget means none, and then currentAimAngle
    // decides.
    Vec3 aimPoint = Zero, aimTarget = Zero;
    Ref<SceneObject> spineBone, chestBone, upperChestBone;
    // Shares of the full tilt, from 0 to 1.
    float spineAimWeight = 0, chestAimWeight = 1, upperChestAimWeight = 0;
    Ref<VehicleCharacter> vehicleCharacter;
    Ref<CharacterHandcuffsV2> handcuffs;

    void ActivateIK();
    void DeactivateIK(bool clear);
    void SetIKWeight(IKGoal goal, SceneObject *handle, float weight);
    void SetIKWeight(IKHint hint, SceneObject *handle, float weight);
    void SetAimAngle(float degrees);
    void SetAimAngle(Vec3 point);
    // Shows only at the next animation change, where the flag is read.
    void ApplyMainMenuOffset(bool on) { mainMenuOffset = on; }
    Animator *animator() const;

private:
    void OnSetUp() override;
    void OnCreated() override;
    void OnInverseKinematics(Animator &animator) override;
    void HandleAnimationChange();
    bool HoldsWeapon() const;
    void BendToAim(Animator &animator);
};

}
