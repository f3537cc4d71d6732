#pragma once

#include "core/game.h"
#include "engine/mesh.h"

namespace content {

using namespace game;

/// The materials of every vehicle's meshes, in the order of the mesh's parts.
enum VehiclePart { Paint, Trim, Gloss, Glass, Writing, VehiclePartCount };

/// What lamps shine in. Tail lamps leave room for braking to be brighter.
constexpr Color WarmWhite{1, 0.95f, 0.82f}, TailRed{0.72f, 0.035f, 0.03f};

/// The place is the middle of the cushion's top.
void AddSeat(Mesh &mesh, Vec3 place, float width, Color cloth);

}
