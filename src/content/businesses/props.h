#pragma once

#include "core/game.h"

namespace content::city {
struct OpenBuilding;
}

namespace content {

/// Places what moves, breaks or vanishes when a business is robbed: safe and vault doors, drills, charges, cash,
/// jewels, drawers and consoles. Each carries the business's number and its own.
void AddProps(game::SceneObject &building, const city::OpenBuilding &open);

/// Makes their meshes and sounds beforehand; from any thread.
void PrepareProps();
void PrepareRiches(const city::OpenBuilding &open); // the money in its vault

/// Fills the root with `TheDrill` and all it needs. It drills along the object's y axis, its origin lies at the tip,
/// and lying down its z axis points up. Nobody sees it until it is shown.
void BuildDrill(game::SceneObject &root);

}
