/*
 * Fades icon and text to half alpha whenever the button is unusable. Its parts are either named
 * beforehand or searched for on set-up, and a check each frame dims again only when usability has
 * changed since the last drawing.
 */
#include "ui/single_button.h"

#include "engine/ui.h"

namespace game {

constexpr float Dimmed = 0.5f;

void SingleButton::OnSetUp() {
    rect = Get<UiRect>();
    if (!buttonImage) TakeOwnParts();             // else whoever made it has named them
    if (buttonButton) buttonButton->dims = false; // icon and text do
}

void SingleButton::TakeOwnParts() {
    buttonImage = Get<Image>();
    buttonButton = Get<Button>();
    // An image on the button's own object is its background, not the icon; with several below, the
    // last one found stays.
    for (Image *image : Object().AllBelow<Image>())
        if (&image->Object() != &Object()) buttonIcon = image;
    for (Label *label : Object().AllBelow<Label>())
        if (&label->Object() != &Object()) buttonText = label;
}

void SingleButton::Show() { Object().SetActive(true); }
void SingleButton::Hide() { Object().SetActive(false); }
bool SingleButton::Interactable() const { return buttonButton && buttonButton->IsUsable(); }

void SingleButton::SetInteractable(bool on) {
    if (buttonButton) buttonButton->usable = on;
    Dim();
}

void SingleButton::SetButtonColor(Color color) {
    if (buttonImage) buttonImage->color = color;
    Dim();
}

void SingleButton::OnLateFrame() {
    // `dimmed` is normally the opposite of `Interactable()`, so equal values mean the look is out
    // of date.
    if (Interactable() == dimmed) Dim();
}

void SingleButton::Dim() {
    dimmed = !Interactable();
    if (buttonIcon) buttonIcon->color.a = dimmed ? Dimmed : 1;
    if (buttonText) buttonText->color.a = dimmed ? Dimmed : 1;
}

}
