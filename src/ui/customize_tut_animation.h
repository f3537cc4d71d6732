#pragma once

#include "core/game.h"

namespace game {

/// A hint's finger that glides to and fro.
class CustomizeTutAnimation : public Component {
public:
    Ref<UiRect> rectTransform;
    float speed = 1;
    Vec2 target{0, 0};

private:
    void OnSetUp() override;
    void OnStart() override;
    void OnFrame() override;
};

}
