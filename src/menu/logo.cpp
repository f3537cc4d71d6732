/*
 * Fades a red label in, holds it for a second, fades it out and then loads the next scene. A frame
 * either uses up the current wait or works on the phase, and the last phase does nothing, so the
 * load isn't repeated.
 */
#include "menu/logo.h"

#include "engine/scene.h"
#include "engine/time.h"
#include "engine/ui.h"

#include <algorithm>

namespace game {

namespace {

// Going through 255 at 150 a second makes a fade last 1.7 seconds.
constexpr float Opaque = 255, FadeSpeed = 150; // a second
constexpr float FirstPause = 0.3f, Stays = 1;  // seconds

}

void Logo::OnEnabled() {
    phase = ComesIn;
    waitTime = FirstPause;
    Fade(0);
}

void Logo::Fade(float to) {
    alpha = std::clamp(to, 0.0f, Opaque);
    logo->color = Color{1, 0, 0, std::floor(alpha) / Opaque};
}

void Logo::OnFrame() {
    if (waitTime > 0) {
        waitTime -= Time::Delta();
        return;
    }
    const float step = FadeSpeed * Time::Delta();
    switch (phase) {
    case ComesIn:
        if (alpha < Opaque) {
            Fade(alpha + step);
        } else {
            phase = GoesOut;
            waitTime = Stays;
        }
        break;
    case GoesOut:
        if (alpha > 0)
            Fade(alpha - step);
        else
            phase = Loads;
        break;
    case Loads:
        phase = Done;
        Scenes::Load("GameController");
        break;
    default:
        break;
    }
}

}
