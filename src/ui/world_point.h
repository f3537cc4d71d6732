#pragma once

#include "core/game.h"

namespace game {

/// Moves a rectangle of the interface over a point of the world; out of sight, and false, when that lies behind the
/// camera.
bool PutOver(UiRect &rect, Vec3 point, const UiRect &canvas, const Camera &camera);

}
