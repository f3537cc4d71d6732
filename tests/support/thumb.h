#pragma once

#include "engine/app.h"
#include "engine/input.h"

#include <utility>

/// A thumb that moves at an even pace, which frames don't keep: one of them may last as long as `hitch`. Seconds,
/// pixels.
inline void Swipe(int finger, engine::Vec2 from, engine::Vec2 way, float seconds, float frame, float hitch = 0) {
    engine::Input::FingerDown(finger, from);
    for (float passed = 0; passed < seconds - 1e-4f;) {
        const float now =
            std::min(hitch > 0 && passed > seconds / 3 ? std::exchange(hitch, 0.0f) : frame, seconds - passed);
        passed += now;
        engine::Input::FingerMove(finger, from + way * (passed / seconds));
        engine::App::RunFrame(now);
    }
    engine::Input::FingerUp(finger);
}
