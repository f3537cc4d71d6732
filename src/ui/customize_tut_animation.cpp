/*
 * Glides a UI rectangle between two x positions: each frame covers a share of the remaining way,
 * so it slows near an end, and turning points just short of the ends swap the target.
 */
#include "ui/customize_tut_animation.h"

#include "engine/time.h"
#include "engine/ui.h"

namespace game {

constexpr float Left = 32, Right = 143, Height = -100;  // units
constexpr float TurnsBackAt = 140, TurnsForwardAt = 34; // it never quite arrives

void CustomizeTutAnimation::OnSetUp() {
    if (!rectTransform) rectTransform = Get<UiRect>();
}

void CustomizeTutAnimation::OnStart() { target = {Right, Height}; }

void CustomizeTutAnimation::OnFrame() {
    const Vec2 place = Lerp(rectTransform->AnchoredPosition(), target, Clamp01(Time::Delta() * speed));
    rectTransform->SetAnchoredPosition(place);
    if (place.x >= TurnsBackAt) target.x = Left;
    if (place.x <= TurnsForwardAt) target.x = Right;
}

}
