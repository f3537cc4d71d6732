#pragma once

#include "content/tour/tour.h"
#include "player/player_controller.h"
#include "player/player_position.h"
#include "support/world.h"
#include "vehicles/vehicle_info.h"
#include "vehicles/vehicle_streamer.h"

/// The player with his real controls and screen, alone on a flat plain at height 3.
class Street : public World {
protected:
    Street();

    static void Place(game::Vec3 where, float yaw = 0);
    static game::VehicleInfo &Park(int model, game::Vec3 where, float yaw = 0);
    void GetIn(game::VehicleInfo &vehicle); // by the button, from beside the driver's seat

    content::Tour fingers{""}; // press the buttons by name
};
