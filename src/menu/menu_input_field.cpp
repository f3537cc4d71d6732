/*
 * Shows typing errors on text fields and dims those that can't be used. Both kinds of field share
 * ShowError, which sets the message line and the ground colour. The classic field also swaps
 * between two inputs, of which the toggle decides the active one; reading and focusing go by which
 * input is active.
 */
#include "menu/menu_input_field.h"

#include "engine/text.h"
#include "engine/ui.h"

#include <algorithm>

namespace game {

namespace {

// The alpha of 146 / 255 is about 0.5725, the same that Dim gives a usable field.
constexpr Color Wrong{116 / 255.0f, 29 / 255.0f, 28 / 255.0f, 146 / 255.0f},
    Right{47 / 255.0f, 60 / 255.0f, 92 / 255.0f, 146 / 255.0f};

void ShowError(const Ref<Label> &line, const Ref<Image> &ground, const std::optional<std::string> &message) {
    if (line) {
        if (message) line->SetText(*message);
        // Without a message the line is hidden and keeps its old text.
        line->SetEnabled(message.has_value());
    }
    if (ground) ground->color = message ? Wrong : Right;
}

}

// MenuInputField

void MenuInputField::OnSetUp() {
    if (!input) input = Get<TextInput>();
    if (!inputImage) inputImage = Get<Image>();
    for (Label *label : Object().AllBelow<Label>()) {
        if (label->Object().Name() == "Placeholder") placeholder = label;
        if (label->Object().Name() == "Text") text = label;
    }
    if (input) input->dims = false; // its parts do
}

void MenuInputField::SetError(std::optional<std::string> message) { ShowError(errorText, inputImage, message); }

bool MenuInputField::Interactable() const { return input && input->IsUsable(); }

void MenuInputField::SetInteractable(bool on) {
    if (input) input->usable = on;
    Dim();
}

void MenuInputField::OnLateFrame() {
    // The two are opposites while the display is up to date. Equal values mean that the input
    // changed without SetInteractable, so the field is dimmed anew.
    if (Interactable() == dimmed) Dim();
}

void MenuInputField::Dim() {
    dimmed = !Interactable();
    if (inputImage) inputImage->color.a = dimmed ? 0.25f : 0.5725f;
    if (placeholder) placeholder->color.a = dimmed ? 0.2f : 0.4f;
    if (text) text->color.a = dimmed ? 0.5f : 1;
}

// MenuInputFieldClassic

bool IsRightToLeft(const std::string &text) {
    const std::u32string letters = ToUtf32(text);
    return std::any_of(letters.begin(), letters.end(),
        [](char32_t letter) { return (letter >= 0x600 && letter <= 0x6FF) || (letter >= 0xFE70 && letter <= 0xFEFF); });
}

void MenuInputFieldClassic::SetError(std::optional<std::string> message) { ShowError(errorText, inputImage, message); }

void MenuInputFieldClassic::SwitchToRightToLeft() {
    // A visible toggle means that the switch was made before. From then on the player's own choice
    // stands, even if he turns it off and types Arabic letters.
    if (arabicToggle->Object().IsActive()) return;
    arabicToggle->Object().SetActive(true);
    arabicToggle->Set(true);
    // Carries over what was typed so far, before ArabicToggle hides the first input.
    inputRtl->Set(input->Text());
    ArabicToggle();
}

void MenuInputFieldClassic::CheckIfArabic() {
    if (input->Object().IsActive() && IsRightToLeft(input->Text())) SwitchToRightToLeft();
}

void MenuInputFieldClassic::SetText(const std::string &to) {
    // Must come before the twin is chosen: the switch turns the toggle on, and the text it carries
    // over is then replaced by the new one.
    if (IsRightToLeft(to)) SwitchToRightToLeft();
    const bool twin = arabicToggle->Object().IsActive() && arabicToggle->IsOn();
    (twin ? inputRtl : input)->Set(to);
}

std::string MenuInputFieldClassic::GetText() const {
    return inputRtl->Object().IsActive() ? inputRtl->Text() : input->Text();
}

void MenuInputFieldClassic::ArabicToggle() {
    input->Object().SetActive(!arabicToggle->IsOn());
    inputRtl->Object().SetActive(arabicToggle->IsOn());
    ButtonSelect();
}

void MenuInputFieldClassic::ButtonSelect() {
    if (inputRtl->Object().IsActive())
        inputRtl->Focus(false);
    else
        input->Focus();
}

}
