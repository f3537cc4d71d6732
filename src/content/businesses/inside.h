#pragma once

#include "engine/mesh.h"

#include <memory>
#include <vector>

namespace engine {
class SceneObject;
}
namespace content::city {
struct Obstacle;
struct OpenBuilding;
}

namespace content {

/// What one sees inside a business, in the world, with the light of its lamps painted on; none when it is no business.
/// Takes a while: for a job.
std::shared_ptr<engine::Mesh> DrawInside(const city::OpenBuilding &building);
/// What stands in the way beside the letters of the floor plan, as it is drawn.
std::vector<city::Obstacle> LooseFurniture(const city::OpenBuilding &building);
std::vector<std::shared_ptr<engine::Material>> InsideMaterials(); // one for each of its parts
int InsideLight(bool closed); // number of its lightmap; `closed`: one changes place to get in
/// Adds what moves and sounds in the rooms by itself. Their sounds take a while to compute: prepare them in the job.
void Enliven(engine::SceneObject &rooms, const city::OpenBuilding &building);
void PrepareSounds(int business);

}
