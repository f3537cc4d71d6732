/*
 * Keeps the loaded rounds in line with the player's total, and drives the animators of the
 * first-person weapon. OnStep reads the player's movement, passes a changed state to the main
 * animator through ApplyState, then sets the speed and runs the timers. Calls such as HideWeapon,
 * ReloadWeapon and ThrowGrenade set flags that hold this back or make it start anew, with
 * stateDirty as the mark that the animator must be told again. The reload queries work from the
 * hands' animation while it is visible and from the clock once it has been switched off.
 */
#include "weapons/weapon_info.h"

#include "core/player_data.h"
#include "engine/time.h"
#include "engine/ui.h"
#include "player/fp_controller.h"
#include "weapons/weaps_manager.h"

namespace game {

void WeaponInfo::AdjustAmmo(int delta) {
    // Both numbers change together, so a shot leaves the reserve alone: 12 loaded of 40 becomes 11
    // of 39, and 28 stay in reserve either way.
    ammo += delta;
    PlayerData::Instance->AdjustWeaponAmmo(weapIndex, delta);
}

int WeaponInfo::GetReserveAmmo() const {
    // The stored number includes the loaded rounds: 40 in all with 12 loaded leave 28.
    return std::clamp(PlayerData::Instance->GetWeaponAmmo(weapIndex) - ammo, 0, 999);
}
// Sets the magazine from the total, whatever was loaded before: with maxAmmo 12, a total of 40
// gives 12 and a total of 5 gives 5.
void WeaponInfo::RefillFromReserve() { ammo = std::min(PlayerData::Instance->GetWeaponAmmo(weapIndex), maxAmmo); }

void WeaponSelect::OnSetUp() {
    rect = Get<UiRect>();
    image = Get<Image>();
    button = Get<Button>();
    if (button) button->Pressed.Add(this, &WeaponSelect::WeaponSelected);
}

// The first-person view sways, hides and shows with what the player does.

void WeapsAnimations::OnStart() {
    weapsManager = Get<WeapsManager>();
    fpController = Get<FP_Controller>();
}

void WeapsAnimations::ResetMotion() {
    stateDirty = true;
    airborne = hiding = false;
}

void WeapsAnimations::OnEnabled() {
    ResetMotion();
    ShowWeapon();
}

void WeapsAnimations::OnDisabled() {
    airborne = hiding = grenadeCooking = false;
    reshowTimer = settleTimer = 0;
    stateDirty = true;
}

void WeapsAnimations::Activate() {
    SetEnabled(true);
    if (mainAnimator) mainAnimator->Object().SetActive(true);
    ResetMotion();
}

void WeapsAnimations::Deactivate() {
    SetEnabled(false);
    if (mainAnimator) mainAnimator->Object().SetActive(false);
}

void WeapsAnimations::BothTrigger(const char *name) {
    for (const Ref<Animator> &animator : {handsAnimator, weapsAnimator})
        if (animator) animator->Trigger(name);
}

void WeapsAnimations::BothReset(const char *name) {
    for (const Ref<Animator> &animator : {handsAnimator, weapsAnimator})
        if (animator) animator->ResetTrigger(name);
}

void WeapsAnimations::ShowWeapon() {
    if (handsAnimator && weapsAnimator) {
        mainAnimator->Trigger("show");
        BothTrigger("idle");
    }
    reloading = false;
}

void WeapsAnimations::HideWeapon() {
    // Triggering again while the weapon is already hidden would leave a trigger waiting.
    if (!mainAnimator->IsIn("WeapsHide", 1)) {
        mainAnimator->Trigger("hide");
        BothTrigger("idle");
    }
    hiding = true;
    reshowTimer = settleTimer = 0;
    grenadeCooking = false;
    mainAnimator->speed = 1;
    runBlend = 1;
}

// An inactive animator counts as done, since its movement would never end. A true answer also
// clears hiding, so the sway can resume.
bool WeapsAnimations::HideDone() {
    if (mainAnimator->IsActiveAndEnabled() && !(mainAnimator->IsIn("WeapsHide", 1) && mainAnimator->StateTime(1) > 1))
        return false;
    ResetMotion();
    return true;
}

void WeapsAnimations::ReloadWeapon(bool empty) {
    stateDirty = reloading = true;
    reloadStarted = Time::Now();
    reloadsUnseen = false;
    airborne = hiding = false;
    // Triggers still waiting from a shot or an earlier reload would otherwise pull the hands out
    // of this one.
    BothReset("fire");
    BothReset("reload_done");
    BothTrigger("reload");
    for (const Ref<Animator> &animator : {handsAnimator, weapsAnimator})
        if (animator) animator->Set("empty", empty);
}

/// Seen from outside the hands are switched off, and begin anew later. The reload goes on and takes its time.
bool WeapsAnimations::ReloadsUnseen() {
    // Once true it stays true until the next ReloadWeapon, so a reload does not jump back to the
    // animation when the hands reappear.
    reloadsUnseen = reloadsUnseen || !handsAnimator || !handsAnimator->IsActiveAndEnabled();
    return reloadsUnseen;
}

/// How often the whole movement fits into the time that has passed.
float WeapsAnimations::UnseenReload() const {
    const WeaponInfo *weapon = weapsManager->CurrentWeapon();
    // After 3 seconds of a reloadTime of 2 this is 1.5. The lower limit of half a second also
    // rules out a division by zero.
    return (Time::Now() - reloadStarted) / std::max(weapon ? weapon->reloadTime : 0, 0.5f);
}

bool WeapsAnimations::ReloadWeaponStarted() { return ReloadsUnseen() || handsAnimator->IsIn("Reload"); }
bool WeapsAnimations::ReloadWeaponDone() {
    return ReloadsUnseen() ? UnseenReload() >= 1 : !handsAnimator->IsIn("Reload");
}
bool WeapsAnimations::ReloadShotgunDone(int shells) {
    // Each round of the movement puts in one shell, so the third is in once the count passes 3.
    return (ReloadsUnseen() ? UnseenReload() : handsAnimator->StateTime()) > static_cast<float>(shells);
}

bool WeapsAnimations::ShotgunReloadExit() {
    const float time = ReloadsUnseen() ? UnseenReload() : handsAnimator->StateTime();
    // True in the last part of each round: at 2.8 rounds the fraction is 0.8.
    return time - std::floor(time) > 0.7f;
}

void WeapsAnimations::FinishReloading(bool done) {
    ResetMotion();
    reloading = false;
    // The clock starts anew so that a shotgun's closing movement, when unseen, takes a full
    // reloadTime of its own.
    reloadStarted = Time::Now();
    if (done) BothTrigger("reload_done");
}

void WeapsAnimations::ShotWeapon() { BothTrigger("fire"); }

void WeapsAnimations::ShotGrenade() {
    grenadeCooking = true;
    // A throw left waiting would end the new grenade's cooking at once.
    BothReset("throw");
    BothTrigger("fire");
}

void WeapsAnimations::ThrowGrenade() {
    BothTrigger("throw");
    grenadeCooking = false;
    // Keeps the hands away for a second; UpdateTimers then shows them again.
    reshowTimer = 1;
    mainAnimator->Trigger("hide");
}

void WeapsAnimations::OnStep() {
    if (!fpController || !mainAnimator) return;
    if (airborne) airborne = !fpController->IsGrounded();
    crouching = fpController->IsCrouching();
    // A dirty state is applied even in the air or while hiding; otherwise movement is looked at
    // just when neither holds.
    if (stateDirty || (!airborne && !hiding && UpdateState())) ApplyState();
    if (!airborne) UpdateSpeed();
    UpdateTimers();
}

/// True when the sway must be set anew.
bool WeapsAnimations::UpdateState() {
    const MoveState before = moveState;
    const bool moves = fpController->GetSpeed() > 0.1f;
    moveState = !moves ? MoveState::Idle : fpController->IsRunning() ? MoveState::Running : MoveState::Walking;
    if (moveState != before) {
        ResetMotion();
        if (moveState == MoveState::Running) runBlend = 0;
    }
    if (moves && !fpController->IsGrounded()) {
        // Must come before the next line, because it clears airborne.
        ResetMotion();
        airborne = true;
    }
    return stateDirty;
}

void WeapsAnimations::ApplyState() {
    if (reshowTimer == 0 && !grenadeCooking) {
        mainAnimator->Set("idle", moveState == MoveState::Idle);
        mainAnimator->Set("walking", moveState == MoveState::Walking);
        mainAnimator->Set("running", moveState == MoveState::Running);
        // The slow sway lasts until landing, since OnStep skips UpdateSpeed in the air.
        if (airborne && !reloading) mainAnimator->speed = 0.2f;
    }
    stateDirty = false;
}

void WeapsAnimations::UpdateSpeed() {
    // HideWeapon has set the speed to 1, and the walking pace must not alter it.
    if (hiding) return;
    mainAnimator->speed =
        moveState == MoveState::Walking ? fpController->GetSpeed() * (crouching ? 0.5f : 1) : runBlend;
}

void WeapsAnimations::UpdateTimers() {
    if (reshowTimer > 0 && (reshowTimer -= Time::Step) <= 0) {
        reshowTimer = 0;
        if (!hiding) {
            if (moveState == MoveState::Running || grenadeCooking) {
                // One step is enough to ask again next time. Running or cooking a grenade puts the
                // return off; walking does not.
                reshowTimer = Time::Step; // stays away until he stands still
            } else {
                ShowWeapon();
                settleTimer = 1;
            }
        }
    }
    if (settleTimer > 0 && (settleTimer -= Time::Step) <= 0) {
        settleTimer = 0;
        // The next UpdateState then finds a change from idle to walking and marks the state dirty.
        if (moveState == MoveState::Walking) moveState = MoveState::Idle; // so that the sway is set again
    }
    // Climbs from 0 to 1 in half a second, which eases the sway in when running begins.
    runBlend = Clamp01(runBlend + 2 * Time::Step);
}

}
