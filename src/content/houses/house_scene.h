#pragma once

#include "houses/house_interior_layout.h"

namespace engine {
class Scene;
}

namespace content::houses {

/// Holds the houses' creator and what it has built. Comes and goes with the player.
constexpr const char *SceneName = "HouseInteriors";
bool BuildHouseScene(engine::Scene &scene, int slice); // true: another slice follows

/// Where one stands after coming in, for each door that leads out, in the layout's order.
struct Arrival {
    engine::Vec3 position;
    float yaw;
};
std::vector<Arrival> ArrivalsOf(int house, const game::HouseInteriorLayout &layout);

}
