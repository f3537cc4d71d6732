#pragma once

#include "core/game.h"
#include "ui/hidden_layers.h"

#include <optional>

namespace game {

class FP_Joystick;
class FP_Lookpad;
class SingleButton;

/// A place and a direction that the film comes back to.
struct MovieCameraPose {
    Vec3 position = Zero, rotation = Zero;
    int interior = -1; // in which the camera was started; -1 outside
};

enum class CustomActionType : int { None = 0, TeleportToCameraPose = 1, MoveToCameraPose = 2 };
enum class CameraTargetType : int { None = 0, Position = 1, Character = 2, Vehicle = 3 };

/// Two presses within a second.
struct DoubleTap {
    static constexpr float Never = -1;
    float first = Never; // game clock
    bool Press();        // true with the second one
};

/// A free camera that flies through the city under controls of its own; in use while it is active and enabled.
///
/// A body without weight carries it in physics steps. The rig that is drawn follows between two steps: it carries the
/// yaw, the camera below it the pitch.
class MovieCamera : public Component {
public:
    static inline Ref<MovieCamera> Instance;

    // Set with the scene
    Ref<Camera> movieMainCamera;
    Ref<Canvas> movieCanvas; // its controls
    Ref<FP_Lookpad> lookpadInput, updownInput;
    Ref<FP_Joystick> joystickInput;
    Ref<Body> colRigidbody;
    Ref<Label> moveJoystickText;
    Ref<SingleButton> customActionButton;
    Vec2 xLimits{0, 0}, yLimits{0, 0}, zLimits{0, 0}; // metres, where it may fly

    // Switching
    bool InUse() const { return IsActiveAndEnabled(); }
    static bool Filming() { return Instance && Instance->InUse(); }
    void ToggleMovieCamera(bool on); // only its own side: players start and stop it by `PlayerController`
    void ToggleCanvas(bool on);      // its own layer, which shows only while it is in use
    void ToggleUIButtonPressed();    // twice hides the interface or brings it back
    bool InterfaceVisible() const { return interfaceVisible; }

    // Poses, by their place in the list
    std::vector<MovieCameraPose> savedPoses;
    int nextPoseIndex = 0; // where the custom action goes
    CustomActionType CustomAction = CustomActionType::None;
    void SaveCameraPose();
    void LoadCameraPose(int index);
    void DeleteCameraPose(int index);
    void MoveCameraPose(int index); // one place up
    void CustomActionButtonPressed();

    // What it looks at and moves with
    CameraTargetType CurrentTargetType = CameraTargetType::None;
    bool AlwaysLookAtTarget = false, MoveWithTarget = false, RotateWithTarget = false;
    void SetTarget(Vec3 position);
    void SetTarget(SceneObject *object); // a character or a vehicle, else nothing changes
    Vec3 GetTargetPoint() const;
    SceneObject *GetTargetTransform() const; // none for places
    void OnButtonPress();                    // of "Select Target"

private:
    void OnSetUp() override;
    void OnCreated() override;
    void OnFrame() override;
    void OnStep() override;

    void SetInterfaceVisible(bool visible);
    void ResetMotion();
    void ApplyInterpolatedPose(float t);
    void JumpTo(Vec3 position, Vec3 angles);
    bool Touched() const;

    void StepMove();
    void StepClimbing();
    void StepWalking();
    void ApplyLimits();
    void StepLook();
    void StepLookByHand();

    void StartMoveToNextPose();
    bool StepPoseMove();
    bool StepPoseTurn();
    void EndPoseMove();

    void DropLostTarget();
    bool StepLookAtTarget();
    void StepFollowTarget();
    void UpdateTargetCandidate();
    void ProbeForTarget();
    bool ShowsCandidate() const;
    void DropCandidate();

    // Degrees: pitch looks down, yaw turns right, roll is carried along and never shown
    Vec3 cameraAngles = Zero;
    Vec3 stepPosition = Zero, previousStepPosition = Zero, stepAngles = Zero, previousStepAngles = Zero;
    Vec3 moveFactor = Zero;                       // x sideways, z ahead, up to 1
    float verticalFactor = 0, verticalTarget = 0; // -1 to 1
    Vec2 rawLook{0, 0}, lookDelta{0, 0};          // degrees a step
    Vec2 spinMomentum{0, 0};                      // goes on after the finger has left
    bool lookReleased = false;
    int cameraInterior = -1;
    DoubleTap interfaceTaps, actionTaps;
    bool interfaceVisible = true;
    bool namesStay = false; // while it is hidden; without the chat
    HiddenLayers hiddenLayers;

    // The flight to a pose
    bool poseMoveActive = false, poseTurnActive = false;
    Vec3 poseMoveStartPosition = Zero, poseMoveStartAngles = Zero, poseMoveTargetPosition = Zero,
         poseMoveTargetAngles = Zero;
    float poseMoveDistance = 0, poseTurnProgress = 0;

    // The target
    Vec3 fixedTargetPosition = Zero;
    Ref<CharacterInfo> targetCharacter;
    int targetCharacterId = 0; // bodies are used again for others
    Ref<VehicleInfo> targetVehicle;
    std::optional<Vec3> followOffset;        // from the camera to the target's point
    std::optional<float> followYawReference; // of the target when following began
    Ref<SceneObject> followed;               // somebody on foot, later his car
    Ref<SceneObject> candidateTarget;        // under "Select Target"
    float lastTargetProbeTime = 0;
};

}
