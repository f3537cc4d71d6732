/*
 * Declares the component for one weapon of a character, with its looks, sounds and timing.
 * CharacterWeapons decides which weapon is held, and this class acts out what is done with it. The
 * three routine handles tell whether firing, shell loading or a throw is under way.
 */
#pragma once

#include "core/game.h"

namespace game {

class CharacterInfo;
class CharacterWeaponAnimations;
struct CharacterWeaponAnimation;
class GrenadeThrowMessage;

enum class CharacterWeaponType : int { Automatic = 0, Shotgun = 1, Grenade = 2, SingleShot = 3 };

/// A weapon in a character's hands: shots, reloads, throws as others see them.
class CharacterWeaponInfo : public Component {
public:
    Ref<CharacterInfo> characterInfo;
    Ref<CharacterWeaponAnimations> weaponAnimations;
    Ref<SoundSource> audioSource;
    int weaponId = 0, handsAnimation = 0;
    Ref<Particles> muzzleFlash;
    std::vector<Ref<MeshRenderer>> renderers;
    std::vector<ClipPtr> fireSounds, reloadSounds;
    CharacterWeaponType weaponType = CharacterWeaponType::Automatic;
    // In spite of its name, fireRate is the time in seconds between two shots.
    float fireRate = 0, damage = 0;
    int maxAmmo = 0;
    RoutineHandle autoFireRoutine, shellReloadRoutine, grenadeThrowRoutine;
    // Read by LoadShells while it runs, so Reload can change both values in the middle of a
    // reload.
    int shellsToLoad = 0;
    bool reloadFromEmpty = false;

    void Fire();
    void PlayFireEffects();
    void ToggleAutoFire(bool on);
    void Reload(int count, bool fromEmpty);
    void PlayReloadSound(int index);
    void ForceReloadStop();
    void ThrowGrenade(const GrenadeThrowMessage *message);
    // CharacterWeapons puts off a weapon change while this is true.
    bool IsThrowingGrenade() const { return grenadeThrowRoutine.Running(); }

private:
    void OnEnabled() override;
    void OnDisabled() override;
    Routine FireOn();
    Routine LoadShells();
    Routine Throw(std::shared_ptr<GrenadeThrowMessage> message);
    CharacterWeaponAnimation *Play(const char *name);
};

}
