#pragma once

#include "core/game.h"

namespace game {

/// A button with an icon and a text, which dim while it cannot be used.
class SingleButton : public Component {
public:
    Ref<UiRect> rect;
    Ref<Image> buttonImage;
    Ref<Button> buttonButton;
    Ref<Image> buttonIcon; // these two may be none
    Ref<Label> buttonText;

    void Show();
    void Hide();
    bool Interactable() const;     // for a finger: by the rules, and while nothing is awaited (see `KeyLock`)
    void SetInteractable(bool on); // by the rules
    void SetButtonColor(Color color);

private:
    void OnSetUp() override;
    void OnLateFrame() override;
    void TakeOwnParts();
    void Dim();
    bool dimmed = false; // as it was last shown
};

}
