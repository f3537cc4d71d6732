#pragma once

#include "content/people/look.h"
#include "core/game.h"

namespace content {

/// Puts somebody on the seat, with his hands at the wheel. He is scenery: nobody can shoot or pull him out. Off at
/// first. Above the seat are so many metres of headroom.
engine::SceneObject &SeatDriver(engine::SceneObject &seat, PersonRole role, float headroom);

/// Has those who drive dressed by the generator on this object, once.
void DressDrivers(engine::SceneObject &managers);

}
