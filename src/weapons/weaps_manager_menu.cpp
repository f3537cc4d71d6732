/*
 * Shows the weapons menu and its shop on one canvas, and uses up things the player carries.
 * Opening the menu lays out the buttons anew from what he has; the shop panel takes the place of
 * the menu panel and gives it back when closed. Armour, medical kits, drugs and fuel follow one
 * path: check the stock and any condition, apply the effect, then let Spend take one away and
 * update the weapon data. AskForTool and NeededTool share the tool asked for and the place.
 */
#include "weapons/weaps_manager.h"

#include "core/game_colors.h"
#include "core/game_controller.h"
#include "core/items.h"
#include "core/player_data.h"
#include "engine/time.h"
#include "engine/ui.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/mp_vehicles_list.h"
#include "player/character_health.h"
#include "player/character_info.h"
#include "player/fp_weapon_list.h"
#include "player/player_controller.h"
#include "player/the_player.h"
#include "ui/dialogs_ui.h"
#include "ui/game_screen.h"
#include "ui/objectives_ui.h"
#include "ui/stats_ui.h"
#include "ui/weaps_stats_ui.h"
#include "vehicles/vehicle_info.h"
#include "weapons/weapon_info.h"
#include "weapons/weapon_shop.h"

// The weapons menu with its shop, and the things one carries.
namespace game {

namespace {

constexpr float RowStart = 10, RowHeight = 135; // units

}

bool WeapsManager::IsWeapsMenuVisible() const {
    // The panel can stay active while the canvas is off, as HideWeapsMenu leaves it, so both are
    // asked.
    return weapsPanel && weapsPanel->IsActive() && weapsMenuCanvas->IsEnabled();
}
bool WeapsManager::IsWeapsShopVisible() const {
    return weapsShopPanel && weapsShopPanel->IsActiveAndEnabled() && weapsMenuCanvas->IsEnabled();
}

void WeapsManager::ShowWeapsMenu() {
    if (Time::Now() < blockWeaponChange || changingWeapon) return;
    // With the shop open, this call leads back to the menu. HideWeapsShop switches the shop panel
    // off before it calls back here, so the two don't go in circles.
    if (IsWeapsShopVisible()) {
        HideWeapsShop();
        return;
    }
    LayOutMenu();
    if (weapsShopText) weapsShopText->color = GameColors::Instance->teamColor();
    if (weapsPanelScrollRect) {
        weapsPanelScrollRect->horizontal = true;
        weapsPanelScrollRect->vertical = false;
    }
    weapsMenuCanvas->SetEnabled(true);
    weapsPanel->SetActive(true);
    ShowSurroundings(false);
}

/// Two rows: the things and small weapons below, the big weapons above.
void WeapsManager::LayOutMenu() {
    FP_WeaponList &list = *playerWeapons;
    float big = RowStart, small = RowStart;
    const auto place = [](const Ref<WeaponSelect> &button, bool shown, float &x, const Ref<UiRect> &row) {
        if (!button) return;
        button->Object().SetActive(shown);
        if (!shown) return;
        // Half the width is added before placing and half after, so x ends at the button's far
        // edge: from 10, a button 100 wide is placed at 60 and the next begins at 110.
        x += button->GetSizeX() / 2;
        button->rect->SetAnchoredPosition({x, 0});
        x += button->GetSizeX() / 2;
        row->SetSizeDelta({x, RowHeight});
    };
    const auto item = [&](std::size_t which, int count) {
        if (which < list.specialWeaponsSelect.size())
            place(list.specialWeaponsSelect[which], count >= 1, small, list.smallSelectContainer);
    };
    // The order of these calls gives the order in the row; the numbers are places in
    // specialWeaponsSelect.
    item(0, list.HaveArmours());
    item(4, list.HaveMedKit());
    item(5, list.HaveDrugs());
    for (const Ref<WeaponInfo> &weapon : list.GetWeaponsList()) {
        // The bare hands stay on offer without ammunition and take no room in either row.
        if (weapon->weapIndex == 0) {
            if (weapon->weaponSelect) weapon->weaponSelect->Object().SetActive(true);
            continue;
        }
        const bool shown = weapon->available && PlayerData::Instance->GetWeaponAmmo(weapon->weapIndex) > 0;
        if (weapon->weaponSelectLocation == SelectLocation::Big)
            place(weapon->weaponSelect, shown, big, list.bigSelectContainer);
        else
            place(weapon->weaponSelect, shown, small, list.smallSelectContainer);
    }
    item(3, list.HaveFuel());
    item(1, list.HaveC4());
    item(2, list.HaveDrill());
    // Adds the margin at the end and also sizes a row in which nothing was shown: 10 + 10 = 20
    // units.
    list.bigSelectContainer->SetSizeDelta({big + RowStart, RowHeight});
    list.smallSelectContainer->SetSizeDelta({small + RowStart, RowHeight});
}

/// The rest of the screen makes room for the menu.
void WeapsManager::ShowSurroundings(bool on) {
    ObjectivesUI::Instance->myCanvas->SetEnabled(on);
    if (on)
        GameScreen::Uncover(*this);
    else
        GameScreen::Cover(*this);
}

void WeapsManager::HideWeapsMenu() {
    if (!weapsMenuCanvas || !weapsMenuCanvas->IsEnabled()) return;
    // Asked before the canvas goes off, since the shop counts as visible only with it.
    if (IsWeapsShopVisible()) Tell(&DialogsUI::HideSmallDialog);
    weapsMenuCanvas->SetEnabled(false);
    if (weapsShopPanel) weapsShopPanel->Object().SetActive(false); // or it would lie over the menu the next time
    if (currentWeapon)                                             // the shop may have sold cartridges
        Tell(&WeapsStatsUI::UpdateWeaponAmmo, currentWeapon->ammo, currentWeapon->GetReserveAmmo());
    ShowSurroundings(true);
}

void WeapsManager::ShowWeapsShop() {
    weapsPanel->SetActive(false);
    weapsShopPanel->Object().SetActive(true);
}

void WeapsManager::HideWeapsShop() {
    Tell(&DialogsUI::HideSmallDialog);
    weapsShopPanel->Object().SetActive(false);
    weapsPanel->SetActive(true);
    // ShowWeapsMenu would return at once during the block and leave the old layout up, so the menu
    // is closed instead.
    if (Time::Now() < blockWeaponChange)
        HideWeapsMenu();
    else
        ShowWeapsMenu();
}

// Things one carries

void WeapsManager::Notify(const std::string &text, float seconds) {
    Tell(&ObjectivesUI::ShowNotification, text, "", seconds);
}

void WeapsManager::Spend(int have, void (FP_WeaponList::*set)(int)) {
    (playerWeapons.Get()->*set)(have - 1);
    PlayerData::Instance->UpdateWeaponsData(Number(player::Team()));
}

bool WeapsManager::NeedArmour() {
    // Not a plain question: when the armour is full, it also tells the player and closes the menu.
    if (playerCharacterInfo->health->GetArmour() < 100) return true;
    Notify("Your armour is already full!");
    HideWeapsMenu();
    return false;
}

void WeapsManager::UseArmour() {
    if (playerWeapons->HaveArmours() < 1 || !NeedArmour()) return;
    playerCharacterInfo->health->SetArmour(100);
    Spend(playerWeapons->HaveArmours(), &FP_WeaponList::SetArmours);
    Notify("Armour restored!");
}

bool WeapsManager::NeedMedKit() {
    // Health from 90 up counts as full: at 89 the kit is used and brings 100, at 95 it is refused.
    if (playerCharacterInfo->health->GetHealth() < 90) return true;
    Notify("Your health is already full!");
    HideWeapsMenu();
    return false;
}

void WeapsManager::UseMedKit() {
    if (playerWeapons->HaveMedKit() < 1 || !NeedMedKit()) return;
    playerCharacterInfo->health->SetHealth(100);
    Spend(playerWeapons->HaveMedKit(), &FP_WeaponList::SetMedKit);
    Notify("Health restored!");
}

void WeapsManager::UseDrugs() {
    if (playerWeapons->HaveDrugs() < 1) return;
    // Assigned, not added: a second dose starts the time over.
    playerCharacterInfo->health->drugged = 120;
    Tell(&StatsUI::AnimateDrugsEffect);
    Spend(playerWeapons->HaveDrugs(), &FP_WeaponList::SetDrugs);
    Notify("Drugs will regenerate your health faster for the next 2 minutes!", 6);
}

void WeapsManager::UseFuel() {
    if (playerWeapons->HaveFuel() < 1) return;
    VehicleInfo *vehicle =
        PlayerController::Instance->playerState == PlayerState::InVehicle ? playerCharacterInfo->GetVehicle() : nullptr;
    // Only the driver may fuel. Online that is the player in the first seat of the vehicle's
    // multiplayer entry, and without an entry nobody counts as driver; alone, currentSeat must be
    // 0.
    bool drives = vehicle != nullptr;
    if (drives && Online()) {
        const auto &entry = vehicle->mpVehicleIdentity ? vehicle->mpVehicleIdentity->mpVehicleInfo : nullptr;
        drives = entry && !entry->seats.empty() && entry->seats.front() == MPClient::Instance->myPlayerId;
    } else if (drives) {
        drives = PlayerController::Instance->currentSeat == 0;
    }
    if (!drives) {
        Notify("You need to drive a vehicle!");
    } else if (vehicle->electricVehicle) {
        Notify("This vehicle is electric!");
    } else if (vehicle->GetFuel() >= 90 || (vehicle->IsPoliceVehicle() && (vehicle->helicopter() || player::IsCop()))) {
        Notify("Fuel already full!");
    } else {
        // Alone, 50 becomes 65 here; online a message is sent instead of setting the fuel. The
        // stock goes down by one either way.
        if (Alone())
            vehicle->SetFuel(vehicle->GetFuel() + 15);
        else
            Tell(&MPClient::SendClientMessage, 14, 1, 0);
        Spend(playerWeapons->HaveFuel(), &FP_WeaponList::SetFuel);
        Notify("Vehicle fueled!");
    }
}

void WeapsManager::AskForTool(int tool) {
    askedTool = tool;
    askedAt = player::Place();
    if (tool == item::Drill)
        Tell(&ObjectivesUI::ShowNotification, "<color=red>DRILL NEEDED!</color>",
            "To open this safe you need\na <color=red>DRILL</color> from the shop!", 2.0f);
    else
        Tell(&ObjectivesUI::ShowNotification, "<color=red>C4 BOMB NEEDED!</color>",
            "To open the vault you need\n<color=red>C4 BOMB</color> from the shop!", 2.0f);
}

int WeapsManager::NeededTool() {
    constexpr float Near = 10; // metres
    // Being too far away answers 0 but keeps the request, so it is back when he comes within 10
    // metres again; having the tool clears it.
    if (askedTool == 0 || Distance(player::Place(), askedAt) > Near) return 0;
    const int has = askedTool == item::Drill ? playerWeapons->HaveDrill() : playerWeapons->HaveC4();
    if (has > 0) askedTool = 0; // once he has used it, nobody asks for another
    return askedTool;
}

// C4 and the drill are only explained here; neither call touches the stock.
void WeapsManager::UseC4() { Notify("<color=red>You can use C4 bombs only on robberies!</color>"); }
void WeapsManager::UseDrill() { Notify("<color=red>You can use the DRILL only on robberies!</color>"); }

}
