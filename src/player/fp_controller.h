/*
 * Keeps the state of the moving player between frames and steps. Frames write the input fields,
 * steps use them to fill the velocity, ground and fall fields, and touches add the surface and the
 * last contact. The camera and the footsteps read the results from here. A second component
 * handles triggers and remembers the last area and house he entered.
 */
#pragma once

#include "core/game.h"

namespace game {

class CharacterInfo;
class FP_FootSteps;
class FP_Input;
class HouseExterior;
class InteractArea;
class PlayerController;

/// Step sounds of one surface: entry 0 is the landing or last played clip, the step clips follow.
struct Footsteps {
    std::string SurfaceTag = "Untagged";
    std::vector<ClipPtr> stepSounds;
};

/// Moves the first-person rig: walk, run, crouch, jump, fall.
class FP_Controller : public Component {
public:
    bool canControl = true, airControl = true, canCrouch = true, canJump = true, canRun = true;
    std::string crouchKey = "Left Ctrl", runKey = "Left Shift", jumpKey = "Space";
    Ref<WalkerCapsule> controller;
    Ref<CharacterInfo> characterInfo;
    Vec3 moveDirection = Zero; // metres a second
    Vec3 lastContactPoint = Zero;
    Ref<SoundSource> audioSource;
    Ref<FP_FootSteps> footsteps;
    Ref<SceneObject> cachedTransform;
    Ref<FP_Input> input;
    Vec3 crouchCenter = Zero;
    // crouching is the wish, not the height of the capsule, and grounded is the answer of the last
    // move.
    bool groundedOnce = false, crouching = false, grounded = false, crouchInput = false, jumpInput = false,
         runInput = false;
    // jumpInterval is measured in grounded steps without jump input, and fallingFlag is 1 from a
    // marked fall until the landing.
    int jumpInterval = 1, stepsSinceJump = 0, fallingFlag = 0, jumpsSinceLanding = 0, runBoost = 0;
    // groundPush is a share of the speed, not metres a second. crouchHeight is worked out at the
    // start from crouchHeightSetting.
    float groundPush = 0.75f, diagonalFactor = 1, crouchHeight = 0;
    float inputX = 0, inputZ = 0, standHeight = 0, speed = 0;
    std::string surfaceTag;
    int noCollisionSteps = 0;
    float gravity = 20, walkSpeed = 5, runSpeed = 7, jumpSpeed = 8, crouchSpeed = 2, crouchHeightSetting = 1;
    Ref<SceneObject> standingOnObject;
    float standingOnTime = 0;
    // Stands in fallStartHeight for a fall that has not begun, so no separate flag is needed.
    static constexpr float NoFall = -1337;
    float fallStartHeight = NoFall, fallDistance = 0, fallPauseTime = 0;
    // Zero until the start has read the camera's near plane.
    float savedNearClip = 0;

    bool IsCrouching() const;
    bool IsGrounded() const { return grounded; }
    bool IsRunning() const { return runInput; }
    float GetSpeed() const; // 0 to 1
    const std::string &SurfaceTag() const { return surfaceTag; }
    bool IsMoving() const;
    // Also drops the vertical speed, so a fall begins again from rest.
    void ResetMoveDirection() { moveDirection = Zero; }
    void PauseFallingDetection(float seconds);

private:
    void OnCreated() override;
    void OnStart() override;
    void OnFrame() override;
    void OnStep() override;
    void OnDisabled() override;
    void OnCapsuleTouch(const CapsuleTouch &touch) override;

    void ReadInputs();
    void ReportMovement();
    void TryJump();
    void UpdateCrouch();
    void TrackFall();
    bool HasHeadRoom() const;
    void PlaySound(const ClipPtr &clip);
    Routine CrouchDown();
    Routine StandUp();
    Routine RestoreNearClip();
    // Only standing up needs a handle, because it is requested anew in each grounded frame.
    RoutineHandle standingUp;
    bool jumpAsked = false; // since the last step: a short tap may fall between two
};

/// Routes the rig's trigger contacts to vehicles, doors, interaction areas and houses.
class FP_Collisions : public Component {
public:
    Ref<PlayerController> playerController;
    // Collider and component belong together: the component is looked up again only when the
    // collider changes.
    Ref<Collider> currentInteractAreaCollider;
    Ref<InteractArea> currentInteractArea;
    Ref<Collider> houseCollider;
    Ref<HouseExterior> houseExterior;

private:
    void OnTriggerEnter(Collider &other) override;
    void OnTriggerStay(Collider &other) override;
    void OnTriggerLeave(Collider &other) override;
    void OnDisabled() override;
};

}
