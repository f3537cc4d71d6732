/*
 * Lets one car at a time claim a point on a lane for some seconds, and passes each new light
 * colour on to the lamps that show it.
 */
#include "traffic/road_checkpoint.h"

#include "engine/time.h"
#include "traffic/car_ai_traffic_driving.h"
#include "traffic/traffic_light.h"

namespace game {

void RoadCheckpoint::OnStart() {
    constexpr float Huge = 10; // metres
    if (checkpointSize > Huge) Log::Warning("WARNING: Road Checkpoint size is huge!");
    checkpointSize *= checkpointSize;
}

void RoadCheckpoint::HoldCheckpoint(CarAITrafficDriving &driver, float seconds) {
    crossingVehicle = driver;
    holdDuration = seconds;
    holdStartTime = Time::Now();
}

CarAITrafficDriving *RoadCheckpoint::VehicleCrossing() {
    // A claim lapses only when somebody asks here; with holdStartTime at 0 there is no time to run
    // out, so the vehicle stays.
    if (holdStartTime > 0 && Time::Now() - holdStartTime > holdDuration) {
        crossingVehicle = nullptr;
        holdDuration = holdStartTime = 0;
    }
    return crossingVehicle.Get();
}

void RoadCheckpoint::setTrafficColor(TrafficColor color) {
    trafficColor = color;
    if (lightsController) lightsController->SetColor(color);
}

}
