/*
 * Declares the component that knows which weapons a character carries, which one he holds and
 * which one waits for its turn.
 */
#pragma once

#include "core/game.h"

namespace game {

class CharacterAnimations;
class CharacterInfo;
class CharacterWeaponInfo;

/// The weapon that a character holds in third person.
class CharacterWeapons : public Component {
public:
    Ref<CharacterInfo> characterInfo;
    std::vector<Ref<CharacterWeaponInfo>> availableWeapons; // entry n - 1 is weapon n
    Ref<CharacterWeaponInfo> currentWeapon;
    Ref<SceneObject> weaponHolder, handBone;
    // -1 means that nothing waits, 0 that the hands are to be emptied, and a higher number is a
    // weapon.
    int pendingWeapon = -1;

    void Initialize();
    void SetWeapon(int weapon, bool instant); // 0 none, -1 any
    void RemoveWeapon();
    int CurrentWeaponId() const;
    bool NeedWeaponChangePostpone(int weapon);
    void ResumeWeaponChange();
    void PostponeCurrentWeapon();
    void FixWeaponInHand();
    void RemoveWeaponFromHand();
    bool FixedWeaponPose() const { return fixedWeaponPose; }
    CharacterAnimations *characterAnimations() const;

private:
    void OnSetUp() override;
    bool Carries(int weapon) const;
    // True while the weapon hangs on the hand bone and not on the holder.
    bool fixedWeaponPose = false;
};

}
