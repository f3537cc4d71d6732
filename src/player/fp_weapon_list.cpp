/*
 * Keeps the player's weapon list in step with the stored data, and passes the counts of special
 * items to and from PlayerData without holding a copy. SyncWithTeamWeapons orders the list, marks
 * what is owned from the stored ammo and then refills the magazines. The lookup by number and the
 * small sprites compare weapIndex, so they do not depend on the order.
 */
#include "player/fp_weapon_list.h"

#include "core/items.h"
#include "core/player_data.h"
#include "core/weapons.h"
#include "engine/ui.h"
#include "player/fps_hands_rig.h"
#include "weapons/weapon_info.h"
#include "weapons/weaps_manager.h"

namespace game {

void FP_WeaponList::OnCreated() {
    if (Instance)
        Object().Destroy();
    else
        Instance = this;
}

void FP_WeaponList::OnStart() {
    for (const Ref<WeaponInfo> &weapon : weapons)
        if (weapon->weaponSelect)
            weapon->weaponSelect->OnWeaponSelectedEvent.Add(
                WeapsManager::Instance.Get(), &WeapsManager::OnWeaponSelected);
}

int FP_WeaponList::HaveArmours() { return PlayerData::Instance->GetSpecialWeaponAmmo(item::ArmourAt); }
int FP_WeaponList::HaveC4() { return PlayerData::Instance->GetSpecialWeaponAmmo(item::C4At); }
int FP_WeaponList::HaveDrill() { return PlayerData::Instance->GetSpecialWeaponAmmo(item::DrillAt); }
int FP_WeaponList::HaveFuel() { return PlayerData::Instance->GetSpecialWeaponAmmo(item::FuelAt); }
int FP_WeaponList::HaveMedKit() { return PlayerData::Instance->GetSpecialWeaponAmmo(item::MedKitAt); }
int FP_WeaponList::HaveDrugs() { return PlayerData::Instance->GetSpecialWeaponAmmo(item::DrugsAt); }
void FP_WeaponList::SetArmours(int count) { PlayerData::Instance->SetSpecialWeaponAmmo(item::ArmourAt, count); }
void FP_WeaponList::SetC4(int count) { PlayerData::Instance->SetSpecialWeaponAmmo(item::C4At, count); }
void FP_WeaponList::SetDrill(int count) { PlayerData::Instance->SetSpecialWeaponAmmo(item::DrillAt, count); }
void FP_WeaponList::SetFuel(int count) { PlayerData::Instance->SetSpecialWeaponAmmo(item::FuelAt, count); }
void FP_WeaponList::SetMedKit(int count) { PlayerData::Instance->SetSpecialWeaponAmmo(item::MedKitAt, count); }
void FP_WeaponList::SetDrugs(int count) { PlayerData::Instance->SetSpecialWeaponAmmo(item::DrugsAt, count); }

void FP_WeaponList::UseUpC4() {
    SetC4(0);
    PlayerData::Instance->UpdateWeaponsData();
}
void FP_WeaponList::UseUpDrill() {
    SetDrill(0);
    PlayerData::Instance->UpdateWeaponsData();
}

/// Which weapons the player owns in his team.
void FP_WeaponList::SyncWithTeamWeapons() {
    // The list is ordered once; a weapon added after that stays where it was put unless sorted is
    // cleared. Equal sortIndex values keep the order in which they were listed.
    if (!sorted) {
        std::stable_sort(weapons.begin(), weapons.end(),
            [](const Ref<WeaponInfo> &a, const Ref<WeaponInfo> &b) { return a->sortIndex < b->sortIndex; });
        sorted = true;
    }
    for (const Ref<WeaponInfo> &weapon : weapons) {
        // Number 0 is available whatever the stored data says. For the others NotOwned is a marker
        // in the ammo value, so ownership needs no flag of its own.
        weapon->available =
            weapon->weapIndex == 0 || PlayerData::Instance->GetWeaponAmmo(weapon->weapIndex) != weapon::NotOwned;
        // Cleared before the refill below, so each refill starts from zero and a weapon that is
        // not available stays at zero.
        if (weapon->weapIndex != 0) weapon->ammo = 0;
    }
    RefillWeaponsMags();
}

void FP_WeaponList::RefillWeaponsMags() {
    // Skips the first place in the list, not weapIndex 0, so the entry that needs no refill has to
    // sort to the front.
    for (std::size_t i = 1; i < weapons.size(); ++i)
        if (weapons[i]->available) weapons[i]->RefillFromReserve();
}

WeaponInfo *FP_WeaponList::GetWeapon(int number) const {
    for (const Ref<WeaponInfo> &weapon : weapons)
        if (weapon && weapon->weapIndex == number) return weapon.Get();
    return nullptr;
}

FPSHandsRig *FP_WeaponList::GetHands(int handSet, int handsType) const {
    // The two sets of a type lie side by side: handSet 1 with handsType 2 gives 1 + 2 * 2 = 5. A
    // negative sum becomes a huge unsigned number and fails the bounds test, so the answer is
    // nullptr.
    const auto at = static_cast<std::size_t>(handSet + handsType * 2);
    return at < hands.size() ? hands[at].Get() : nullptr;
}

void FP_WeaponList::ShowCurrentSmallSprite(int number) {
    // A number that matches no weapon hides every small sprite.
    for (const Ref<WeaponInfo> &weapon : weapons)
        if (weapon->spriteSmall) weapon->spriteSmall->SetEnabled(weapon->weapIndex == number);
}

}
