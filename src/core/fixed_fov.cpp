#include "core/fixed_fov.h"

#include "engine/app.h"
#include "engine/graphics.h"
#include "engine/time.h"

namespace game {

float FixedFOV::HorizontalToVerticalFOV(float horizontal, float aspect) {
    return 2 * std::atan(std::tan(horizontal * ToRadians / 2) / aspect) * ToDegrees;
}

void FixedFOV::OnStart() {
    targetCamera = Get<Camera>();
    Apply();
}

/// The screen may take its final shape some frames after the start, so the view is set once more.
void FixedFOV::OnFrame() {
    if (!alwaysUpdate && Time::Frame() % 320 != 0) return;
    Apply();
    if (!alwaysUpdate) SetEnabled(false);
}

void FixedFOV::Apply() {
    if (!targetCamera) return;
    const float screen = static_cast<float>(App::ScreenWidth()) / static_cast<float>(std::max(App::ScreenHeight(), 1));
    targetCamera->fieldOfView = std::max(leastVertical,
        HorizontalToVerticalFOV(horizontalFOV, targetCamera->aspect > 0 ? targetCamera->aspect : screen));
}

}
