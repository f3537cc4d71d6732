#pragma once

#include "core/game.h"
#include "engine/animation.h"

namespace game {

class WeaponSelect;

enum class SelectLocation : int { Big, Small };
enum class ProjectileType : int { None, TaserWire, GunGrenade };

/// One weapon of the player's: model, kind, values and loaded ammunition.
class WeaponInfo : public Component {
public:
    int weapIndex = 0, sortIndex = 0; // catalogue number; place in the sorted list
    Ref<SceneObject> weapon;          // model; none for the bare hands
    int handSet = 0;
    std::shared_ptr<const AnimatorPlan> hController;
    Ref<WeaponSelect> weaponSelect;
    SelectLocation weaponSelectLocation = SelectLocation::Big;
    Ref<Image> spriteSmall;
    Ref<Particles> muzzleFlash; // taser wires start there, too
    Ref<SceneObject> magBullets;
    ProjectileType projectileType = ProjectileType::None;
    bool available = false;
    int maxAmmo = 0;
    float fireRate = 0, reloadTime = 0, damage = 0, recoil = 0, reachDistance = 150;
    Vec3 cameraOffset = Zero;
    float cameraFOV = 60;
    bool keepLocalTransforms = false;
    bool isShotgun = false, isTaser = false, isHandcuffs = false, isGrenadeGun = false, isGrenade = false;
    bool singleShot = false, automatic = false;
    int ammo = 0; // loaded
    std::vector<ClipPtr> shotSounds, reloadSounds;
    ClipPtr emptySound, actionSound; // the second after each shot, by hand

    void AdjustAmmo(int delta);
    int GetReserveAmmo() const;
    void RefillFromReserve();
};

/// A weapon's button in the weapons menu.
class WeaponSelect : public Component {
public:
    int weaponId = 0;
    Ref<UiRect> rect;
    Ref<Image> image;
    Ref<Button> button;
    float realWidth = 0, margin = 0;
    Event<int> OnWeaponSelectedEvent;

    void WeaponSelected() { OnWeaponSelectedEvent(weaponId); }
    float GetSizeX() const { return realWidth + margin; }

private:
    void OnSetUp() override;
};

/// Drives the animators of the first-person hands and weapon.
class WeapsAnimations : public Component {
public:
    enum class MoveState { Idle, Walking, Running };

    Ref<class WeapsManager> weapsManager;
    Ref<class FP_Controller> fpController;
    Ref<Animator> mainAnimator, weapsAnimator, handsAnimator;
    bool stateDirty = false;
    MoveState moveState = MoveState::Idle;
    bool airborne = false, crouching = false, reloading = false, hiding = false;
    float runBlend = 0;
    bool grenadeCooking = false;
    float reshowTimer = 0, settleTimer = 0;

    void Activate();
    void Deactivate();
    void ShowWeapon();
    void HideWeapon();
    bool HideDone();
    void ReloadWeapon(bool empty);
    bool ReloadWeaponStarted();
    bool ReloadWeaponDone();
    bool ReloadShotgunDone(int shells);
    bool ShotgunReloadExit();
    void FinishReloading(bool done);
    void ShotWeapon();
    void ShotGrenade();
    void ThrowGrenade();

private:
    void OnStart() override;
    void OnEnabled() override;
    void OnStep() override;
    void OnDisabled() override;
    bool ReloadsUnseen();
    float UnseenReload() const;
    void ResetMotion();
    void BothTrigger(const char *name);
    void BothReset(const char *name);
    bool UpdateState();
    void ApplyState();
    void UpdateSpeed();
    void UpdateTimers();

    float reloadStarted = 0;    // game time; for the last shell of a shotgun, when it began
    bool reloadsUnseen = false; // the hands were switched off meanwhile: time alone counts
};

}
