#pragma once

#include "engine/ui.h"

namespace engine {

/// What the components of one object mean to the interface.
struct UiParts {
    explicit UiParts(const SceneObject &object);

    UiRect *rect = nullptr;
    Canvas *canvas = nullptr;
    UiGroup *group = nullptr;
    Control *control = nullptr;
    Clipping *clipping = nullptr;
    Graphic *graphic = nullptr; // the first; `graphics` tells how many there are
    int graphics = 0;
};

/// Where a rectangle lies on the screen.
struct UiFrame {
    Vec2 pivotPlace{0, 0};      // pixels from the lower left
    Vec2 right{1, 0}, up{0, 1}; // pixels for a unit
    Vec2 size{0, 0}, pivot{0.5f, 0.5f};
    Canvas *canvas = nullptr; // the outermost; none: not on any

    static UiFrame Of(const SceneObject &object);
    static UiFrame OfCanvas(Canvas &canvas);
    UiFrame Below(const UiRect &rect, bool drawn = false) const;

    Vec2 ToScreen(Vec2 local) const { return pivotPlace + right * local.x + up * local.y; }
    Vec2 FromScreen(Vec2 pixels) const;
    Vec2 Low() const { return -pivot * size; }
    bool Contains(Vec2 pixels) const;
    bool IsUpright() const { return right.y == 0 && up.x == 0 && right.x > 0 && up.y > 0; }
    void Bounds(Vec2 &low, Vec2 &high) const;
};

/// The canvases that are drawn, from the lowest to the highest.
std::vector<Canvas *> ShownCanvases();

/// What a finger at this place touches: the uppermost object that takes fingers, or none.
SceneObject *TouchedAt(Vec2 pixels);

/// Where a finger would reach the control, near its middle; none when it lies beyond the screen's edge or something
/// lies over it.
std::optional<Vec2> PlaceToTouch(const SceneObject &control);

}
