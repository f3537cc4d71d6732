#pragma once

#include "core/game.h"

namespace game {

class FPSHandsRig;
class WeaponInfo;
class WeaponSelect;

/// Every weapon the player can hold, his hands, and how many items he carries.
class FP_WeaponList : public Component {
public:
    static inline Ref<FP_WeaponList> Instance;

    std::vector<Ref<FPSHandsRig>> hands;  // two hand sets for each hands type
    std::vector<Ref<WeaponInfo>> weapons; // bare hands included
    int currentHandsType = 0;
    std::vector<Ref<WeaponSelect>> specialWeaponsSelect;
    Ref<UiRect> bigSelectContainer, smallSelectContainer;
    bool sorted = false;

    int HaveArmours();
    int HaveC4();
    int HaveDrill();
    int HaveFuel();
    int HaveMedKit();
    int HaveDrugs();
    void SetArmours(int count);
    void SetC4(int count);
    void SetDrill(int count);
    void SetFuel(int count);
    void SetMedKit(int count);
    void SetDrugs(int count);
    void UseUpC4(); // stored at once, or the next game would give it back
    void UseUpDrill();

    void SyncWithTeamWeapons();
    void RefillWeaponsMags();
    const std::vector<Ref<WeaponInfo>> &GetWeaponsList() const { return weapons; }
    WeaponInfo *GetWeapon(int number) const;
    FPSHandsRig *GetHands(int handSet, int handsType) const;
    FPSHandsRig *GetHands(int handSet) const { return GetHands(handSet, currentHandsType); }
    void SetCurrentHandsType(int type) { currentHandsType = type; }
    void ShowCurrentSmallSprite(int number);

private:
    void OnCreated() override;
    void OnStart() override;
};

}
