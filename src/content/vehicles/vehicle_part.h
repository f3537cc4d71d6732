#pragma once

#include "core/game.h"
#include "engine/mesh.h"

namespace content {

using namespace game;

/// The materials of every vehicle's meshes, in the order of the mesh's parts.
enum VehiclePart { Paint, Trim, Gloss, Glass, Writing, VehiclePartCount };

/// The place is the middle of the cushion's top.
void AddSeat(Mesh &mesh, Vec3 place, float width, Color cloth);

}
