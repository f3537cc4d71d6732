#include "menu/menu_button.h"

#include "engine/ui.h"

namespace game {

constexpr float Dimmed = 0.5f;

void MenuButton::OnSetUp() {
    rect = Get<UiRect>();
    buttonImage = Get<Image>();
    buttonButton = Get<Button>();
    for (Image *image : Object().AllBelow<Image>())
        if (&image->Object() != &Object()) buttonIcon = image;
    for (Label *label : Object().AllBelow<Label>())
        buttonText = label;
    if (buttonButton) buttonButton->dims = false;
}

bool MenuButton::Interactable() const { return buttonButton && buttonButton->usable; }

void MenuButton::SetInteractable(bool on) {
    if (buttonButton) buttonButton->usable = on;
    if (buttonIcon) buttonIcon->color.a = on ? 1 : Dimmed;
    if (buttonText) buttonText->color.a = on ? 1 : Dimmed;
}

void MenuButton::SetSelected(bool on) {
    selected = on;
    if (buttonImage) buttonImage->color = on ? selectedColor : normalColor;
}

void MenuButton::Show(bool interactable) {
    SetInteractable(interactable);
    Object().SetActive(true);
}

void MenuButton::Hide() { Object().SetActive(false); }

void MenuButton::SetButtonColor(Color colour) {
    if (buttonImage) buttonImage->color = colour;
    SetInteractable(Interactable());
}

}
