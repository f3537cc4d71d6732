#pragma once

#include "core/game.h"

namespace game {

/// A touch button that is polled. The game manager updates it once a frame.
class FP_Button : public Component {
public:
    Ref<Canvas> myCanvas;
    float defaultAlpha = 0.5f, activeAlpha = 1;
    bool Interactable = true, Dynamic = false;
    bool pressed = false, toggled = false, pressedThisFrame = false, releasedThisFrame = false;
    Ref<UiGroup> canvasGroup;
    Vec2 dragVelocity{0, 0}; // pixels a second
    Vec2 previousPointer{0, 0}, currentPointer{0, 0}, homePosition{0, 0}, localPoint{0, 0};
    Ref<UiRect> rectTransform;

    bool IsPressed() const { return pressed; }
    bool OnPress() const { return pressedThisFrame; }
    bool OnRelease(); // once for each release
    bool Toggle() const { return toggled; }
    void untoggle() { toggled = false; }
    Vec2 MoveInput() const;
    void ButtonUpdate();

private:
    void OnStart() override;
    void OnDisabled() override;
    void OnPointerDown(PointerEvent &event) override;
    void OnPointerDrag(PointerEvent &event) override;
    void OnPointerUp(PointerEvent &event) override;
    Routine ReportPress();
    Routine ReportRelease();
    RoutineHandle pressRoutine, releaseRoutine;
};

/// A clear area of the screen whose finger turns the view.
class FP_Lookpad : public Component {
public:
    Vec2 lookVelocity{0, 0}; // pixels a second on a screen of 1920 × 1080
    Vec2 previousPointer{0, 0}, currentPointer{0, 0};
    bool pressed = false;

    Vec2 LookInput() const;
    bool IsPressed() const { return pressed; }

private:
    void OnDisabled() override;
    void OnFrame() override;
    void OnPointerDown(PointerEvent &event) override;
    void OnPointerDrag(PointerEvent &event) override;
    void OnPointerUp(PointerEvent &event) override;
};

class FP_FastTurn : public Component {
public:
    float turnSpeed = 5.5f, turnAngle = 180;
    Ref<Button> leftTurn, rightTurn;
    Ref<SceneObject> cachedTransform;
    static inline bool turn = false; // one for all
    Quat targetRotation = NoRotation;

private:
    void OnStart() override;
    void OnFrame() override;
    void OnDisabled() override { turn = false; }
    void TurnLeft();
    void TurnRight();
    void Turn(float degrees);
    float degreesLeft = 0;
};

}
