#include "traffic/road_checkpoint.h"

namespace game {

void RoadCheckpoint::OnStart() {}

void RoadCheckpoint::HoldCheckpoint(CarAITrafficDriving &, float) { Unbuilt("RoadCheckpoint::HoldCheckpoint"); }

CarAITrafficDriving *RoadCheckpoint::VehicleCrossing() {
    Unbuilt("RoadCheckpoint::VehicleCrossing");
    return nullptr;
}

void RoadCheckpoint::setTrafficColor(TrafficColor color) { trafficColor = color; }

}
