/*
 * Declares the component that shows the weapon, siren and robbery controls, reached through
 * Instance once it is created.
 */
#pragma once

#include "core/game.h"

namespace game {

class VehicleSirenUI;

/// Ammunition, the siren's button and the robbery buttons.
class WeapsStatsUI : public Component {
public:
    static inline Ref<WeapsStatsUI> Instance;

    Ref<Canvas> canvas;
    Ref<Image> weaponAmmo;
    // The first shows ammo and total, the second a single count for thrown weapons and grenade
    // guns. ShowWeaponAmmo turns on one at most.
    Ref<Label> weaponAmmoText, weaponAmmoText2;
    Ref<VehicleSirenUI> vehicleSiren;
    Ref<Button> charactersDialogButton;
    Ref<Image> heistInfoButton, houseHeistButton;
    // Filled while a button blinks; UpdateHeistInfoButton reads the first so as not to start a
    // second blink.
    RoutineHandle heistInfoBlinkRoutine, houseHeistBlinkRoutine;

    void UpdateWeaponAmmo(int ammo, int total);
    void ShowWeaponAmmo();
    void HideWeaponAmmo();
    void ShowWeapsStats();
    void HideWeapsStats();
    void UpdateWeapsStats();
    void ShowHeistInfoButton();
    void HideHeistInfoButton();
    void UpdateHeistInfoButton();
    void HeistInfoButtonPressed();
    void ShowHouseHeistButton();
    void HideHouseHeistButton();
    void UpdateHouseHeistButton();
    void HouseHeistButtonPressed();

private:
    void OnCreated() override;
    void ToggleCharactersButton(bool on);
    Routine BlinkHeistInfoButton();
    Routine BlinkHouseHeistButton();
};

}
