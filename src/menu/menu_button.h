#pragma once

#include "ui/single_button.h"

namespace game {

/// A button that can also be shown as selected.
class MenuButton : public SingleButton {
public:
    Color normalColor{48 / 255.0f, 48 / 255.0f, 48 / 255.0f, 0.5f},
        selectedColor{48 / 255.0f, 61 / 255.0f, 91 / 255.0f, 0.5f};
    bool selected = false;

    void SetSelected(bool on);
    bool IsSelected() const { return selected; }
    using SingleButton::Show;
    void Show(bool interactable);
};

}
