#pragma once

#include "core/game.h"

/// At night a car's lamps shine on its own body. That light is a picture along the car, from tail to nose, shared by
/// all.
namespace content {

/// Lays the picture over a body whose lamps are at the ends of `length`, from tail to nose. What is written in the
/// given part has a white lamp of its own, as number plates do.
void MapNightLight(engine::Mesh &body, engine::Vec2 length, std::size_t written = SIZE_MAX);

/// The city's list in which vehicles find their night light. To be made before any vehicle.
void ListNightLights(engine::Scene &scene);

}
