/*
 * Turns fingers on the screen into button states, look movement and quick turns. Pointer events
 * only gather input; the frame and step hooks, and ButtonUpdate for buttons, turn it into values
 * that others read. A press or release is visible for one frame through a short routine, while
 * drags are summed until the next update takes them. The look pad keeps separate amounts for
 * frames and for physics steps, so both kinds of reader get the full movement. Disabling a button
 * or pad clears its input, as the finger's release may never reach it.
 */
#include "player/fp_button.h"

#include "engine/app.h"
#include "engine/input.h"
#include "engine/time.h"
#include "engine/ui.h"
#include "player/fp_controller.h"
#include "player/game_manager.h"

namespace game {

Vec2 OnReferenceScreen(Vec2 pixels) {
    // Scales each axis by itself: on a 960 by 540 screen a move of (10, 10) becomes (20, 20), so a
    // swipe across the screen counts the same on all sizes. The lower bound of 1 avoids dividing
    // by zero.
    return pixels * Vec2(1920, 1080) / Vec2(std::max(App::ScreenWidth(), 1), std::max(App::ScreenHeight(), 1));
}

void FP_Button::OnStart() {
    if (!canvasGroup) canvasGroup = Get<UiGroup>();
    if (!rectTransform) rectTransform = Get<UiRect>();
    if (!myCanvas && rectTransform) myCanvas = rectTransform->GetCanvas();
    if (canvasGroup) canvasGroup->opacity = defaultAlpha;
    GameManager::Instance->uiFPButtons.emplace_back(this);
}

void FP_Button::OnPointerDown(PointerEvent &event) {
    event.used = true;
    if (pressed) return; // by another finger
    pressed = true;
    toggled = !toggled;
    currentPointer = event.position;
    // An earlier press may still be waiting to clear its flag, which would cut this new one short.
    pressRoutine.Stop();
    Start(pressRoutine, ReportPress());
}

void FP_Button::OnPointerDrag(PointerEvent &event) {
    event.used = true;
    const FP_Button *reached = passesOn && event.over ? event.over->Get<FP_Button>() : nullptr;
    // The finger slides over to the neighbour, which gets it as a fresh press; both buttons must
    // allow this. This button takes no movement from that event.
    if (reached && reached != this && reached->passesOn) return Input::FingerDown(event.finger, event.position);
    currentPointer = event.position;
    moved += event.moved;
}

void FP_Button::OnPointerUp(PointerEvent &) {
    // With several fingers on the button, only the last to leave releases it.
    if (!pressed || !Input::FingersOn(Object()).empty()) return;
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

// Reading the release uses it up, so only the first to ask gets true.
bool FP_Button::OnRelease() { return std::exchange(releasedThisFrame, false); }

void FP_Button::ButtonUpdate() {
    if (!IsActiveAndEnabled()) return;
    // Takes all movement since the last update and starts the sum again from zero.
    dragged = std::exchange(moved, {0, 0});
    if (canvasGroup) {
        if (!pressed)
            canvasGroup->opacity = defaultAlpha;
        else if (Interactable)
            canvasGroup->opacity = activeAlpha;
    }
    if (!Dynamic || !rectTransform) return;
    const bool homeKnown = glm::length(homePosition) >= 1e-5f;
    if (pressed) {
        // Remembered before the button starts to follow the finger, so that release can bring it
        // back.
        if (!homeKnown) homePosition = rectTransform->AnchoredPosition();
        if (const UiRect *canvas = myCanvas ? myCanvas->Get<UiRect>() : nullptr) {
            localPoint = canvas->FromScreen(currentPointer);
            const UiRect *parent = rectTransform->ParentRect();
            // Anchored positions count from the middle of the anchors, not from the parent's
            // origin. With a parent from (-100, -50), sized 200 by 100, and anchors at 0, that
            // point is (-100, -50); a finger at (30, 10) then gives (130, 60).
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
    moved = dragged = {0, 0};
    pressed = toggled = pressedThisFrame = releasedThisFrame = false;
}

// Look pad

static const bool padsAreReadFirst = (SetHookOrder<FP_Lookpad>(-100), true); // before whoever turns a view by them

void FP_Lookpad::OnPointerDown(PointerEvent &event) {
    event.used = true;
    pressed = true;
}

void FP_Lookpad::OnPointerDrag(PointerEvent &event) {
    event.used = true;
    moved += OnReferenceScreen(event.moved);
}

// Stays pressed while another finger is still on the pad.
void FP_Lookpad::OnPointerUp(PointerEvent &) { pressed = !Input::FingersOn(Object()).empty(); }

void FP_Lookpad::OnFrame() {
    inFrame = std::exchange(moved, {0, 0});
    toCome += inFrame;
    // Holds the time over which the waiting movement is spread. At most one step of old time is
    // carried over: with steps of 0.02 s, 0.5 s left and a frame of 0.03 s give 0.05 s.
    toComeSeconds = std::min(toComeSeconds, Time::Step) + Time::Delta(); // after a hitch nothing lags behind
}

/// Frames are longer or shorter than steps: what fingers did in a frame is spread evenly over those after it.
void FP_Lookpad::OnStep() {
    // With 30 units waiting over 0.06 s and steps of 0.02 s, three steps get 10 each. When less
    // than a step of time is left, the divisor is the step itself, and the whole rest goes out at
    // once.
    inStep = toCome * (Time::Step / std::max(toComeSeconds, Time::Step));
    toCome -= inStep;
    toComeSeconds = std::max(toComeSeconds - Time::Step, 0.0f);
}

void FP_Lookpad::OnDisabled() {
    pressed = false;
    moved = inFrame = inStep = toCome = {0, 0};
    toComeSeconds = 0;
}

// Frames and steps are each given the whole movement, so a view should be turned from one of them
// only, or it turns twice.
Vec2 FP_Lookpad::LookInput() const { return Time::InStep() ? inStep : inFrame; }

// Fast turn

void FP_FastTurn::OnStart() {
    cachedTransform = Object();
    if (leftTurn) leftTurn->Pressed.Add(this, &FP_FastTurn::TurnLeft);
    if (rightTurn) rightTurn->Pressed.Add(this, &FP_FastTurn::TurnRight);
}

/// Half a turn has no shorter side: he turns the way he asked for.
void FP_FastTurn::Turn(float degrees) {
    const FP_Controller *walker = Get<FP_Controller>();
    // Without a walker on the object the turn is always allowed.
    if (walker && !walker->canControl) return;
    // Measured from where he faces now, so a new request during a turn replaces the rest of the
    // old one.
    targetRotation = AngleAxis(degrees, Object().UpAxis()) * Rotation();
    degreesLeft = degrees;
    turn = true;
}

void FP_FastTurn::TurnLeft() { Turn(-turnAngle); }
void FP_FastTurn::TurnRight() { Turn(turnAngle); }

void FP_FastTurn::OnFrame() {
    if (!turn) return;
    // The speed is in hundreds of degrees per second: at turnSpeed 5 and a frame of 0.02 s, a step
    // is at most 10 degrees, and 180 degrees take 18 frames.
    const float most = turnSpeed * 100 * Time::Delta(), step = Clamp(degreesLeft, -most, most);
    degreesLeft -= step;
    // The comparison with zero is exact, because the last step equals what is left.
    turn = degreesLeft != 0;
    // The last step sets the target itself, so rounding from the many small turns does not remain.
    Object().SetRotation(turn ? AngleAxis(step, Object().UpAxis()) * Rotation() : targetRotation);
}

}
