/*
 * Turns one finger's press on a control in the editor into a tap, a move or a new width. Pressing
 * remembers the finger, dragging goes to Move or, for a look pad, to Widen, and both set `moved`
 * once something changes. Letting go then decides by `moved`: options for a tap, otherwise
 * ControlInfo stores the result.
 */
#include "ui/control_move.h"

#include "engine/ui.h"
#include "ui/control_info.h"
#include "ui/controls_customizations.h"

namespace game {

constexpr float Resting = 0.6f; // opacity

void ControlMove::OnSetUp() {
    if (!controlInfo) controlInfo = Get<ControlInfo>();
    if (!myRect) myRect = Get<UiRect>();
    if (!myCanvasGroup) myCanvasGroup = Get<UiGroup>();
}

void ControlMove::OnEnabled() {
    myCanvasGroup->opacity = Resting;
    controlInfo->ControlMove = *this;
}

// A drag that is cut off gets no release here, and `pressed` left on would make OnPointerDown
// refuse the next finger.
void ControlMove::OnDisabled() { pressed = moved = false; }

void ControlMove::OnPointerDown(PointerEvent &event) {
    if (pressed) return;
    pressed = true;
    finger = event.finger;
    myCanvasGroup->opacity = 1;
    if (lookPad) {
        pressOffset = myRect->FromScreen(event.position).x - myRect->LocalLow().x;
        return;
    }
    ControlsCustomizations::Instance->ShowLargeCross(Object(), controlInfo->controlType);
    ControlsCustomizations::Instance->ShowSmallCross(controlInfo->controlId);
}

void ControlMove::OnPointerDrag(PointerEvent &event) {
    // Once the control has moved it follows the finger even when the event no longer counts as
    // dragging.
    if (!pressed || event.finger != finger || !(event.dragging || moved)) return;
    localPoint = canvasRect->FromScreen(event.position);
    if (lookPad)
        Widen(localPoint);
    else
        Move(localPoint);
}

/// On the grid, whose lines run through the middle of the screen.
static float Snapped(float place, float step) {
    const float rest = std::fmod(place, step);
    return rest < step / 2 ? place - rest : place + step - rest;
}

void ControlMove::Move(Vec2 point) {
    // At least 1, since fmod has no result for a step of 0.
    const float step = static_cast<float>(std::max(ControlsCustomizations::Instance->snapStep, 1));
    dragPoint = {Snapped(point.x, step), Snapped(point.y, step)};
    // Still on the same grid point, so `moved` stays off and letting go counts as a tap.
    if (dragPoint == myRect->PivotPlace()) return;
    moved = true;
    ControlsCustomizations::Instance->HideControlOptions();
    myRect->SetPivotPlace(dragPoint);
    controlInfo->KeepOnScreen();
}

void ControlMove::Widen(Vec2 point) {
    // From the finger to the right edge, plus what lay between the pad's edge and the finger at
    // the press. On a canvas 1000 wide, x = 100 and an offset of 20 give 500 - 100 + 20 = 420.
    const float width = canvasRect->Size().x * 0.5f - point.x + pressOffset;
    if (std::abs(width - lookPad->Size().x) < 0.01f) return;
    moved = true;
    ControlsCustomizations::Instance->HideControlOptions();
    lookPad->SetWidth(width);
    controlInfo->KeepOnScreen();
}

void ControlMove::OnPointerUp(PointerEvent &event) {
    if (!pressed || event.finger != finger) return;
    pressed = false;
    myCanvasGroup->opacity = Resting;
    ControlsCustomizations::Instance->HideLargeCross();
    ControlsCustomizations::Instance->HideSmallCross();
    if (!moved)
        ControlsCustomizations::Instance->ShowControlOptions(controlInfo->controlId);
    else if (lookPad)
        controlInfo->AdjustSize(lookPad->Size().x, lookPad->Size().y);
    else
        controlInfo->AdjustAnchor();
    moved = false;
}

}
