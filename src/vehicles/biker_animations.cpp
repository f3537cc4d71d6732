/*
 * Poses a rider on a motorcycle by moving his body, the handles his limbs reach for, and his hips
 * and head. Mount ties him to the bike and puts him in the standing pose, UpdateCharacter then
 * runs once a frame, and Dismount undoes the ties. Each frame picks a pose, blends towards it into
 * currentPose, bends the result into the turn and last of all turns the bones. currentPose stays
 * free of the bend, while blendFromPose is recorded from what is really on screen.
 */
#include "vehicles/biker_animations.h"

#include "engine/animation.h"
#include "engine/physics.h"
#include "engine/time.h"
#include "player/character_animations.h"
#include "player/character_body.h"
#include "player/character_info.h"
#include "player/ik_controller.h"
#include "vehicles/car_controller.h"
#include "weapons/character_weapons.h"

#include <cmath>

namespace game {

namespace {

// LeastInState is longer than BlendSeconds, so a blend started by a change of pose is normally
// done before the next change.
constexpr float BlendSeconds = 0.25f, LeastInState = 0.5f, SteeringHold = 5;
constexpr int MotorcycleSeat = 1;

PosRotKey LerpKey(const PosRotKey &from, const PosRotKey &to, float t) {
    return {Lerp(from.pos, to.pos, t), LerpAngles(from.rot, to.rot, t)};
}
void Put(SceneObject &object, const PosRotKey &key) { object.SetLocalPose(key.pos, FromAngles(key.rot)); }

}

void BikerAnimations::OnCreated() { vehicleCharacterType = MotorcycleSeat; }

// Throws when currentCharacterType has no entry in the list.
const BikerCharacterType &BikerAnimations::Poses() const {
    return bikerCharacterTypes.at(static_cast<std::size_t>(currentCharacterType));
}

// Getting on and off

/// He sits in the middle of the bike's solids, which must not push each other away.
void BikerAnimations::IgnoreBike(bool ignore) {
    CapsuleCollider *capsule = rider->collider ? rider->collider->capsuleCollider.Get() : nullptr;
    if (!capsule) return;
    // Triggers push nothing, so they are left out, and so is his own capsule should it be found
    // below the bike.
    for (Collider *solid : carController->Object().AllBelow<Collider>())
        if (!solid->IsTrigger() && solid != capsule) Physics::IgnorePair(*capsule, *solid, ignore);
}

void BikerAnimations::Mount(CharacterInfo &character) {
    // Set before all else, since IgnoreBike and the pose methods below work on rider.
    rider = character;
    Object().SetActive(true);
    const int skeleton = static_cast<int>(character.skeletonType);
    // Other skeletons keep the character type that was set before.
    if (skeleton == 0 || skeleton == 1) currentCharacterType = skeleton;
    if (character.weapons) character.weapons->PostponeCurrentWeapon();
    IgnoreBike(true);
    character.Object().SetParent(&carController->Object());
    if (IKController *limbs = character.ikController.Get()) {
        // Switched off while the goals change and on again only when all six have their handles.
        limbs->DeactivateIK(true);
        limbs->SetIKWeight(IKGoal::LeftHand, ikHandles.leftHand.Get(), 1);
        limbs->SetIKWeight(IKGoal::RightHand, ikHandles.rightHand.Get(), 1);
        limbs->SetIKWeight(IKGoal::LeftFoot, ikHandles.leftFoot.Get(), 1);
        limbs->SetIKWeight(IKGoal::RightFoot, ikHandles.rightFoot.Get(), 1);
        limbs->SetIKWeight(IKHint::LeftKnee, ikHandles.leftKnee.Get(), 1);
        limbs->SetIKWeight(IKHint::RightKnee, ikHandles.rightKnee.Get(), 1);
        limbs->vehicleCharacter = this;
        limbs->ActivateIK();
    }
    LoadHandsPose();
    poseState = RiderPose::IdleStanding;
    // At 1 the blend is complete at once, so he takes the standing pose without passing through
    // another.
    LerpToBikerPose(currentPose, Poses().idleStandingPose, 1);
    ApplyBoneRotations();
    // Gives a first blend its start, so that it doesn't set out from the pose of an earlier ride.
    RecordBikerPose(blendFromPose);
}

void BikerAnimations::Dismount() {
    if (!rider) return;
    rider->Object().SetParent(nullptr);
    // Must come before rider is cleared, as the capsule is found through him.
    IgnoreBike(false);
    if (IKController *limbs = rider->ikController.Get()) {
        limbs->DeactivateIK(true);
        limbs->vehicleCharacter = nullptr;
    }
    rider = nullptr;
    // These bones belong to the rider who leaves. If they were kept, ApplyBoneRotations would go
    // on turning them for the next one.
    boneRotations.hipsTransform = boneRotations.headTransform = nullptr;
    Object().SetActive(false);
}

// Choosing a pose

RiderPose BikerAnimations::ChoosePose() const {
    const CarController &bike = *carController;
    // The order of the tests counts. Unless the bike is Reversing, any pose but Driving goes to
    // Driving at speed 1 or more, so Wheelie is reached from Driving and falls back to it. When no
    // test fits, he keeps the pose he has.
    if (standingAnimationOnly) return RiderPose::IdleStanding;
    if (bike.CurrentSpeed < 1 && !bike.Reversing && !bike.IsStoppie() && poseState != RiderPose::IdleStanding)
        return RiderPose::IdleStanding;
    if (bike.CurrentSpeed >= 1 && !bike.Reversing && poseState != RiderPose::Driving) return RiderPose::Driving;
    if (bike.CurrentSpeed >= 10 && bike.IntermittentAccelInput > 0 && !bike.IsWheelie() &&
        poseState != RiderPose::Wheelie)
        return RiderPose::Wheelie;
    // Below -0.5 means the bike moves more than 120 degrees away from where it points. Reversing
    // alone isn't enough, as it may still be rolling forwards.
    const bool backwards = glm::dot(bike.ForwardAxis(), Normalized(bike.m_Rigidbody->Velocity())) < -0.5f;
    if (bike.CurrentSpeed > 0 && bike.Reversing && backwards) return RiderPose::Reversing;
    return poseState;
}

// Null when there is no pose to go to, as with an empty reversing animation; the blend then lets
// its time run without moving him.
const BikerPoseData *BikerAnimations::TargetPose() const {
    switch (poseState) {
    case RiderPose::IdleStanding:
        return &Poses().idleStandingPose;
    case RiderPose::Driving:
        return &Poses().drivingPose;
    case RiderPose::Wheelie:
        return &Poses().wheeliePose;
    case RiderPose::Reversing:
        return Poses().reversingAnimation.empty() ? nullptr : &Poses().reversingAnimation.front().pose;
    case RiderPose::None:
        break;
    }
    return nullptr;
}

void BikerAnimations::UpdateCharacter() {
    if (!rider) return;
    const RiderPose wanted = timeInState > LeastInState ? ChoosePose() : poseState;
    if (wanted != poseState) {
        // A finished blend rests at 0.25, so the new one starts at 0. One cut off at 0.1 starts
        // the next at 0.15, with only 0.1 left to go.
        blendTime = BlendSeconds - blendTime;
        // Taken from the scene, with the bend of the turn in it, so the new blend starts from what
        // is seen and nothing jumps.
        RecordBikerPose(blendFromPose);
        poseState = wanted;
        timeInState = 0;
        currentReversingStep = 0;
        currentReversingTime = 0;
    }
    timeInState += Time::Delta();
    if (blendTime < BlendSeconds) {
        blendTime += Time::Delta();
        if (const BikerPoseData *target = TargetPose())
            LerpToBikerPose(blendFromPose, *target, blendTime / BlendSeconds);
        // Runs once, in the frame that completes the blend: with his feet down the bike stops
        // rolling.
        if (blendTime >= BlendSeconds && poseState == RiderPose::IdleStanding)
            carController->m_Rigidbody->SetVelocity(Zero);
    }
    if (blendTime >= BlendSeconds) {
        blendTime = BlendSeconds;
        if (poseState == RiderPose::Reversing) PlayReversingAnimation();
    }
    // Has to follow the pose, which it bends, and come before the bones are turned, which take the
    // bent angles.
    ApplySteeringPose();
    ApplyBoneRotations();
}

// Showing it

void BikerAnimations::LoadHandsPose() {
    // The hands are no part of the blended pose, so they are placed here once, at mounting, and
    // stay there.
    if (ikHandles.rightHand) Put(*ikHandles.rightHand, Poses().rightHandPos);
    if (ikHandles.leftHand) Put(*ikHandles.leftHand, Poses().leftHandPos);
}

void BikerAnimations::LerpToBikerPose(const BikerPoseData &from, const BikerPoseData &to, float t) {
    currentPose.characterPos = LerpKey(from.characterPos, to.characterPos, t);
    currentPose.rightFootPos = LerpKey(from.rightFootPos, to.rightFootPos, t);
    currentPose.leftFootPos = LerpKey(from.leftFootPos, to.leftFootPos, t);
    // Knees are only points for the limbs to bend towards, so their rotation is left out.
    currentPose.rightKneePos.pos = Lerp(from.rightKneePos.pos, to.rightKneePos.pos, t);
    currentPose.leftKneePos.pos = Lerp(from.leftKneePos.pos, to.leftKneePos.pos, t);
    ApplyBikerPose();
    // Hips and head are just noted here and reach the bones in ApplyBoneRotations, which has to be
    // called afterwards.
    currentPose.hipsRot = boneRotations.hipsRot = LerpAngles(from.hipsRot, to.hipsRot, t);
    currentPose.headRot = boneRotations.headRot = LerpAngles(from.headRot, to.headRot, t);
}

void BikerAnimations::ApplyBikerPose() {
    Put(rider->Object(), currentPose.characterPos);
    Put(*ikHandles.rightFoot, currentPose.rightFootPos);
    Put(*ikHandles.leftFoot, currentPose.leftFootPos);
    ikHandles.rightKnee->SetLocalPosition(currentPose.rightKneePos.pos);
    ikHandles.leftKnee->SetLocalPosition(currentPose.leftKneePos.pos);
}

// Reads the handles back from the scene. Hips and head come from boneRotations, the last angles
// asked for.
void BikerAnimations::RecordBikerPose(BikerPoseData &pose) const {
    const auto key = [](const SceneObject &object) { return PosRotKey{object.LocalPosition(), object.LocalAngles()}; };
    pose.characterPos = key(rider->Object());
    pose.rightFootPos = key(*ikHandles.rightFoot);
    pose.leftFootPos = key(*ikHandles.leftFoot);
    pose.rightKneePos.pos = ikHandles.rightKnee->LocalPosition();
    pose.leftKneePos.pos = ikHandles.leftKnee->LocalPosition();
    pose.hipsRot = boneRotations.hipsRot;
    pose.headRot = boneRotations.headRot;
}

void BikerAnimations::ApplyBoneRotations() {
    Animator *animator = rider->animations ? rider->animations->animator.Get() : nullptr;
    if (!animator) return;
    animator->SetBoneRotation(bone::Hips, FromAngles(boneRotations.hipsRot));
    animator->SetBoneRotation(bone::Head, FromAngles(boneRotations.headRot));
    // For a handcuffed rider the bones are also turned directly. The first call only looks them
    // up; turning starts with the next one.
    if (!rider->animations->IsHandcuffed() || !rider->boneHierarchy) return;
    if (!boneRotations.hipsTransform) {
        boneRotations.hipsTransform = (*rider->boneHierarchy)[bone::Hips];
        boneRotations.headTransform = (*rider->boneHierarchy)[bone::Head];
        return;
    }
    boneRotations.hipsTransform->SetLocalAngles(boneRotations.hipsRot);
    boneRotations.headTransform->SetLocalAngles(boneRotations.headRot);
}

const ReversingStep *BikerAnimations::GetReversingStep(int index) const {
    const auto &steps = Poses().reversingAnimation;
    return index >= 0 && index < static_cast<int>(steps.size()) ? &steps[static_cast<std::size_t>(index)] : nullptr;
}

/// The rider walks the bike backwards.
void BikerAnimations::PlayReversingAnimation() {
    currentReversingTime += Time::Delta();
    // With fewer than two steps there is never a next one, and the loop below would not end.
    if (Poses().reversingAnimation.size() < 2) return;
    while (true) {
        const ReversingStep *now = GetReversingStep(currentReversingStep),
                            *next = GetReversingStep(currentReversingStep + 1);
        if (!now || !next) {
            // Past the last step it starts over. The time left is kept, so the cycle runs on
            // evenly at any frame rate.
            currentReversingStep = 0;
            continue;
        }
        const float length = next->time - now->time;
        if (currentReversingTime < length || length <= 0) {
            LerpToBikerPose(now->pose, next->pose, length > 0 ? currentReversingTime / length : 1);
            return;
        }
        // Takes off the stretch that has passed. With steps at 0, 0.4 and 1.0 and a time of 0.5,
        // 0.1 is left in the second stretch, and the pose is a sixth of the way along it.
        currentReversingTime -= length;
        ++currentReversingStep;
    }
}

/// Bends the rider into the turn. The pose itself stays as it is, so nothing adds up.
void BikerAnimations::ApplySteeringPose() {
    if (standingAnimationOnly) return;
    const CarController &bike = *carController;
    const float turned = bike.MotoHandlebarAngle, lean = bike.MotoLeanZAngle;
    steeringHoldTime -= Time::Delta();
    // For five seconds after the last steering the pose is still written each frame, so the bend
    // can unwind along with handlebar and lean instead of staying where it was.
    if (bike.m_SteerAngle != 0 || (std::abs(lean) >= 1 && bike.CurrentSpeed > 10))
        steeringHoldTime = SteeringHold;
    else if (steeringHoldTime <= 0)
        return;

    const BikerCharacterType &poses = Poses();
    Vec3 hips = currentPose.hipsRot, head = currentPose.headRot;
    if (turned != 0) {
        // Mind the signs: the handlebar is negative to the left, while the lean is positive to the
        // left.
        const LowSpeedSteering &slow = turned < 0 ? poses.lowSpeedSteeringLeft : poses.lowSpeedSteeringRight;
        // With a maximum of 30, a handlebar at -15 takes hips and head half the way to the left
        // pose.
        const float share = std::abs(turned) / bike.m_MaximumSteerAngle;
        hips = LerpAngles(hips, slow.hipsRot, share);
        head = LerpAngles(head, slow.headRot, share);
    }
    const float share = std::abs(lean) / bike.m_MaximumSteerAngle;
    PosRotKey place = currentPose.characterPos;
    // A lean under 1 leaves the body alone. A greater one bends on from what the handlebar has
    // already done to hips and head.
    if (std::abs(lean) >= 1) {
        const HighSpeedSteering &fast = lean > 0 ? poses.highSpeedSteeringLeft : poses.highSpeedSteeringRight;
        hips = LerpAngles(hips, fast.hipsRot, share);
        head = LerpAngles(head, fast.headRot, share);
        place = LerpKey(place, fast.characterPos, share);
    }
    Put(rider->Object(), place);
    // Only the knee on the inside of the lean moves out. Upright, share is 0 and both go back to
    // their place in the pose.
    ikHandles.leftKnee->SetLocalPosition(
        lean >= 0 ? Lerp(currentPose.leftKneePos.pos, poses.highSpeedSteeringLeft.kneePos, share)
                  : currentPose.leftKneePos.pos);
    ikHandles.rightKnee->SetLocalPosition(
        lean <= 0 ? Lerp(currentPose.rightKneePos.pos, poses.highSpeedSteeringRight.kneePos, share)
                  : currentPose.rightKneePos.pos);
    boneRotations.hipsRot = hips;
    boneRotations.headRot = head;
}

// Fits the rider's capsule to the shape given for his character type; without a rider or a capsule
// nothing happens.
void BikerAnimations::UpdateCharacterCollider() {
    CapsuleCollider *capsule = rider && rider->collider ? rider->collider->capsuleCollider.Get() : nullptr;
    if (!capsule) return;
    capsule->SetCentre(Poses().colliderInfo.colliderCenter);
    capsule->SetHeight(Poses().colliderInfo.colliderHeight);
    capsule->SetAxis(1);
}

}
