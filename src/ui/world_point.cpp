/*
 * Turns a place in the world into a place on the canvas.
 */
#include "ui/world_point.h"

#include "engine/graphics.h"
#include "engine/ui.h"

namespace game {

bool PutOver(UiRect &rect, Vec3 point, const UiRect &canvas, const Camera &camera) {
    if (glm::dot(point - camera.Position(), camera.ForwardAxis()) <= 0) {
        rect.SetAnchoredPosition(-canvas.Size());
        return false;
    }
    const Vec3 place = camera.ToViewport(point);
    // Viewport places run from 0 to 1, so the middle, 0.5, becomes 0.
    rect.SetAnchoredPosition((Vec2(place.x, place.y) - 0.5f) * canvas.Size());
    return true;
}

}
