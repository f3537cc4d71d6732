#pragma once

#include "core/game.h"

namespace engine {
class Slider;
}

namespace game {

class CharacterCustomizationMenu;
class FP_Lookpad;
class MenuButton;

/// Looks at whom the player dresses: from head to foot, from near and from further away, and turns him.
class CharacterCustomizationCamera : public Component {
public:
    // Set with the scene
    Ref<CharacterCustomizationMenu> menu;
    Ref<UiRect> controlsPanelRect;
    Ref<Camera> camera3D;                        // may hang on something that sways
    Ref<MenuButton> zoomInButton, zoomOutButton; // the one that can be used says how it stands
    Ref<Slider> cameraHeightSlider;              // 0 head, 1 right foot
    Ref<FP_Lookpad> rotateLookpad;
    float usualFieldOfView = 43.8f; // of the stage on a screen of 16:9, upright, degrees

    bool rotationEnabled = false;
    float rotateSensitivity = 1;
    float smoothSpeed = 5;     // of what is left, a second
    float screenFitOffset = 0; // how much nearer it goes on narrow screens
    Vec3 homePosition = Zero;  // both on what the camera hangs on
    Quat homeRotation = NoRotation;
    Ref<SceneObject> headBone, footBone;

    void ShowControls(int team);
    void HideControls();
    void ZoomIn();
    void ZoomOut();

private:
    void OnCreated() override;
    void OnEnabled() override;
    void OnFrame() override;
    void ResetControls();
    void TurnCharacter();
    bool ZoomedIn() const;
    Routine SlideInControls(int team);
    RoutineHandle sliding;
};

}
