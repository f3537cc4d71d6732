#pragma once

#include "core/game.h"

#include <array>
#include <functional>

namespace game {

class CharacterCustomizationMenu;
class CustomizationMenuColorsPanel;
class MenuButton;
class RCCM_Colors;

enum class CustomizationMenuOptionType : int { Category = 0, Switch = 1, Color = 2, Header = 3, Message = 4 };

/// One line of the options. The menu takes it from those that are free, and gives it back.
class CustomizationMenuOption : public Component {
public:
    const CustomizationMenuOptionType type;
    Ref<UiRect> rect;

    virtual void Hide() = 0;
    void Show();
    float UpdatePosition(float y); // where the next one begins

protected:
    explicit CustomizationMenuOption(CustomizationMenuOptionType type) : type(type) {}
};

/// Opens a group of options.
class CustomizationMenuCategory : public CustomizationMenuOption {
public:
    CustomizationMenuCategory() : CustomizationMenuOption(CustomizationMenuOptionType::Category) {}
    Ref<CharacterCustomizationMenu> menu;
    Ref<MenuButton> button;

    const std::string &CategoryName() const;
    void SetCategoryName(const std::string &name);
    bool IsSelected() const;
    void SetSelected();
    void OnButtonPressed();
    void Hide() override;
};

/// Steps through a list, whose current entry is a name, a colour or a weapon.
class CustomizationMenuSwitch : public CustomizationMenuOption {
public:
    CustomizationMenuSwitch() : CustomizationMenuOption(CustomizationMenuOptionType::Switch) {}
    Ref<Label> nameText, weaponSpriteText;
    Ref<Image> colorPreview;
    Ref<MenuButton> prevButton, nextButton;

    void LimitsCheck(int current, int count);
    void SetName(const std::string &name);
    void SetColorPreview(Color color);
    void SetWeaponSprite(int weaponId);
    void NextAction(std::function<void()> action);
    void PrevAction(std::function<void()> action);
    void Hide() override;
};

/// Opens the panel of colours.
class CustomizationMenuColor : public CustomizationMenuOption {
public:
    CustomizationMenuColor() : CustomizationMenuOption(CustomizationMenuOptionType::Color) {}
    Ref<MenuButton> button;
    Ref<CustomizationMenuColorsPanel> colorsPanel;
    std::string colorsTitle;
    Ref<RCCM_Colors> colors;
    int selectedColor = 0;
    std::function<void()> colorChangeAction;

    void SetName(const std::string &name);
    void SetPreviewColor(Color color);
    void AddColors(const std::string &title, RCCM_Colors &from, int selected);
    void SetColorChangeAction(std::function<void()> action) { colorChangeAction = std::move(action); }
    void SetSelectedColor(int index) { selectedColor = index; }
    int GetSelectedColor() const { return selectedColor; }
    void InvokeColorChangeAction();
    void ShowColorsPanel();
    void Hide() override;
};

class CustomizationMenuHeader : public CustomizationMenuOption {
public:
    CustomizationMenuHeader() : CustomizationMenuOption(CustomizationMenuOptionType::Header) {}
    Ref<Label> title;

    void SetTitle(const std::string &text);
    void Hide() override;
};

/// Says why something is not worn.
class CustomizationMenuMessage : public CustomizationMenuOption {
public:
    CustomizationMenuMessage() : CustomizationMenuOption(CustomizationMenuOptionType::Message) {}
    Ref<Label> title;

    void SetMessage(const std::string &text);
    void Hide() override;
};

class CustomizationsPanel : public Component {
public:
    Ref<UiRect> contentRect; // as high as what lies in it

    void Show();
    void Hide();
};

class CustomizationMenuOptionsPanel : public CustomizationsPanel {
public:
    std::vector<Ref<CustomizationMenuOption>> currentOptions, cachedOptions; // shown, and free
    std::array<Template, 5> optionTemplates;                                 // by type
    Ref<Label> bigMessageText;
    Ref<MenuButton> saveButton, cancelButton;

    void ScrollTo(const CustomizationMenuOption *option); // it comes to the upper edge; none: back to the first
};

/// Twelve colours a row.
class CustomizationMenuColorsPanel : public CustomizationsPanel {
public:
    Ref<CharacterCustomizationMenu> menu;
    Ref<Label> titleText, hintText;
    std::vector<Ref<Button>> colorButtons;
    Template colorButtonTemplate;
    Ref<Image> selectedIcon;
    Ref<MenuButton> doneButton;
    Ref<CustomizationMenuColor> editedColorButton;
    int usedButtons = 0;
    Vec2 layoutSize{0, 0}; // width, and how high it is so far

    using CustomizationsPanel::Show;
    void ClearPanel();
    void AddColors(const std::string &title, const RCCM_Colors &colors);
    void SetSelectedColor(int index);
    void Show(CustomizationMenuColor &button);
    void OnColorSelected(int index);
    void DoneButtonPressed();
};

}
