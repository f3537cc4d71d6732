/*
 * Moves the player between first person, third person, a vehicle and the movie camera, and keeps
 * cameras, input, canvases and his visible body in step. playerState and playerCameraState say
 * which view holds, and ShowControlsCanvases and GetCurrentPlayerCamera read them, so each change
 * of view sets them before it shows any controls. SwitchPlayerCamera is the hub: it leaves first
 * person at once and returns either at once or by a flight into the head, which ends by calling it
 * again.
 */
#include "player/player_controller.h"

#include "admin/movie_camera.h"
#include "ads/custom_ads_manager.h"
#include "core/player_data.h"
#include "engine/animation.h"
#include "engine/graphics.h"
#include "engine/navigation.h"
#include "engine/time.h"
#include "engine/ui.h"
#include "multiplayer/sync_player_controlled_position.h"
#include "player/character_animations.h"
#include "player/character_body.h"
#include "player/character_info.h"
#include "player/fp_camera_look.h"
#include "player/game_manager.h"
#include "player/ik_controller.h"
#include "player/player_3rd_character.h"
#include "player/player_position.h"
#include "player/third_person_camera.h"
#include "ui/game_screen.h"
#include "ui/stats_ui.h"
#include "ui/vehicle_fuel_ui.h"
#include "ui/weaps_stats_ui.h"
#include "vehicles/car_input.h"
#include "vehicles/heli_controller.h"
#include "vehicles/vehicle_info.h"
#include "weapons/shooting_controller.h"
#include "weapons/weaps_manager.h"

namespace game {

namespace {

constexpr float LowGraphicsView = 50; // degrees

}

void PlayerController::OnCreated() { Instance = this; }

void PlayerController::OnStart() {
    Tell(&PlayerPosition::UpdatePosition, false);
    // Kept from the start, so that RestorePlayerCameraCullingMask can undo later changes to the
    // layers.
    playerCameraCullingMask = PlayerCamera->layers;
    if (fpDoorHandle && !fpDoorHandleButton) fpDoorHandleButton = fpDoorHandle->Get<Button>();
    const PlayerData &data = *PlayerData::Instance;
    if (!data.GetBoolSetting(BoolSetting::HighGraphics))
        for (Camera *camera : {PlayerCamera.Get(), SkyCamera.Get(), UICamera.Get(), thirdPersonCamera->Camera.Get(),
                 MovieCamera::Instance ? MovieCamera::Instance->movieMainCamera.Get() : nullptr})
            if (camera) camera->fieldOfView = LowGraphicsView;
    // Skips missing canvases and reference sizes that are not set. The result is cut to whole
    // units: 801 by 601 with a factor of 0.5 becomes 400 by 300.
    const auto scale = [](const Ref<Canvas> &canvas, Vec2 size, float factor) {
        if (canvas && size.x > 0) canvas->SetReferenceSize(glm::trunc(size * factor));
    };
    scale(canvases.FirstPersonView, PlayerData::defRefRes_FP, data.controlsResolutionFP);
    scale(canvases.CarView, PlayerData::defRefRes_Car, data.controlsResolutionCar);
    scale(canvases.HelicopterView, PlayerData::defRefRes_Heli, data.controlsResolutionHeli);
    if (WeapsStatsUI::Instance)
        scale(WeapsStatsUI::Instance->canvas, PlayerData::defRefRes_Other, data.topLeftButtonsResolution);
}

// In a vehicle the third-person camera counts even while filming; the movie camera is considered
// only on foot and out of first person.
Camera *PlayerController::GetCurrentPlayerCamera() const {
    if (playerState == PlayerState::InVehicle) return thirdPersonCamera->Camera.Get();
    if (playerCameraState == PlayerCameraState::FirstPerson) return PlayerCamera.Get();
    return MovieCamera::Filming() ? MovieCamera::Instance->movieMainCamera.Get() : thirdPersonCamera->Camera.Get();
}

void PlayerController::AttachInterfaceCamera(Camera &to) {
    UICamera->Object().SetParent(&to.Object(), false);
    UICamera->Object().SetLocalPose(Zero, NoRotation);
}

// Controls

void PlayerController::HideControlsCanvases() {
    for (const Ref<Canvas> &canvas :
        {canvases.FirstPersonView, canvases.ThirdPersonView, canvases.CarView, canvases.HelicopterView})
        if (canvas) canvas->SetEnabled(false);
}

// Hides all of them first, so at most one is left showing, and none while filming, without control
// or under a covering screen. A vehicle outranks the camera state; if it is unknown, the car's
// controls appear.
void PlayerController::ShowControlsCanvases() {
    HideControlsCanvases();
    if (MovieCamera::Filming() || !controllable || GameScreen::Covered()) return;
    Ref<Canvas> shown =
        playerCameraState == PlayerCameraState::FirstPerson ? canvases.FirstPersonView : canvases.ThirdPersonView;
    if (playerState == PlayerState::InVehicle) {
        const VehicleInfo *vehicle = playerCharacterInfo->GetVehicle();
        shown = vehicle && vehicle->helicopter() ? canvases.HelicopterView : canvases.CarView;
    }
    if (shown) shown->SetEnabled(true);
}

/// Off and on again: every touch control starts anew.
void PlayerController::ResetInputs() {
    for (const Ref<Canvas> &canvas :
        {canvases.FirstPersonView, canvases.ThirdPersonView, canvases.CarView, canvases.HelicopterView}) {
        if (!canvas) continue;
        canvas->Object().SetActive(false);
        canvas->Object().SetActive(true);
    }
}

void PlayerController::RestorePlayerCameraCullingMask() { PlayerCamera->layers = playerCameraCullingMask; }

// Views

void PlayerController::EnablePlayerView() {
    Player->SetActive(true);
    AttachInterfaceCamera(*PlayerCamera);
    // Must be set before ShowControlsCanvases, which would otherwise still choose a vehicle's
    // controls.
    playerState = PlayerState::OnFoot;
    ShowControlsCanvases();
    Tell(&StatsUI::ShowStats);
    Tell(&CustomAdsManager::HideBannerAd);
}

void PlayerController::DisablePlayerView() {
    if (playerCameraState == PlayerCameraState::ThirdPerson) SwitchPlayerCamera(true);
    // Has to follow the switch above, which ends by showing the first-person controls.
    HideControlsCanvases();
    Player->SetActive(false);
}

void PlayerController::HideVehicleView() {
    HideControlsCanvases();
    if (car_Input) car_Input->SetEnabled(false);
    if (heli_Input) heli_Input->SetEnabled(false);
    thirdPersonCamera->Object().SetActive(false);
    Tell(&VehicleFuelUI::HideCarFuel);
    Tell(&CustomAdsManager::HideBannerAd);
}

void PlayerController::TurnPlayerOffCompletely() {
    PlayerPosition::Instance->UpdatePosition(false);
    if (playerState == PlayerState::InVehicle)
        RemoveFromVehicle(false);
    else if (playerCameraState == PlayerCameraState::ThirdPerson)
        SwitchPlayerCamera(true);
    playerState = PlayerState::OnFoot;
    ToggleHeadColliders(false);
    ResetInputs();
    DisablePlayerView();
    HideVehicleView();
    Tell(&StatsUI::HideStats);
}

// Toggles between the two views. `instant` matters only on the way back to first person.
void PlayerController::SwitchPlayerCamera(bool instant) {
    EndFlight(); // or it would switch once more when it arrives
    if (playerCameraState == PlayerCameraState::FirstPerson) {
        ToThirdPerson();
        return;
    }
    if (MovieCamera::Filming()) {
        // ToggleMovieCamera ends by calling this method again, and by then Filming() has to be
        // false for it to get past this point.
        ToggleMovieCamera(false); // which changes the view
        return;
    }
    if (tp_Input) tp_Input->SetEnabled(false);
    PlayAnimation(OtherAnimation::None);
    HideControlsCanvases();
    if (instant) {
        ToFirstPerson();
    } else {
        // Input is held off during the flight, and EndFlight allows it again. Until the arrival
        // playerCameraState remains ThirdPerson.
        Input::HoldOff(*thirdPersonCamera);
        Start(flightRoutine, FlyToHead(2));
    }
}

void PlayerController::ToThirdPerson() {
    if (!current3RDCharacter) return;
    Tell(&ShootingController::HideSniperScope);
    CharacterInfo &body = *current3RDCharacter->characterInfo;
    SceneObject &focus = *current3RDCharacter->cameraFocus;
    AttachInterfaceCamera(*thirdPersonCamera->Camera);
    focus.SetParent(&body.Object());

    // The hidden body is put where the player stands before it is shown, so it does not appear at
    // its old place.
    body.Object().SetPose(PlayerPosition::Instance->GetPlayerPosition(true),
        FromAngles(0, PlayerPosition::Instance->GetPlayerRotation(), 0));
    body.Object().SetActive(true);
    body.CharacterStreamedIn();
    // Hands over the height of the first-person look, so that the body aims where the player was
    // looking.
    if (body.ikController) body.ikController->SetAimAngle(fP_CameraLook->rotationY);
    body.animations->SkinnedMeshQuality(0);
    body.animations->ChangeMovement(MovementState::Idle);

    thirdPersonCamera->ResetCameraOrientation();
    focus.SetParent(&body.Object());
    // The camera circles the middle of the player's controller, not his feet.
    focus.SetPose(
        characterController->Object().ToWorld(characterController->Centre()), characterController->Rotation());
    thirdPersonCamera->SetFocus(
        &focus, body.collider ? body.collider->rigidBody.Get() : nullptr, 3, 5, 1, false, false, true);
    thirdPersonCamera->SetVerticalLimits(-30, 40);
    thirdPersonCamera->AutoZoom(false);

    if (NavObstacle *obstacle = Player->Get<NavObstacle>()) obstacle->SetEnabled(false);
    if (tp_Input) tp_Input->SetEnabled(true);
    fp_Controller->canControl = false;
    playerCharacterInfo->animations->ChangeMovement(MovementState::Idle);
    PlayerHead->SetActive(false);
    thirdPersonCamera->Object().SetActive(true);
    playerCameraState = PlayerCameraState::ThirdPerson;
    ShowControlsCanvases();
}

// Undoes ToThirdPerson step by step, but also works without a body, where that one does nothing.
void PlayerController::ToFirstPerson() {
    // Done first, as the interface camera may hang on the third-person camera, which is switched
    // off below and would take it along.
    AttachInterfaceCamera(*PlayerCamera);
    if (current3RDCharacter) {
        CharacterInfo &body = *current3RDCharacter->characterInfo;
        current3RDCharacter->cameraFocus->SetParent(&body.Object());
        body.Object().SetActive(false);
        body.CharacterStreamedOut();
    }
    if (NavObstacle *obstacle = Player->Get<NavObstacle>()) obstacle->SetEnabled(true);
    // Not simply true: a player whose controls are locked stays locked after the change of view.
    fp_Controller->canControl = controllable;
    thirdPersonCamera->Object().SetActive(false);
    PlayerHead->SetActive(true);
    playerCameraState = PlayerCameraState::FirstPerson;
    ShowControlsCanvases();
}

/// The view flies into the head before it becomes the player's own.
Routine PlayerController::FlyToHead(float speed) {
    SceneObject &camera = *thirdPersonCamera->CameraTransform;
    const Vec3 from = camera.Position();
    const Quat turned = camera.Rotation();
    const auto head = [this] {
        return current3RDCharacter && current3RDCharacter->characterHead
                   ? current3RDCharacter->characterHead->Position()
                   : PlayerHead->Position();
    };
    // Short ways take less time. At speed 2 a flight of 3 metres or more lasts half a second; from
    // 1.5 metres the factor is 0.5, the speed becomes 4 and the flight lasts a quarter. The lower
    // bound prevents a division by zero when the camera is already in the head.
    if (const float far = Distance(from, head()) / 3; far < 1) speed /= std::max(far, 1e-3f);
    for (float t = 0; t < 1;) {
        t = std::min(t + Time::Step * speed, 1.0f);
        // The head is looked up anew at each step, so the camera arrives even if he moves. The
        // cube delays the turn: at t = 0.5 half the way is done but only an eighth of the turn.
        thirdPersonCamera->SetCameraPosition(from + (head() - from) * t,
            Nlerp(turned, current3RDCharacter ? current3RDCharacter->cameraFocus->Rotation() : turned, t * t * t));
        co_await NextStep();
    }
    // The state is still ThirdPerson, so this completes the change to first person.
    SwitchPlayerCamera(true);
}

void PlayerController::EndFlight() {
    flightRoutine.Stop();
    Input::Allow(*thirdPersonCamera);
}

void PlayerController::ToggleMovieCamera(bool on) {
    Tell(&MovieCamera::ToggleMovieCamera, on);
    if (on) {
        // Filming needs the body in sight. This comes before the interface camera is attached and
        // the controls are hidden, since ToThirdPerson sets both its own way.
        if (playerCameraState == PlayerCameraState::FirstPerson) SwitchPlayerCamera(false);
        if (MovieCamera::Instance && MovieCamera::Instance->movieMainCamera)
            AttachInterfaceCamera(*MovieCamera::Instance->movieMainCamera);
        if (current3RDCharacter && current3RDCharacter->syncPosition)
            current3RDCharacter->syncPosition->SetEnabled(false);
        characterController->SetEnabled(false);
        if (tp_Input) tp_Input->SetEnabled(false);
        thirdPersonCamera->Object().SetActive(false);
        HideControlsCanvases();
        return;
    }
    characterController->SetEnabled(true);
    if (current3RDCharacter) {
        // While filming, the body was not synchronised with the player, so he is brought to where
        // it stands now, before the two are coupled again. The dead and those in an interior are
        // not moved.
        const SceneObject &body = current3RDCharacter->characterInfo->Object();
        if (playerCharacterInfo->IsAlive() && !playerCharacterInfo->InInterior())
            GameManager::Instance->TeleportPlayer(body.Position(), body.Angles(), false);
        if (current3RDCharacter->syncPosition) current3RDCharacter->syncPosition->SetEnabled(true);
    }
    SwitchPlayerCamera(true);
}

// Works on foot only. Starting an animation puts the weapon away, except for the two kinds named
// below, and goes to third person so that it can be seen. None merely stops the current one and
// leaves the view alone, which is why SwitchPlayerCamera can call this without the two calling
// each other in a circle.
void PlayerController::PlayAnimation(OtherAnimation animation) {
    if (playerState != PlayerState::OnFoot) return;
    if (animation != OtherAnimation::None) {
        const bool keepsWeapon = animation == OtherAnimation::WeaponAimOff || animation == OtherAnimation::Ragdoll;
        if (!keepsWeapon && weapsManager->CurrentWeapon()) weapsManager->SelectWeapon(0, true, false);
        if (playerCameraState != PlayerCameraState::ThirdPerson) SwitchPlayerCamera(false);
    }
    playerCharacterInfo->animations->PlayOtherAnimation(animation);
}

}
