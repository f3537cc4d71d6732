/*
 * Walks, jumps, crouches and drops the player's capsule, and reports the places he enters. Frames
 * read keys or touch controls, choose the animation and start crouching; steps turn the same
 * inputs into a velocity, move the capsule and measure falls. A jump is shared: TryJump makes the
 * sound and counts it, while OnStep gives the upward speed after its own test. Capsule touches on
 * the ground allow the next jump and name the surface for the footsteps. The trigger part passes
 * cars, doors, areas and houses on to their owners.
 */
#include "player/fp_controller.h"

#include "characters/ai_character_movement.h"
#include "core/game_controller.h"
#include "core/layers.h"
#include "core/player_data.h"
#include "core/tags.h"
#include "engine/graphics.h"
#include "engine/input.h"
#include "engine/sound.h"
#include "engine/time.h"
#include "houses/door.h"
#include "houses/house_exterior.h"
#include "multiplayer/mp_characters_streamer.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/mp_client_positions_update.h"
#include "player/character_animations.h"
#include "player/character_health.h"
#include "player/character_info.h"
#include "player/fp_button.h"
#include "player/fp_camera_look.h"
#include "player/fp_input.h"
#include "player/fp_joystick.h"
#include "player/game_manager.h"
#include "player/interact_area.h"
#include "player/player_controller.h"
#include "player/player_position.h"
#include "ui/first_steps.h"
#include "weapons/shooting_controller.h"
#include "weapons/weapon_info.h"
#include "weapons/weaps_manager.h"

namespace game {

namespace {

constexpr float HarmlessFall = 10, MostFallDamage = 200; // metres, health
constexpr float CrouchRate = 15;                         // a second
constexpr float LowestOutside = -20;                     // nobody is moved below
constexpr int StepsWithoutCollisions = 60;

Camera *PlayerCamera() { return PlayerController::Instance->PlayerCamera.Get(); }

}

void FP_Controller::OnCreated() {
    controller = Get<WalkerCapsule>();
    input = Get<FP_Input>();
    footsteps = Get<FP_FootSteps>();
    characterInfo = Get<CharacterInfo>();
    cachedTransform = Object();
}

void FP_Controller::OnStart() {
    standHeight = controller->Height();
    // A capsule cannot be lower than twice its radius: with a radius of 0.6 a setting of 1 becomes
    // 1.2.
    crouchHeight = std::max(crouchHeightSetting, controller->Radius() * 2);
    speed = walkSpeed;
    // Lets the very first jump through without waiting for a step on the ground.
    stepsSinceJump = jumpInterval;
    audioSource = Object().Add<SoundSource>();
    audioSource->placed = 0;
    // The centre sinks by half of the lost height, so the feet stay where they are: from 2 to 1 it
    // moves to -0.5, and the bottom remains at -1.
    crouchCenter = {controller->Centre().x, (standHeight - crouchHeight) * -0.5f, controller->Centre().z};
    if (PlayerCamera()) savedNearClip = PlayerCamera()->nearPlane;
}

// The exact comparison works because CrouchDown ends by setting this very height. It keeps him
// crouching beneath something low after the button is let go.
bool FP_Controller::IsCrouching() const { return crouchInput || controller->Height() == crouchHeight; }
float FP_Controller::GetSpeed() const { return std::max(std::abs(inputX), std::abs(inputZ)); }
bool FP_Controller::IsMoving() const { return IsActiveAndEnabled() && (runInput || inputX > 0 || inputZ > 0); }

// Forgets the fall so far. Until the time has run out in TrackFall, falls are neither measured nor
// punished.
void FP_Controller::PauseFallingDetection(float seconds) {
    fallPauseTime = seconds;
    fallStartHeight = NoFall;
    fallDistance = 0;
}

// Once a frame: inputs, and what they ask for

void FP_Controller::OnFrame() {
    if (!canControl) return;
    ReadInputs();
    ReportMovement();
    TryJump();
    // Crouching starts and ends only on the ground. In the air, more than about 1.41 m between him
    // and the last contact point marks a fall, and only a marked fall is heard on landing.
    if (grounded)
        UpdateCrouch();
    else if (SquaredDistance(Position(), lastContactPoint) > 2)
        fallingFlag = 1;
    if ((runInput || !grounded || jumpInput) && ShootingController::Instance->ScopeActive())
        ShootingController::Instance->HideSniperScope();
}

void FP_Controller::ReadInputs() {
    if (!input->UseMobileInput) {
        // Opposite keys held together cancel out: 1 - 1 = 0.
        const auto axis = [](const char *less, const char *more) {
            return (Input::IsHeld(more) ? 1.0f : 0.0f) - (Input::IsHeld(less) ? 1.0f : 0.0f);
        };
        inputX = axis("A", "D");
        inputZ = axis("S", "W");
        crouchInput = Input::IsHeld(crouchKey);
        runInput = Input::IsHeld(runKey);
        jumpInput = Input::IsHeld(jumpKey);
        return;
    }
    // IsCrouching still sees the crouchInput of the frame before, which is read further down.
    runBoost = input->Run() && canRun && !IsCrouching() ? 1 : 0;
    const bool touched = input->mobileInputs.moveJoystick && input->mobileInputs.moveJoystick->IsPressed();
    const Vec3 move = touched ? input->MoveInput() : Zero;
    inputX = move.x;
    // The run button pushes the stick to its end: 0.3 becomes 1.3 and is cut to 1, and -0.2
    // becomes -1.
    inputZ = Clamp(move.z + SignOrOne(move.z) * static_cast<float>(runBoost), -1, 1);
    crouchInput = input->Crouch();
    // Backwards does not count as running, so he gets the full input but only walking speed.
    runInput = input->Run() && inputZ >= 0;
    // Holds a tap through all frames up to the next step. Without it a tap that ends between two
    // steps would never reach OnStep.
    jumpAsked = jumpInput = input->Jump() || jumpAsked;
}

// A stick at 0.4 walks and one at 0.6 jogs, but crouching allows no more than walking. The
// animations hear of it only when the state changes.
void FP_Controller::ReportMovement() {
    const float most = GetSpeed();
    MovementState state = MovementState::Idle;
    if (runInput && !crouching)
        state = MovementState::Running;
    else if (most > 0.5f && !crouching)
        state = MovementState::Jogging;
    else if (most > 0)
        state = MovementState::Walking;
    if (state != characterInfo->animations->CurrentMovement()) characterInfo->animations->ChangeMovement(state);
}

void FP_Controller::TryJump() {
    // jumpsSinceLanding stays at 1 until a touch on the ground clears it, so the sound and the
    // network flag come once for a jump, however many frames it lasts.
    if (jumpsSinceLanding != 0 || !jumpInput || stepsSinceJump < jumpInterval || IsCrouching()) return;
    PlaySound(footsteps ? footsteps->jumpSound : nullptr);
    ++jumpsSinceLanding;
    if (PlayerCamera()) PlayerCamera()->nearPlane = 0.05f; // close walls and roofs stay closed
    Start(RestoreNearClip());
    if (Online() && MPClient::Instance->clientPositionsUpdate)
        MPClient::Instance->clientPositionsUpdate->jumpToggle = true;
}

/// Beneath something low he stays down, and stands up as soon as he has left it.
void FP_Controller::UpdateCrouch() {
    // crouching follows the wish at once, while the capsule needs several frames to get there.
    if (const bool wanted = crouchInput && canCrouch; wanted != crouching) {
        crouching = wanted;
        if (crouching) Start(CrouchDown());
    }
    // Asked again in each grounded frame, which is how he rises once the roof has ended. The
    // handle keeps a second routine from starting while one is at work.
    if (!crouching && controller->Height() < standHeight && !standingUp && HasHeadRoom()) Start(standingUp, StandUp());
}

// Sweeps a sphere as wide as the capsule upwards from its centre: at height 1 it must travel 1 m
// without a hit.
bool FP_Controller::HasHeadRoom() const {
    return !Physics::SweepSphere(
        controller->Bounds().Centre(), controller->Radius(), Up, controller->Height() * 0.5f + 0.5f);
}

Routine FP_Controller::CrouchDown() {
    // Centre and height move by the same share, which holds the feet still: halfway from 2 to 1
    // the centre is at -0.25 and the bottom at -0.25 - 0.75 = -1.
    while (canCrouch && crouchInput && controller->Centre().y > crouchCenter.y + 0.01f) {
        const float t = Clamp01(Time::Delta() * CrouchRate);
        controller->SetCentre(Lerp(controller->Centre(), crouchCenter, t));
        controller->SetHeight(Lerp(controller->Height(), crouchHeight, t));
        co_await NextFrame();
    }
    // Let go too early: the capsule stays at the height it has reached, and StandUp raises it from
    // there.
    if (!canCrouch || !crouchInput) co_return;
    // The blend only comes near its goal, and IsCrouching needs the exact height.
    controller->SetCentre(crouchCenter);
    controller->SetHeight(crouchHeight);
    characterInfo->animations->SetAdditive(AdditiveFlag::Crouching, true);
}

Routine FP_Controller::StandUp() {
    // The standing centre is at 0. A renewed wish to crouch ends the loop and leaves the capsule
    // to CrouchDown.
    while (!(canCrouch && crouchInput) && controller->Centre().y < -0.01f) {
        const float t = Clamp01(Time::Delta() * CrouchRate);
        controller->SetCentre(Lerp(controller->Centre(), Zero, t));
        controller->SetHeight(Lerp(controller->Height(), standHeight, t));
        co_await NextFrame();
    }
    if (canCrouch && crouchInput) co_return;
    controller->SetCentre(Zero);
    controller->SetHeight(standHeight);
    characterInfo->animations->SetAdditive(AdditiveFlag::Crouching, false);
}

Routine FP_Controller::RestoreNearClip() {
    // Both waits share these two seconds: first until he has left the ground, then until he stands
    // on something below his own position. When time runs out the near plane is restored anyway.
    float timeout = 2;
    for (; grounded && timeout > 0; timeout -= Time::Delta())
        co_await NextFrame();
    for (; timeout > 0 && !(grounded && lastContactPoint.y < Position().y); timeout -= Time::Delta())
        co_await NextFrame();
    if (PlayerCamera()) PlayerCamera()->nearPlane = savedNearClip;
}

void FP_Controller::PlaySound(const ClipPtr &clip) {
    if (!clip || !Setting(BoolSetting::Sound)) return;
    audioSource->clip = clip;
    audioSource->Play();
}

// Once a step: movement

void FP_Controller::OnStep() {
    // This step still sees the tap in jumpInput. Clearing comes before the returns below, so a tap
    // made while he is frozen is not saved up.
    jumpAsked = false;
    if (!canControl) inputX = inputZ = 0; // he still falls, and slides to a stop
    if (PlayerPosition::Instance->IsFrozen()) return;
    if (Position().y < LowestOutside && !GameManager::Instance->PlayerInInterior()) return;
    if (!controller->IsEnabled()) return;
    // Counts the steps with collisions switched off and turns them on again at the 61st.
    if (!controller->DetectsCollisions() && ++noCollisionSteps > StepsWithoutCollisions) {
        noCollisionSteps = 0;
        controller->SetDetectCollisions(true);
    }

    // With both inputs at 1 the length is 1.41 and the factor 0.71. Inputs shorter than 1 keep the
    // factor 1, so a half-pushed stick stays slow.
    diagonalFactor = 1 / std::max(1.0f, std::hypot(inputX, inputZ)); // aslant he is as fast as straight ahead
    if (grounded) {
        const bool armed = WeapsManager::Instance->CurrentWeapon();
        // Crouching wins over running, and a weapon in hand costs one metre a second.
        speed = crouching ? crouchSpeed : runInput && canRun ? (armed ? runSpeed - 1 : runSpeed) : walkSpeed;
        // The push down scales with speed, at 5 it is 3.75 m/s, and presses him to the ground on
        // slopes and steps so that the move keeps reporting contact.
        moveDirection =
            Object().DirectionToWorld({inputX * diagonalFactor, -groundPush, inputZ * diagonalFactor}) * speed;
        groundedOnce = true;
        // Counts only grounded steps with the jump let go. Holding the button therefore gives one
        // jump, not a row of them.
        if (!jumpInput) {
            ++stepsSinceJump;
        } else if (canJump && !IsCrouching() && stepsSinceJump >= jumpInterval) {
            stepsSinceJump = 0;
            // Replaces the push down. Speed 8 against gravity 20 lifts him about 64 / 40 = 1.6 m.
            moveDirection.y = jumpSpeed;
        }
    } else if (airControl && groundedOnce) {
        // In the air he can steer with the speed of his last step on the ground, while the
        // vertical speed is carried on. Before he has first stood somewhere he only falls.
        moveDirection = Object().DirectionToWorld(
            {inputX * speed * diagonalFactor, moveDirection.y, inputZ * speed * diagonalFactor});
    }
    moveDirection.y -= gravity * Time::Step;
    grounded = controller->Move(moveDirection * Time::Step);
    TrackFall();
}

/// Falls are measured in pieces of more than a metre, from the first step in the air.
void FP_Controller::TrackFall() {
    if (fallPauseTime > 0) {
        fallPauseTime -= Time::Step;
    } else if (grounded) {
        // 15 m cost 225 / 5 = 45 health, and from about 31.6 m the limit of 200 applies. Health is
        // left alone if he is already dead.
        if (fallDistance > HarmlessFall && characterInfo->IsAlive())
            characterInfo->health->TakeDamage(
                Clamp(fallDistance * fallDistance / 5, 0, MostFallDamage), Zero, nullptr, true);
        fallStartHeight = NoFall;
        fallDistance = 0;
    } else if (fallStartHeight == NoFall) {
        fallStartHeight = Position().y;
    } else if (const float drop = fallStartHeight - Position().y; drop > 1) {
        fallDistance += drop;
        fallStartHeight = Position().y;
    }
}

void FP_Controller::OnCapsuleTouch(const CapsuleTouch &touch) {
    // Below 0.7 the surface is steeper than about 45 degrees, so characters are shoved aside when
    // he walks into them, not when he stands on them.
    if (auto *other = touch.Other().Get<AICharacterMovement>(); other && touch.normal.y < 0.7f)
        other->MakeRoom(-touch.normal, touch.motion);
    // Walls and ceilings touched in the air must not end a fall, allow a new jump or change the
    // surface.
    if (!grounded) return;
    if (fallingFlag == 1) PlaySound(footsteps ? footsteps->landSound : nullptr);
    fallingFlag = 0;
    jumpsSinceLanding = 0;
    lastContactPoint = touch.point;
    surfaceTag = touch.other->Object().Tag();
    if (touch.other->Object().Layer() != layer::MpCharCollider) return;
    // A new character starts the clock again. Touching other ground in between does not, so the
    // time on the same one adds up over several contacts until it exceeds 5 s.
    if (standingOnObject != &touch.other->Object()) {
        standingOnObject = touch.other->Object();
        standingOnTime = 0;
        return;
    }
    standingOnTime += Time::Step;
    if (standingOnTime <= 5) return;
    standingOnTime = 0;
    if (MPCharacterCollider *other = standingOnObject->Get<MPCharacterCollider>()) other->Disable(true);
}

void FP_Controller::OnDisabled() {
    // Otherwise the button would stay down and he would crouch as soon as he is switched on again.
    if (input && input->mobileInputs.crouchButton) input->mobileInputs.crouchButton->untoggle();
    // A jump may have left the near plane changed. Zero means that OnStart has saved none.
    if (savedNearClip != 0 && PlayerCamera()) PlayerCamera()->nearPlane = savedNearClip;
    fallStartHeight = NoFall;
    fallDistance = 0;
}

// Triggers

void FP_Collisions::OnTriggerEnter(Collider &other) {
    SceneObject &object = other.Object();
    if (object.Tag() == tag::Car) {
        playerController->ShowEnterVehicleButton(other);
    } else if (object.Tag() == tag::Door) {
        playerController->EnteredDoorArea(object);
    } else if (object.Tag() == tag::InteractArea) {
        // The component is looked up only for a new collider, but the area is told of every entry.
        // Houses below work alike.
        if (currentInteractAreaCollider != &other) {
            currentInteractAreaCollider = other;
            currentInteractArea = object.Get<InteractArea>();
        }
        if (currentInteractArea) currentInteractArea->PlayerEnteredArea();
    } else if (object.Tag() == tag::House) {
        if (houseCollider != &other) {
            houseCollider = other;
            houseExterior = object.Get<HouseExterior>();
        }
        if (!houseExterior) return;
        houseExterior->StartInteriorLoading();
        Tell(&FirstSteps::SeesHouse, *houseExterior);
    } else if (object.Layer() == layer::MpCharCollider && Online() && MPClient::Instance->charactersStreamer) {
        MPClient::Instance->charactersStreamer->OnPlayerEnterCharCollider(object);
    }
}

void FP_Collisions::OnTriggerStay(Collider &other) {
    if (other.Object().Tag() == tag::Door) {
        if (!playerController->currentDoor && playerController->fp_Controller->canControl) // again, after a taser
            playerController->EnteredDoorArea(other.Object());
        // Runs for as long as he stays in the door's trigger, after a lost door has been taken up
        // again above.
        playerController->UpdateDoor();
    }
    // He has left one car and still stands beside another
    if (other.Object().Tag() == tag::Car && !playerController->candidateVehicle)
        playerController->ShowEnterVehicleButton(other);
}

void FP_Collisions::OnTriggerLeave(Collider &other) {
    SceneObject &object = other.Object();
    if (object.Tag() == tag::Car) {
        playerController->HideEnterVehicleButton(&other);
    } else if (object.Tag() == tag::Door) {
        playerController->ExitedDoorArea(&object);
    } else if (object.Tag() == tag::InteractArea) {
        // Asks the collider he has left, not the remembered area: where two areas overlap, that
        // may be the other one.
        if (InteractArea *area = object.Get<InteractArea>()) area->PlayerExitedArea();
    } else if (object.Layer() == layer::MpCharCollider && Online() && MPClient::Instance->charactersStreamer) {
        MPClient::Instance->charactersStreamer->OnPlayerExitCharCollider(object);
    }
}

/// Who is switched off leaves every place without being told.
void FP_Collisions::OnDisabled() {
    if (currentInteractArea) currentInteractArea->PlayerExitedArea();
    if (!playerController) return;
    playerController->HideEnterVehicleButton(nullptr);
    // No collider is at hand here, so the door itself supplies the object that a normal exit would
    // pass.
    if (playerController->currentDoor) playerController->ExitedDoorArea(&playerController->currentDoor->Object());
}

}
