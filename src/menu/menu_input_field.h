#pragma once

#include "core/game.h"

#include <optional>

namespace engine {
class TextInput;
class Toggle;
}

namespace game {

/// A text field that says what is wrong with what was typed.
class MenuInputField : public Component {
public:
    Ref<TextInput> input;
    Ref<Label> placeholder, text;
    Ref<Image> inputImage;
    Ref<Label> errorText; // may be none

    void SetError(std::optional<std::string> message); // none: all is well
    bool Interactable() const;                         // see `SingleButton`
    void SetInteractable(bool on);

private:
    void OnSetUp() override;
    void OnLateFrame() override;
    void Dim();
    bool dimmed = false; // as it was last shown
};

/// A text field with a twin for Arabic and Persian, which takes over at the first such letter.
class MenuInputFieldClassic : public Component {
public:
    Ref<TextInput> input;
    Ref<Image> inputImage;
    Ref<Label> errorText; // may be none
    Ref<TextInput> inputRtl;
    Ref<Image> inputRtlImage;
    Ref<Toggle> arabicToggle; // hidden until it is needed

    void SetError(std::optional<std::string> message);
    std::string GetText() const;
    void SetText(const std::string &to);

    // Bound to the field, the toggle and the select button
    void CheckIfArabic();
    void ArabicToggle();
    void ButtonSelect();

private:
    void SwitchToRightToLeft();
};

/// Whether a text has at least one Arabic letter.
bool IsRightToLeft(const std::string &text);

}
