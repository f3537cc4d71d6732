/*
 * Turns touches on the siren button and its panel into commands for a vehicle's siren. ShowButton
 * sets currentSiren, on which the rest works; a tap opens the panel for its type, and the panel's
 * buttons change the siren. A change is sent on when online, and RefreshColors reads the colours
 * from the siren's own status, so none are remembered here. The panel closes by itself ten seconds
 * after it opened or last accepted a press.
 */
#include "ui/vehicle_siren_ui.h"

#include "core/game_colors.h"
#include "core/game_controller.h"
#include "engine/time.h"
#include "engine/ui.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/mp_vehicles_list.h"
#include "player/fp_button.h"
#include "player/player_controller.h"
#include "vehicles/vehicle_info.h"
#include "vehicles/vehicle_siren.h"

namespace game {

namespace {

constexpr float HoldSeconds = 1, PanelSeconds = 10, PressPause = 0.3f;
constexpr float OpenAlpha = 1, ClosedAlpha = 0.5f;

}

void VehicleSirenUI::ShowButton(VehicleSiren *siren) {
    sirenButtonImage->SetEnabled(true);
    currentSiren = siren;
    RefreshColors();
}

void VehicleSirenUI::HideButton() {
    if (sirenButtonImage) sirenButtonImage->SetEnabled(false);
    ClosePanel();
}

bool VehicleSirenUI::ButtonVisible() const { return sirenButtonImage && sirenButtonImage->IsEnabled(); }

// A tap opens the panel, a long press keeps the lights running.

void VehicleSirenUI::ButtonOnPress() { holdTimer = -HoldSeconds; }

void VehicleSirenUI::ButtonIsPressed() {
    if (holdTimer >= 0) return;
    // Counts from -1 up to 0. Reaching 0 makes the press a long one, and the 0 then keeps it from
    // firing again and tells ButtonOnRelease to ignore the release.
    holdTimer += Time::Delta();
    if (holdTimer < 0) return;
    holdTimer = 0;
    if (!currentSiren) return;
    currentSiren->ToggleKeepLightsRunning();
    SendSirenState(false);
    RefreshColors();
}

void VehicleSirenUI::ButtonOnRelease() {
    // Still below zero means a tap: let go after 0.4 seconds, the timer stands near -0.6.
    if (holdTimer >= 0) return;
    if (openPanel)
        ClosePanel();
    else
        OpenPanel();
}

// The panel

void VehicleSirenUI::OpenPanel() {
    if (openPanel || !currentSiren) return;
    openPanel = currentSiren->sirenType == 1   ? policeSirenPanel.panel
                : currentSiren->sirenType == 2 ? ambulanceSirenPanel.panel
                                               : nullptr;
    // Other types have no panel, though a long press still works for them.
    if (!openPanel) return;
    sirenButtonImage->color.a = OpenAlpha;
    openPanel->SetActive(true);
    RefreshColors();
    RestartCloseTimer();
}

void VehicleSirenUI::ClosePanel() {
    if (!openPanel) return;
    openPanel->SetActive(false);
    openPanel = nullptr;
    // Set by hand, since RefreshColors isn't called on closing.
    sirenButtonImage->color.a = ClosedAlpha;
    Stop(panelCloseRoutine);
}

void VehicleSirenUI::RestartCloseTimer() {
    Stop(panelCloseRoutine);
    Start(panelCloseRoutine, PanelCloseRoutine());
}

Routine VehicleSirenUI::PanelCloseRoutine() {
    co_await Seconds(PanelSeconds);
    ClosePanel();
}

bool VehicleSirenUI::Accepts() {
    // One pause of 0.3 seconds is shared by the panel's buttons. A refused press doesn't move
    // lastPressTime, so quick tapping can't stretch the wait. True also promises a currentSiren,
    // which the callers then use unchecked.
    if (Time::Now() - lastPressTime < PressPause) return false;
    lastPressTime = Time::Now();
    return static_cast<bool>(currentSiren);
}

void VehicleSirenUI::SirenPressed(int tone) {
    if (!Accepts()) return;
    if (auto *police = dynamic_cast<PoliceSiren *>(currentSiren.Get()))
        police->ToggleSiren(static_cast<SirenMode>(tone));
    else if (auto *ambulance = dynamic_cast<AmbulanceSiren *>(currentSiren.Get()))
        ambulance->ToggleSiren();
    SendSirenState(false);
    RefreshColors();
    RestartCloseTimer();
}

void VehicleSirenUI::MutePressed() {
    if (!Accepts()) return;
    currentSiren->ToggleMute();
    SendSirenState(false);
    RefreshColors();
    RestartCloseTimer();
}

void VehicleSirenUI::HornPressed() {
    if (!Accepts()) return;
    currentSiren->ToggleHorn();
    SendSirenState(true);
    RestartCloseTimer();
}

// Callers have made sure of currentSiren. Offline, or without a vehicle that has a multiplayer
// identity, nothing is sent.
void VehicleSirenUI::SendSirenState(bool horn) {
    if (!Online()) return;
    const VehicleInfo *vehicle = PlayerController::Instance->currentVehicle.Get();
    if (vehicle && vehicle->mpVehicleIdentity)
        MPClient::Instance->SendVehicleSirenChange(
            vehicle->mpVehicleIdentity->mpVehicleInfo->vehicleId, currentSiren->GetStatus(horn));
}

void VehicleSirenUI::RefreshColors() {
    if (!currentSiren) return;
    const int status = currentSiren->GetStatus(false);
    const auto lit = [status](int bit, Color otherwise) {
        return status & bit ? GameColors::Instance->copBlueBrighter : otherwise;
    };
    const auto tint = [&](const Ref<Image> &image, int bit) {
        if (image) image->color = lit(bit, colors::Black).WithAlpha(ClosedAlpha);
    };
    // The status is a set of bits whose meaning depends on the type: 8 is the third siren for type
    // 1 but the kept lights otherwise. A status of 34 for type 1 is 32 + 2, so the main button and
    // siren1Button turn blue.
    const int keepsLights = currentSiren->sirenType == 1 ? 32 : 8;
    sirenButtonImage->color = lit(keepsLights, colors::White).WithAlpha(openPanel ? OpenAlpha : ClosedAlpha);
    if (currentSiren->sirenType == 1) {
        tint(policeSirenPanel.siren1Button, 2);
        tint(policeSirenPanel.siren2Button, 4);
        tint(policeSirenPanel.siren3Button, 8);
        tint(policeSirenPanel.muteButton, 16);
    } else if (currentSiren->sirenType == 2) {
        tint(ambulanceSirenPanel.sirenButton, 2);
        tint(ambulanceSirenPanel.muteButton, 4);
    }
}

}
