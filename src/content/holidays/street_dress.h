#pragma once

#include "content/city/city.h"
#include "engine/mesh.h"

#include <memory>
#include <vector>

namespace engine {
class Material;
class SceneObject;
}

/// What holidays bring to the streets.
namespace content::holidays {

enum class Holiday { None, Halloween, Christmas };
Holiday Today(); // by the stored settings

/// Made beside the game for one piece of the city.
struct Dress {
    std::shared_ptr<engine::Mesh> shapes, lights; // the second shines in its own colours
    std::vector<engine::Vec3> lamps;              // what lights its surroundings at night
    std::vector<engine::Vec3> cannons;            // that blow snow over the Christmas square
};
Dress DressStreet(const city::City &city, engine::Vec2 low, engine::Vec2 high, Holiday holiday);

/// The colour steps of Christmas lights lie side by side on its picture.
std::shared_ptr<engine::Material> LightsMaterial();

/// Blows snow towards where it is turned.
void AddSnowCannon(engine::SceneObject &parent, engine::Vec3 foot, float yaw);

// Single things, also for the mansion
void AddPumpkin(engine::Mesh &shapes, engine::Mesh &lights, engine::Vec3 foot, float yaw, float size);
void AddWeb(engine::Mesh &shapes, engine::Vec3 corner, engine::Vec3 across, engine::Vec3 down);
void AddBedsheetGhost(engine::Mesh &shapes, engine::Vec3 top, float yaw, float size);

}
