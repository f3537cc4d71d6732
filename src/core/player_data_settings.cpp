#include "core/player_data.h"

#include "engine/app.h"
#include "engine/settings.h"
#include "engine/text.h"

namespace game {

namespace {

constexpr float ControlsScale = 0.9f;
constexpr int FpLook = 50, ShootLook = 40, ScopeLook = 50, CarLook = 50, HeliLook = 50;

std::string LayoutKey(int control) { return "control" + std::to_string(control) + "CustomData"; }

void Store(const char *key, bool &field, bool on) {
    field = on;
    Settings::SetInt(key, on ? 1 : 0);
}
void Store(const char *key, float &field, float value) {
    field = value;
    Settings::SetFloat(key, value);
}
void Store(const char *key, int &field, int value) {
    field = value;
    Settings::SetInt(key, value);
}
void StoreAxis(const char *key, int &mask, int axis, bool on) {
    if (axis < 0 || axis > 31) return;
    const std::uint32_t bit = 1u << axis, old = static_cast<std::uint32_t>(mask);
    Store(key, mask, static_cast<int>(on ? old | bit : old & ~bit));
}
bool HasAxis(int mask, int axis) {
    return axis >= 0 && axis <= 31 && (static_cast<std::uint32_t>(mask) >> axis & 1u) != 0;
}

float SmoothSpeed(int value) { return value == 0 ? 0 : static_cast<float>(101 - value) / 10; }

}

void PlayerData::SaveSettings() {
    Settings::SetInt("boolSettings", boolSettings);
    Settings::SetInt("audioVolume", audioVolume);
    Settings::SetInt("tutorialStatus", tutorialStatus);
    Settings::SetInt("hideChat", hideChat ? 1 : 0);
    Settings::SetFloat("controlsResolutionFP", controlsResolutionFP);
    Settings::SetFloat("controlsResolutionCar", controlsResolutionCar);
    Settings::SetFloat("controlsResolutionHeli", controlsResolutionHeli);
    Settings::SetFloat("topLeftButtonsResolution", topLeftButtonsResolution);
    Settings::SetInt("fpLookSensitivity", fpLookSensitivity);
    Settings::SetInt("shootLookSensitivity", shootLookSensitivity);
    Settings::SetInt("scopeLookSensitivity", scopeLookSensitivity);
    Settings::SetInt("carLookSensitivity", carLookSensitivity);
    Settings::SetInt("heliLookSensitivity", heliLookSensitivity);
}

void PlayerData::LoadSettings() {
    boolSettings = Settings::GetInt("boolSettings");
    audioVolume = Settings::GetInt("audioVolume", 100);
    tutorialStatus = Settings::GetInt("tutorialStatus");
    hideChat = Settings::GetInt("hideChat") == 1;
    controlsResolutionFP = Settings::GetFloat("controlsResolutionFP", ControlsScale);
    controlsResolutionCar = Settings::GetFloat("controlsResolutionCar", ControlsScale);
    controlsResolutionHeli = Settings::GetFloat("controlsResolutionHeli", ControlsScale);
    topLeftButtonsResolution = Settings::GetFloat("topLeftButtonsResolution", ControlsScale);
    fpLookSensitivity = Settings::GetInt("fpLookSensitivity", 60);
    shootLookSensitivity = Settings::GetInt("shootLookSensitivity", 50);
    scopeLookSensitivity = Settings::GetInt("scopeLookSensitivity", 50);
    carLookSensitivity = Settings::GetInt("carLookSensitivity", 60);
    heliLookSensitivity = Settings::GetInt("heliLookSensitivity", 60);
}

void PlayerData::ToggleBoolSetting(BoolSetting setting) {
    boolSettings ^= static_cast<int>(setting);
    SaveSettings();
}

void PlayerData::SetAudioVolume(int value) {
    audioVolume = value;
    SaveSettings();
}

void PlayerData::SetTutorialStatus(int value) {
    tutorialStatus = value;
    SaveSettings();
}

void PlayerData::SetHideChat(bool value) {
    hideChat = value;
    SaveSettings();
}

float PlayerData::GetControlsResolution(int view) const {
    switch (view) {
    case 1:
        return controlsResolutionFP;
    case 2:
        return controlsResolutionCar;
    case 3:
        return controlsResolutionHeli;
    case 4:
        return topLeftButtonsResolution;
    default:
        return 1;
    }
}

void PlayerData::SetControlsResolution(int view, float value) {
    switch (view) {
    case 1:
        controlsResolutionFP = value;
        break;
    case 2:
        controlsResolutionCar = value;
        break;
    case 3:
        controlsResolutionHeli = value;
        break;
    case 4:
        topLeftButtonsResolution = value;
        break;
    default:
        break;
    }
    SaveSettings();
}

void PlayerData::ResetControlsResolution(bool save) {
    controlsResolutionFP = controlsResolutionCar = controlsResolutionHeli = topLeftButtonsResolution = ControlsScale;
    if (save) SaveSettings();
}

void PlayerData::SetFPLookSensitivity(int value, bool reset) {
    fpLookSensitivity = reset ? FpLook : value;
    SaveSettings();
}

void PlayerData::SetShootLookSensitivity(int value, bool reset) {
    shootLookSensitivity = reset ? ShootLook : value;
    SaveSettings();
}

void PlayerData::SetScopeLookSensitivity(int value, bool reset) {
    scopeLookSensitivity = reset ? ScopeLook : value;
    SaveSettings();
}

void PlayerData::SetCarLookSensitivity(int value, bool reset) {
    carLookSensitivity = reset ? CarLook : value;
    SaveSettings();
}

void PlayerData::SetHeliLookSensitivity(int value, bool reset) {
    heliLookSensitivity = reset ? HeliLook : value;
    SaveSettings();
}

void PlayerData::ResetLookSensitivity(bool save) {
    fpLookSensitivity = FpLook;
    shootLookSensitivity = ShootLook;
    scopeLookSensitivity = ScopeLook;
    carLookSensitivity = CarLook;
    heliLookSensitivity = HeliLook;
    if (save) SaveSettings();
}

/// The control layouts are 720 units wide; the longer the screen, the lower they are.
void PlayerData::CalculateControlsRefResolution() {
    const auto [shorter, longer] = std::minmax({App::ScreenWidth(), App::ScreenHeight()});
    const float ratio = static_cast<float>(longer) / static_cast<float>(std::max(shorter, 1));
    const float height = ratio >= 2.0f ? 500 : ratio < 1.7f ? 600 : 520;
    defRefRes_FP = defRefRes_Car = defRefRes_Heli = defRefRes_Other = {720, height};
}

void PlayerData::SaveControlCustomData(int control, const ControlCustomLayout &layout) {
    std::string text = layout.useDefault ? "1" : "0";
    for (float value :
        {layout.position.x, layout.position.y, layout.size.x, layout.size.y, layout.anchors.x, layout.anchors.y})
        text += "," + ToText(value);
    Settings::SetText(LayoutKey(control), text);
}

ControlCustomLayout PlayerData::GetControlCustomData(int control) {
    ControlCustomLayout layout;
    if (!Settings::Has(LayoutKey(control))) return layout;
    const std::vector<std::string> fields = Split(Settings::GetText(LayoutKey(control)), ',');
    if (fields.size() < 7) return layout; // a control without a size could not be pressed
    const auto number = [&](std::size_t field) { return ToFloat(fields[field]); };
    layout.useDefault = ToInt(fields.front()) == 1;
    layout.position = {number(1), number(2)};
    layout.size = {number(3), number(4)};
    layout.anchors = {number(5), number(6)};
    return layout;
}

void PlayerData::DeleteControlCustomData(int control) { Settings::Remove(LayoutKey(control)); }

// Movie camera

void PlayerData::SetMovieCameraHideNicknames(bool on) {
    Store("movieCameraHideNicknames", movieCameraHideNicknames, on);
}
void PlayerData::SetMovieCameraMoveSpeed(float value) { Store("movieCameraMoveSpeed", movieCameraMoveSpeed, value); }
void PlayerData::SetMovieCameraLookSpeed(float value) { Store("movieCameraLookSpeed", movieCameraLookSpeed, value); }
void PlayerData::SetMovieCameraInstantMove(bool on) { Store("movieCameraInstantMove", movieCameraInstantMove, on); }
void PlayerData::SetMovieCameraInstantLook(bool on) { Store("movieCameraInstantLook", movieCameraInstantLook, on); }
void PlayerData::SetMovieCameraSwipeSpin(bool on) { Store("movieCameraSwipeSpin", movieCameraSwipeSpin, on); }
void PlayerData::SetMovieCameraMoveStartSmooth(int value) {
    Store("movieCameraMoveStartSmooth", movieCameraMoveStartSmooth, value);
}
void PlayerData::SetMovieCameraMoveStopSmooth(int value) {
    Store("movieCameraMoveStopSmooth", movieCameraMoveStopSmooth, value);
}
void PlayerData::SetMovieCameraLookStartSmooth(int value) {
    Store("movieCameraLookStartSmooth", movieCameraLookStartSmooth, value);
}
void PlayerData::SetMovieCameraLookStopSmooth(int value) {
    Store("movieCameraLookStopSmooth", movieCameraLookStopSmooth, value);
}
void PlayerData::SetMovieCameraMoveAxes(int axis, bool on) {
    StoreAxis("movieCameraMoveAxes", movieCameraMoveAxes, axis, on);
}
void PlayerData::SetMovieCameraLookAxes(int axis, bool on) {
    StoreAxis("movieCameraLookAxes", movieCameraLookAxes, axis, on);
}
bool PlayerData::GetMovieCameraMoveAxes(int axis) const { return HasAxis(movieCameraMoveAxes, axis); }
bool PlayerData::GetMovieCameraLookAxes(int axis) const { return HasAxis(movieCameraLookAxes, axis); }
float PlayerData::GetMovieCameraMoveStartSmoothSpeed() const { return SmoothSpeed(movieCameraMoveStartSmooth); }
float PlayerData::GetMovieCameraMoveStopSmoothSpeed() const { return SmoothSpeed(movieCameraMoveStopSmooth); }
float PlayerData::GetMovieCameraLookStartSmoothSpeed() const { return SmoothSpeed(movieCameraLookStartSmooth); }
float PlayerData::GetMovieCameraLookStopSmoothSpeed() const { return SmoothSpeed(movieCameraLookStopSmooth); }

void PlayerData::ResetMovieCameraSettings() {
    SetMovieCameraHideNicknames(false);
    SetMovieCameraMoveSpeed(10);
    SetMovieCameraLookSpeed(5);
    SetMovieCameraInstantMove(false);
    SetMovieCameraInstantLook(false);
    SetMovieCameraSwipeSpin(false);
    for (int axis : {0, 1}) {
        SetMovieCameraMoveAxes(axis, true);
        SetMovieCameraLookAxes(axis, true);
    }
    SetMovieCameraMoveStartSmooth(50);
    SetMovieCameraMoveStopSmooth(50);
    SetMovieCameraLookStartSmooth(50);
    SetMovieCameraLookStopSmooth(50);
}

void PlayerData::LoadMovieCameraSettings() {
    if (Settings::GetFloat("movieCameraMoveSpeed") == 0) {
        ResetMovieCameraSettings();
        return;
    }
    movieCameraHideNicknames = Settings::GetInt("movieCameraHideNicknames") == 1;
    movieCameraMoveSpeed = Settings::GetFloat("movieCameraMoveSpeed");
    movieCameraLookSpeed = Settings::GetFloat("movieCameraLookSpeed");
    movieCameraInstantMove = Settings::GetInt("movieCameraInstantMove") == 1;
    movieCameraInstantLook = Settings::GetInt("movieCameraInstantLook") == 1;
    movieCameraSwipeSpin = Settings::GetInt("movieCameraSwipeSpin") == 1;
    movieCameraMoveAxes = Settings::GetInt("movieCameraMoveAxes");
    movieCameraLookAxes = Settings::GetInt("movieCameraLookAxes");
    movieCameraMoveStartSmooth = Settings::GetInt("movieCameraMoveStartSmooth");
    movieCameraMoveStopSmooth = Settings::GetInt("movieCameraMoveStopSmooth");
    movieCameraLookStartSmooth = Settings::GetInt("movieCameraLookStartSmooth");
    movieCameraLookStopSmooth = Settings::GetInt("movieCameraLookStopSmooth");
}

}
