/*
 * Pointer events only set flags, and a single routine turns them into a tint that grows while the
 * button is held and shrinks after release.
 */
#include "ui/button_press_fade.h"

#include "engine/time.h"
#include "engine/ui.h"

namespace game {

void ButtonPressFade::OnSetUp() {
    if (!button) button = Get<Button>();
    if (!buttonImage) buttonImage = Get<Image>();
}

void ButtonPressFade::OnPointerDown(PointerEvent &) {
    if (!button->IsUsable()) return;
    isPressed = isEntered = true;
    // A press during the fade back just turns the running loop round, so baseColor is not taken
    // from a half tinted image.
    if (fadeRoutine.Running()) return;
    stopFade = false;
    Start(fadeRoutine, Fade());
}

void ButtonPressFade::OnPointerUp(PointerEvent &) { isPressed = isEntered = false; }

/// The tint stays as it is: what the button does usually takes it off the screen.
void ButtonPressFade::OnPointerClick(PointerEvent &) {
    if (!button->IsUsable()) return;
    stopFade = true;
    isPressed = isEntered = false;
}

Routine ButtonPressFade::Fade() {
    fadeValue = 0;
    baseColor = buttonImage->color;
    while (!stopFade && (isPressed || fadeValue > 0)) {
        // With 0.2 seconds and frames of 0.05, each frame moves the value by 0.25; at 0 the image
        // has baseColor again.
        fadeValue = Clamp01(fadeValue + (isEntered ? 1.0f : -1.0f) * Time::Delta() / fadeDuration);
        buttonImage->color = baseColor * Lerp(colors::White, fadeColor, fadeValue);
        co_await NextFrame();
    }
    stopFade = false;
}

void ButtonPressFade::OnDisabled() {
    if (fadeRoutine.Running()) {
        Stop(fadeRoutine);
        buttonImage->color = baseColor;
    }
    isPressed = isEntered = stopFade = false;
}

}
