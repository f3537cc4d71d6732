#pragma once

#include "core/game.h"

namespace game {

/// Tints a button while a finger holds it.
class ButtonPressFade : public Component {
public:
    Ref<Button> button;
    Ref<Image> buttonImage;
    Color fadeColor{1, 1, 1, 0.627451f};
    float fadeDuration = 0.2f; // seconds
    Color baseColor;           // the button's own
    bool isPressed = false, isEntered = false, stopFade = false;
    float fadeValue = 0; // 0 to 1
    RoutineHandle fadeRoutine;

private:
    void OnSetUp() override;
    void OnPointerDown(PointerEvent &) override;
    void OnPointerUp(PointerEvent &) override;
    void OnPointerClick(PointerEvent &) override;
    void OnDisabled() override;
    Routine Fade();
};

}
