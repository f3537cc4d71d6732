#pragma once

#include "core/game.h"

namespace engine {
class ColorPicker;
}

namespace game {

/// A clan's tag in the colour that is being picked.
class TagColorPreview : public Component {
public:
    Ref<Label> previewText;
    Ref<ColorPicker> colorPicker;
    std::string tag;

    void OnColorChanged(Color color);

private:
    void OnStart() override;
    void OnDestroyed() override;
};

}
