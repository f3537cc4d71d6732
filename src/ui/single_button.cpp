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
    for (Image *image : Object().AllBelow<Image>())
        if (&image->Object() != &Object()) buttonIcon = image;
    for (Label *label : Object().AllBelow<Label>())
        if (&label->Object() != &Object()) buttonText = label;
}

void SingleButton::Show() { Object().SetActive(true); }
void SingleButton::Hide() { Object().SetActive(false); }
bool SingleButton::Interactable() const { return buttonButton && buttonButton->usable; }

void SingleButton::SetInteractable(bool on) {
    if (buttonButton) buttonButton->usable = on;
    if (buttonIcon) buttonIcon->color.a = on ? 1 : Dimmed;
    if (buttonText) buttonText->color.a = on ? 1 : Dimmed;
}

void SingleButton::SetButtonColor(Color color) {
    if (buttonImage) buttonImage->color = color;
    SetInteractable(Interactable());
}

}
