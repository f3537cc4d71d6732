#pragma once

#include "core/game.h"

namespace game {

class ControlInfo;

/// A control's copy in the editor: dragged to a new place, or touched for its options.
class ControlMove : public Component {
public:
    Ref<ControlInfo> controlInfo;
    Ref<UiRect> myRect;
    Ref<UiGroup> myCanvasGroup;
    Ref<SceneObject> mySmallCross; // shown while another one is dragged; may be none
    Ref<UiRect> lookPad;           // of a look pad only: what is as wide as one drags it
    Ref<UiRect> canvasRect;
    bool pressed = false, moved = false;
    Vec2 dragPoint{0, 0}, localPoint{0, 0};
    int finger = 0;        // that moves it
    float pressOffset = 0; // from the look pad's edge to the finger

private:
    void OnSetUp() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnPointerDown(PointerEvent &event) override;
    void OnPointerDrag(PointerEvent &event) override;
    void OnPointerUp(PointerEvent &event) override;
    void Move(Vec2 point);
    void Widen(Vec2 point);
};

}
