#pragma once

#include "core/game.h"

#include <array>

namespace game {

class DeathCharacterBox;
class MenuButton;
class Player3RDCharacter;
class UIHeaderLine;
class WeaponSelect;

/// One of the player's characters: how he is, and what he is to do. The one whom the player controls poses instead.
class CharactersDialogView : public Component {
public:
    struct UIElements {
        Ref<UiRect> myRect;
        Ref<Image> border;
        Ref<UiRect> contentRect; // as high as what is shown
        Ref<Image> characterPreview;
        Ref<UiRect> hpBackgroundRect;
        Ref<Image> health, armour;
        Ref<Label> moneyText, distanceText;
        Ref<MenuButton> controlButton;
        Ref<UiRect> weaponsViewRect, weaponsViewContentRect;
        std::vector<Ref<WeaponSelect>> weapons;
        Ref<MenuButton> restoreHealthButton;
        Ref<UIHeaderLine> commandsHeaderLine;
        std::array<Ref<MenuButton>, 4> commandsButtons;
        Ref<UIHeaderLine> animationsHeaderLine;
        std::vector<Ref<MenuButton>> animationsButtons;
    };
    UIElements uiElements;
    std::function<MenuButton &(SceneObject &content, const char *name)> makeAnimationButton;

    Ref<DeathCharacterBox> deathCharacterBox; // shows the same on the death screen
    Ref<Player3RDCharacter> target;

    void UpdateCharacterView();
    void ControlButtonPressed();
    void UseHealthArmour();
    void SendCommand(int command); // from 1
    void PlayAnimation(int animation);

private:
    void OnSetUp() override;
    void OnWeaponSelected(int weaponId);

    bool IsControlled() const;
    bool IsInWorld() const;
    void Place(UiRect &element, float gap);
    void ShowPreview();
    void ShowBars();
    void ShowMoney();
    void ShowDistance();
    void ShowControlButton();
    void ShowWeapons(bool layout);
    void ShowCommands(bool layout);
    void ShowAnimations();
    bool CanUseAnimations() const;
    bool IsAnimationAvailable(int animation) const;
    bool CanRestoreHealth() const;
    bool IsCommandAvailable(int command) const;

    float layoutY = 0;
    int targetDistance = 0; // whole metres
    float lastWeaponSelectTime = -1000;
};

/// The player's characters beside each other: orders, weapons and help for those who follow him, poses for himself. The
/// death screen offers the same ones to go on with.
class CharactersDialog : public Component {
public:
    static inline Ref<CharactersDialog> Instance;

    // Set with the scene; columns and boxes are copied when more are needed
    Ref<UiRect> myRect, deathCharactersRect;
    std::vector<Ref<CharactersDialogView>> characterViews;
    std::vector<Ref<DeathCharacterBox>> deathCharacters;
    Template characterView, deathCharacterBox;
    Ref<SceneObject> columns; // their parent

    static constexpr float refreshInterval = 1; // seconds

    void Show();
    void Hide();
    void CreateCharacterViews();
    void UpdateCharacterViews();

private:
    void OnSetUp() override { Instance = *this; }
    void OnFrame() override;
    void AddCharacterView(Player3RDCharacter &character, float &right, std::size_t index);

    float lastRefreshTime = 0;
};

}
