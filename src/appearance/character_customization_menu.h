#pragma once

#include "appearance/customizations.h"

namespace game {

class CharacterCustomizationCamera;
class CustomizationMenuCategory;
class CustomizationMenuColor;
class CustomizationMenuColorsPanel;
class CustomizationMenuOption;
class CustomizationMenuOptionsPanel;
class CustomizationMenuSwitch;
class Loading1;
enum class CustomizationMenuOptionType : int;

/// Where players choose how their characters look: first the side, then one of its characters, then his parts. The
/// catalogue fills the panel with its options.
class CharacterCustomizationMenu : public Component {
public:
    static inline Ref<CharacterCustomizationMenu> Instance;

    // Set with the scene
    Ref<SceneObject> robberPosition, copPosition; // where somebody stands while he is dressed
    Ref<Loading1> loadingIcon;
    Ref<SceneObject> teamPage, customizationsPage;
    Ref<UiRect> characterSelectPanelRect, customizationsPanelRect;
    Ref<CustomizationMenuOptionsPanel> optionsPanel;
    Ref<CustomizationMenuColorsPanel> colorsPanel;
    Ref<CharacterCustomizationCamera> cameraControls;

    int currentTeam = 0;
    Ref<CharacterInfo> selectedCharacter; // one of the menu's own people, only borrowed
    Ref<CharacterInfo> previewCharacter;  // shows what is chosen
    int currentCharacterIndex = 0;
    std::string selectedCategory;
    bool updateMenuAfterCharacterGeneration = false;
    CharacterInfo *currentCharacter() const;

    // Buttons
    void SelectTeam(int team);
    void NextCharacter();
    void PrevCharacter();
    void SelectCharacter();
    void SaveButtonPressed();
    void CancelButtonPressed();
    void Leave(); // back to the main page

    // For the catalogue. Options appear in the order in which they are made
    CustomizationMenuCategory *CreateCategory(const std::string &name);
    void CreateHeader(const std::string &title);
    void CreateOptionMessage(const std::string &message);
    CustomizationMenuSwitch *CreateSwitchOption(int current, int count);
    CustomizationMenuColor *CreateColorSelectButton();

    // What was chosen
    void OnCategorySelected(const std::string &name);
    void OnOptionValueChanged();
    void OnColorsPanelChanged();
    void OnWeaponChanged(int weaponId);

    void OnCharactersReplaced(); // the menu's people are others than before

    void UpdateOptionsPanel();
    void ShowOptionsPanel();
    void ShowColorsPanel();
    void ApplyCustomizationsToCharacter();
    /// Puts the catalogue back to what is edited here: everybody who is dressed meanwhile uses it, too. To be called
    /// before anything in it is changed.
    void OpenCatalogue();

private:
    void OnCreated() override;
    void OnStart() override;
    void OnEnabled() override;
    void OnDisabled() override;

    int SlotCount() const;
    const SceneObject &StandPoint() const;
    void ShowCharacter(int index);
    void DropPreview();
    void KeepChoice(); // the catalogue stands at it
    Routine WaitForGeneration(Ref<CharacterInfo> next);
    Routine ReturnAfterSave();

    void CheckCategorySelected(CustomizationMenuCategory &option) const;
    template <class Option> Option *TakeOption(CustomizationMenuOptionType kind);
    void HidePanels();
    void ShowLoading();
    void HideLoading();
    Routine SlideInRobberPanels() { return SlideInPanels(1); }
    Routine SlideInCopPanels() { return SlideInPanels(-1); }
    Routine SlideInPanels(float side); // 1: the person stands on the left

    CustomCharacterData edited;
    bool showsMessage = false; // on the options panel: something chosen is not worn
    RoutineHandle waiting, sliding;
    Ref<CharacterInfo> coming; // is being dressed
    bool saved = false;        // the way back has begun
};

}
