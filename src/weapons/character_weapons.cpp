/*
 * Puts weapons into a character's hands and takes them away again. A change goes through
 * SetWeapon, which first asks whether it must wait; if so, the wish stays in pendingWeapon until
 * ResumeWeaponChange carries it out. Otherwise the old weapon is detached and switched off, the
 * new one is hung on the upper chest, and the arms are tied to its grips by inverse kinematics.
 * The order of parenting, collecting the hierarchy and activating matters to the weapon's
 * animations.
 */
#include "weapons/character_weapons.h"

#include "core/game_controller.h"
#include "engine/animation.h"
#include "engine/random.h"
#include "player/character_animations.h"
#include "player/character_body.h"
#include "player/character_info.h"
#include "player/ik_controller.h"
#include "weapons/character_weapon_animations.h"
#include "weapons/character_weapon_info.h"

namespace game {

void CharacterWeapons::OnSetUp() {
    characterInfo = Get<CharacterInfo>();
    if (characterInfo) characterInfo->weapons = this;
}

CharacterAnimations *CharacterWeapons::characterAnimations() const { return characterInfo->animations.Get(); }
int CharacterWeapons::CurrentWeaponId() const { return currentWeapon ? currentWeapon->weaponId : 0; }

void CharacterWeapons::Initialize() {
    pendingWeapon = -1;
    for (const Ref<CharacterWeaponInfo> &weapon : availableWeapons) {
        if (!weapon) continue;
        // Weapons that are not in use stand outside the character's hierarchy.
        if (weapon->Object().Parent()) weapon->Object().SetParent(nullptr);
        weapon->characterInfo = characterInfo;
        weapon->weaponAnimations->weaponInfo = weapon;
    }
    if (!characterInfo->boneHierarchy) return;
    weaponHolder = (*characterInfo->boneHierarchy)[bone::UpperChest];
    handBone = (*characterInfo->boneHierarchy)[bone::RightHand];
}

bool CharacterWeapons::Carries(int weapon) const {
    // Weapon ids start at 1 and the list at 0, so weapon 3 is entry 2. An empty entry counts as
    // not carried.
    return weapon >= 1 && weapon <= static_cast<int>(availableWeapons.size()) &&
           availableWeapons[static_cast<std::size_t>(weapon) - 1];
}

/// A thrower finishes his throw, and who sits keeps his hands on the handlebar.
bool CharacterWeapons::NeedWeaponChangePostpone(int weapon) {
    const bool throwing = currentWeapon && currentWeapon->weaponType == CharacterWeaponType::Grenade &&
                          currentWeapon->IsThrowingGrenade();
    if (!throwing && !characterInfo->InVehicle()) return false;
    // An id that he does not carry leaves an earlier wish in place, yet the caller still has to
    // hold off.
    if (weapon == 0 || weapon == -1 || Carries(weapon)) pendingWeapon = weapon;
    return true;
}

void CharacterWeapons::SetWeapon(int weapon, bool instant) {
    if (NeedWeaponChangePostpone(weapon)) return;
    // Comes before the test for life, so a dead character can lose his weapon but not take up
    // another.
    if (weapon == 0) {
        RemoveWeapon();
        return;
    }
    if (!characterInfo->IsAlive()) return;
    // Draws among the ids he really carries, since the list may have gaps.
    if (weapon == -1) {
        std::vector<int> carried;
        for (int i = 1; i <= static_cast<int>(availableWeapons.size()); ++i)
            if (Carries(i)) carried.push_back(i);
        if (carried.empty()) return;
        weapon = Random::Shared().Pick(carried);
    }
    if (!Carries(weapon)) return; // keeps what he holds
    if (currentWeapon) {
        currentWeapon->Object().SetParent(nullptr);
        currentWeapon->Object().SetActive(false);
        // SetWeapon had moved the elbow handles from the weapon to the holder, so they have to be
        // fetched back.
        currentWeapon->weaponAnimations->RecoverIKHandles();
    }
    currentWeapon = availableWeapons[static_cast<std::size_t>(weapon) - 1];
    fixedWeaponPose = false;

    CharacterWeaponAnimations &moves = *currentWeapon->weaponAnimations;
    // The handles and the weapon must hang under the character before FillCharacterHierarchy
    // collects its transforms.
    moves.leftElbowIKH->SetParent(weaponHolder.Get());
    moves.rightElbowIKH->SetParent(weaponHolder.Get());
    currentWeapon->Object().SetParent(weaponHolder.Get());
    moves.FillCharacterHierarchy();
    if (instant) moves.InstantLoad();
    currentWeapon->Object().SetActive(true);
    characterInfo->animations->SetWeaponHands(currentWeapon->handsAnimation);

    IKController *ik = characterInfo->ikController.Get();
    if (!ik) return;
    // The goals still belong to the previous weapon, so IK is off while all four are exchanged.
    ik->DeactivateIK(true);
    ik->SetIKWeight(IKGoal::RightHand, moves.rightHandIKH.Get(), 1);
    ik->SetIKWeight(IKGoal::LeftHand, moves.leftHandIKH.Get(), 1);
    ik->SetIKWeight(IKHint::RightElbow, moves.rightElbowIKH.Get(), 1);
    ik->SetIKWeight(IKHint::LeftElbow, moves.leftElbowIKH.Get(), 1);
    ik->ActivateIK();
}

void CharacterWeapons::RemoveWeapon() {
    if (!currentWeapon) return;
    const bool interrupted = currentWeapon->IsThrowingGrenade();
    // Stopped before the weapon is switched off; otherwise CharacterWeaponInfo::OnDisabled would
    // find a running throw and resume the change too early.
    currentWeapon->grenadeThrowRoutine.Stop();
    const Ref<CharacterWeaponInfo> old = std::exchange(currentWeapon, nullptr);
    old->Object().SetParent(nullptr);
    old->Object().SetActive(false);
    old->weaponAnimations->RecoverIKHandles();
    characterInfo->animations->SetWeaponHands(0);
    if (characterInfo->ikController) characterInfo->ikController->DeactivateIK(false);
    if (interrupted) ResumeWeaponChange(); // only now that the hands are empty
}

void CharacterWeapons::ResumeWeaponChange() {
    if (pendingWeapon == -1) return;
    const int weapon = pendingWeapon;
    SetWeapon(weapon, false);
    // Online, the aiming posture follows the result: on for a weapon, off when the wish was empty
    // hands.
    if (Online()) characterInfo->animations->SetAdditive(AdditiveFlag::Aiming, weapon >= 1);
    pendingWeapon = -1;
}

void CharacterWeapons::PostponeCurrentWeapon() {
    if (!currentWeapon) return;
    currentWeapon->grenadeThrowRoutine.Stop(); // it must not bring the weapon back at once
    // Remembers the held weapon, so that a later ResumeWeaponChange takes it up again.
    pendingWeapon = currentWeapon->weaponId;
    RemoveWeapon();
}

// Hangs the weapon on the hand bone, so that it follows the hand. IK goes off first, because in
// the normal state it is the hands that follow the weapon.
void CharacterWeapons::FixWeaponInHand() {
    if (!currentWeapon) return;
    if (characterInfo->ikController) characterInfo->ikController->DeactivateIK(false);
    currentWeapon->weaponAnimations->StopAnimations();
    currentWeapon->Object().SetParent(handBone.Get());
    fixedWeaponPose = true;
}

void CharacterWeapons::RemoveWeaponFromHand() {
    if (!currentWeapon) return;
    // Back to the holder before IK ties the hands to the grips again.
    currentWeapon->Object().SetParent(weaponHolder.Get());
    if (characterInfo->ikController) characterInfo->ikController->ActivateIK();
    fixedWeaponPose = false;
}

}
