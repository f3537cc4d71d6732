#include "appearance/character_customization_menu.h"

namespace game {

bool CustomizationMenuCategory::IsSelected() const {
    Unbuilt("CustomizationMenuCategory::IsSelected");
    return false;
}

void CustomizationMenuSwitch::SetName(const std::string &) { Unbuilt("CustomizationMenuSwitch::SetName"); }
void CustomizationMenuSwitch::SetColorPreview(Color) { Unbuilt("CustomizationMenuSwitch::SetColorPreview"); }
void CustomizationMenuSwitch::SetWeaponSprite(int) { Unbuilt("CustomizationMenuSwitch::SetWeaponSprite"); }
void CustomizationMenuSwitch::NextAction(std::function<void()>) { Unbuilt("CustomizationMenuSwitch::NextAction"); }
void CustomizationMenuSwitch::PrevAction(std::function<void()>) { Unbuilt("CustomizationMenuSwitch::PrevAction"); }

void CustomizationMenuColor::SetName(const std::string &) { Unbuilt("CustomizationMenuColor::SetName"); }
void CustomizationMenuColor::SetPreviewColor(Color) { Unbuilt("CustomizationMenuColor::SetPreviewColor"); }
void CustomizationMenuColor::AddColors(const std::string &, RCCM_Colors &, int) {
    Unbuilt("CustomizationMenuColor::AddColors");
}
void CustomizationMenuColor::SetColorChangeAction(std::function<void()>) {
    Unbuilt("CustomizationMenuColor::SetColorChangeAction");
}
int CustomizationMenuColor::GetSelectedColor() const {
    Unbuilt("CustomizationMenuColor::GetSelectedColor");
    return 0;
}

CustomizationMenuCategory *CharacterCustomizationMenu::CreateCategory(const std::string &) {
    Unbuilt("CharacterCustomizationMenu::CreateCategory");
    return nullptr;
}
CustomizationMenuSwitch *CharacterCustomizationMenu::CreateSwitchOption(int, int) {
    Unbuilt("CharacterCustomizationMenu::CreateSwitchOption");
    return nullptr;
}
CustomizationMenuColor *CharacterCustomizationMenu::CreateColorSelectButton() {
    Unbuilt("CharacterCustomizationMenu::CreateColorSelectButton");
    return nullptr;
}
void CharacterCustomizationMenu::CreateHeader(const std::string &) {
    Unbuilt("CharacterCustomizationMenu::CreateHeader");
}
void CharacterCustomizationMenu::CreateOptionMessage(const std::string &) {
    Unbuilt("CharacterCustomizationMenu::CreateOptionMessage");
}
void CharacterCustomizationMenu::OnOptionValueChanged() { Unbuilt("CharacterCustomizationMenu::OnOptionValueChanged"); }
void CharacterCustomizationMenu::OnColorsPanelChanged() { Unbuilt("CharacterCustomizationMenu::OnColorsPanelChanged"); }
void CharacterCustomizationMenu::OnWeaponChanged(int) { Unbuilt("CharacterCustomizationMenu::OnWeaponChanged"); }

}
