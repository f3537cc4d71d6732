/*
 * Turns a finger on the pad into a movement vector. Pointer events place the stick within
 * dragRadius and tell the listeners, and the queries derive the vector from where the stick
 * stands, so they also see it glide back after release. OnFrame makes that return and sets the
 * look of the pad. One finger steers at a time, and another still on the pad takes over when it
 * leaves.
 */
#include "player/fp_joystick.h"

#include "engine/input.h"
#include "engine/time.h"
#include "engine/ui.h"

namespace game {

void FP_Joystick::OnStart() {
    canvasGroup = Get<UiGroup>();
    background = Get<UiRect>();
    // Offsets are measured from the middle of the pad, so the rest position is (0, 0).
    background->SetPivot({0.5f, 0.5f});
    if (stick) stick->Object().SetParent(&Object());
    returning = true;
    touchArea = background->ParentRect();
}

Vec2 FP_Joystick::StickVector() const {
    const Vec2 offset = stick->AnchoredPosition();
    // With a radius of 100, an offset of (30, 40) gives (0.3, 0.4). At the rim or beyond, the
    // length is 1.
    return glm::length(offset) < dragRadius ? offset / dragRadius : Normalized(offset);
}

Vec2 FP_Joystick::StickDirection() const { return Normalized(stick->AnchoredPosition()); }

Vec3 FP_Joystick::MoveInput() const {
    const Vec2 vector = StickVector();
    return {vector.x, 0, vector.y};
}

Vec3 FP_Joystick::NMoveInput() const {
    const Vec2 direction = StickDirection();
    return {direction.x, 0, direction.y};
}

void FP_Joystick::Rotate(SceneObject &target, float speed) const {
    const Vec3 way = MoveInput();
    // A stick at rest has no direction to look in, so the target keeps its rotation.
    if (SquaredLength(way) >= 1e-10f)
        target.SetRotation(Slerp(target.Rotation(), LookRotation(way), speed * Time::Delta()));
}

void FP_Joystick::PlaceStick(Vec2 finger) {
    const Vec2 point = background->FromScreen(finger);
    touchWorldPoint = {point, 0};
    // A finger outside the circle holds the stick at the rim: at radius 100, (300, 400) becomes
    // (60, 80).
    stick->SetAnchoredPosition(glm::length(point) > dragRadius ? Normalized(point) * dragRadius : point);
}

void FP_Joystick::OnPointerDown(PointerEvent &event) {
    // Marked before the return, so a second finger is taken as well, though it does not steer.
    event.used = true;
    if (pressed) return; // another finger steers
    returning = false;
    pressed = true;
    PlaceStick(event.position);
    if (dynamicPosition.enabled) {
        background->SetSizeDelta(dynamicPosition.activeSize);
        // Moves the pad under the finger. The stick must be placed again afterwards, because the
        // same finger now lies elsewhere on the pad.
        background->SetAnchoredPosition(background->AnchoredPosition() + background->FromScreen(event.position));
        PlaceStick(event.position);
        OnFrame();
    }
    OnStartJoystickMovement(this, StickVector());
}

void FP_Joystick::OnPointerDrag(PointerEvent &event) {
    event.used = true;
    if (event.finger != Input::FingersOn(Object()).front().id) return;
    PlaceStick(event.position);
    OnJoystickMovement(this, StickVector());
}

/// The stick follows the finger that has lain on it for longest.
void FP_Joystick::OnPointerUp(PointerEvent &) {
    // The stick jumps to the finger that remains, and listeners hear of a movement, not of an end.
    if (const auto fingers = Input::FingersOn(Object()); !fingers.empty()) {
        PlaceStick(fingers.front().position);
        OnJoystickMovement(this, StickVector());
        return;
    }
    returning = true;
    pressed = false;
    if (dynamicPosition.enabled) {
        background->SetSizeDelta(dynamicPosition.areaSize);
        background->SetAnchoredPosition({0, 0});
        OnFrame();
    }
    OnEndJoystickMovement(this);
}

void FP_Joystick::OnFrame() {
    if (returning) {
        const Vec2 offset = stick->AnchoredPosition();
        // Takes off a share of the rest in each frame. The limit of 1 keeps a long frame from
        // throwing the stick past the middle, and the last thousandth is dropped so that the
        // return ends.
        if (glm::length(offset) > 1e-3f)
            stick->SetAnchoredPosition(offset * (1 - std::min(returnRate * Time::Delta(), 1.0f)));
        else
            returning = false;
        if (!returning) stick->SetAnchoredPosition({0, 0});
    }
    if (!canvasGroup) return;
    canvasGroup->opacity = !active ? 0 : pressed ? colorAlpha.pressedAlpha : colorAlpha.idleAlpha;
    // A hidden pad must not catch fingers meant for what lies beneath.
    canvasGroup->takesFingers = canvasGroup->usable = active;
}

// Frees the pad for the next finger without telling listeners of an end. The stick glides back
// once frames run again.
void FP_Joystick::OnDisabled() {
    returning = true;
    pressed = false;
}

}
