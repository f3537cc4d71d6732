/*
 * Changes the player's options: sound, chat, sizes of controls, look sensitivities, custom control
 * layouts and the movie camera. Ordinary setters change a member and then save the whole set
 * through SaveSettings. Layouts are not kept in members at all, but go to and from Settings as one
 * text per control. Camera setters all pass through SetCamera, and the getters for smoothness and
 * axes derive their answers from the stored numbers.
 */
#include "core/player_data.h"

#include "engine/app.h"
#include "engine/settings.h"
#include "engine/text.h"

namespace game {

namespace {

// Saving, reading and deleting a layout share this key, for example "control3CustomData". Changing
// its form would orphan the layouts already stored.
std::string LayoutKey(int control) { return "control" + std::to_string(control) + "CustomData"; }

// An axis outside 0 to 31 leaves the mask alone, since shifting by 32 or more is undefined. With
// mask 5, switching axis 1 on gives 7, and switching axis 0 off gives 4.
int WithAxis(int mask, int axis, bool on) {
    if (axis < 0 || axis > 31) return mask;
    const std::uint32_t bit = 1u << axis, old = static_cast<std::uint32_t>(mask);
    return static_cast<int>(on ? old | bit : old & ~bit);
}
bool HasAxis(int mask, int axis) {
    return axis >= 0 && axis <= 31 && (static_cast<std::uint32_t>(mask) >> axis & 1u) != 0;
}

// A higher smoothness means a lower speed: 1 gives 10, 100 gives 0.1. Zero is a case of its own
// and gives 0 instead of 10.1. Values above 100 would give zero or a negative speed.
float SmoothSpeed(int value) { return value == 0 ? 0 : static_cast<float>(101 - value) / 10; }

}

void PlayerData::ToggleBoolSetting(BoolSetting setting) {
    // The setting's value is itself the bit pattern to flip, not a bit number, so two calls
    // restore the old state.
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
        // An unknown view gets 1, while SetControlsResolution ignores such a view but saves all
        // the same.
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
    // A fresh PlayerSettings holds the starting values, so they are written down in one place
    // only.
    const PlayerSettings first;
    controlsResolutionFP = first.controlsResolutionFP;
    controlsResolutionCar = first.controlsResolutionCar;
    controlsResolutionHeli = first.controlsResolutionHeli;
    topLeftButtonsResolution = first.topLeftButtonsResolution;
    // With save off the change stays in memory until something else calls SaveSettings, which
    // stores all settings together.
    if (save) SaveSettings();
}

void PlayerData::SetFPLookSensitivity(int value, bool reset) {
    // When resetting, the value given is ignored and may be anything. The other sensitivity
    // setters work alike.
    fpLookSensitivity = reset ? PlayerSettings().fpLookSensitivity : value;
    SaveSettings();
}

void PlayerData::SetShootLookSensitivity(int value, bool reset) {
    shootLookSensitivity = reset ? PlayerSettings().shootLookSensitivity : value;
    SaveSettings();
}

void PlayerData::SetScopeLookSensitivity(int value, bool reset) {
    scopeLookSensitivity = reset ? PlayerSettings().scopeLookSensitivity : value;
    SaveSettings();
}

void PlayerData::SetCarLookSensitivity(int value, bool reset) {
    carLookSensitivity = reset ? PlayerSettings().carLookSensitivity : value;
    SaveSettings();
}

void PlayerData::SetHeliLookSensitivity(int value, bool reset) {
    heliLookSensitivity = reset ? PlayerSettings().heliLookSensitivity : value;
    SaveSettings();
}

void PlayerData::ResetLookSensitivity(bool save) {
    const PlayerSettings first;
    fpLookSensitivity = first.fpLookSensitivity;
    shootLookSensitivity = first.shootLookSensitivity;
    scopeLookSensitivity = first.scopeLookSensitivity;
    carLookSensitivity = first.carLookSensitivity;
    heliLookSensitivity = first.heliLookSensitivity;
    if (save) SaveSettings();
}

/// The control layouts are 720 units wide; the longer the screen, the lower they are.
void PlayerData::CalculateControlsRefResolution() {
    // The braces matter: minmax of a list returns values, while minmax of two arguments would
    // return references to temporaries that are gone after this line. Sorting the sides makes the
    // result the same in portrait and landscape.
    const auto [shorter, longer] = std::minmax({App::ScreenWidth(), App::ScreenHeight()});
    // At least 1 is used for the shorter side, so a screen size of 0 does not divide by zero.
    const float ratio = static_cast<float>(longer) / static_cast<float>(std::max(shorter, 1));
    // 2400 by 1080 has a ratio of 2.22 and gets 500, 1920 by 1080 has 1.78 and gets 520, and 1024
    // by 768 has 1.33 and gets 600.
    const float height = ratio >= 2.0f ? 500 : ratio < 1.7f ? 600 : 520;
    defRefRes_FP = defRefRes_Car = defRefRes_Heli = defRefRes_Other = {720, height};
}

void PlayerData::SaveControlCustomData(int control, const ControlCustomLayout &layout) {
    // Seven fields in a fixed order: the default flag, then x and y of position, size and anchors.
    // GetControlCustomData reads them by place, so both must change together.
    std::string text = layout.useDefault ? "1" : "0";
    for (float value :
        {layout.position.x, layout.position.y, layout.size.x, layout.size.y, layout.anchors.x, layout.anchors.y})
        text += "," + ToText(value);
    Settings::SetText(LayoutKey(control), text);
}

ControlCustomLayout PlayerData::GetControlCustomData(int control) {
    // This untouched layout is also the answer when nothing is stored or the text is too short, so
    // a caller cannot tell those cases apart.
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

void PlayerData::SetMovieCameraHideNicknames(bool on) { SetCamera(movieCameraHideNicknames, on); }
void PlayerData::SetMovieCameraMoveSpeed(float value) { SetCamera(movieCameraMoveSpeed, value); }
void PlayerData::SetMovieCameraLookSpeed(float value) { SetCamera(movieCameraLookSpeed, value); }
void PlayerData::SetMovieCameraInstantMove(bool on) { SetCamera(movieCameraInstantMove, on); }
void PlayerData::SetMovieCameraInstantLook(bool on) { SetCamera(movieCameraInstantLook, on); }
void PlayerData::SetMovieCameraSwipeSpin(bool on) { SetCamera(movieCameraSwipeSpin, on); }
void PlayerData::SetMovieCameraMoveStartSmooth(int value) { SetCamera(movieCameraMoveStartSmooth, value); }
void PlayerData::SetMovieCameraMoveStopSmooth(int value) { SetCamera(movieCameraMoveStopSmooth, value); }
void PlayerData::SetMovieCameraLookStartSmooth(int value) { SetCamera(movieCameraLookStartSmooth, value); }
void PlayerData::SetMovieCameraLookStopSmooth(int value) { SetCamera(movieCameraLookStopSmooth, value); }
void PlayerData::SetMovieCameraMoveAxes(int axis, bool on) {
    // The new mask is built from the current one and set as a whole, so the other axes keep their
    // state.
    SetCamera(movieCameraMoveAxes, WithAxis(movieCameraMoveAxes, axis, on));
}
void PlayerData::SetMovieCameraLookAxes(int axis, bool on) {
    SetCamera(movieCameraLookAxes, WithAxis(movieCameraLookAxes, axis, on));
}
// An axis outside 0 to 31 reads as off.
bool PlayerData::GetMovieCameraMoveAxes(int axis) const { return HasAxis(movieCameraMoveAxes, axis); }
bool PlayerData::GetMovieCameraLookAxes(int axis) const { return HasAxis(movieCameraLookAxes, axis); }
float PlayerData::GetMovieCameraMoveStartSmoothSpeed() const { return SmoothSpeed(movieCameraMoveStartSmooth); }
float PlayerData::GetMovieCameraMoveStopSmoothSpeed() const { return SmoothSpeed(movieCameraMoveStopSmooth); }
float PlayerData::GetMovieCameraLookStartSmoothSpeed() const { return SmoothSpeed(movieCameraLookStartSmooth); }
float PlayerData::GetMovieCameraLookStopSmoothSpeed() const { return SmoothSpeed(movieCameraLookStopSmooth); }

}
