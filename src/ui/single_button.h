#pragma once

#include "core/game.h"

namespace game {

/// A button with a background picture and a label.
class SingleButton : public Component {
public:
    Ref<UiRect> rect;
    Ref<Image> image;
    Ref<Button> button;
    Ref<Label> text;

private:
    void OnSetUp() override;
};

}
