/*
 * Declares an on-screen stick that turns pointer events into a movement vector, which other code
 * can poll through methods such as StickVector and MoveInput or follow by subscribing to the three
 * events.
 */
#pragma once

#include "core/game.h"

namespace game {

struct AlphaControll {
    float idleAlpha = 0.5f, pressedAlpha = 1;
};

/// Lets a joystick's area jump to the finger.
struct DynamicPosition {
    bool enabled = false;
    Vec2 areaSize{0, 0}, activeSize{0, 0};
};

class FP_Joystick : public Component {
public:
    Ref<UiRect> stick;
    float returnRate = 15, dragRadius = 65;
    AlphaControll colorAlpha;
    DynamicPosition dynamicPosition;
    Event<FP_Joystick *, Vec2> OnStartJoystickMovement, OnJoystickMovement;
    Event<FP_Joystick *> OnEndJoystickMovement;
    // A fresh joystick is enabled and at rest: no finger holds it and the stick is not on its way
    // back.
    bool returning = false, pressed = false, active = true;
    Ref<UiRect> background, touchArea;
    Vec3 touchWorldPoint = Zero;
    Ref<UiGroup> canvasGroup;

    Vec2 StickVector() const;    // up to length 1
    Vec2 StickDirection() const; // length 1 or zero
    Vec3 MoveInput() const;
    Vec3 NMoveInput() const;
    bool IsPressed() const { return pressed; }
    // Changes the flag alone: pressed and returning keep their values, so this call does not
    // itself release a finger that is already down.
    void Enable(bool on) { active = on; }
    void Rotate(SceneObject &target, float speed) const;

private:
    void OnStart() override;
    void OnFrame() override;
    void OnDisabled() override;
    void OnPointerDown(PointerEvent &event) override;
    void OnPointerDrag(PointerEvent &event) override;
    void OnPointerUp(PointerEvent &event) override;
    void PlaceStick(Vec2 finger);
};

}
