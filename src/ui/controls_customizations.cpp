/*
 * Runs the screen where touch controls are arranged, from its opening dialog through the editing
 * layers to the way out. Open picks the layout and fills the sliders, ShowCustomizations switches
 * on the layers of that layout, and HideCustomizations clears them away before a dialog comes up.
 * layoutKind says which layout the sliders and resets apply to, selectedControl which control the
 * options dialog changes. Whole layouts are sized through the reference size of their canvas,
 * single controls through ControlInfo. ControlMove calls in here for the guides, the grid step and
 * the options.
 */
#include "ui/controls_customizations.h"

#include "core/player_data.h"
#include "engine/text.h"
#include "engine/ui.h"
#include "menu/main_menu.h"
#include "ui/control_info.h"
#include "ui/control_move.h"

namespace game {

namespace {

// The ids whose options offer look sensitivity in place of size and snap step.
// ControlInfo::AdjustSensitivity goes by the same numbers.
enum LookPads : int { FirstPersonPad = 1, CarPad = 10, HelicopterPad = 20 };
constexpr Vec2 OptionsPlace{0, -145}, OptionsSize{210, 155}, PadOptionsSize{210, 110}, SensitivityPlace{0, -45};
constexpr float Usual = 9; // the sliders of whole layouts: a multiplication of 1

// A slider at 9 shows 1.0 and stores the factor 0.9; a larger factor makes controls smaller.
std::string Multiplication(float slider) { return ToText(slider / 10 + 0.1, 1); }
// This and SliderOf undo each other, so a stored factor finds its slider place again: 12 gives
// 0.6, and 0.6 gives 12. Change both together, and Multiplication with them.
float FactorOf(float slider) { return 1.8f - slider / 10; }
float SliderOf(float factor) { return (1.8f - factor) * 10; }

const char *NameOf(int layout) {
    return layout == ControlsCustomizations::Car          ? "Car"
           : layout == ControlsCustomizations::Helicopter ? "Helicopter"
                                                          : "FP";
}

}

void ControlsCustomizations::OnCreated() {
    if (Instance)
        Object().Destroy();
    else
        Instance = *this;
}

void ControlsCustomizations::OnStart() {
    // The id is the index, so gaps between ids stay as empty entries and every loop over
    // `controls` has to test for them. Of two controls with one id, the later takes the place.
    for (ControlInfo *control : Object().AllBelow<ControlInfo>()) {
        const auto id = static_cast<std::size_t>(control->controlId);
        if (id >= controls.size()) controls.resize(id + 1);
        controls[id] = control;
    }
    PlayerData::CalculateControlsRefResolution();
    ApplyResolutions();
    // Reading the flag also clears it, so the reset is not repeated at the next start of this
    // screen.
    if (std::exchange(PlayerData::Instance->VersionUpdate_ResetAllControls, false)) ResetEverything();
    snapStep = 2;
}

const Ref<Canvas> &ControlsCustomizations::LayerOf(int kind) const {
    return kind == Car ? canvasCar : kind == Helicopter ? canvasHeli : canvasFP;
}

const Ref<UiRect> &ControlsCustomizations::LargeCrossOf(int kind) const {
    return kind == Car ? largeCross_car : kind == Helicopter ? largeCross_heli : largeCross_fp;
}

// Null for an id outside the list as well as for one that no control has; callers test for it.
ControlInfo *ControlsCustomizations::Selected() const {
    return selectedControl >= 0 && selectedControl < static_cast<int>(controls.size())
               ? controls[static_cast<std::size_t>(selectedControl)].Get()
               : nullptr;
}

void ControlsCustomizations::ApplyResolutions() {
    const auto apply = [](const Ref<Canvas> &layer, Vec2 base, int kind) {
        // Cut to whole units: a base width of 1001 at a factor of 1.25 gives 1251.
        layer->SetReferenceSize(glm::trunc(base * PlayerData::Instance->GetControlsResolution(kind)));
    };
    apply(canvasFP, PlayerData::defRefRes_FP, OnFoot);
    apply(canvasCar, PlayerData::defRefRes_Car, Car);
    apply(canvasHeli, PlayerData::defRefRes_Heli, Helicopter);
    apply(canvasOther, PlayerData::defRefRes_Other, TopLeftButtons);
}

// The way through the screen

void ControlsCustomizations::Open(int kind) {
    // Comes first, because UpdateControlsResolution stores the slider's factor under this layout.
    // The sliders are set before both updates for the same reason: these read them back, and would
    // otherwise store what the last layout left there.
    layoutKind = kind;
    infoDialogTitle->SetText(fmt::format("Customize {} Controls", NameOf(kind)));
    allControlsSizeSlider->Set(SliderOf(PlayerData::Instance->GetControlsResolution(kind)));
    topLeftButtonsSizeSlider->Set(SliderOf(PlayerData::Instance->GetControlsResolution(TopLeftButtons)));
    UpdateControlsResolution();
    UpdateTopLeftResolution();
    exitButton->SetActive(false);
    mainOptionsButton->SetActive(false);
    HideControlOptions();
    mainCanvas->SetEnabled(true);
}

void ControlsCustomizations::ShowControlsCustomization(int kind) {
    Open(kind);
    mainMenu->ShowSubMenu(*infoDialog);
}

void ControlsCustomizations::ShowCustomizations() {
    infoDialog->SetActive(false);
    exitButton->SetActive(true);
    mainOptionsButton->SetActive(true);
    HideControlOptions();
    // The size sliders only store their factors; the layers take them on here, whether one comes
    // from the first dialog or back from the main options.
    ApplyResolutions();
    for (const Ref<Canvas> &layer : {canvasMiniMap, canvasOther, LayerOf(layoutKind)})
        layer->SetEnabled(true);
    // This button belongs to the car layout alone, though the layers switched on above include
    // shared ones.
    policeSirenButton->SetActive(layoutKind == Car);
}

void ControlsCustomizations::ShowLookSensitivity() {
    Open(OnFoot);
    ShowCustomizations();
    // Has to follow ShowCustomizations, which closes the options dialog.
    ShowControlOptions(FirstPersonPad);
}

void ControlsCustomizations::HideCustomizations() {
    exitButton->SetActive(false);
    mainOptionsButton->SetActive(false);
    HideControlOptions();
    // All three layouts are switched off, whichever was open. mainCanvas stays on until
    // ExitCustomizations.
    for (const Ref<Canvas> &layer : {canvasMiniMap, canvasOther, canvasFP, canvasCar, canvasHeli})
        layer->SetEnabled(false);
}

void ControlsCustomizations::ShowExitDialog() {
    HideCustomizations();
    mainMenu->ShowSubMenu(*exitDialog);
}

void ControlsCustomizations::ExitCustomizations() {
    exitDialog->SetActive(false);
    mainCanvas->SetEnabled(false);
}

void ControlsCustomizations::ShowMainOptionsDialog() {
    HideCustomizations();
    resetAllTypeControlsText->SetText(fmt::format("Reset all {} Controls", NameOf(layoutKind)));
    mainMenu->ShowSubMenu(*mainOptionsDialog);
}

void ControlsCustomizations::HideMainOptionsDialog() {
    ShowCustomizations();
    mainOptionsDialog->SetActive(false);
}

// Options of a layout, and of all

void ControlsCustomizations::UpdateControlsResolution() {
    const float slider = allControlsSizeSlider->Value();
    allControlsSizeText->SetText("Controls size multiplication: " + Multiplication(slider));
    PlayerData::Instance->SetControlsResolution(layoutKind, FactorOf(slider));
}

void ControlsCustomizations::UpdateTopLeftResolution() {
    const float slider = topLeftButtonsSizeSlider->Value();
    topLeftButtonsSizeText->SetText("Top left buttons size multiplication: " + Multiplication(slider));
    PlayerData::Instance->SetControlsResolution(TopLeftButtons, FactorOf(slider));
}

void ControlsCustomizations::ResetAllTypeControls() {
    // Controls of the other layouts keep theirs, and so does the size of the top left buttons.
    for (const Ref<ControlInfo> &control : controls)
        if (control && control->controlType == layoutKind) control->ResetControl();
    // The slider goes back first, then the update stores its factor, 0.9, and closing the dialog
    // applies it to the layers.
    allControlsSizeSlider->Set(Usual);
    UpdateControlsResolution();
    HideMainOptionsDialog();
}

void ControlsCustomizations::ResetEverything() {
    for (const Ref<ControlInfo> &control : controls)
        if (control) control->ResetControl();
    PlayerData::Instance->ResetControlsResolution(false);
    PlayerData::Instance->ResetLookSensitivity(false);
    PlayerData::Instance->SaveSettings();
}

// Options of one control

void ControlsCustomizations::ShowControlOptions(int controlId) {
    // Set before the lookup, since Selected goes by it. If no control has the id, the dialog is
    // not opened.
    selectedControl = controlId;
    const ControlInfo *control = Selected();
    if (!control) return;
    const PlayerData &data = *PlayerData::Instance;
    const bool pad = controlId == FirstPersonPad || controlId == CarPad || controlId == HelicopterPad;
    // In tenths of the designed size: a control 150 wide with a default of 100 puts the slider at
    // 15, shown as 1.5. Here 10 means unchanged, unlike the sliders of whole layouts, where 9
    // does.
    controlSizeSlider->Set(control->CurrentSize() / control->DefaultSize.x * 10);
    controlSizeText->SetText("Size multiplication: " + ToText(controlSizeSlider->Value() / 10.0, 1));
    controlOptionsRect->SetAnchoredPosition(OptionsPlace);
    controlOptionsRect->SetSizeDelta(pad ? PadOptionsSize : OptionsSize);
    // A look pad gets its width by dragging its edge, so size and snap step are hidden for it.
    controlSizeSlider->Object().SetActive(!pad);
    controlSizeText->Object().SetActive(!pad);
    snapStepSlider->Object().SetActive(!pad);
    snapStepText->Object().SetActive(!pad);
    controlSensitivityRect->Object().SetActive(pad);
    if (pad) {
        // The last case can only be the helicopter's pad, as `pad` has ruled out other ids.
        const int value = controlId == FirstPersonPad ? data.fpLookSensitivity
                          : controlId == CarPad       ? data.carLookSensitivity
                                                      : data.heliLookSensitivity;
        controlSensitivityRect->SetAnchoredPosition(SensitivityPlace);
        controlSensitivitySlider->Set(static_cast<float>(value));
        controlSensitivityText->SetText("Look sensitivity: " + std::to_string(value));
    }
    controlOptionsDialog->SetActive(true);
}

void ControlsCustomizations::HideControlOptions() { controlOptionsDialog->SetActive(false); }

void ControlsCustomizations::UpdateSnapStep() {
    snapStep = static_cast<int>(snapStepSlider->Value());
    snapStepText->SetText("Snap step: " + std::to_string(snapStep));
}

void ControlsCustomizations::UpdateControlResolution() {
    const float factor = controlSizeSlider->Value() / 10;
    controlSizeText->SetText("Size multiplication: " + ToText(static_cast<double>(factor), 1));
    // The factor is of the designed size, not the present one, so sliding to and fro doesn't pile
    // up: 15 always means 1.5 times the default.
    if (ControlInfo *control = Selected()) control->AdjustSize(factor);
}

void ControlsCustomizations::UpdateControlSensitivity() {
    const int value = static_cast<int>(controlSensitivitySlider->Value());
    controlSensitivityText->SetText("Look sensitivity: " + std::to_string(value));
    if (ControlInfo *control = Selected()) control->AdjustSensitivity(value, false);
}

void ControlsCustomizations::ControlOptionsReset() {
    // Brings back place and size, and for a control that has a look sensitivity, that too.
    if (ControlInfo *control = Selected()) control->ResetControl();
    HideControlOptions();
}

// Guides while one is dragged

void ControlsCustomizations::ShowLargeCross(SceneObject &target, int kind) {
    UiRect &cross = *LargeCrossOf(kind);
    // Hung below the dragged control, the cross goes along with it, and Move needs no code for it.
    cross.Object().SetParent(&target, false);
    cross.SetAnchoredPosition({0, 0});
    cross.Object().SetActive(true);
}

void ControlsCustomizations::HideLargeCross() {
    for (const Ref<UiRect> &cross : {largeCross_fp, largeCross_car, largeCross_heli})
        cross->Object().SetActive(false);
}

void ControlsCustomizations::ShowSmallCross(int controlId) {
    // The dragged control is left out, as it has the large cross. Controls without an editor copy,
    // or whose copy has no small cross, are passed over.
    for (const Ref<ControlInfo> &control : controls)
        if (control && control->controlId != controlId && control->ControlMove && control->ControlMove->mySmallCross)
            control->ControlMove->mySmallCross->SetActive(true);
}

void ControlsCustomizations::HideSmallCross() {
    for (const Ref<ControlInfo> &control : controls)
        if (control && control->ControlMove && control->ControlMove->mySmallCross)
            control->ControlMove->mySmallCross->SetActive(false);
}

/// The nearer side; x is measured from the side that the control hangs from now.
Vec2 ControlsCustomizations::GetAnchorForPos(float x) const {
    const float half = LayerOf(layoutKind)->Size().x / 2;
    // A positive x is measured from the left side, a negative one from the right. With half = 500,
    // 600 has passed the middle and goes to the right, and -100 stays there; 100 stays on the
    // left, and -600 goes over to it. Exactly 0 counts as right.
    const bool right = x > half || (x >= -half && x <= 0);
    return right ? Vec2(1, 1) : Vec2(0, 0);
}

}
