#pragma once

#include "core/game.h"

namespace game {

class CharacterInfo;
class FPSHandsRig;
class FP_Controller;
class FP_WeaponList;
class ShootingController;
class WeaponInfo;
class WeaponShopList;
class WeapsAnimations;

/// Takes weapons in hand and puts them away; the weapons menu, its shop and the items.
class WeapsManager : public Component {
public:
    static inline Ref<WeapsManager> Instance;

    Ref<Canvas> weapsMenuCanvas;
    Ref<Camera> weapsCamera;
    Ref<SceneObject> weapsContainer, weapsPanel;
    Ref<ScrollArea> weapsPanelScrollRect;
    Ref<WeaponShopList> weapsShopPanel;
    Ref<Label> weapsShopText;
    Ref<CharacterInfo> playerCharacterInfo;
    Ref<FP_WeaponList> playerWeapons;
    Ref<WeapsAnimations> weapsAnimations;
    Ref<ShootingController> shootingController;
    Ref<FP_Controller> fpController;
    Ref<FPSHandsRig> currentHands;
    Ref<WeaponInfo> currentWeapon;
    Event<> OnWeaponChangeEvent;
    float holdTime = 0;
    bool changingWeapon = false;
    RoutineHandle hideRoutine;
    int pendingWeapon = -1;
    float blockWeaponChange = 0; // game time

    // Weapons
    WeaponInfo *CurrentWeapon() const;
    void SelectWeapon(int weapon);
    void SelectWeapon(int weapon, bool instant, bool mpSync);
    void OnWeaponSelected(int weapon);
    void ForceHideWeapon(int weapon, bool instant, bool mpSync);
    void HoldWeapon(float seconds);
    bool CanShoot();
    void SyncWithTeamWeapons();
    void OnRespawn();

    // Menu and shop
    void ShowWeapsMenu();
    void HideWeapsMenu();
    void ShowWeapsShop();
    void HideWeapsShop();
    bool IsWeapsMenuVisible() const;
    bool IsWeapsShopVisible() const;

    // Items
    void UseArmour();
    bool NeedArmour();
    void UseMedKit();
    bool NeedMedKit();
    void UseDrugs();
    void UseFuel();
    void UseC4();
    void UseDrill();

    /// Tells him that he needs the drill or the bomb where he stands. The way to it is shown until he has it or leaves.
    void AskForTool(int tool); // `item::Drill` or `item::C4`
    int NeededTool();          // 0: none

private:
    void OnCreated() override;
    void OnEnabled() override;
    void OnStart() override;
    void OnDisabled() override;
    Routine HideWeapon(int weapon, bool mpSync);
    Routine HoldRoutine(float seconds);
    void TakeInHand(WeaponInfo &weapon, bool instant);
    void EmptyHands();
    void LayOutMenu();
    void ShowSurroundings(bool on);
    void Notify(const std::string &text, float seconds = 4);
    void Spend(int have, void (FP_WeaponList::*set)(int));
    RoutineHandle holdRoutine;
    int askedTool = 0;
    Vec3 askedAt = Zero;
};

}
