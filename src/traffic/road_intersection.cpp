/*
 * Decides whether a driver may cross a junction, and books the crossing for him. Under traffic
 * lights only the first checkpoint of his way counts; otherwise that way and the checkpoints it
 * closes form one set, which IsFree tests and HoldIntersection claims for a short time. A driver
 * who has to stand can be entered as the waiting one, and IsFree then turns away others whose set
 * overlaps his.
 */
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
    // path[0] must be set. IsFree and IsSomebodysTurn see to it; whoever calls HoldIntersection
    // has to bring such a path.
    const RoadIntersection *junction = path[0]->intersection.Get();
    const bool inTheMiddle = driver.lastTarget && driver.lastTarget->intersection == junction;
    const RoadCheckpoint &from = inTheMiddle ? *driver.lastTarget : *path[0];
    const RoadCheckpoint *next = inTheMiddle ? path[0].Get() : path[1].Get();
    const bool turns = next && next->intersection == junction && !next->closes.empty();
    return turns ? next->closes : from.closes;
}

/// All that the driver reserves: his way across the junction and what it closes.
std::vector<RoadCheckpoint *> ReservedBy(const RoadAhead &path, const CarAITrafficDriving &driver) {
    std::vector<RoadCheckpoint *> reserved;
    for (std::size_t i = 0; i < Crossed && path[i] && !LeavesJunction(path, i); ++i)
        reserved.push_back(path[i].Get());
    for (const Ref<RoadCheckpoint> &closed : ClosedBy(path, driver))
        reserved.push_back(closed.Get());
    return reserved;
}

bool Meets(const std::vector<RoadCheckpoint *> &one, const std::vector<RoadCheckpoint *> &other) {
    return std::any_of(one.begin(), one.end(),
        [&](const RoadCheckpoint *place) { return std::find(other.begin(), other.end(), place) != other.end(); });
}

/// Somebody else goes there, and not side by side with the driver.
bool IsTaken(RoadCheckpoint &checkpoint, const CarAITrafficDriving &driver) {
    const CarAITrafficDriving *holder = checkpoint.VehicleCrossing();
    if (!holder || holder == &driver) return false;
    // Two cars that left the same checkpoint do not block each other, nor do two whose headings
    // differ by less than SameHeading: 4 degrees apart passes, 90 does not.
    const bool sameWay = driver.lastTarget && holder->lastTarget == driver.lastTarget;
    return !sameWay && Angle(holder->ForwardAxis(), driver.ForwardAxis()) >= SameHeading;
}

}

bool RoadIntersection::IsFree(const RoadAhead &path, const CarAITrafficDriving &driver) const {
    if (!path[0]) return true;
    if (priorityType == PriorityType::TrafficLights)
        return path[0]->trafficLightId == -1 || path[0]->trafficColor == TrafficColor::Green;

    const std::vector<RoadCheckpoint *> way = ReservedBy(path, driver);
    // Whoever has already claimed his first checkpoint need not give way to the waiting one, or he
    // could be stopped halfway across.
    const bool mayGoAlready = path[0]->VehicleCrossing() == &driver;
    if (!mayGoAlready && IsSomebodysTurn(driver) && Meets(way, ReservedBy(waiting->target, *waiting))) return false;
    return std::none_of(way.begin(), way.end(), [&](RoadCheckpoint *one) { return IsTaken(*one, driver); });
}

void RoadIntersection::HoldIntersection(const RoadAhead &path, CarAITrafficDriving &driver) {
    if (priorityType != PriorityType::FirstArrived) return;
    if (waiting == &driver) waiting = nullptr;
    for (RoadCheckpoint *checkpoint : ReservedBy(path, driver)) {
        const CarAITrafficDriving *holder = checkpoint->VehicleCrossing();
        // A place that another car holds is left to him, as IsFree also lets cars through side by
        // side. The driver's own claims begin anew with each call.
        if (!holder || holder == &driver) checkpoint->HoldCheckpoint(driver, HeldFor);
    }
}

void RoadIntersection::WaitForTurn(CarAITrafficDriving &driver) {
    if (priorityType != PriorityType::FirstArrived) return;
    // With the waiting one standing for 3 seconds and this driver for 5, the driver takes over;
    // when both stand equally long the earlier entry stays.
    if (!IsSomebodysTurn(driver) || waiting->StandsFor() < driver.StandsFor()) waiting = driver;
}

bool RoadIntersection::IsSomebodysTurn(const CarAITrafficDriving &driver) const {
    // An entry lapses by itself once that car is disabled or its next checkpoint belongs to
    // another junction, so an old one holds nobody up.
    return waiting && waiting != &driver && waiting->IsActiveAndEnabled() && waiting->target[0] &&
           waiting->target[0]->intersection == this;
}

}
