/*
 * Decides which counters and buttons are on the screen, and in what colour. UpdateWeapsStats sorts
 * them by whether the player is on foot, while ammunition and the two robbery buttons have show,
 * hide and update calls of their own. The robbery buttons take their colour from the state of the
 * robbery and blink through routines, whose handles tell whether one is running and let it be
 * stopped.
 */
#include "ui/weaps_stats_ui.h"

#include "core/game_colors.h"
#include "core/game_controller.h"
#include "core/weapons.h"
#include "engine/settings.h"
#include "engine/ui.h"
#include "heists/mp_heists.h"
#include "houses/house_heists.h"
#include "multiplayer/mp_client.h"
#include "player/fp_button.h"
#include "player/game_manager.h"
#include "player/player_controller.h"
#include "player/the_player.h"
#include "ui/dialogs_ui.h"
#include "ui/enable.h"
#include "ui/vehicle_siren_ui.h"
#include "vehicles/car_controller.h"
#include "vehicles/car_input.h"
#include "vehicles/vehicle_info.h"
#include "vehicles/vehicle_siren.h"
#include "weapons/weapon_info.h"
#include "weapons/weaps_manager.h"

namespace game {

namespace {

constexpr float ButtonAlpha = 160 / 255.0f, BlinkPause = 0.4f;
constexpr int NoHouse = -1;

WeaponInfo *CurrentWeapon() { return WeapsManager::Instance->CurrentWeapon(); }
// Null without MPHeists as well as without a current robbery, so callers need just one test.
MPHeist *CurrentHeist() { return MPHeists::Instance ? MPHeists::Instance->CurrentHeistInfo() : nullptr; }
// Reads MPClient without a check, so ask only when there is one.
bool HeistsDisabled() { return MPClient::Instance->serverInfo.heistsMode == HeistsMode::Disabled; }
bool IsThrown(const WeaponInfo &weapon) { return weapon.isGrenade || weapon.isGrenadeGun; }

void Tint(const Ref<Image> &image, Color color) {
    if (image) image->color = color.WithAlpha(ButtonAlpha);
}

}

void WeapsStatsUI::OnCreated() { Instance = *this; }

// Ammunition

void WeapsStatsUI::UpdateWeaponAmmo(int ammo, int total) {
    const WeaponInfo *weapon = CurrentWeapon();
    if (!weapon) return;
    if (IsThrown(*weapon))
        weaponAmmoText2->SetText(std::to_string(ammo));
    else
        weaponAmmoText->SetText(std::to_string(ammo) + " / " + std::to_string(total));
}

void WeapsStatsUI::ShowWeaponAmmo() {
    const WeaponInfo *weapon = CurrentWeapon();
    if (!weapon) return;
    // Handcuffs have no count to show, so both labels go off for them.
    const bool thrown = IsThrown(*weapon), cuffs = weapon->weapIndex == weapon::Handcuffs;
    Enable(!thrown && !cuffs, weaponAmmo, weaponAmmoText);
    Enable(thrown && !cuffs, weaponAmmoText2);
}

void WeapsStatsUI::HideWeaponAmmo() { Enable(false, weaponAmmo, weaponAmmoText, weaponAmmoText2); }

// The panel

void WeapsStatsUI::ShowWeapsStats() {
    Enable(true, canvas);
    UpdateWeapsStats();
}

void WeapsStatsUI::HideWeapsStats() { Enable(false, canvas); }

void WeapsStatsUI::UpdateWeapsStats() {
    PlayerController &player = *PlayerController::Instance;
    // Hidden first, and shown again at the end only if it still applies. HideButton also closes an
    // open siren panel, so each call here does too.
    if (vehicleSiren) vehicleSiren->HideButton();
    if (player.playerState == PlayerState::OnFoot) {
        ToggleCharactersButton(true);
        Enable(player.IsHandcuffed(), player.handcuffedIcon);
        if (heistInfoButton && heistInfoButton->IsEnabled() && !CurrentHeist()) HideHeistInfoButton();
        return;
    }
    if (Online()) {
        ToggleCharactersButton(false);
        Enable(false, player.handcuffedIcon);
        // Online the characters button is off in a vehicle, and the siren button moves into its
        // place.
        if (vehicleSiren && vehicleSiren->sirenButton && charactersDialogButton)
            vehicleSiren->sirenButton->Get<UiRect>()->SetAnchoredPosition(
                charactersDialogButton->Get<UiRect>()->AnchoredPosition());
    }
    HideHeistInfoButton();
    VehicleSiren *siren = player.carController ? player.carController->vehicleInfo->vehicleSiren.Get() : nullptr;
    // A siren alone isn't enough: without control of the vehicle the button stays hidden.
    if (siren && vehicleSiren && player.car_Input->canControl) vehicleSiren->ShowButton(siren);
}

void WeapsStatsUI::ToggleCharactersButton(bool on) {
    // The button and its image are switched separately, so both have to be named.
    if (charactersDialogButton) Enable(on, charactersDialogButton, Ref<Image>(charactersDialogButton->Get<Image>()));
}

// Robberies online

void WeapsStatsUI::ShowHeistInfoButton() {
    // Only turns the button on; its colour comes from UpdateHeistInfoButton.
    if (!HeistsDisabled() && PlayerController::Instance->playerState == PlayerState::OnFoot)
        Enable(true, heistInfoButton);
}

void WeapsStatsUI::HideHeistInfoButton() {
    Enable(false, heistInfoButton);
    Stop(heistInfoBlinkRoutine);
}

void WeapsStatsUI::UpdateHeistInfoButton() {
    const MPHeist *heist = CurrentHeist();
    if (!heist) return;
    if (heist->heistStep == MPHeist::Open) {
        Tint(heistInfoButton, colors::White);
    } else if (heist->heistStep == MPHeist::Gathers) {
        // A running routine is left alone. Starting it anew on each call would begin its wait
        // again, and with frequent calls the colour would never change.
        if (!heistInfoBlinkRoutine) Start(heistInfoBlinkRoutine, BlinkHeistInfoButton());
    } else {
        const bool concerned = player::IsCop() || heist->IsMember(MPClient::Instance->myPlayerId);
        Tint(heistInfoButton, concerned ? GameColors::Instance->robberRed : GameColors::Instance->robberGrey);
    }
}

Routine WeapsStatsUI::BlinkHeistInfoButton() {
    for (bool white = true;; white = !white) {
        co_await Seconds(BlinkPause);
        Tint(heistInfoButton, white ? colors::White : GameColors::Instance->robberRed);
        // Looked up again after each wait, since the robbery may have ended or moved on meanwhile.
        const MPHeist *heist = CurrentHeist();
        if (!heist || heist->heistStep != MPHeist::Gathers || HeistsDisabled()) break;
    }
    // Emptied first, as UpdateHeistInfoButton takes a filled handle for a running routine. That
    // call then gives the colour of the step that follows.
    heistInfoBlinkRoutine = {};
    UpdateHeistInfoButton();
}

void WeapsStatsUI::HeistInfoButtonPressed() {
    // The button can outlast its robbery; a press then just hides it.
    if (MPHeist *heist = CurrentHeist())
        heist->ShowHeistInfoDialog();
    else
        HideHeistInfoButton();
}

// Robberies of houses

void WeapsStatsUI::ShowHouseHeistButton() {
    Enable(true, houseHeistButton);
    UpdateHouseHeistButton();
}

void WeapsStatsUI::HideHouseHeistButton() {
    Enable(false, houseHeistButton);
    Stop(houseHeistBlinkRoutine);
}

void WeapsStatsUI::UpdateHouseHeistButton() {
    // Stopped first, or an earlier blink would paint over the colour chosen below. Outside a house
    // nothing more happens.
    Stop(houseHeistBlinkRoutine);
    const int house = GameManager::Instance->PlayerInHouseInterior();
    if (house == NoHouse) return;
    // White for a Halloween mansion or before the robbery starts, red once less than 1 in cash is
    // left, blinking in between.
    const bool party = HouseHeists::IsHalloweenMansion(house);
    if (party || !HouseHeists::Instance->IsHeistStarted(house))
        Tint(houseHeistButton, colors::White);
    else if (HouseHeists::Instance->GetHouseRemainingCash(house) < 1)
        Tint(houseHeistButton, GameColors::Instance->robberRed);
    else
        Start(houseHeistBlinkRoutine, BlinkHouseHeistButton());
}

Routine WeapsStatsUI::BlinkHouseHeistButton() {
    // Has no end of its own: HideHouseHeistButton and UpdateHouseHeistButton stop it.
    for (bool white = true;; white = !white) {
        co_await Seconds(BlinkPause);
        Tint(houseHeistButton, white ? colors::White : GameColors::Instance->robberRed);
    }
}

void WeapsStatsUI::HouseHeistButtonPressed() {
    Tell(&DialogsUI::ShowHouseHeistDialog);
    Enable(false, heistInfoButton);
}

}
