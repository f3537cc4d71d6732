/*
 * Runs the page on which the player dresses his characters: choose a side, choose a slot, change
 * options, then save or cancel. The outfit being edited is held as data. For each change it is
 * loaded into the shared catalogue, altered there and written back, and a new preview character is
 * made from it. Loading a preview or saving takes several frames, during which input is held off
 * and an icon shows. Nothing reaches the player's data before the save button is pressed.
 */
#include "appearance/character_customization_menu.h"

#include "appearance/character_customization_camera.h"
#include "appearance/character_customization_widgets.h"
#include "appearance/character_generator.h"
#include "appearance/characters_manager.h"
#include "core/player_data.h"
#include "engine/time.h"
#include "engine/ui.h"
#include "menu/loading_screen.h"
#include "menu/main_menu.h"
#include "menu/main_menu_characters.h"
#include "menu/menu_button.h"
#include "player/character_info.h"
#include "weapons/character_weapons.h"

#include <algorithm>

namespace game {

namespace {

constexpr float Gap = 5;

MainMenuCharacters &People() { return *MainMenu::Instance->characters; }
RCCM_Customizations &Catalogue() { return *CharacterGenerator::Instance->customizations; }

}

void CharacterCustomizationMenu::OnCreated() { Instance = this; }

void CharacterCustomizationMenu::OnStart() {
    teamPage->SetActive(true);
    customizationsPage->SetActive(false);
    cameraControls->HideControls();
    loadingIcon->Object().SetActive(false);
    // The free options lie ready in the scene and must not be seen before a page takes them.
    for (const Ref<CustomizationMenuOption> &option : optionsPanel->cachedOptions)
        option->Hide();
}

/// A message may cover the page at any time. What went on then goes on when it is back.
void CharacterCustomizationMenu::OnEnabled() {
    // The two references to unfinished work tell what to resume. Saving goes first, because its
    // end throws away the coming character anyway.
    if (!saved && !coming) return;
    ShowLoading();
    Start(waiting, saved ? ReturnAfterSave() : WaitForGeneration(coming));
}

// Input would otherwise stay held off while the page is covered and its routine cannot release it.
void CharacterCustomizationMenu::OnDisabled() { HideLoading(); }

CharacterInfo *CharacterCustomizationMenu::currentCharacter() const {
    // At most one of them is normally set: a finished preview clears the selected one, and until
    // then the selected one is still on show.
    return selectedCharacter ? selectedCharacter.Get() : previewCharacter.Get();
}

const SceneObject &CharacterCustomizationMenu::StandPoint() const {
    return currentTeam != Number(Team::Robbers) ? *copPosition : *robberPosition;
}

// Side and slot

void CharacterCustomizationMenu::SelectTeam(int team) {
    // Must come first, as the slot count, the stand point and the character shown below all depend
    // on it.
    currentTeam = team;
    currentCharacterIndex = 0;
    selectedCategory.clear();
    optionsPanel->ScrollTo(nullptr);
    teamPage->SetActive(false);
    customizationsPage->SetActive(true);
    cameraControls->HideControls();
    // UpdateOptionsPanel reads this panel's state to know that no slot is chosen yet, so it has to
    // be on before that call.
    characterSelectPanelRect->Object().SetActive(true);
    People().HideCharacters();
    ShowCharacter(0);
    UpdateOptionsPanel();
    if (team == Number(Team::Robbers)) Start(sliding, SlideInRobberPanels());
    if (team == Number(Team::Cops)) Start(sliding, SlideInCopPanels());
}

int CharacterCustomizationMenu::SlotCount() const {
    return currentTeam == Number(Team::Cops) ? People().CopCharactersCount() : People().RobberCharactersCount();
}

void CharacterCustomizationMenu::ShowCharacter(int index) {
    // The one before is hidden even if the new slot turns out to be empty, and then nobody is
    // selected.
    if (selectedCharacter) selectedCharacter->Object().SetActive(false);
    selectedCharacter = People().GetCharacter(currentTeam, index);
    if (!selectedCharacter) return;
    selectedCharacter->Object().SetPose(StandPoint().Position(), StandPoint().Rotation());
    selectedCharacter->Object().SetActive(true);
    selectedCharacter->CharacterStreamedIn();
}

void CharacterCustomizationMenu::OnCharactersReplaced() {
    // With a preview on the stand there is nothing to renew, since it was made from the edited
    // data and not taken from a slot.
    if (selectedCharacter) ShowCharacter(currentCharacterIndex);
}

void CharacterCustomizationMenu::NextCharacter() {
    // Goes round: with three slots 2 is followed by 0, and PrevCharacter leads from 0 to 2.
    currentCharacterIndex = currentCharacterIndex + 1 < SlotCount() ? currentCharacterIndex + 1 : 0;
    ShowCharacter(currentCharacterIndex);
}

void CharacterCustomizationMenu::PrevCharacter() {
    currentCharacterIndex = currentCharacterIndex > 0 ? currentCharacterIndex - 1 : SlotCount() - 1;
    ShowCharacter(currentCharacterIndex);
}

void CharacterCustomizationMenu::SelectCharacter() {
    // First of all, or UpdateOptionsPanel would still ask for a character to be selected.
    characterSelectPanelRect->Object().SetActive(false);
    cameraControls->ShowControls(currentTeam);
    // A working copy for this slot; cancelling just leaves it behind.
    edited = PlayerData::Instance->GetCustomCharacterData(currentTeam, currentCharacterIndex);
    // Before the preview is made, because building the options may correct the outfit.
    UpdateOptionsPanel();
    ApplyCustomizationsToCharacter();
}

Routine CharacterCustomizationMenu::SlideInPanels(float side) {
    constexpr float Speed = 2.5f;
    for (float time = 0;; time += Time::Delta() * Speed) {
        const float arrived = Clamp01(time);
        // The side, 1 or -1, mirrors both panels. In 0.4 seconds this one rises from -280 to -170,
        // while the options come in from 600.5 to 200.5.
        characterSelectPanelRect->SetAnchoredPosition({-210 * side, -280 + 110 * arrived});
        customizationsPanelRect->SetAnchoredPosition({(600.5f - 400 * arrived) * side, 0});
        if (time > 1) break;
        co_await NextFrame();
    }
}

// The one who is dressed

void CharacterCustomizationMenu::OpenCatalogue() { Catalogue().DeserializeData(edited); }
// The catalogue is only a workbench shared with others, so a change counts once it is written back
// here.
void CharacterCustomizationMenu::KeepChoice() { edited = Catalogue().SerializeData(); }

void CharacterCustomizationMenu::ApplyCustomizationsToCharacter() {
    CharacterInfo *next = CharactersManager::Instance->CreateCharacter(
        edited, CharacterConfigType::MainMenu, false, true, false, true, false, &Object().Scene());
    // If none could be made, the present character stays and input is not held off.
    if (!next) return;
    const CharacterInfo *current = currentCharacter();
    // Takes over the way the player has turned the present one, so a change of clothes does not
    // turn him back.
    next->Object().SetPose(StandPoint().Position(), current ? current->Rotation() : StandPoint().Rotation());
    MainMenuCharacters::Prepare(*next);
    ShowLoading();
    Start(waiting, WaitForGeneration(next));
}

/// The one before stays until the next is ready.
Routine CharacterCustomizationMenu::WaitForGeneration(Ref<CharacterInfo> next) {
    // Kept outside the routine so that OnEnabled can go on waiting for the same character after an
    // interruption.
    coming = next;
    // Also ends if the character disappears while it is being made; what follows copes with
    // nobody.
    while (next && !next->GenerationComplete())
        co_await NextFrame();
    coming = nullptr;
    // The slot's character is only hidden, for it belongs to the main menu; an older preview was
    // made here and is deleted.
    if (selectedCharacter) selectedCharacter->Object().SetActive(false);
    selectedCharacter = nullptr;
    if (previewCharacter) previewCharacter->DeleteCharacter();
    previewCharacter = next;
    if (next) {
        next->Object().SetActive(true);
        next->CharacterStreamedIn();
    }
    // The exchange stands on the left so that it always runs and lowers the flag, even when a
    // message is showing too.
    const bool messageChanged = std::exchange(updateMenuAfterCharacterGeneration, false) || showsMessage;
    // While colours are being picked the options are left alone.
    if (messageChanged && !colorsPanel->Object().IsActive()) UpdateOptionsPanel();
    HideLoading();
}

void CharacterCustomizationMenu::DropPreview() {
    // Both the one on show and one still being made, or the latter would be left over without an
    // owner.
    for (Ref<CharacterInfo> *one : {&coming, &previewCharacter}) {
        if (*one) (*one)->DeleteCharacter();
        *one = nullptr;
    }
}

void CharacterCustomizationMenu::SaveButtonPressed() {
    // Stored before the slot's character is asked to update, so that the update finds the new
    // outfit.
    PlayerData::Instance->SetCustomCharacterData(currentTeam, currentCharacterIndex, edited);
    People().UpdatePlayerCharacter(currentTeam, currentCharacterIndex);
    // Lets OnEnabled take up the return again if the page is covered before the characters are
    // ready.
    saved = true;
    ShowLoading();
    Start(waiting, ReturnAfterSave());
}

Routine CharacterCustomizationMenu::ReturnAfterSave() {
    while (!People().CharactersReady())
        co_await NextFrame();
    // Lowered before the pages change, so that opening this menu later does not return at once.
    saved = false;
    DropPreview();
    customizationsPage->SetActive(false);
    teamPage->SetActive(true);
    People().ShowCharacters();
    HideLoading();
    Leave();
}

// Serves both stages, with a slot still being chosen or a preview on the stand, and therefore
// clears away both.
void CharacterCustomizationMenu::CancelButtonPressed() {
    if (selectedCharacter) selectedCharacter->Object().SetActive(false);
    selectedCharacter = nullptr;
    DropPreview();
    customizationsPage->SetActive(false);
    characterSelectPanelRect->Object().SetActive(false);
    People().ShowCharacters();
    MainMenu::Instance->ShowSubMenu(*teamPage);
}

void CharacterCustomizationMenu::Leave() {
    People().RestoreCamera();
    MainMenu::Instance->ShowMenu(MainMenu::Instance->menus.front().Get());
}

// Options

template <class Option> Option *CharacterCustomizationMenu::TakeOption(CustomizationMenuOptionType kind) {
    std::vector<Ref<CustomizationMenuOption>> &free = optionsPanel->cachedOptions, &used = optionsPanel->currentOptions;
    // Options are used again by kind; a new one is copied only when no free one is left.
    const auto found = std::find_if(free.begin(), free.end(), [&](const auto &one) { return one->type == kind; });
    if (found != free.end()) {
        used.push_back(*found);
        free.erase(found);
    } else {
        // The templates must lie in the order of the enumeration, and each must carry the
        // component of its kind, since the cast below does not check.
        SceneObject &copy =
            optionsPanel->optionTemplates[static_cast<std::size_t>(kind)].Copy(&optionsPanel->contentRect->Object());
        used.emplace_back(copy.Need<Option>());
        // Stays out of sight until UpdateOptionsPanel has given it a place.
        used.back()->Hide();
    }
    return static_cast<Option *>(used.back().Get());
}

CustomizationMenuCategory *CharacterCustomizationMenu::CreateCategory(const std::string &name) {
    auto *option = TakeOption<CustomizationMenuCategory>(CustomizationMenuOptionType::Category);
    option->SetCategoryName(name);
    // Options change hands at each rebuild, so the selection is kept by name and marked anew.
    CheckCategorySelected(*option);
    return option;
}

void CharacterCustomizationMenu::CheckCategorySelected(CustomizationMenuCategory &option) const {
    if (option.CategoryName() == selectedCategory) option.SetSelected();
}

void CharacterCustomizationMenu::CreateHeader(const std::string &title) {
    TakeOption<CustomizationMenuHeader>(CustomizationMenuOptionType::Header)->SetTitle(title);
}

void CharacterCustomizationMenu::CreateOptionMessage(const std::string &message) {
    TakeOption<CustomizationMenuMessage>(CustomizationMenuOptionType::Message)->SetMessage(message);
    // Makes WaitForGeneration rebuild the options once the character is done, so that the message
    // does not outlive its cause.
    showsMessage = true;
}

CustomizationMenuSwitch *CharacterCustomizationMenu::CreateSwitchOption(int current, int count) {
    auto *option = TakeOption<CustomizationMenuSwitch>(CustomizationMenuOptionType::Switch);
    option->LimitsCheck(current, count);
    // A press must first bring this outfit into the catalogue; the selector's own handler then
    // changes it there. The other way round the change would be overwritten.
    for (const Ref<MenuButton> &arrow : {option->prevButton, option->nextButton}) // before what the selector adds
        arrow->buttonButton->Pressed.Add(this, &CharacterCustomizationMenu::OpenCatalogue);
    return option;
}

CustomizationMenuColor *CharacterCustomizationMenu::CreateColorSelectButton() {
    return TakeOption<CustomizationMenuColor>(CustomizationMenuOptionType::Color);
}

void CharacterCustomizationMenu::OnCategorySelected(const std::string &name) {
    selectedCategory = name;
    UpdateOptionsPanel();
    // Searched for after the rebuild, because the category may now sit in a different object from
    // the one that was pressed.
    for (const Ref<CustomizationMenuOption> &option : optionsPanel->currentOptions)
        if (const auto *category = dynamic_cast<CustomizationMenuCategory *>(option.Get()))
            if (category->IsSelected()) optionsPanel->ScrollTo(category);
}

void CharacterCustomizationMenu::OnOptionValueChanged() {
    // Must come first: UpdateOptionsPanel loads the catalogue from the edited data again and would
    // lose the change.
    KeepChoice();
    UpdateOptionsPanel();
    ApplyCustomizationsToCharacter();
}

void CharacterCustomizationMenu::OnColorsPanelChanged() {
    KeepChoice();
    ApplyCustomizationsToCharacter();
}

void CharacterCustomizationMenu::OnWeaponChanged(int weaponId) {
    KeepChoice();
    UpdateOptionsPanel();
    // A weapon is put straight into the preview's hands, without making a new character.
    if (previewCharacter && previewCharacter->weapons) previewCharacter->weapons->SetWeapon(weaponId, false);
}

void CharacterCustomizationMenu::UpdateOptionsPanel() {
    CustomizationMenuOptionsPanel &panel = *optionsPanel;
    for (const Ref<CustomizationMenuOption> &option : panel.currentOptions)
        option->Hide();
    // All go back before any is taken, so a rebuild with the same kinds needs no new copies. Each
    // option is in just one of the two lists.
    panel.cachedOptions.insert(panel.cachedOptions.end(), panel.currentOptions.begin(), panel.currentOptions.end());
    panel.currentOptions.clear();
    // Lowered before the options are made, as making them may raise it again.
    showsMessage = false;

    // Before a slot is chosen the page holds just a message and the cancel button.
    if (characterSelectPanelRect->Object().IsActive()) {
        panel.contentRect->SetHeight(120);
        panel.bigMessageText->SetText("You must first select a character!");
        panel.bigMessageText->SetEnabled(true);
        panel.saveButton->Hide();
        panel.cancelButton->rect->SetAnchoredPosition({0, -99});
        panel.cancelButton->Show(true);
        ShowOptionsPanel();
        return;
    }

    panel.contentRect->SetHeight(0);
    // Others may have used the catalogue since, so it is filled from this outfit before it builds
    // the options.
    OpenCatalogue();
    Catalogue().CreateMenuOptions(*this);
    KeepChoice(); // an outfit of the other side has given way to the first of this one
    float y = 10;
    for (const Ref<CustomizationMenuOption> &option : panel.currentOptions) {
        // Each option takes its place and returns where the next begins, so the order in which
        // they were created is the order on the page.
        y = option->UpdatePosition(y);
        option->Show();
    }
    panel.bigMessageText->SetEnabled(false);
    panel.saveButton->rect->SetAnchoredPosition({-45, -(y + Gap)});
    panel.cancelButton->rect->SetAnchoredPosition({45, -(y + Gap)});
    panel.saveButton->Show(true);
    panel.cancelButton->Show(true);
    // If the options end at 200, the buttons sit at -205, and with buttons 30 high the content
    // becomes 245.
    panel.contentRect->SetHeight(y + Gap + panel.saveButton->rect->Size().y + 10);
}

void CharacterCustomizationMenu::HidePanels() {
    optionsPanel->Hide();
    colorsPanel->Hide();
}

void CharacterCustomizationMenu::ShowOptionsPanel() {
    HidePanels();
    optionsPanel->Show();
}

void CharacterCustomizationMenu::ShowColorsPanel() {
    HidePanels();
    colorsPanel->Show();
}

// While somebody is dressed

void CharacterCustomizationMenu::ShowLoading() {
    loadingIcon->myRect->SetAnchoredPosition({currentTeam != Number(Team::Robbers) ? 368.0f : -368.0f, 35});
    loadingIcon->Object().SetActive(true);
    // Held in this menu's name, so each start of a wait needs its HideLoading. Both waiting
    // routines end with it, and OnDisabled covers those cut short.
    Input::HoldOff(*this);
}

void CharacterCustomizationMenu::HideLoading() {
    loadingIcon->Object().SetActive(false);
    Input::Allow(*this);
}

}
