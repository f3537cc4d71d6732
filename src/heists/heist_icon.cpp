/*
 * Switches a map icon's picture, button and ring; the ring needs both the animateObjective wish
 * and a visible picture, so Show and AnimateObjective may come in either order.
 */
#include "heists/heist_icon.h"

#include "engine/ui.h"

#include <cmath>

namespace game {

void HeistIcon::Show() {
    image->SetEnabled(true);
    if (animateObjective) objective->SetEnabled(true);
}

void HeistIcon::Hide() {
    image->SetEnabled(false);
    objective->SetEnabled(false);
}

void HeistIcon::FullHide() {
    Hide();
    DisableButton();
    AnimateObjective(false);
}

void HeistIcon::EnableButton() {
    image->takesFingers = true;
    button->SetEnabled(true);
}

void HeistIcon::DisableButton() {
    image->takesFingers = false;
    button->SetEnabled(false);
}

void HeistIcon::AnimateObjective(bool on) {
    // A height of 48 gives 14, so the offsets run from -14 to 14 on both axes.
    const float beyond = std::abs(mainRect->Size().y * 7 / 24);
    objectiveRect->SetOffsetLow({-beyond, -beyond});
    objectiveRect->SetOffsetHigh({beyond, beyond});
    animateObjective = on;
    objective->SetEnabled(on && image->IsEnabled());
}

void HeistIcon::SetObjectiveColor(Color colour) { objective->color = colour; }

}
