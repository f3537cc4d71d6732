#pragma once

#include "core/game.h"

namespace game {

/// A button with a ground, an icon and a label, which dim while it cannot be used; it can also be shown as selected.
class MenuButton : public Component {
public:
    Ref<UiRect> rect;
    Ref<Image> buttonImage;
    Ref<Button> buttonButton;
    Ref<Image> buttonIcon;
    Ref<Label> buttonText;
    Color normalColor{48 / 255.0f, 48 / 255.0f, 48 / 255.0f, 0.5f},
        selectedColor{48 / 255.0f, 61 / 255.0f, 91 / 255.0f, 0.5f};
    bool selected = false;

    bool Interactable() const;
    void SetInteractable(bool on);
    void SetSelected(bool on);
    bool IsSelected() const { return selected; }
    void Show(bool interactable);
    void Hide();
    void SetButtonColor(Color colour);

private:
    void OnSetUp() override;
};

}
