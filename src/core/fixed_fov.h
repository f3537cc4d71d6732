#pragma once

#include "core/game.h"

namespace game {

/// Keeps a camera's horizontal field of view whatever the screen's shape.
class FixedFOV : public Component {
public:
    bool alwaysUpdate = false;
    float horizontalFOV = 100; // degrees
    Ref<Camera> targetCamera;

    static float HorizontalToVerticalFOV(float horizontal, float aspect);

private:
    void OnStart() override;
    void OnFrame() override;
    void Apply();
};

}
