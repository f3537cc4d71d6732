#include "traffic/road_intersection.h"

#include "traffic/car_ai_traffic_driving.h"
#include "traffic/road_checkpoint.h"

#include <algorithm>

namespace game {

namespace {

constexpr float HeldFor = 2;       // seconds
constexpr float SameHeading = 10;  // degrees
constexpr std::size_t Crossed = 3; // checkpoints of the way that may lie in the junction

bool LeavesJunction(const RoadAhead &path, std::size_t i) {
    return i > 0 && path[i]->intersection != path[i - 1]->intersection;
}

/// What nobody may pass while the driver crosses: told by the bend, or by the approach when he goes straight on.
const std::vector<Ref<RoadCheckpoint>> &ClosedBy(const RoadAhead &path, const CarAITrafficDriving &driver) {
    const RoadIntersection *junction = path[0]->intersection.Get();
    const bool inTheMiddle = driver.lastTarget && driver.lastTarget->intersection == junction;
    const RoadCheckpoint &from = inTheMiddle ? *driver.lastTarget : *path[0];
    const RoadCheckpoint *next = inTheMiddle ? path[0].Get() : path[1].Get();
    const bool turns = next && next->intersection == junction && !next->closes.empty();
    return turns ? next->closes : from.closes;
}

/// Somebody else goes there, and not side by side with the driver.
bool IsTaken(RoadCheckpoint &checkpoint, const CarAITrafficDriving &driver) {
    const CarAITrafficDriving *holder = checkpoint.VehicleCrossing();
    if (!holder || holder == &driver) return false;
    const bool sameWay = driver.lastTarget && holder->lastTarget == driver.lastTarget;
    return !sameWay && Angle(holder->ForwardAxis(), driver.ForwardAxis()) >= SameHeading;
}

}

bool RoadIntersection::IsFree(const RoadAhead &path, const CarAITrafficDriving &driver) const {
    if (!path[0]) return true;
    if (priorityType == PriorityType::TrafficLights)
        return path[0]->trafficLightId == -1 || path[0]->trafficColor == TrafficColor::Green;

    const bool mayGoAlready = path[0]->VehicleCrossing() == &driver;
    if (!mayGoAlready && IsSomebodysTurn(driver)) return false;
    for (std::size_t i = 0; i < Crossed && path[i] && !LeavesJunction(path, i); ++i)
        if (IsTaken(*path[i], driver)) return false;
    const std::vector<Ref<RoadCheckpoint>> &closes = ClosedBy(path, driver);
    return std::none_of(
        closes.begin(), closes.end(), [&](const Ref<RoadCheckpoint> &closed) { return IsTaken(*closed, driver); });
}

void RoadIntersection::HoldIntersection(const RoadAhead &path, CarAITrafficDriving &driver) {
    if (priorityType != PriorityType::FirstArrived) return;
    if (waiting == &driver) waiting = nullptr;
    const auto hold = [&](RoadCheckpoint &checkpoint) {
        const CarAITrafficDriving *holder = checkpoint.VehicleCrossing();
        if (!holder || holder == &driver) checkpoint.HoldCheckpoint(driver, HeldFor);
    };
    for (std::size_t i = 0; i < Crossed && path[i] && !LeavesJunction(path, i); ++i)
        hold(*path[i]);
    for (const Ref<RoadCheckpoint> &closed : ClosedBy(path, driver))
        hold(*closed);
}

void RoadIntersection::WaitForTurn(CarAITrafficDriving &driver) {
    if (priorityType != PriorityType::FirstArrived) return;
    if (!IsSomebodysTurn(driver) || waiting->StandsFor() < driver.StandsFor()) waiting = driver;
}

bool RoadIntersection::IsSomebodysTurn(const CarAITrafficDriving &driver) const {
    return waiting && waiting != &driver && waiting->IsActiveAndEnabled() && waiting->target[0] &&
           waiting->target[0]->intersection == this;
}

}
