#pragma once

#include "core/game.h"

/// At night a car's lamps shine on its own body. That light is a picture along the car, from tail to nose, shared by
/// all.
namespace content {

/// Lays the picture over a body whose lamps are at its ends.
void MapNightLight(engine::Mesh &body);

/// The city's list in which vehicles find their night light. To be made before any vehicle.
void ListNightLights(engine::Scene &scene);

}
