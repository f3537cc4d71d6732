#include "traffic/car_ai_obstacles.h"

#include "vehicles/vehicle_info.h"

namespace game {

void CarAIObstacles::SearchObstacles(float) { Unbuilt("CarAIObstacles::SearchObstacles"); }

float CarAIObstacles::ObstacleSpeed() const {
    Unbuilt("CarAIObstacles::ObstacleSpeed");
    return 0;
}

VehicleInfo *CarAIObstacles::ObstacleVehicleInfo() const { return obstacleVehicle.Get(); }

}
