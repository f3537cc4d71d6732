/*
 * Changes the weapon in the player's hands. With one in hand, SelectWeapon runs twice: the first
 * pass puts it away, at once or through the HideWeapon routine, and ForceHideWeapon then clears it
 * and calls SelectWeapon again, which takes the new one or leaves the hands empty. In between
 * changingWeapon is true and, like holdTime, keeps CanShoot false. A wish that comes while the old
 * weapon is still being hidden waits in pendingWeapon.
 */
#include "weapons/weaps_manager.h"

#include "core/game_colors.h"
#include "core/game_controller.h"
#include "core/player_data.h"
#include "engine/animation.h"
#include "engine/graphics.h"
#include "engine/time.h"
#include "engine/ui.h"
#include "multiplayer/mp_client.h"
#include "player/character_animations.h"
#include "player/character_info.h"
#include "player/fp_controller.h"
#include "player/fp_weapon_list.h"
#include "player/fps_hands_rig.h"
#include "player/game_manager.h"
#include "player/player_controller.h"
#include "ui/objectives_ui.h"
#include "ui/weaps_stats_ui.h"
#include "weapons/shooting_controller.h"
#include "weapons/weapon_info.h"

namespace game {

namespace {

constexpr float ChangeHold = 1.5f, LongestHide = 5; // seconds

/// The model keeps how it lies in the hand; its place and size only when the weapon says so.
void Reparent(SceneObject &model, SceneObject *parent, bool keep) {
    const Vec3 position = keep ? model.LocalPosition() : Zero, scale = keep ? model.LocalScale() : One;
    const Quat rotation = model.LocalRotation();
    model.SetParent(parent, false);
    model.SetLocalPose(position, rotation);
    model.SetLocalScale(scale);
}

}

void WeapsManager::OnCreated() { Instance = this; }

void WeapsManager::OnStart() {
    PlayerData::Instance->playerWeapons = playerWeapons;
    currentWeapon = nullptr;
    currentHands = nullptr;
    shootingController->HideControls();
    weapsAnimations->Deactivate();
}

void WeapsManager::OnEnabled() {
    if (playerWeapons) playerWeapons->ShowCurrentSmallSprite(currentWeapon ? currentWeapon->weapIndex : 0);
    if (holdTime > 0) {
        holdRoutine.Stop(); // two would count twice as fast
        Start(holdRoutine, HoldRoutine(holdTime));
    }
    changingWeapon = false;
}

void WeapsManager::OnDisabled() {
    // Switching off in the middle of a change finishes it at once. The handle is emptied first, or
    // ForceHideWeapon could take the routine as running and only note the wish. The 0 means empty
    // hands, unless pendingWeapon holds another choice.
    if (!changingWeapon) return;
    hideRoutine.Stop();
    hideRoutine = {};
    ForceHideWeapon(0, true, true);
}

WeaponInfo *WeapsManager::CurrentWeapon() const { return currentWeapon.Get(); }

bool WeapsManager::CanShoot() {
    return fpController->canControl && !fpController->IsRunning() && fpController->IsGrounded() && holdTime <= 0 &&
           !changingWeapon;
}

void WeapsManager::HoldWeapon(float seconds) {
    // One routine counts at a time: a new one starts only when holdTime is 0, otherwise the
    // running one goes on from the new value, so HoldWeapon(0) ends a hold early.
    if (seconds > 0 && holdTime == 0) {
        holdRoutine.Stop();
        Start(holdRoutine, HoldRoutine(seconds));
    } else {
        holdTime = seconds;
    }
}

Routine WeapsManager::HoldRoutine(float seconds) {
    // The member itself is the counter, so that HoldWeapon can change it on the way.
    for (holdTime = seconds; holdTime > 0; holdTime -= Time::Delta())
        co_await NextFrame();
    // The last step may go below 0, and HoldWeapon looks for exactly 0.
    holdTime = 0;
}

void WeapsManager::SyncWithTeamWeapons() { playerWeapons->SyncWithTeamWeapons(); }
void WeapsManager::OnRespawn() { playerWeapons->RefillWeaponsMags(); }

// Changing the weapon

void WeapsManager::OnWeaponSelected(int weapon) {
    SelectWeapon(weapon);
    HideWeapsMenu();
}

void WeapsManager::SelectWeapon(int weapon) {
    if (Time::Now() < blockWeaponChange) return;
    const PlayerController &player = *PlayerController::Instance;
    // In a vehicle or in third person the change skips the animations and the hold.
    SelectWeapon(weapon,
        player.playerState == PlayerState::InVehicle || player.playerCameraState == PlayerCameraState::ThirdPerson,
        true);
}

void WeapsManager::SelectWeapon(int weapon, bool instant, bool mpSync) {
    if (weapon != 0 && PlayerController::Instance->IsHandcuffed()) {
        Notify("<color=red>You are handcuffed!</color>");
        return;
    }
    changingWeapon = true;
    // Runs in both passes, so the hold is counted afresh once the new weapon comes up.
    if (!instant) HoldWeapon(ChangeHold);
    shootingController->CleanWeapon();
    playerWeapons->ShowCurrentSmallSprite(-1);

    if (currentWeapon) {
        if (instant || !IsActiveAndEnabled())
            ForceHideWeapon(weapon, true, mpSync);
        else if (hideRoutine.Running())
            pendingWeapon = weapon;
        else
            Start(hideRoutine, HideWeapon(weapon, mpSync));
        return;
    }
    weapsAnimations->Activate();
    WeaponInfo *taken = playerWeapons->GetWeapon(weapon);
    if (weapsAnimations->mainAnimator) weapsAnimations->mainAnimator->Set("grenademode", taken && taken->isGrenade);
    if (taken && taken->weapon)
        TakeInHand(*taken, instant);
    else
        EmptyHands();
    // Cleared before the event, so that its listeners find the change finished.
    changingWeapon = false;

    CharacterAnimations &body = *playerCharacterInfo->animations;
    body.SetAdditive(AdditiveFlag::Aiming, static_cast<bool>(currentWeapon));
    // Depends on the order of OtherAnimation: what comes after WeaponAimOff is ended when a weapon
    // is taken.
    if (currentWeapon && body.CurrentOtherAnimation() > OtherAnimation::WeaponAimOff)
        body.PlayOtherAnimation(OtherAnimation::None);
    OnWeaponChangeEvent();
    if (Online() && mpSync) MPClient::Instance->SendWeaponChange(currentWeapon ? currentWeapon->weapIndex : 0);
}

void WeapsManager::TakeInHand(WeaponInfo &weapon, bool instant) {
    currentHands = playerWeapons->GetHands(weapon.handSet);
    Reparent(*weapon.weapon, currentHands->weaponMount.Get(), weapon.keepLocalTransforms);
    weapsAnimations->handsAnimator = currentHands->fpsRigRoot->Get<Animator>();
    weapsAnimations->weapsAnimator = weapon.weapon->Get<Animator>();
    // The hands are chosen by handSet, not by weapon, so the plan has to be set with each change.
    if (weapsAnimations->handsAnimator) weapsAnimations->handsAnimator->SetPlan(weapon.hController);
    if (weapon.spriteSmall) weapon.spriteSmall->SetEnabled(true);
    weapon.weapon->SetActive(true);
    currentHands->Object().SetActive(true);
    weapsCamera->Object().SetLocalPosition(weapon.cameraOffset);
    weapsCamera->fieldOfView = weapon.cameraFOV;
    if (!instant) weapsAnimations->ShowWeapon();
    currentWeapon = weapon;
    shootingController->ShowControls();
    Tell(&WeapsStatsUI::UpdateWeaponAmmo, weapon.ammo, weapon.GetReserveAmmo());
    Tell(&WeapsStatsUI::ShowWeaponAmmo);
}

void WeapsManager::EmptyHands() {
    currentWeapon = nullptr;
    currentHands = nullptr;
    shootingController->HideControls();
    Tell(&WeapsStatsUI::UpdateWeaponAmmo, 0, 0);
    Tell(&WeapsStatsUI::HideWeaponAmmo);
    weapsAnimations->Deactivate();
    playerWeapons->ShowCurrentSmallSprite(0);
}

Routine WeapsManager::HideWeapon(int weapon, bool mpSync) {
    weapsAnimations->HideWeapon();
    // Waits for the animation, but only about LongestHide seconds, so that one that never ends
    // can't block the change.
    for (float waited = 0; !weapsAnimations->HideDone() && waited <= LongestHide; waited += Time::Delta())
        co_await NextFrame();
    hideRoutine = {};
    ForceHideWeapon(weapon, false, mpSync);
}

void WeapsManager::ForceHideWeapon(int weapon, bool instant, bool mpSync) {
    if (hideRoutine.Running()) {
        pendingWeapon = weapon; // the last wish wins
        return;
    }
    // After choosing 3 and then 7 during the hiding, pendingWeapon is 7 and the routine comes here
    // with 3; 7 is taken and the field goes back to -1, no wish.
    if (pendingWeapon != -1) weapon = std::exchange(pendingWeapon, -1);
    if (currentHands && currentWeapon) {
        currentWeapon->weapon->SetActive(false);
        currentHands->Object().SetActive(false);
        Reparent(*currentWeapon->weapon, weapsContainer.Get(), currentWeapon->keepLocalTransforms);
    }
    // Must be empty before the call below, or SelectWeapon would start putting the weapon away
    // again.
    currentWeapon = nullptr;
    currentHands = nullptr;
    SelectWeapon(weapon, instant, mpSync);
}

}
