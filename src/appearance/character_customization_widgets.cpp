/*
 * Fills and lays out the lines and panels where a look is chosen. Lines are reused: Hide switches
 * one off and drops what its last use left behind, such as callbacks or a selection, so whoever
 * takes it next sets it up anew. A colour line hands its title, palette and index to the colours
 * panel, which builds downwards by letting layoutSize.y grow. A click on a swatch goes back the
 * same way: the index into the line that opened the panel, then OpenCatalogue, then that line's
 * own action.
 */
#include "appearance/character_customization_widgets.h"

#include "appearance/character_customization_menu.h"
#include "appearance/customizations.h"
#include "engine/ui.h"
#include "menu/menu_button.h"

namespace game {

// Lines of the options

void CustomizationMenuOption::Show() { Object().SetActive(true); }

float CustomizationMenuOption::UpdatePosition(float y) {
    constexpr float Gap = 5;
    rect->SetAnchoredPosition({0, -y});
    return y + rect->Size().y + Gap;
}

const std::string &CustomizationMenuCategory::CategoryName() const { return button->buttonText->Text(); }

// The label is also the key: CategoryName reads it back and OnButtonPressed hands it to the menu.
void CustomizationMenuCategory::SetCategoryName(const std::string &name) {
    button->buttonText->SetText(name);
    button->Object().SetName(name);
}

bool CustomizationMenuCategory::IsSelected() const { return button->IsSelected(); }
void CustomizationMenuCategory::SetSelected() { button->SetSelected(true); }

void CustomizationMenuCategory::OnButtonPressed() {
    SetSelected();
    menu->OnCategorySelected(CategoryName());
}

void CustomizationMenuCategory::Hide() {
    Object().SetActive(false);
    if (button->IsSelected()) button->SetSelected(false);
}

void CustomizationMenuSwitch::LimitsCheck(int current, int count) {
    // For count 3, current 0 locks prevButton and current 2 locks nextButton; a single entry locks
    // both.
    prevButton->SetInteractable(current != 0);
    nextButton->SetInteractable(current != count - 1);
}

void CustomizationMenuSwitch::SetName(const std::string &name) {
    nameText->SetText(name);
    nameText->SetEnabled(true);
}

void CustomizationMenuSwitch::SetColorPreview(Color color) {
    colorPreview->color = color.WithAlpha(1);
    colorPreview->SetEnabled(true);
}

void CustomizationMenuSwitch::SetWeaponSprite(int weaponId) {
    // Sprites are numbered one lower than weapons: weapon 3 gets sprite 2.
    weaponSpriteText->SetText("<sprite=" + std::to_string(weaponId - 1) + ">");
    weaponSpriteText->SetEnabled(true);
}

void CustomizationMenuSwitch::NextAction(std::function<void()> action) {
    nextButton->buttonButton->Pressed.Add(this, std::move(action));
}

void CustomizationMenuSwitch::PrevAction(std::function<void()> action) {
    prevButton->buttonButton->Pressed.Add(this, std::move(action));
}

void CustomizationMenuSwitch::Hide() {
    Object().SetActive(false);
    nameText->SetEnabled(false);
    colorPreview->SetEnabled(false);
    weaponSpriteText->SetEnabled(false);
    // Otherwise the arrows would still run the actions of the last use beside those of the next.
    for (const Ref<MenuButton> &arrow : {prevButton, nextButton})
        arrow->buttonButton->Pressed.Clear();
}

void CustomizationMenuColor::SetName(const std::string &name) {
    constexpr float IconAndMargins = 57;
    button->buttonText->SetText(name);
    button->rect->SetWidth(button->buttonText->PreferredWidth() + IconAndMargins);
}

void CustomizationMenuColor::SetPreviewColor(Color color) { button->buttonIcon->color = color; }

void CustomizationMenuColor::AddColors(const std::string &title, RCCM_Colors &from, int selected) {
    colorsTitle = title;
    colors = from;
    selectedColor = selected;
}

void CustomizationMenuColor::InvokeColorChangeAction() {
    if (colorChangeAction) colorChangeAction();
}

void CustomizationMenuColor::ShowColorsPanel() {
    // Clearing resets the count and height that AddColors continues; the mark comes after, because
    // it copies the position AddColors gave the swatch.
    colorsPanel->ClearPanel();
    colorsPanel->AddColors(colorsTitle, *colors);
    colorsPanel->SetSelectedColor(selectedColor);
    colorsPanel->Show(*this);
}

void CustomizationMenuColor::Hide() {
    Object().SetActive(false);
    colorChangeAction = nullptr;
}

void CustomizationMenuHeader::SetTitle(const std::string &text) { title->SetText(text); }
void CustomizationMenuHeader::Hide() { Object().SetActive(false); }
void CustomizationMenuMessage::SetMessage(const std::string &text) { title->SetText(text); }
void CustomizationMenuMessage::Hide() { Object().SetActive(false); }

// Panels

void CustomizationsPanel::Show() { Object().SetActive(true); }
void CustomizationsPanel::Hide() { Object().SetActive(false); }

void CustomizationMenuOptionsPanel::ScrollTo(const CustomizationMenuOption *option) {
    constexpr float Above = 5;
    ScrollArea *area = Object().GetBelow<ScrollArea>();
    if (!area) return;
    if (!option) return area->SetPlace({area->Place().x, 0});
    // The content ends at the save button. With end 600 and a view 400 high, hidden is 200: an
    // option at -150 scrolls to 145, while one at -300 would want 295 and stops at 200.
    const float end = -saveButton->rect->AnchoredPosition().y, // the keys don't scroll
        hidden = std::max(0.0f, end - area->Get<UiRect>()->Size().y);
    area->content->SetHeight(end); // it may have grown just now
    area->SetPlace({area->Place().x, Clamp(-option->rect->AnchoredPosition().y - Above, 0, hidden)});
}

void CustomizationMenuColorsPanel::ClearPanel() {
    for (const Ref<Button> &swatch : colorButtons)
        swatch->Object().SetActive(false);
    usedButtons = 0;
    layoutSize = {contentRect->Size().x, 0};
}

void CustomizationMenuColorsPanel::AddColors(const std::string &title, const RCCM_Colors &colors) {
    constexpr int ColorsInRow = 12;
    titleText->SetText(title);
    UiRect &heading = *titleText->Get<UiRect>();
    heading.SetAnchoredPosition({0, -layoutSize.y});
    layoutSize.y += heading.Size().y;

    // The first swatch gives the cell size and, for copies, the parent, so colorButtons must never
    // be empty.
    const float size = colorButtons.front()->Get<UiRect>()->Size().x;
    int column = 0;
    for (int index = 0; index < colors.Count(); ++index, ++usedButtons) {
        if (usedButtons == static_cast<int>(colorButtons.size())) {
            SceneObject &copy = colorButtonTemplate.Copy(colorButtons.front()->Object().Parent());
            colorButtons.emplace_back(copy.Need<Button>());
        }
        Button &swatch = *colorButtons[static_cast<std::size_t>(usedButtons)];
        swatch.Object().SetActive(false);
        // Skipping still advances usedButtons, so after ClearPanel a swatch's place equals its
        // palette index: with black at 4, button 4 stays off and colour 5 takes the free spot in
        // the row.
        if (colors.GetColor(index, false) == colors::Black) continue; // stands for none, and takes no place
        swatch.face->color = colors.GetColor(index, true).WithAlpha(1);
        if (column == 0) layoutSize.y += size;
        // With cells of 30 under a heading of 20, the first row makes the height 50 and lands at y
        // -20; its columns run from x 30 to 360.
        swatch.Get<UiRect>()->SetAnchoredPosition({static_cast<float>(column + 1) * size, size - layoutSize.y});
        swatch.Pressed.Clear();
        swatch.Pressed.Add(this, [this, place = usedButtons] { OnColorSelected(place); });
        swatch.Object().SetActive(true);
        column = (column + 1) % ColorsInRow;
    }
}

void CustomizationMenuColorsPanel::SetSelectedColor(int index) {
    if (index < 0 || index >= static_cast<int>(colorButtons.size())) return;
    const Button &swatch = *colorButtons[static_cast<std::size_t>(index)];
    selectedIcon->Get<UiRect>()->SetAnchoredPosition(swatch.Get<UiRect>()->AnchoredPosition());
}

void CustomizationMenuColorsPanel::Show(CustomizationMenuColor &button) {
    editedColorButton = button;
    layoutSize.y += titleText->PreferredHeight();
    const float hint = hintText->PreferredHeight();
    UiRect &line = *hintText->Get<UiRect>();
    // From a height of 100, a hint 20 high goes to -110 and a button 30 high to -140, which leaves
    // 165 as the content's height.
    line.SetAnchoredPosition({line.AnchoredPosition().x, -hint / 2 - layoutSize.y});
    layoutSize.y += hint + 5;
    const float done = doneButton->rect->Size().y;
    doneButton->rect->SetAnchoredPosition({0, -done / 2 - layoutSize.y});
    layoutSize.y += done + 10;
    contentRect->SetWidth(layoutSize.x);
    contentRect->SetHeight(layoutSize.y);
    menu->ShowColorsPanel();
}

void CustomizationMenuColorsPanel::OnColorSelected(int index) {
    SetSelectedColor(index);
    // Stored before the action runs, so the action can read the new index with GetSelectedColor.
    editedColorButton->SetSelectedColor(index);
    menu->OpenCatalogue();
    editedColorButton->InvokeColorChangeAction();
}

void CustomizationMenuColorsPanel::DoneButtonPressed() {
    menu->UpdateOptionsPanel();
    menu->ShowOptionsPanel();
}

}
