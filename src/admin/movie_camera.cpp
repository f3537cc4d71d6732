/*
 * Flies a free camera by touch. OnStep sets the velocity of a physics body, keeps it within the
 * limits, turns the view and records position and angles; OnFrame draws the rig between the last
 * two records, so the picture stays smooth between steps. Turning towards a pose or a target takes
 * precedence over the look pad. The player's wishes are read from PlayerData at each use, so a
 * change takes effect during the flight.
 */
#include "admin/movie_camera.h"

#include "core/fixed_interpolation.h"
#include "core/player_data.h"
#include "engine/graphics.h"
#include "engine/scene.h"
#include "engine/time.h"
#include "engine/ui.h"
#include "player/character_info.h"
#include "player/fp_button.h"
#include "player/fp_joystick.h"
#include "player/game_manager.h"
#include "player/player_controller.h"
#include "player/player_position.h"
#include "ui/multiplayer_ui.h"
#include "ui/single_button.h"
#include "ui/underwater_ui.h"

namespace game {

namespace {

constexpr float LookInputScale = 0.01f, LookInputSmoothRate = 25; // degrees for a pixel; a second
constexpr float InstantLook = 0.05f;                              // degrees a step for each unit of look speed
constexpr float ClimbDrag = 200;                                  // pixels from standstill to full speed
constexpr float LeastInput = 0.00001f;
constexpr int OrderShown = 10, OrderHidden = 20, Stays = 35; // of layers: who is blinded, dies or is asked sees it

const PlayerData &Wishes() { return *PlayerData::Instance; }

template <class T> void Ease(T &value, T wanted, float speed) {
    // The share of the way covered in one step is capped at 1, so the value can't overshoot. With
    // a step of 0.02 s, a speed of 25 covers half of what is left.
    value += (wanted - value) * std::min(Time::Step * speed, 1.0f);
}

/// Goes towards what is wanted, at once when the player has switched the easing off.
template <class T> void Follow(T &value, T wanted, bool eased, float speed) {
    if (eased)
        Ease(value, wanted, speed);
    else
        value = wanted;
}

}

bool DoubleTap::Press() {
    // Presses at 5.0 and 5.6 make a pair. The pair is then forgotten, so a third at 5.9 starts a
    // new one. Never is -1, which lies a full second before the clock's start, so a first press at
    // 0 doesn't count as a second.
    const bool second = Time::Now() - first < 1;
    first = second ? Never : Time::Now();
    return second;
}

void MovieCamera::OnSetUp() { Receive("OnButtonPress", &MovieCamera::OnButtonPress); }

void MovieCamera::OnCreated() {
    Instance = *this;
    Object().SetActive(false);
}

// Switching

void MovieCamera::ToggleMovieCamera(bool on) {
    if (!on) {
        colRigidbody->Object().SetActive(false);
        Object().SetActive(false);
        movieCanvas->SetEnabled(false);
        DropCandidate();
        SetInterfaceVisible(true);
        return;
    }
    const PlayerController &player = *PlayerController::Instance;
    EndPoseMove();
    JumpTo(player.PlayerCamera->Position(), {0, PlayerPosition::Instance->GetPlayerRotation(), 0});
    cameraInterior = player.playerCharacterInfo->GetInteriorId();
    colRigidbody->Object().SetActive(true);
    Object().SetActive(true);
    movieCanvas->SetEnabled(true);
}

void MovieCamera::ToggleCanvas(bool on) { movieCanvas->SetEnabled(on && InUse()); }

void MovieCamera::ToggleUIButtonPressed() {
    if (interfaceTaps.Press()) SetInterfaceVisible(!interfaceVisible);
}

/// What lies below the dialogs goes, and with it what is said online. Names stay unless the player wants none. The
/// camera's own controls can't be seen then, but still be touched.
void MovieCamera::SetInterfaceVisible(bool visible) {
    // Hiding twice would decide namesStay again and gather the layers when they are already
    // hidden.
    if (interfaceVisible == visible) return;
    interfaceVisible = visible;
    movieCanvas->order = visible ? OrderShown : OrderHidden;
    movieCanvas->Get<UiGroup>()->opacity = visible ? 1 : 0;
    MultiplayerUI *online = MultiplayerUI::Instance.Get();
    // Decided when hiding and kept until the interface returns, so that showing undoes just what
    // hiding did, even if the player changes his wish in between.
    if (!visible) namesStay = online && !Wishes().GetMovieCameraHideNicknames();
    if (visible) {
        hiddenLayers.Show();
    } else {
        std::vector<const Canvas *> kept{movieCanvas.Get()};
        if (UnderwaterUI::Instance) kept.push_back(UnderwaterUI::Instance->canvas.Get());
        if (namesStay) kept.push_back(online->myCanvas.Get());
        hiddenLayers.HideBelow(Stays, kept);
    }
    if (!namesStay || !online) return;
    if (visible)
        online->ShowChat();
    else
        online->HideChat();
    online->ToggleDeathMessages(visible);
}

// Moving

void MovieCamera::OnFrame() {
    moveJoystickText->SetEnabled(!joystickInput->IsPressed());
    if (const bool usable = CustomAction != CustomActionType::None; customActionButton->Interactable() != usable)
        customActionButton->SetInteractable(usable);
    if (Touched()) EndPoseMove();
    if (glm::length(lookpadInput->LookInput()) >= LeastInput) AlwaysLookAtTarget = false;
    ApplyInterpolatedPose(FixedInterpolation::InterpolationFactor);
    UpdateTargetCandidate();
}

void MovieCamera::OnStep() {
    // Drawing leaves the rig somewhere between two steps. It is put on the latest one first,
    // because StepMove takes its directions from the rig's axes.
    ApplyInterpolatedPose(1);
    DropLostTarget();
    StepMove();
    ApplyLimits();
    StepLook();
    // The old record must be moved over before the new one replaces it. The position is read after
    // ApplyLimits, so a correction at the border is included.
    previousStepPosition = stepPosition;
    previousStepAngles = stepAngles;
    stepPosition = colRigidbody->Position();
    stepAngles = cameraAngles;
}

bool MovieCamera::Touched() const {
    return lookpadInput->IsPressed() || joystickInput->IsPressed() || updownInput->IsPressed();
}

void MovieCamera::ResetMotion() {
    moveFactor = Zero;
    verticalFactor = verticalTarget = 0;
    rawLook = lookDelta = spinMomentum = {0, 0};
}

/// At once, also in the picture.
void MovieCamera::JumpTo(Vec3 position, Vec3 angles) {
    ResetMotion();
    colRigidbody->SetVelocity(Zero);
    colRigidbody->Object().SetPosition(position);
    // Both records get the same pose; otherwise the next frames would slide over from the old
    // place.
    cameraAngles = stepAngles = previousStepAngles = angles;
    stepPosition = previousStepPosition = position;
    ApplyInterpolatedPose(1);
}

void MovieCamera::ApplyInterpolatedPose(float t) {
    const Vec3 angles = LerpAngles(previousStepAngles, stepAngles, t);
    // Only the yaw turns the rig, so its forward axis stays level and the joystick neither climbs
    // nor sinks when the camera looks up or down.
    Object().SetPose(Lerp(previousStepPosition, stepPosition, t), FromAngles(0, angles.y, 0));
    movieMainCamera->Object().SetLocalRotation(FromAngles(angles.x, 0, 0));
}

void MovieCamera::StepMove() {
    if (StepPoseMove()) return;
    StepClimbing();
    StepWalking();
    colRigidbody->SetVelocity(
        (Object().ForwardAxis() * moveFactor.z + Object().RightAxis() * moveFactor.x + Up * verticalFactor) *
        Wishes().GetMovieCameraMoveSpeed());
    StepFollowTarget();
}

/// The strip works as a throttle: a drag sets the speed, which a resting finger keeps.
void MovieCamera::StepClimbing() {
    const PlayerData &wishes = Wishes();
    if (!updownInput->IsPressed()) {
        Follow(verticalFactor, 0.0f, wishes.GetMovieCameraMoveStopSmooth(), wishes.GetMovieCameraMoveStopSmoothSpeed());
        // The target goes down with the speed, so a finger put back while the camera is braking
        // carries on from the present speed, not from the earlier one.
        verticalTarget = verticalFactor;
        return;
    }
    const float drag = updownInput->LookInput().y;
    // A drag of 50 pixels adds 0.25 and 50 more make 0.5; without a drag the target stays. With
    // instant movement any drag goes to 1 or -1 at once.
    verticalTarget = wishes.GetMovieCameraInstantMove() && drag != 0 ? SignOrZero(drag)
                                                                     : Clamp(verticalTarget + drag / ClimbDrag, -1, 1);
    Follow(verticalFactor, verticalTarget, wishes.GetMovieCameraMoveStartSmooth(),
        wishes.GetMovieCameraMoveStartSmoothSpeed());
}

void MovieCamera::StepWalking() {
    const PlayerData &wishes = Wishes();
    if (joystickInput->IsPressed())
        Follow(moveFactor,
            wishes.GetMovieCameraInstantMove() ? joystickInput->NMoveInput() : joystickInput->MoveInput(),
            wishes.GetMovieCameraMoveStartSmooth(), wishes.GetMovieCameraMoveStartSmoothSpeed());
    else
        Follow(moveFactor, Zero, wishes.GetMovieCameraMoveStopSmooth(), wishes.GetMovieCameraMoveStopSmoothSpeed());
    // Cleared after the easing, so a locked axis keeps no remainder of its earlier speed.
    if (!wishes.GetMovieCameraMoveAxes(0)) moveFactor.x = 0;
    if (!wishes.GetMovieCameraMoveAxes(1)) moveFactor.z = 0;
}

/// It glides along the border of the world instead of trembling at it. Insides lie below the city.
void MovieCamera::ApplyLimits() {
    Vec3 low(xLimits.x, yLimits.x, zLimits.x);
    const Vec3 high(xLimits.y, yLimits.y, zLimits.y), place = colRigidbody->Position();
    // The floor stays at least a metre below the camera here, so it never lifts the camera out of
    // a room.
    if (GameManager::Instance->PlayerInInterior()) low.y = std::min(low.y, place.y - 1);
    const Vec3 allowed = glm::clamp(place, low, high);
    if (allowed != place) colRigidbody->Object().SetPosition(allowed);
    // Each axis may go just as fast as takes it to the border in one step: 0.1 m away with a step
    // of 0.02 s, that is 5 m/s. At the border nothing is left outwards, while the other axes keep
    // their speed.
    const Vec3 velocity = colRigidbody->Velocity(),
               slowed = glm::clamp(velocity, (low - allowed) / Time::Step, (high - allowed) / Time::Step);
    if (slowed != velocity) colRigidbody->SetVelocity(slowed);
}

// Looking

void MovieCamera::StepLook() {
    // The first of the three that takes over ends the chain, so the look pad's values rest while a
    // pose or a target turns the camera.
    if (!StepPoseTurn() && !StepLookAtTarget()) StepLookByHand();
}

void MovieCamera::StepLookByHand() {
    const PlayerData &wishes = Wishes();
    const Vec2 drag = lookpadInput->LookInput();
    const float speed = wishes.GetMovieCameraLookSpeed();
    if (wishes.GetMovieCameraInstantLook())
        rawLook = glm::length(drag) < LeastInput ? Vec2(0, 0) : Normalized(drag) * speed * InstantLook;
    else
        Ease(rawLook, drag * LookInputScale * speed, LookInputSmoothRate);

    const bool pressed = lookpadInput->IsPressed();
    if (pressed) {
        // Matters when swipe spin is switched off during a spin: without this the old momentum
        // would return at the next release.
        if (std::exchange(lookReleased, false)) spinMomentum = {0, 0};
        if (wishes.GetMovieCameraSwipeSpin()) spinMomentum = rawLook * 0.5f;
    } else {
        lookReleased = true;
        // With swipe spin this is half of the last look: 2 degrees a step go on as 1, and nothing
        // in this method wears it down. Otherwise it is zero and the view comes to rest.
        rawLook = spinMomentum;
    }
    for (int axis : {0, 1})
        if (!wishes.GetMovieCameraLookAxes(axis)) rawLook[axis] = spinMomentum[axis] = 0;

    if (pressed) {
        Follow(lookDelta, rawLook, wishes.GetMovieCameraLookStartSmooth(), wishes.GetMovieCameraLookStartSmoothSpeed());
    } else {
        const bool eased = wishes.GetMovieCameraLookStopSmooth();
        Follow(lookDelta, rawLook, eased, wishes.GetMovieCameraLookStopSmoothSpeed());
        // Lets the next touch ease in from a standstill instead of from the spin.
        if (!eased) rawLook = {0, 0};
    }
    cameraAngles.x -= lookDelta.y;
    cameraAngles.y += lookDelta.x;
}

}
