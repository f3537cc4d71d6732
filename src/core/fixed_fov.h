#pragma once

#include "core/game.h"

namespace game {

/// Keeps a camera's horizontal field of view whatever the screen's shape.
class FixedFOV : public Component {
public:
    bool alwaysUpdate = false;
    float horizontalFOV = 100; // degrees
    float leastVertical = 0;   // degrees; a longer screen then shows more to the sides
    Ref<Camera> targetCamera;

    static float HorizontalToVerticalFOV(float horizontal, float aspect);

private:
    void OnStart() override;
    void OnFrame() override;
    void Apply();
};

}
