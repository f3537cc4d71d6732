/*
 * Draws the fuel gauge of the current vehicle and warns when it runs low or out. ShowCarFuel picks
 * the ground and turns both images on, UpdateCarFuel then takes the readings in percent, and
 * HideCarFuel resets what they left behind. lastFuel carries one reading over to the next: a rise
 * starts RefuelAnimation, which runs until no rise has come for a second.
 */
#include "ui/vehicle_fuel_ui.h"

#include "engine/time.h"
#include "engine/ui.h"
#include "player/character_info.h"
#include "player/fp_weapon_list.h"
#include "player/player_controller.h"
#include "ui/map_ui_manager.h"
#include "ui/objectives_ui.h"
#include "vehicles/vehicle_info.h"

namespace game {

namespace {

constexpr float FullWidth = 66, BarHeight = 9, BarPlace = 59; // units
constexpr float LowFuel = 20;                                 // percent
constexpr float GroundAlpha = 160 / 255.0f, BarAlpha = 80 / 255.0f;

}

void VehicleFuelUI::OnCreated() { Instance = *this; }

void VehicleFuelUI::ShowCarFuel() {
    const PlayerController &player = *PlayerController::Instance;
    const VehicleInfo *vehicle = player.currentVehicle.Get();
    // Does nothing while the gauge is already shown, so a repeated call keeps lastFuel.
    if (carFuelBgImage->IsEnabled() || !vehicle) return;
    if (const std::size_t kind = vehicle->electricVehicle ? 1 : 0; kind < carFuelBgSprites.size())
        carFuelBgImage->sprite = carFuelBgSprites[kind];
    carFuelBgImage->SetEnabled(true);
    carFuelValImage->SetEnabled(true);
    lastFuel = 0;
}

void VehicleFuelUI::HideCarFuel() {
    carFuelBgImage->SetEnabled(false);
    carFuelValImage->SetEnabled(false);
    lastFuel = 0;
    toldEmpty = false;
    Tell(&MapUIManager::HideFuelMarker);
    StopRefuelingAnim();
}

void VehicleFuelUI::UpdateCarFuel(float fuel) {
    const float width = fuel * FullWidth / 100;
    carFuelValRect->SetSizeDelta({width, BarHeight});
    // Shifts the bar by half of what it lost, so its left end stays put: at 50 percent it is 33
    // wide at 42.5, and 42.5 - 16.5 gives 26, just as 59 - 33 does when full.
    carFuelValRect->SetAnchoredPosition({(FullWidth - width) * -0.5f + BarPlace, 0});
    const bool low = fuel <= LowFuel;
    // Flips with each call while fuel is low, so the blinking is as fast as the updates come.
    lowFuelBlink = low && !lowFuelBlink;
    if (MapUIManager *map = MapUIManager::Instance.Get()) {
        if (low)
            map->ShowFuelMarker();
        else
            map->HideFuelMarker();
    }
    // Zero means no earlier reading, so the first one after showing is not taken for refuelling.
    if (lastFuel != 0 && fuel > lastFuel) {
        lastRefuelTime = Time::Now();
        if (!refuelAnimating) {
            refuelAnimating = true;
            Stop(refuelRoutine);
            Start(refuelRoutine, RefuelAnimation());
        }
    }
    if (refuelAnimating) lowFuelBlink = false;
    lastFuel = fuel;
    carFuelValImage->color = (low ? colors::Red : colors::Green).WithAlpha(lowFuelBlink ? 0 : BarAlpha);
    const bool empty = fuel <= 0;
    // toldEmpty keeps this to one notice until fuel rises above zero or the gauge is hidden.
    if (empty && !toldEmpty) TellEmpty();
    toldEmpty = empty;
}

/// Or he would not know why the gas does nothing.
void VehicleFuelUI::TellEmpty() {
    const VehicleInfo *vehicle = PlayerController::Instance->currentVehicle.Get();
    const bool electric = vehicle && vehicle->electricVehicle;
    const bool hasCan = !electric && FP_WeaponList::Instance->HaveFuel() > 0;
    Tell(&ObjectivesUI::ShowNotification,
        electric ? "<color=red>The battery is empty!</color>" : "<color=red>The tank is empty!</color>",
        hasCan ? "Use your fuel can!" : "Take another vehicle!", 8.0f);
}

/// The ground pulses between white and green while the tank fills.
Routine VehicleFuelUI::RefuelAnimation() {
    float green = 0, direction = 1;
    while (Time::Now() - lastRefuelTime <= 1) {
        // Two a second takes it from white to green in half a second; the clamp below keeps an
        // overshoot out of the colour.
        green += direction * 2 * Time::Delta();
        if (green >= 1 || green <= 0) direction = green >= 1 ? -1.0f : 1.0f;
        green = Clamp01(green);
        carFuelBgImage->color = {1 - green, 1 - 0.4f * green, 1 - green, GroundAlpha};
        co_await NextFrame();
    }
    StopRefuelingAnim();
}

void VehicleFuelUI::StopRefuelingAnim() {
    refuelAnimating = false;
    Stop(refuelRoutine);
    carFuelBgImage->color = colors::White.WithAlpha(GroundAlpha);
}

}
