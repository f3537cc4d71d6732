/*
 * Holds the poses of a motorcycle rider and the state for moving between them. Each
 * BikerCharacterType is a full set for one skeleton: hand places, standing, driving and wheelie
 * poses, a timed reversing sequence and extra poses for slow and fast steering. The component
 * keeps the current pose, the pose it blends from and the times that go with them. It takes part
 * in the vehicle through the VehicleCharacter calls it overrides.
 */
#pragma once

#include "vehicles/vehicle_info.h"

namespace game {

class CarController;

struct PosRotKey {
    Vec3 pos = Zero, rot = Zero; // local
};
// Has no hands: their places sit in BikerCharacterType and are shared by its poses.
struct BikerPoseData {
    PosRotKey characterPos, rightFootPos, rightKneePos, leftFootPos, leftKneePos;
    Vec3 hipsRot = Zero, headRot = Zero;
};
struct ReversingStep {
    float time = 0;
    BikerPoseData pose;
};
// Turns only the hips and head, while fast steering also has places for the body and a knee.
struct LowSpeedSteering {
    Vec3 hipsRot = Zero, headRot = Zero;
};
struct HighSpeedSteering {
    PosRotKey characterPos;
    Vec3 kneePos = Zero, hipsRot = Zero, headRot = Zero;
};
struct BikerCharacterType {
    struct ColliderInfo {
        Vec3 colliderCenter = Zero;
        float colliderHeight = 0;
    };
    std::string name;
    PosRotKey rightHandPos, leftHandPos;
    BikerPoseData idleStandingPose, drivingPose, wheeliePose;
    std::vector<ReversingStep> reversingAnimation;
    LowSpeedSteering lowSpeedSteeringRight, lowSpeedSteeringLeft;
    HighSpeedSteering highSpeedSteeringRight, highSpeedSteeringLeft;
    ColliderInfo colliderInfo;
};
enum class RiderPose : int { None = 0, IdleStanding = 1, Driving = 2, Wheelie = 3, Reversing = 4 };

/// Poses the rider of a motorcycle.
class BikerAnimations : public VehicleCharacter {
public:
    struct IKHandles {
        Ref<SceneObject> rightHand, leftHand, rightFoot, leftFoot, rightKnee, leftKnee;
    };
    struct BoneRotations {
        Vec3 hipsRot = Zero, headRot = Zero;
        Ref<SceneObject> hipsTransform, headTransform;
    };
    Ref<CarController> carController;
    Ref<CharacterInfo> rider;
    IKHandles ikHandles;
    BoneRotations boneRotations;
    bool standingAnimationOnly = false;
    RiderPose poseState = RiderPose::None;
    float blendTime = 0, timeInState = 0;
    std::vector<BikerCharacterType> bikerCharacterTypes; // by skeleton
    // Starts at 0 while bikerCharacterTypes starts empty, so the list must be filled before this
    // can pick an entry.
    int currentCharacterType = 0;
    BikerPoseData currentPose, blendFromPose;
    int currentReversingStep = 0;
    float currentReversingTime = 0, steeringHoldTime = 0;

    void Mount(CharacterInfo &character) override;
    void Dismount() override;
    void UpdateCharacter() override;
    void UpdateCharacterCollider() override;

private:
    void OnCreated() override;
    void IgnoreBike(bool ignore);
    const BikerCharacterType &Poses() const;
    RiderPose ChoosePose() const;
    // A pointer, unlike the reference from Poses(), so the result can be null.
    const BikerPoseData *TargetPose() const;
    void RecordBikerPose(BikerPoseData &pose) const;
    void LerpToBikerPose(const BikerPoseData &from, const BikerPoseData &to, float t);
    void ApplyBikerPose();
    void ApplyBoneRotations();
    void LoadHandsPose();
    void PlayReversingAnimation();
    const ReversingStep *GetReversingStep(int index) const;
    void ApplySteeringPose();
};

}
