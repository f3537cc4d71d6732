/*
 * Loads the weapon in step with the hands' animation, opens and closes the sniper scope, and fits
 * the on-screen controls to the weapon held. RunReload splits in two: a magazine is filled in one
 * go when the movement ends, while a shotgun takes one shell per round of the movement and can be
 * told to stop early. Loading raises weapon->ammo alone; the reserve is the player's total less
 * what is loaded, so it shrinks by itself. Both ShowControls and HideControls close the scope
 * last, so a change of controls does not leave the cameras zoomed.
 */
#include "weapons/shooting_controller.h"

#include "core/game_controller.h"
#include "core/player_data.h"
#include "core/weapons.h"
#include "engine/graphics.h"
#include "engine/sound.h"
#include "engine/time.h"
#include "engine/ui.h"
#include "multiplayer/mp_client.h"
#include "player/fp_button.h"
#include "player/player_controller.h"
#include "player/the_player.h"
#include "ui/weaps_stats_ui.h"
#include "weapons/weapon_info.h"
#include "weapons/weaps_manager.h"

// Reloading, the sniper scope and the controls that change with the weapon.
namespace game {

namespace {

constexpr float ScopeView = 15; // degrees

// Gives null when a weapon has fewer sounds; both users of the result test for that.
ClipPtr ClipAt(const std::vector<ClipPtr> &clips, std::size_t index) {
    return index < clips.size() ? clips[index] : nullptr;
}
void SaveWeapons() { PlayerData::Instance->UpdateWeaponsData(Number(player::Team())); }

}

void ShootingController::CleanWeapon() {
    shooting = reloading = false;
    // The last shot of the old weapon must not hold up the next one, whose fireRate is measured
    // from this time.
    lastShotTime = 0;
    reloadRoutine.Stop();
    if (audioSource) audioSource->Stop();
    const WeaponInfo *weapon = weapsManager ? weapsManager->CurrentWeapon() : nullptr;
    // A shotgun reload broken off halfway leaves its shells showing.
    if (weapon && weapon->magBullets) weapon->magBullets->SetActive(false);
}

void ShootingController::ShowAmmo(const WeaponInfo &weapon) {
    Tell(&WeapsStatsUI::UpdateWeaponAmmo, weapon.ammo, weapon.GetReserveAmmo());
}

bool ShootingController::CanReload(const WeaponInfo &weapon) const {
    // A shotgun may be topped up by one beyond maxAmmo: with maxAmmo 6 it still reloads at 6 but
    // not at 7. Passing this test means that ShellsNeeded gives at least 1, so the shell loop in
    // RunReload reaches its closing step.
    return !reloading && Time::Now() - lastShotTime > weapon.fireRate &&
           weapon.ammo < weapon.maxAmmo + (weapon.isShotgun ? 1 : 0) && weapon.GetReserveAmmo() >= 1;
}

/// One more than the magazine holds, when a shell is in the chamber already.
int ShootingController::ShellsNeeded(const WeaponInfo &weapon) const {
    // With maxAmmo 6 and plenty in reserve, an empty weapon needs 6 + 0 - 0 = 6 shells, and one
    // with 2 loaded needs 6 + 1 - 2 = 5, which makes 7. A smaller reserve limits the number.
    return std::min(weapon.maxAmmo + (weapon.ammo == 0 ? 0 : 1) - weapon.ammo, weapon.GetReserveAmmo());
}

void ShootingController::StartReload() {
    reloading = true;
    Start(reloadRoutine, RunReload());
}

/// Follows the hands' movement: cartridges are in when the hands have put them there. Taking another weapon ends it at
/// once, and what was not loaded stays in reserve.
Routine ShootingController::RunReload() {
    const Ref<WeaponInfo> weapon = weapsManager->CurrentWeapon();
    const bool empty = weapon->ammo == 0;
    weapsAnimations->ReloadWeapon(empty);
    stopShotgunReload = false;
    int needed = ShellsNeeded(*weapon);
    if (Online()) MPClient::Instance->SendWeaponReload(weapon->isShotgun ? needed : 0, weapon->isShotgun && !empty);
    if (!weapon->isShotgun && Setting(BoolSetting::Sound) && ClipAt(weapon->reloadSounds, 0))
        audioSource->PlayOnce(weapon->reloadSounds.front());
    // The animators take up the trigger with a delay. Without this wait ReloadWeaponDone, which
    // asks whether the hands have left the reload state, could be true before they entered it.
    while (!weapsAnimations->ReloadWeaponStarted()) {
        co_await NextFrame();
        // Leaves reloading set, as do the other early exits; CleanWeapon clears it.
        if (weapsManager->changingWeapon) co_return;
    }

    if (!weapon->isShotgun) {
        while (!weapsAnimations->ReloadWeaponDone()) {
            co_await NextFrame();
            if (weapsManager->changingWeapon) co_return;
        }
        // With 3 loaded, 20 in reserve and maxAmmo 12 this gives 12, and the reserve then reads 23
        // - 12 = 11. No extra round is added for the chamber here.
        weapon->ammo = std::min(weapon->ammo + weapon->GetReserveAmmo(), weapon->maxAmmo);
        ShowAmmo(*weapon);
        weapsAnimations->FinishReloading(false);
        SaveWeapons();
        reloading = false;
        Start(HideBulletsDelayed(weapon->magBullets, 2));
        weapsManager->HoldWeapon(0.5f);
        co_return;
    }

    if (weapon->magBullets) weapon->magBullets->SetActive(true);
    bool ending = false;
    // needed can shrink while the loop runs, when the player asks to stop.
    for (int shell = 1; shell <= needed; ++shell) {
        if (Setting(BoolSetting::Sound)) Start(PlayClipDelayed(ClipAt(weapon->reloadSounds, 1), 0.5f));
        if (shell == needed) { // the last one goes in while the hands close the weapon
            weapsAnimations->FinishReloading(true);
            while (!weapsAnimations->ReloadWeaponDone()) {
                if (!empty && weapsAnimations->ShotgunReloadExit() && weapon->magBullets)
                    weapon->magBullets->SetActive(false);
                co_await NextFrame();
                if (weapsManager->changingWeapon) co_return;
            }
        } else {
            while (!weapsAnimations->ReloadShotgunDone(shell)) {
                // The exchange stands first so that a request is used up even when it is refused:
                // an empty weapon must get a shell first, and a second request changes nothing.
                // Asked to stop during shell 2 of 5, needed becomes 3, so one more shell goes in
                // while the hands close the weapon.
                if (std::exchange(stopShotgunReload, false) && weapon->ammo > 0 && !ending) {
                    ending = true;
                    needed = shell + 1;
                    if (Online()) MPClient::Instance->SendWeaponReload(needed, !empty);
                }
                co_await NextFrame();
                if (weapsManager->changingWeapon) co_return;
            }
        }
        // Counted shell by shell, so that a weapon change loses none of those already in.
        ++weapon->ammo;
        ShowAmmo(*weapon);
    }
    if (empty && Setting(BoolSetting::Sound)) Start(PlayClipDelayed(ClipAt(weapon->reloadSounds, 0), 0.4f));
    SaveWeapons();
    reloading = false;
    if (weapon->magBullets) weapon->magBullets->SetActive(false);
    weapsManager->HoldWeapon(weapsAnimations->handsAnimator->Get(empty ? "reload_hold_empty" : "reload_hold"));
}

Routine ShootingController::PlayClipDelayed(ClipPtr clip, float delay) {
    co_await Seconds(delay);
    // Tested after the wait, since the weapon may have been put away meanwhile.
    if (clip && !weapsManager->changingWeapon) audioSource->PlayOnce(clip);
}

// Takes the bullets rather than the weapon, so it hides the right ones even if another weapon is
// in hand by then.
Routine ShootingController::HideBulletsDelayed(Ref<SceneObject> bullets, float seconds) {
    co_await Seconds(seconds);
    if (bullets) bullets->SetActive(false);
    SaveWeapons();
}

// Scope

bool ShootingController::ScopeActive() const { return scopeBig && scopeBig->IsEnabled(); }

void ShootingController::SniperScopeButtonPressed() {
    if (ScopeActive())
        HideSniperScope();
    else
        ShowSniperScope();
}

void ShootingController::ShowSniperScope() {
    // Opening it twice would save ScopeView as the normal field of view, and closing it would then
    // leave the cameras zoomed.
    if (!scopeBig || ScopeActive()) return;
    scopeBig->SetEnabled(true);
    // This switches the object, whereas ShowControls and HideControls switch the image on it.
    // Closing the scope therefore does not bring back a crosshair that HideControls has hidden.
    if (crosshair) crosshair->Object().SetActive(false); // the scope has its own
    weapsManager->weapsCamera->SetEnabled(false);
    PlayerController &player = *PlayerController::Instance;
    savedPlayerFov = std::exchange(player.PlayerCamera->fieldOfView, ScopeView);
    savedSkyFov = std::exchange(player.SkyCamera->fieldOfView, ScopeView);
    savedUiFov = std::exchange(player.UICamera->fieldOfView, ScopeView);
}

void ShootingController::HideSniperScope() {
    // Without an open scope the saved views may still be 0 and must not reach the cameras.
    if (!ScopeActive()) return;
    scopeBig->SetEnabled(false);
    if (crosshair) crosshair->Object().SetActive(true);
    if (weapsManager && weapsManager->weapsCamera) weapsManager->weapsCamera->SetEnabled(true);
    PlayerController &player = *PlayerController::Instance;
    player.PlayerCamera->fieldOfView = savedPlayerFov;
    player.SkyCamera->fieldOfView = savedSkyFov;
    player.UICamera->fieldOfView = savedUiFov;
}

// Controls

void ShootingController::ShowControls() {
    const WeaponInfo *weapon = weapsManager->CurrentWeapon();
    if (!weapon) return;
    if (shotButton) shotButton->Object().SetActive(true);
    if (theDot) theDot->color = colors::Red;
    if (crosshair) crosshair->SetEnabled(true);
    const bool loads = !weapon->isGrenade && !weapon->isHandcuffs && !weapon->isGrenadeGun;
    if (reloadButton) reloadButton->Object().SetActive(loads);
    if (scopeButton) scopeButton->Object().SetActive(loads && weapon->weapIndex == weapon::Sniper);

    // Handcuffs are tested first, then whatever is not a grenade. A grenade of another kind gives
    // -1 and leaves the button's picture as it was.
    const int picture = weapon->isHandcuffs                        ? 3
                        : !weapon->isGrenade                       ? 0
                        : weapon->weapIndex == weapon::StunGrenade ? 2
                        : weapon->weapIndex == weapon::Grenade     ? 1
                                                                   : -1;
    if (picture >= 0 && shotButtonImage && static_cast<std::size_t>(picture) < shotButtonSprites.size())
        shotButtonImage->sprite = shotButtonSprites[static_cast<std::size_t>(picture)];
    HideSniperScope();
}

void ShootingController::HideControls() {
    if (shotButton) shotButton->Object().SetActive(false);
    if (reloadButton) reloadButton->Object().SetActive(false);
    if (theDot) theDot->color = colors::White;
    if (crosshair) crosshair->SetEnabled(false);
    if (crosshit) crosshit->SetEnabled(false);
    if (scopeButton) scopeButton->Object().SetActive(false);
    HideSniperScope();
}

}
