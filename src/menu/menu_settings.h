#pragma once

#include "core/game.h"

namespace engine {
class Slider;
class Toggle;
}

namespace game {

class ControlsCustomizations;
class MenuButton;

/// The menu's page of settings. The level of graphics also dresses the menu's own stage.
class MenuSettings : public Component {
public:
    enum Switch : int { Music = 1, Sound, Fps, Low, Medium, High };
    enum Tab : int { Audio = 1, Graphics, Controls };

    // Set with the scene
    Ref<MenuButton> audioButton, graphicsButton, controlsButton;
    Ref<SceneObject> audioPanel, graphicsPanel, controlsPanel;
    Ref<Toggle> musicToggle, soundToggle;
    Ref<Slider> volumeSlider; // 0 to 100
    Ref<Label> volumeText;
    Ref<MenuButton> lowButton, mediumButton, highButton;
    Ref<Label> graphicsInfo;
    Ref<Toggle> fpsToggle;
    Ref<SceneObject> envFogSmoke, lowSkydome; // of the stage
    Ref<Camera> threeDCamera;
    Ref<Label> controlsMessage;
    Ref<ControlsCustomizations> controls;

    void ShowSettingsPanel(int tab);
    void UpdateSettingsMenu();
    void TogglePressed(int id);
    void SettingsSliderChanged(int id);
    void ResetControlsSettings();
    void ApplyGraphics();

private:
    void ChooseGraphics(int level);
};

}
