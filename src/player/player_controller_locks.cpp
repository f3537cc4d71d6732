/*
 * Takes control from the player and gives it back, with TogglePlayerControllable as the gate that
 * both the start and the end of a taser pass through. A taser stores the weapon in hand, locks the
 * controls and may start a timed routine that hands both back. Death cancels that routine and
 * forgets the weapon. Death on foot also turns the head into a falling physics body, which
 * regained control makes kinematic again. Handcuffs keep their own flag and do not pass the gate.
 */
#include "player/player_controller.h"

#include "admin/movie_camera.h"
#include "core/game_colors.h"
#include "engine/physics.h"
#include "engine/random.h"
#include "engine/time.h"
#include "engine/ui.h"
#include "houses/door.h"
#include "player/character_animations.h"
#include "player/character_info.h"
#include "player/fp_camera_look.h"
#include "player/player_3rd_character.h"
#include "player/ragdoll.h"
#include "player/the_player.h"
#include "player/third_person_camera.h"
#include "ui/death_ui.h"
#include "ui/objectives_ui.h"
#include "ui/underwater_ui.h"
#include "vehicles/car_input.h"
#include "vehicles/heli_controller.h"
#include "weapons/shooting_controller.h"
#include "weapons/weapon_info.h"
#include "weapons/weaps_manager.h"

// Control taken away and given back: death, taser, handcuffs.
namespace game {

void PlayerController::TogglePlayerControllable(bool controllable, bool holsterWeapon, bool dead) {
    this->controllable = controllable;
    characterController->givesWay = !dead; // or whoever stands over him would push his eye about
    if (controllable)
        Input::Allow(*this);
    else
        Input::HoldOff(*this);
    fp_Controller->canControl = controllable && playerCameraState != PlayerCameraState::ThirdPerson;
    // Seat -1 (on foot) and 0 (driver) pass this test, 1 and above do not.
    const bool drives = controllable && currentSeat <= 0; // who rides along only looks, also after he was helped up
    if (car_Input) car_Input->canControl = drives;
    if (heli_Input) heli_Input->canControl = drives;
    if (controllable) {
        fP_CameraLook->SetEnabled(true);
        fp_Controller->SetEnabled(true);
        ToggleHeadColliders(false);
        ShowControlsCanvases();
        if (tp_Input && playerCameraState == PlayerCameraState::ThirdPerson && !MovieCamera::Filming())
            tp_Input->SetEnabled(true); // the view may have been on its way to his head when he fell
        if (playerState == PlayerState::OnFoot && !Player->IsActive()) EnablePlayerView();
        return;
    }
    if (dead) { // the weapon that a taser took from him does not come back in another life
        weaponBeforeTaser = 0;
        // StopTaserOnPlayer would not do here, since it is the path that returns weapon and
        // controls.
        SafeTaserStop();
        EndFlight();
    }
    HideControlsCanvases();
    Tell(&ShootingController::HideSniperScope); // at once, or he would see himself fall through it
    ExitedDoorArea(currentDoor ? &currentDoor->Object() : nullptr);
    const bool seated = playerState == PlayerState::InVehicle;
    if (holsterWeapon) {
        weapsManager->HideWeapsMenu();
        weapsManager->SelectWeapon(0, !dead || seated, true);
    }
    // Only death on foot goes on from here. A seated or merely locked player keeps his camera and
    // his head stays kinematic.
    if (seated || !dead) return;

    fP_CameraLook->SetEnabled(false);
    fp_Controller->SetEnabled(false);
    playerCharacterInfo->animations->TriggerDeath(Zero);
    // Has to come before the pushes below: it makes the head non-kinematic and sets the default
    // drag, which would overwrite the underwater values.
    ToggleHeadColliders(true);
    if (UnderwaterUI::Instance->IsUnderwater()) {
        headBody->SetGravity(false);
        headBody->SetAngularDrag(1);
        headBody->SetDrag(1);
        // Pushes towards the depth of 2: at y = -1 the head is pressed down, at y = -5 it is
        // lifted.
        headBody->AddImpulse(Up * (player::Place().y > -2 ? -200.0f : 200.0f));
    } else {
        // Only the direction of the random point counts. The strength is 3 to 6 times 30, so 90 to
        // 180.
        const Vec2 way = Normalized(Random::Shared().InCircle()) * Random::Shared().Real(3, 6) * 30.0f;
        headBody->AddImpulse({way.x, way.y, 0});
    }
}

void PlayerController::ToggleHeadColliders(bool on) {
    for (const Ref<Collider> &collider : headColliders)
        if (collider) collider->SetEnabled(on);
    if (headBody) {
        headBody->SetGravity(on);
        headBody->SetKinematic(!on);
        headBody->SetMass(100);
        headBody->SetDrag(0.3f);
        headBody->SetAngularDrag(0.1f);
    }
    if (!on && ignoredRagdoll) IgnoreRagdollColliders(ignoredRagdoll.Get(), false);
}

/// The falling head must not lie on the player's own body.
void PlayerController::IgnoreRagdollColliders(Ragdoll *ragdoll, bool ignore) {
    // One ragdoll is remembered at a time, so a new one first gets the old one's collisions
    // restored. With ignore false the argument does not matter: the remembered ragdoll is
    // released.
    if (ignore) {
        if (ignoredRagdoll) IgnoreRagdollColliders(ignoredRagdoll.Get(), false);
        ignoredRagdoll = ragdoll;
    }
    if (!ignoredRagdoll) return;
    for (const Ref<Collider> &head : headColliders)
        for (const Ref<RagdollBody> &body : ignoredRagdoll->bodies)
            if (head && body->collider) Physics::IgnorePair(*head, *body->collider, ignore);
    if (!ignore) ignoredRagdoll = nullptr;
}

// Taser

void PlayerController::StartTaserOnPlayer(float seconds) {
    if (!playerCharacterInfo->IsAlive()) return;
    // A second hit during the first must not replace the stored weapon with the empty hand that
    // the first one left.
    if (weaponBeforeTaser == 0) {
        weaponBeforeTaser = weapsManager->CurrentWeapon() ? weapsManager->CurrentWeapon()->weapIndex : 0;
        weapsManager->SelectWeapon(0, playerState == PlayerState::InVehicle, false);
    }
    TogglePlayerControllable(false, false, false);
    fP_CameraLook->SetTaseredEffect(true);
    Tell(&DeathUI::ShowElectricScreen);
    if (current3RDCharacter) current3RDCharacter->characterInfo->animations->SetAdditive(AdditiveFlag::Tasered, true);
    // The new hit runs its full length: 5 seconds begun 3 seconds into an earlier hit end 8
    // seconds after the first. With 0 seconds no timer runs, and the effect lasts until something
    // else stops it.
    taserRoutine.Stop();
    if (seconds != 0) Start(taserRoutine, EndTaser(seconds));
}

Routine PlayerController::EndTaser(float seconds) {
    co_await Seconds(seconds);
    // This call also stops taserRoutine, the routine running here, so nothing that matters may be
    // put after it.
    StopTaserOnPlayer();
}

void PlayerController::StopTaserOnPlayer() {
    if (!playerCharacterInfo->IsAlive()) return;
    // The exchange empties the slot while reading it, so a later stop does not hand out the same
    // weapon again.
    if (weaponBeforeTaser != 0)
        weapsManager->SelectWeapon(std::exchange(weaponBeforeTaser, 0), playerState == PlayerState::InVehicle, false);
    weapsManager->blockWeaponChange = Time::Now() + 4;
    weapsManager->HideWeapsMenu();
    ResetInputs();
    TogglePlayerControllable(true, false, false);
    SafeTaserStop();
}

void PlayerController::SafeTaserStop() {
    taserRoutine.Stop();
    fP_CameraLook->SetTaseredEffect(false);
    Tell(&DeathUI::HideElectricScreen);
    if (current3RDCharacter) current3RDCharacter->characterInfo->animations->SetAdditive(AdditiveFlag::Tasered, false);
}

// Handcuffs

void PlayerController::SetHandcuffed(bool on) {
    if (handcuffedIcon) {
        handcuffedIcon->SetEnabled(on);
        handcuffedIcon->color = GameColors::Instance->robberRed;
    }
    handcuffed = on;
    // Selected both when the cuffs go on and when they come off, so the earlier weapon does not
    // return by itself.
    weapsManager->SelectWeapon(0, true, false);
    if (!current3RDCharacter) return;
    if (on)
        current3RDCharacter->characterInfo->animations->SetHandcuffs();
    else
        current3RDCharacter->characterInfo->animations->RemoveHandcuffs();
}

void PlayerController::ShowHandcuffsWarning() {
    if (handcuffed) return;
    handcuffsWarningUntil = Time::Now() + 2;
    if (!handcuffsWarningRoutine.Running()) Start(handcuffsWarningRoutine, BlinkHandcuffsWarning());
    Tell(&ObjectivesUI::ShowNotification, "<color=red>You are being handcuffed!</color>", "", 2);
}

Routine PlayerController::BlinkHandcuffsWarning() {
    // One round takes half a second, so a single two-second warning gives about four flashes.
    // Unless he is cuffed meanwhile, the icon ends switched off.
    while (Time::Now() < handcuffsWarningUntil && !handcuffed) {
        handcuffedIcon->color = GameColors::Instance->robberRed;
        handcuffedIcon->SetEnabled(true);
        co_await Seconds(0.25f);
        if (handcuffed) co_return; // the icon stays
        handcuffedIcon->SetEnabled(false);
        co_await Seconds(0.25f);
    }
}

}
