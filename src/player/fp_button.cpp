#include "player/fp_button.h"

#include "engine/app.h"
#include "engine/time.h"
#include "engine/ui.h"
#include "player/fp_controller.h"
#include "player/game_manager.h"

namespace game {

void FP_Button::OnStart() {
    if (!canvasGroup) canvasGroup = Get<UiGroup>();
    if (!rectTransform) rectTransform = Get<UiRect>();
    if (!myCanvas && rectTransform) myCanvas = rectTransform->GetCanvas();
    if (canvasGroup) canvasGroup->opacity = defaultAlpha;
    GameManager::Instance->uiFPButtons.emplace_back(this);
}

void FP_Button::OnPointerDown(PointerEvent &event) {
    event.used = true;
    pressed = true;
    toggled = !toggled;
    previousPointer = currentPointer = event.position;
    pressRoutine.Stop();
    Start(pressRoutine, ReportPress());
}

void FP_Button::OnPointerDrag(PointerEvent &event) {
    event.used = true;
    currentPointer = event.position;
}

void FP_Button::OnPointerUp(PointerEvent &) {
    dragVelocity = {0, 0};
    pressed = false;
    releaseRoutine.Stop();
    Start(releaseRoutine, ReportRelease());
}

/// Fingers come before the frame's work, routines after it: so each press is seen by exactly one frame.
Routine FP_Button::ReportPress() {
    pressedThisFrame = true;
    co_await NextFrame();
    pressedThisFrame = false;
}

Routine FP_Button::ReportRelease() {
    releasedThisFrame = true;
    co_await NextFrame();
    releasedThisFrame = false;
}

bool FP_Button::OnRelease() { return std::exchange(releasedThisFrame, false); }
Vec2 FP_Button::MoveInput() const { return dragVelocity * Time::Delta(); }

void FP_Button::ButtonUpdate() {
    if (!IsActiveAndEnabled()) return;
    if (Time::Delta() > 0) dragVelocity = (currentPointer - previousPointer) / Time::Delta();
    previousPointer = currentPointer;
    if (canvasGroup) {
        if (!pressed)
            canvasGroup->opacity = defaultAlpha;
        else if (Interactable)
            canvasGroup->opacity = activeAlpha;
    }
    if (!Dynamic || !rectTransform) return;
    const bool homeKnown = glm::length(homePosition) >= 1e-5f;
    if (pressed) {
        if (!homeKnown) homePosition = rectTransform->AnchoredPosition();
        if (const UiRect *canvas = myCanvas ? myCanvas->Get<UiRect>() : nullptr) {
            localPoint = canvas->FromScreen(currentPointer);
            const UiRect *parent = rectTransform->ParentRect();
            const Vec2 anchor = parent
                                    ? parent->LocalLow() + (rectTransform->AnchorLow() + rectTransform->AnchorHigh()) *
                                                               0.5f * parent->Size()
                                    : Vec2(0, 0);
            rectTransform->SetAnchoredPosition((parent ? parent->FromScreen(currentPointer) : localPoint) - anchor);
        }
    } else if (homeKnown) {
        rectTransform->SetAnchoredPosition(homePosition);
    }
}

void FP_Button::OnDisabled() {
    dragVelocity = {0, 0};
    pressed = toggled = pressedThisFrame = releasedThisFrame = false;
}

// Look pad

static const bool padsAreReadFirst = (SetHookOrder<FP_Lookpad>(-100), true); // before whoever turns a view by them

void FP_Lookpad::OnPointerDown(PointerEvent &event) {
    event.used = true;
    pressed = true;
    previousPointer = currentPointer = event.position;
}

void FP_Lookpad::OnPointerDrag(PointerEvent &event) {
    event.used = true;
    currentPointer = event.position;
}

void FP_Lookpad::OnPointerUp(PointerEvent &) {
    lookVelocity = {0, 0};
    pressed = false;
}

void FP_Lookpad::OnFrame() {
    const Vec2 toReference{
        1920.0f / static_cast<float>(App::ScreenWidth()), 1080.0f / static_cast<float>(App::ScreenHeight())};
    if (Time::Delta() > 0) lookVelocity = (currentPointer - previousPointer) / Time::Delta() * toReference;
    previousPointer = currentPointer;
}

void FP_Lookpad::OnDisabled() {
    lookVelocity = {0, 0};
    pressed = false;
    previousPointer = currentPointer;
}

Vec2 FP_Lookpad::LookInput() const { return lookVelocity * Time::Delta(); }

// Fast turn

void FP_FastTurn::OnStart() {
    cachedTransform = Object();
    if (leftTurn) leftTurn->Pressed.Add(this, &FP_FastTurn::TurnLeft);
    if (rightTurn) rightTurn->Pressed.Add(this, &FP_FastTurn::TurnRight);
}

/// Half a turn has no shorter side: he turns the way he asked for.
void FP_FastTurn::Turn(float degrees) {
    const FP_Controller *walker = Get<FP_Controller>();
    if (walker && !walker->canControl) return;
    targetRotation = AngleAxis(degrees, Object().UpAxis()) * Rotation();
    degreesLeft = degrees;
    turn = true;
}

void FP_FastTurn::TurnLeft() { Turn(-turnAngle); }
void FP_FastTurn::TurnRight() { Turn(turnAngle); }

void FP_FastTurn::OnFrame() {
    if (!turn) return;
    const float most = turnSpeed * 100 * Time::Delta(), step = Clamp(degreesLeft, -most, most);
    degreesLeft -= step;
    turn = degreesLeft != 0;
    Object().SetRotation(turn ? AngleAxis(step, Object().UpAxis()) * Rotation() : targetRotation);
}

}
