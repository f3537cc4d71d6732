#pragma once

#include "core/game.h"

#include <array>

namespace game {

class CharacterInfo;
class VehicleInfo;

class RagdollBody : public Component {
public:
    Ref<Body> rigidBody;
    Ref<Collider> collider;
    Ref<Component> characterJoint;
    Ref<SceneObject> originalTransform, lockedTransform; // the second: a rigid version of the same part, or none
    bool locked = false;

    SceneObject &Transform() const;
    void Lock();
    void Unlock();

private:
    void OnSetUp() override;
};

/// Eleven bodies that lie in a pool until a character falls.
class Ragdoll : public Component {
public:
    std::vector<Ref<RagdollBody>> bodies;
    Ref<CharacterInfo> characterInfo; // using it now
    bool restPoseStored = false;
    std::vector<Vec3> restPositions;
    std::vector<Quat> restRotations;

    bool IsAvailable() const { return !characterInfo; }
    void SetCharacter(CharacterInfo &character);
    void ResetBodies();
    void StartBodies();
    void PauseBodies();
    void StopBodies();
    void Settle(); // each step while it lies

private:
    void OnSetUp() override;
    std::vector<Vec3> lay; // a point of each body when last looked at
    float looksAt = 0;     // seconds
};

/// Lets a borrowed ragdoll drive the character's bones.
class RagdollController : public Component {
public:
    Ref<CharacterInfo> characterInfo;
    Ref<Animator> animator;
    std::array<Ref<SceneObject>, 11> bones;
    Ref<Ragdoll> ragdoll;
    bool simulate = false, ragdollActive = false, poseMatched = false;
    float simulationTimeLeft = 0;
    Ref<VehicleInfo> ignoredVehicle;
    int ignoreVehicleSteps = 0;
    float maxFollowSpeed = 10;
    Vec3 startVelocity = Zero, startTurning = Zero; // of who is under way when he falls; for one fall

    void StartRagdoll(Vec3 force, float simulationTime);
    void StopRagdoll();
    void AddForce(Vec3 force);
    void MatchRagdollWithCharacterPose();
    void IgnoreVehicleColliders(VehicleInfo *vehicle, int steps);
    void SimulateRagdoll();

private:
    void OnSetUp() override;
    void OnStep() override;
    void OnFrame() override;
    void SlowBeforeImpact();
    void StayLow();
};

}
