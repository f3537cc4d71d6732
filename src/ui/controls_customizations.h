#pragma once

#include "core/game.h"

namespace engine {
class Slider;
}

namespace game {

class ControlInfo;
class MainMenu;

/// The screen where the player moves and sizes his own controls. Every change is stored at once.
class ControlsCustomizations : public Component {
public:
    static inline Ref<ControlsCustomizations> Instance;
    enum Layout : int { OnFoot = 1, Car = 2, Helicopter = 3, TopLeftButtons = 4 };

    // Set with the scene
    Ref<MainMenu> mainMenu;
    Ref<Canvas> mainCanvas, canvasFP, canvasCar, canvasHeli, canvasMiniMap, canvasOther;
    Ref<UiRect> largeCross_fp, largeCross_car, largeCross_heli;
    Ref<SceneObject> policeSirenButton;
    Ref<SceneObject> infoDialog, exitDialog, mainOptionsDialog, controlOptionsDialog, exitButton, mainOptionsButton;
    Ref<UiRect> controlOptionsRect;
    Ref<Label> infoDialogTitle, snapStepText, allControlsSizeText, topLeftButtonsSizeText, resetAllTypeControlsText,
        controlSizeText, controlSensitivityText;
    Ref<Slider> snapStepSlider, allControlsSizeSlider, topLeftButtonsSizeSlider, controlSizeSlider,
        controlSensitivitySlider;
    Ref<UiRect> controlSensitivityRect;

    std::vector<Ref<ControlInfo>> controls; // by their ids; none where no control has it
    int layoutKind = OnFoot;                // being changed
    int selectedControl = 0;
    int snapStep = 2; // units

    // The way through the screen
    void ShowControlsCustomization(int kind);
    void ShowCustomizations();
    void ShowLookSensitivity(); // for walking
    void HideCustomizations();
    void ShowExitDialog();
    void ExitCustomizations();
    void ShowMainOptionsDialog();
    void HideMainOptionsDialog();

    // Options of a layout, and of all
    void UpdateControlsResolution();
    void UpdateTopLeftResolution();
    void ResetAllTypeControls();
    void ResetEverything();

    // Options of one control
    void ShowControlOptions(int controlId);
    void HideControlOptions();
    void UpdateSnapStep();
    void UpdateControlResolution();
    void UpdateControlSensitivity();
    void ControlOptionsReset();

    // Guides while one is dragged
    void ShowLargeCross(SceneObject &target, int kind);
    void HideLargeCross();
    void ShowSmallCross(int controlId);
    void HideSmallCross();
    Vec2 GetAnchorForPos(float x) const;

private:
    void OnCreated() override;
    void OnStart() override;
    void Open(int kind);
    const Ref<Canvas> &LayerOf(int kind) const;
    const Ref<UiRect> &LargeCrossOf(int kind) const;
    ControlInfo *Selected() const;
    void ApplyResolutions();
};

}
