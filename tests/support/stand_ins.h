#pragma once

#include "engine/object.h"

/// A small world lacks most of what the game's scenes hold. Here it sleeps, with its first values, wherever the
/// test has none of its own.
void AddStandIns(engine::Scene *scene = nullptr);
