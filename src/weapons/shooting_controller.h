/*
 * Declares the component behind the weapon in the player's hands: its state, the on-screen
 * controls it switches and the routines that run over several frames. A reload starts in
 * StartReload, which raises reloading and runs RunReload; that routine follows the movement
 * reported by weapsAnimations and moves cartridges from the reserve into the weapon. CleanWeapon
 * breaks it off and resets the flags, and a weapon change in weapsManager ends it too. The scope
 * borrows the fields of view of three cameras and gives them back when it closes.
 */
#pragma once

#include "core/game.h"
#include "engine/physics.h"

namespace game {

class CharacterInfo;
class FP_Button;
class FP_CameraLook;
class WeaponInfo;
class WeapsAnimations;
class WeapsManager;
struct ImpactEffects;

/// One hit of one shot.
struct TargetHitInfo {
    Ref<SceneObject> transform; // none: the ray hit nothing
    Vec3 point = Zero;
    float sqrDistance = 0; // of explosions only
    float damage = 0;
    Vec3 force = Zero;
};

/// Fires, reloads and aims the weapon in the player's hands.
class ShootingController : public Component {
public:
    static inline Ref<ShootingController> Instance;

    Ref<FP_Button> shotButton, reloadButton;
    Ref<Image> shotButtonImage, theDot, crosshair, crosshit, scopeButton, scopeBig;
    std::vector<SpritePtr> shotButtonSprites; // firearms, hand grenade, stun grenade, handcuffs
    Ref<WeapsManager> weapsManager;
    Ref<WeapsAnimations> weapsAnimations;
    Ref<FP_CameraLook> cameraLook;
    Ref<SoundSource> audioSource;
    std::uint32_t shotLayerMask = 0;
    float lastShotTime = 0, crosshairSpread = 0;
    // stopShotgunReload is a request that RunReload takes up while it waits for a shell. It is
    // cleared when a reload begins, so an old request cannot cut a new one short.
    bool shooting = false, reloading = false, stopShotgunReload = false;
    float grenadeCharge = 0;
    float handcuffProgress = 0, handcuffShown = 0, handcuffRate = 0;
    Ref<SceneObject> weapsCamera;
    std::vector<std::shared_ptr<ImpactEffects>> bulletImpactEffects; // by surface; the last two: taser, default
    RoutineHandle hitCrosshairRoutine, crosshairRoutine;
    // They hold good just while the scope is open: ShowSniperScope fills them and HideSniperScope
    // writes them back to the cameras.
    float savedPlayerFov = 0, savedSkyFov = 0, savedUiFov = 0;

    // Firing
    bool Shoot() const;
    bool Reload() const;
    bool Reloading() const { return reloading; }
    void ShowHitCrosshair();
    void UpdateMPHandcuffingStatus(int percent);

    // Reloading, scope and controls
    void CleanWeapon();
    void ShowControls();
    void HideControls();
    void SniperScopeButtonPressed();
    void ShowSniperScope();
    void HideSniperScope();
    bool ScopeActive() const;

private:
    void OnCreated() override;
    void OnEnabled() override;
    void OnStart() override;
    void OnFrame() override;
    void OnDisabled() override;

    // Firing
    void PullTrigger(WeaponInfo &weapon);
    void FireWeapon(WeaponInfo &weapon);
    Hit CastShot(Vec3 origin, Vec3 direction, WeaponInfo &weapon, bool mayPass);
    void LaunchGrenade();
    void DeployWire(WeaponInfo &weapon, Vec3 end);
    void ApplyRecoil(float kick);
    void StopShooting();
    Routine ShrinkCrosshair();
    Routine FadeHitCrosshair();

    // Grenades in the hand
    void ChargeGrenade(WeaponInfo &weapon);
    void ReleaseGrenade();
    Routine ThrowHeldGrenade(float force);

    // Handcuffs
    bool StillFaces(const CharacterInfo &suspect, float reach) const;
    void HandcuffStep(WeaponInfo &weapon);
    void ShowCuffing(bool on);
    void StopHandcuffing();
    void ShowHandcuffing(float share);
    Ref<CharacterInfo> handcuffTarget;

    // Reloading
    void StartReload();
    // Needs room in the weapon, a reserve of at least one and a pause longer than fireRate since
    // the last shot.
    bool CanReload(const WeaponInfo &weapon) const;
    int ShellsNeeded(const WeaponInfo &weapon) const;
    void ShowAmmo(const WeaponInfo &weapon);
    Routine RunReload();
    Routine PlayClipDelayed(ClipPtr clip, float delay);
    Routine HideBulletsDelayed(Ref<SceneObject> bullets, float seconds);
    // Kept so that CleanWeapon can stop a reload halfway.
    RoutineHandle reloadRoutine;
};

}
