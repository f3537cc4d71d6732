#include "traffic/road_intersection.h"

#include "traffic/car_ai_traffic_driving.h"
#include "traffic/road_checkpoint.h"

namespace game {

namespace {

constexpr float HeldFor = 2;       // seconds
constexpr float SameHeading = 10;  // degrees
constexpr std::size_t Crossed = 3; // checkpoints of the way that may lie in the junction

bool LeavesJunction(const RoadAhead &path, std::size_t i) {
    return i > 0 && path[i]->intersection != path[i - 1]->intersection;
}

}

bool RoadIntersection::IsFree(const RoadAhead &path, const CarAITrafficDriving &driver) const {
    if (!path[0]) return true;
    if (priorityType == PriorityType::TrafficLights)
        return path[0]->trafficLightId == -1 || path[0]->trafficColor == TrafficColor::Green;

    for (std::size_t i = 0; i < Crossed && path[i]; ++i) {
        const CarAITrafficDriving *holder = path[i]->VehicleCrossing();
        if (!holder || holder == &driver) continue;
        if (LeavesJunction(path, i)) return true;
        const bool together =
            holder->lastTarget == driver.lastTarget || Angle(holder->ForwardAxis(), driver.ForwardAxis()) < SameHeading;
        if (!together) return false;
    }
    return true;
}

void RoadIntersection::HoldIntersection(const RoadAhead &path, CarAITrafficDriving &driver) {
    if (priorityType != PriorityType::FirstArrived) return;
    const auto hold = [&](RoadCheckpoint &checkpoint) {
        const CarAITrafficDriving *holder = checkpoint.VehicleCrossing();
        if (!holder || holder == &driver) checkpoint.HoldCheckpoint(driver, HeldFor);
    };
    for (std::size_t i = 0; i < Crossed && path[i] && !LeavesJunction(path, i); ++i)
        hold(*path[i]);
    const bool turns = path[1] && !LeavesJunction(path, 1) && !path[1]->closes.empty();
    for (const Ref<RoadCheckpoint> &closed : path[turns ? 1 : 0]->closes)
        hold(*closed);
}

}
