#pragma once

#include "core/game.h"

#include <functional>

namespace game {

class RCCM_Colors;

/// Opens and closes a group of options.
class CustomizationMenuCategory : public Component {
public:
    bool IsSelected() const;
};

/// Steps through a list.
class CustomizationMenuSwitch : public Component {
public:
    void SetName(const std::string &name);
    void SetColorPreview(Color color);
    void SetWeaponSprite(int weaponId);
    void NextAction(std::function<void()> action);
    void PrevAction(std::function<void()> action);
};

/// Opens a panel of colours.
class CustomizationMenuColor : public Component {
public:
    void SetName(const std::string &name);
    void SetPreviewColor(Color color);
    void AddColors(const std::string &title, RCCM_Colors &colors, int selected);
    void SetColorChangeAction(std::function<void()> action);
    int GetSelectedColor() const;
};

/// Where players choose how their characters look. The catalogue fills it with its options.
class CharacterCustomizationMenu : public Component {
public:
    static inline Ref<CharacterCustomizationMenu> Instance;

    int currentTeam = 0;
    bool updateMenuAfterCharacterGeneration = false;

    // Options, in the order in which they appear; none while there is no room for one
    CustomizationMenuCategory *CreateCategory(const std::string &name);
    CustomizationMenuSwitch *CreateSwitchOption(int current, int count);
    CustomizationMenuColor *CreateColorSelectButton();
    void CreateHeader(const std::string &title);
    void CreateOptionMessage(const std::string &message);

    // What was chosen
    void OnOptionValueChanged();
    void OnColorsPanelChanged();
    void OnWeaponChanged(int weaponId);
};

}
