/*
 * Colours a button's image by whether it is selected, and shows it usable or locked.
 */
#include "menu/menu_button.h"

#include "engine/ui.h"

namespace game {

void MenuButton::SetSelected(bool on) {
    selected = on;
    if (buttonImage) buttonImage->color = on ? selectedColor : normalColor;
}

void MenuButton::Show(bool interactable) {
    SetInteractable(interactable);
    SingleButton::Show();
}

}
