#pragma once

#include "core/game.h"

namespace game {

/// Pixels of this screen on one of 1920 × 1080: the same way of a thumb turns a view by the same angle everywhere.
Vec2 OnReferenceScreen(Vec2 pixels);

/// A touch button that is polled. The game manager updates it once a frame.
class FP_Button : public Component {
public:
    Ref<Canvas> myCanvas;
    float defaultAlpha = 0.5f, activeAlpha = 1;
    bool Interactable = true, Dynamic = false;
    bool passesOn = false; // a thumb that rolls from it to another such button presses that one
    bool pressed = false, toggled = false, pressedThisFrame = false, releasedThisFrame = false;
    Ref<UiGroup> canvasGroup;
    Vec2 currentPointer{0, 0}, homePosition{0, 0}, localPoint{0, 0};
    Ref<UiRect> rectTransform;

    bool IsPressed() const { return pressed || pressedThisFrame; } // a short tap counts, too
    bool OnPress() const { return pressedThisFrame; }
    bool OnRelease(); // once for each release
    bool Toggle() const { return toggled; }
    void untoggle() { toggled = false; }
    Vec2 MoveInput() const { return dragged; } // pixels that its fingers moved before the last update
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
    Vec2 moved{0, 0}, dragged{0, 0}; // since the last update, and before it
};

/// A clear area of the screen whose fingers turn the view.
class FP_Lookpad : public Component {
public:
    bool pressed = false;

    Vec2 LookInput() const; // way of all fingers in this frame, or what of it falls to this step; 1920 × 1080
    bool IsPressed() const { return pressed; }

private:
    void OnDisabled() override;
    void OnStep() override;
    void OnFrame() override;
    void OnPointerDown(PointerEvent &event) override;
    void OnPointerDrag(PointerEvent &event) override;
    void OnPointerUp(PointerEvent &event) override;
    Vec2 moved{0, 0}, inFrame{0, 0}, inStep{0, 0};
    Vec2 toCome{0, 0};       // what no step has had yet
    float toComeSeconds = 0; // in which it was made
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
