#pragma once

#include "core/game.h"

namespace game {

/// Places things of the interface over points of the world.
bool IsInFront(const Camera &camera, Vec3 point);
/// Moves the rectangle over the point; false, and no move, when it lies behind the camera.
bool PutOver(UiRect &rect, Vec3 point, const UiRect &canvas, const Camera &camera);
/// Out of sight, until the point comes into view.
void PutAside(UiRect &rect, const UiRect &canvas);

}
