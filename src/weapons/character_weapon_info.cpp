/*
 * Plays what a held weapon does in a character's hands: shots, reloads and grenade throws, with
 * their sounds and animations. Automatic fire, shell loading and throwing run as routines that
 * wait from frame to frame, and each has a handle through which it is stopped. The routines learn
 * from weaponAnimations when a movement is over. A throw also holds back weapon changes in
 * CharacterWeapons, so both its normal end and its interruption have to call ResumeWeaponChange.
 */
#include "weapons/character_weapon_info.h"

#include "core/player_data.h"
#include "core/weapons.h"
#include "engine/graphics.h"
#include "engine/sound.h"
#include "engine/time.h"
#include "multiplayer/protocol/combat_messages.h"
#include "player/character_animations.h"
#include "player/character_info.h"
#include "weapons/character_weapon_animations.h"
#include "weapons/character_weapons.h"
#include "weapons/grenade.h"
#include "world/pool_manager.h"

namespace game {

namespace {

constexpr int ShotsAfterDeath = 5;

}

void CharacterWeaponInfo::OnEnabled() {
    if (!characterInfo || !characterInfo->animations) return;
    characterInfo->animations->OnAnimationChange.Add(
        weaponAnimations.Get(), &CharacterWeaponAnimations::UpdateWeaponPose);
    characterInfo->animations->OnAnimationChange.Add(this, &CharacterWeaponInfo::ForceReloadStop);
}

void CharacterWeaponInfo::OnDisabled() {
    // Removes what OnEnabled added, under the same condition.
    if (!characterInfo || !characterInfo->animations) return;
    characterInfo->animations->OnAnimationChange.Remove(
        weaponAnimations.Get(), &CharacterWeaponAnimations::UpdateWeaponPose);
    characterInfo->animations->OnAnimationChange.Remove(this, &CharacterWeaponInfo::ForceReloadStop);
    autoFireRoutine.Stop();
    shellReloadRoutine.Stop();
    // A throw that is cut off here never reaches the end of Throw, so the weapon change that waits
    // for it is resumed from this place.
    if (!grenadeThrowRoutine.Running()) return;
    grenadeThrowRoutine.Stop();
    characterInfo->weapons->ResumeWeaponChange();
}

CharacterWeaponAnimation *CharacterWeaponInfo::Play(const char *name) {
    CharacterWeaponAnimation *animation = weaponAnimations->FindAnimation(name);
    weaponAnimations->PlayAnimation(animation, 0, -1);
    return animation;
}

// Firing

void CharacterWeaponInfo::Fire() {
    if (characterInfo->IsAlive()) {
        characterInfo->animations->TriggerFire();
        if (weaponType == CharacterWeaponType::Shotgun || weaponId == weapon::Sniper) Play("ShortReload");
    }
    PlayFireEffects();
}

void CharacterWeaponInfo::PlayFireEffects() {
    if (muzzleFlash) muzzleFlash->Play();
    if (Setting(BoolSetting::Sound)) audioSource->PlayOneOf(fireSounds);
}

void CharacterWeaponInfo::ToggleAutoFire(bool on) {
    if (!IsActiveAndEnabled()) return;
    // Weapons that are not automatic give one shot for each press and need no routine.
    if (on && weaponType != CharacterWeaponType::Automatic) {
        Fire();
        return;
    }
    autoFireRoutine.Stop();
    if (on) Start(autoFireRoutine, FireOn());
}

/// Somebody who is hit keeps the finger on the trigger for some shots more.
Routine CharacterWeaponInfo::FireOn() {
    int left = ShotsAfterDeath;
    // Starting one interval in the past lets the first shot go off at once. While he is alive and
    // not tasered, left stays at 5 and the loop runs until ToggleAutoFire stops it.
    for (float last = -fireRate; left > 0;) {
        if (Time::Now() - last > fireRate) {
            last = Time::Now();
            Fire();
            if (!characterInfo->IsAlive() || characterInfo->IsTasered()) --left;
        }
        co_await NextFrame();
    }
}

// Reloading

void CharacterWeaponInfo::Reload(int count, bool fromEmpty) {
    if (!IsActiveAndEnabled()) return;
    if (weaponType == CharacterWeaponType::Shotgun) {
        shellsToLoad = count;
        reloadFromEmpty = fromEmpty;
        // A call during a running reload just changes the count. LoadShells compares with it on
        // each round, so 3 raised to 5 after two shells means three more, not five.
        if (!shellReloadRoutine.Running() && weaponAnimations->FindAnimation("AddBullet"))
            Start(shellReloadRoutine, LoadShells());
    } else if (weaponAnimations->FindAnimation("Reload")) {
        PlayReloadSound(0);
        Play("Reload");
    }
}

Routine CharacterWeaponInfo::LoadShells() {
    for (int loaded = 0; loaded < shellsToLoad; ++loaded) {
        const CharacterWeaponAnimation *shell = Play("AddBullet");
        // Also ends when another animation takes the place of this one.
        while (weaponAnimations->Plays(*shell))
            co_await NextFrame();
    }
    if (reloadFromEmpty) {
        Play("ShortReloadEmpty");
    } else {
        // Without the empty reload at the end, the hands go back to the normal pose within 0.4
        // seconds.
        weaponAnimations->OverrideTransitionTime(0.4f);
        weaponAnimations->UpdateWeaponPose();
    }
}

void CharacterWeaponInfo::PlayReloadSound(int index) {
    if (Setting(BoolSetting::Sound) && index >= 0 && index < static_cast<int>(reloadSounds.size()))
        audioSource->PlayOnce(reloadSounds[static_cast<std::size_t>(index)]);
}

void CharacterWeaponInfo::ForceReloadStop() {
    // Animation changes are frequent, and just a taser hit or one of the other animations breaks
    // off a reload.
    if (!characterInfo->IsTasered() && characterInfo->animations->CurrentOtherAnimation() == OtherAnimation::None)
        return;
    // The routine goes first: once the animations stop, Plays turns false and LoadShells would
    // start the next shell.
    shellReloadRoutine.Stop();
    weaponAnimations->StopAnimations();
    weaponAnimations->UpdateWeaponPose();
}

// Grenades

void CharacterWeaponInfo::ThrowGrenade(const GrenadeThrowMessage *message) {
    if (!IsActiveAndEnabled() || weaponType != CharacterWeaponType::Grenade) return;
    grenadeThrowRoutine.Stop();
    // The routine outlives this call, so it gets its own copy of the message.
    Start(grenadeThrowRoutine, Throw(message ? std::make_shared<GrenadeThrowMessage>(*message) : nullptr));
}

Routine CharacterWeaponInfo::Throw(std::shared_ptr<GrenadeThrowMessage> message) {
    MeshRenderer *inHand = renderers.empty() ? nullptr : renderers.front().Get();
    if (inHand) inHand->SetEnabled(true);
    if (const CharacterWeaponAnimation *swing = Play("GrenadeThrow1"))
        while (weaponAnimations->Plays(*swing))
            co_await NextFrame();
    // Kind 2 is a stun grenade and kind 1 a plain one. With another kind, or without a message,
    // the arm swings and no grenade appears.
    if (message && (message->kind == 1 || message->kind == 2)) {
        Grenade &grenade =
            message->kind == 2 ? PoolManager::Instance->GetFreeStunGrenade() : PoolManager::Instance->GetFreeGrenade();
        // The ids go in first and survive the next two calls, which change just positions, angles
        // and the time. Time 0 lets the first state that arrives pass, whatever its stamp.
        grenade.SetMultiplayerId(message->grenadeId, message->thrower);
        grenade.MultiplayerThrow(Position(), Object().Angles());
        grenade.UpdateMultiplayerPosition(message->start, Object().Angles(), 0);
    }
    if (inHand) inHand->SetEnabled(false);
    if (const CharacterWeaponAnimation *back = Play("GrenadeThrow2"))
        while (weaponAnimations->Plays(*back))
            co_await NextFrame();
    weaponAnimations->UpdateWeaponPose();
    if (!message || message->hold > 0) {
        if (inHand) inHand->SetEnabled(true); // the next one
        co_await Seconds(0.5f);
    }
    // Cleared before the resume. NeedWeaponChangePostpone would otherwise still see a throw and
    // put the change off again, and ResumeWeaponChange would then drop it.
    grenadeThrowRoutine = {};
    characterInfo->weapons->ResumeWeaponChange();
}

}
