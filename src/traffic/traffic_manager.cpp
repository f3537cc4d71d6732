/*
 * Puts traffic cars on the roads around the player, keeps count of them and finds routes through
 * the graph of checkpoints. OnStep drives the spawning: ClearStranded may call a car back,
 * FindSpawnPoint chooses a place, VehicleStreamer supplies the vehicle and Count enters it.
 * Release is the counterpart that takes a vehicle out of the list and lowers the counters. Routes
 * are worked out separately by a coroutine that spreads its work over several steps and leaves the
 * result in the car's trafficPath.
 */
#include "traffic/traffic_manager.h"

#include "core/game_controller.h"
#include "core/layers.h"
#include "core/tags.h"
#include "engine/physics.h"
#include "engine/random.h"
#include "engine/time.h"
#include "player/character_info.h"
#include "player/player_position.h"
#include "traffic/car_ai.h"
#include "traffic/car_ai_police_chase.h"
#include "traffic/road_checkpoint.h"
#include "traffic/road_intersection.h"
#include "vehicles/vehicle_info.h"
#include "vehicles/vehicle_streamer.h"

#include <algorithm>
#include <limits>

namespace game {

namespace {

constexpr float SpawnPause = 1;                    // seconds, half as long while few cars are about
constexpr std::size_t MostRoads = 30;              // looked at in one search
constexpr int Samples = 10;                        // points along a road
constexpr float RoadRests = 3;                     // seconds after a car appeared on it
constexpr float RingStart = 0.5f, RingEnd = 0.75f; // of the squared distance in which vehicles are shown
constexpr float ClearOfCrossing = 100;             // squared metres
// Squared like the one above: 50 metres against 10.
constexpr float ClearOfLights = 2500;              // the same, for those who queue
constexpr float RoadLift = 0.3f;                   // metres, of the roads' ends above the ground
constexpr float ViewStep = 30;                     // degrees off the player's view: up to one to four of them
constexpr float FreeRoad = 50;                     // metres ahead and behind
constexpr Vec3 RoomForCar{1.6f, 0.4f, 12};         // metres to each side
constexpr int AnyRoadCar = -1;

Random &Dice() { return Random::Shared(); }

}

Vec3 RoadInfo::End(int end) const {
    const auto i = static_cast<std::size_t>(end);
    return {x.at(i), y.at(i), z.at(i)};
}

void TrafficManager::OnCreated() {
    if (Instance && Instance != this) {
        Object().Destroy();
        return;
    }
    Instance = *this;
}

void TrafficManager::OnStart() {
    playerPosition = PlayerPosition::Instance;
    layers1 = Bits(layer::Terrain, layer::VehicleCollider);
    layers2 = Bits(layer::VehicleCollider);
    if (Online()) SetEnabled(false);
}

// Cars appear

void TrafficManager::OnStep() {
    if (!requestCars || !playerPosition) return;
    spawnTimer += Time::Step;
    if (spawnTimer <= SpawnPause) return;
    // The timer starts half full while few cars are about: with maxVehicles 20 and 9 cars active,
    // the next try comes after half a second instead of a whole one.
    spawnTimer = activeVehicles < maxVehicles / 2 ? SpawnPause / 2 : 0;
    // Has to come before the limit is tested, as full streets are just where room must be made.
    ClearStranded();
    if (activeVehicles >= maxVehicles) return;
    const std::optional<SpawnCandidate> place = FindSpawnPoint(false);
    if (!place) return;

    const int most = MostPoliceCars(), always = std::min(minPoliceCars, most); // none while a cop has a mission
    const auto spawn = [&place](int kind) {
        return VehicleStreamer::Instance->SpawnVehicle(
            kind, place->position, place->road->direction, false, true, true);
    };
    // Below the minimum a police car is asked for first. Since `always` never exceeds `most`, a
    // limit of 0 also switches off the minimum.
    VehicleInfo *vehicle = activePoliceVehicles < always ? spawn(static_cast<int>(VehicleType::PoliceCar)) : nullptr;
    if (!vehicle) // the street does not wait for a free patrol
        vehicle = spawn(activePoliceVehicles < most ? AnyRoadCar : static_cast<int>(VehicleType::CivilianCar));
    if (!vehicle) return;
    vehicle->SetRandomColor();
    vehicle->carAI->MakeTrafficCar(place->road->frontCp.Get());
    // With AnyRoadCar the kind is known only now, so the vehicle's own type decides how it is
    // counted.
    Count(*vehicle, vehicle->vehicleType == VehicleType::PoliceCar);
}

/// Where many stand for long, in a jam or deserted, the streets beyond would die out: the farthest that nobody sees
/// makes room. So does a driver who is wedged in: by then he has long left the lanes and tried every way out.
void TrafficManager::ClearStranded() {
    constexpr float Elsewhere = 5, StandsLong = 60; // metres, seconds
    constexpr float Cover = 64;                     // squared metres: the player may stand behind it
    // With maxVehicles 20 this is 2, so the third stranded car is the first that makes one go.
    const int most = maxVehicles / 7;
    int stranded = 0;
    float farthest = Cover;
    VehicleInfo *unseen = nullptr;
    for (Counted &one : counted) {
        if (!one.vehicle) continue;
        const VehicleInfo &vehicle = *one.vehicle;
        // The place is moved only when the car has got more than 5 metres away from it, so one
        // that rocks to and fro within that distance still counts as standing.
        if (Distance(one.place, vehicle.Position()) > Elsewhere) {
            one.place = vehicle.Position();
            one.since = Time::Now();
        }
        const CarAIPoliceChase *police = vehicle.carAI->aiPoliceChase.Get();
        // Police with a duty or with cops still listed may stand as long as they like and do not
        // count as stranded.
        if (Time::Now() - one.since < StandsLong || vehicle.carAI->CopOnDuty() || (police && !police->cops.empty()))
            continue;
        ++stranded;
        const float distance = SquaredDistance(vehicle.Position(), playerPosition->position());
        if (vehicle.drivenByPlayer || vehicle.visibleToCamera || distance < Cover) continue;
        // A car whose AI is still enabled goes at once, however few are stranded. The others only
        // compete for being the farthest, and one of them goes after the loop if there are too
        // many.
        if (vehicle.carAI->IsEnabled()) return VehicleStreamer::Instance->CallBack(vehicle);
        if (distance < farthest) continue;
        farthest = distance;
        unseen = one.vehicle.Get();
    }
    if (stranded > most && unseen) VehicleStreamer::Instance->CallBack(*unseen);
}

int TrafficManager::MostPoliceCars() const {
    // The strictest limit wins: with maxPoliceCars 3 and limits of 2 and 0 the result is 0. Limits
    // whose component is gone no longer count.
    int most = maxPoliceCars;
    for (const PoliceLimit &limit : policeLimits)
        if (limit.by) most = std::min(most, limit.most);
    return most;
}

void TrafficManager::LimitPoliceCars(const Component &by, int most) {
    // Each component has one limit at most, so a new one replaces its old one instead of adding to
    // it.
    LiftPoliceLimit(by);
    policeLimits.push_back({by, most});
}

void TrafficManager::LiftPoliceLimit(const Component &by) {
    std::erase_if(policeLimits, [&](const PoliceLimit &limit) { return !limit.by || limit.by == &by; });
}

void TrafficManager::Count(VehicleInfo &vehicle, bool police) {
    // Taken out first if it is still listed, so that no vehicle is counted twice.
    Release(vehicle);
    counted.push_back({vehicle, police, vehicle.Position(), Time::Now()});
    ++activeVehicles;
    activePoliceVehicles += police;
}

void TrafficManager::Release(VehicleInfo &vehicle) {
    const auto found =
        std::find_if(counted.begin(), counted.end(), [&](const Counted &one) { return one.vehicle == &vehicle; });
    // A vehicle that is not listed changes nothing, so releasing it a second time does not lower
    // the counters again.
    if (found == counted.end()) return;
    activeVehicles = std::max(0, activeVehicles - 1);
    // Goes by what was entered in Count, not by the vehicle's type, so both counters fall as they
    // rose.
    if (found->police) activePoliceVehicles = std::max(0, activePoliceVehicles - 1);
    counted.erase(found);
    vehicle.trafficVehicle = false;
}

/// Roads of which one end lies within reach.
std::vector<RoadInfo *> TrafficManager::NearRoads(float range) {
    std::vector<RoadInfo *> near;
    // Every other search looks only at roads with an even index. As a search ends at MostRoads,
    // the wider stride lets it get to roads farther down the list.
    scanStride = scanStride == 1 ? 2 : 1;
    // One end is drawn for the whole search; a road that is near only with its other end has to
    // wait for a later one.
    const int end = Dice().Below(2);
    const Vec3 player = Flat(playerPosition->position());
    for (std::size_t i = 0; i < roads.size() && near.size() < MostRoads; i += static_cast<std::size_t>(scanStride))
        if (SquaredDistance(Flat(roads[i].End(end)), player) < range) near.push_back(&roads[i]);
    return near;
}

/// The first point of a road that lies in the ring where cars appear, clear of the crossings.
std::optional<SpawnCandidate> TrafficManager::CandidateOn(RoadInfo &road, float range) const {
    // spawnCool is a moment on the game clock, not a countdown.
    if (Time::Now() - road.spawnCool < RoadRests) return {};
    const auto blocked = [](const RoadIntersection *junction, Vec3 point) {
        if (!junction) return false;
        const float clear = junction->priorityType == PriorityType::TrafficLights ? ClearOfLights : ClearOfCrossing;
        return SquaredDistance(point, junction->Position()) <= clear;
    };
    // Runs from 10 to 90 percent of the road, so the ends themselves are never used. Only the two
    // outermost points are checked against the junction at their end.
    for (int sample = 1; sample < Samples; ++sample) {
        const Vec3 point = Lerp(road.End(0), road.End(1), static_cast<float>(sample) / Samples);
        if (sample == 1 && blocked(road.intersections[0].Get(), point)) continue;
        if (sample == Samples - 1 && blocked(road.intersections[1].Get(), point)) continue;
        const float distance = SquaredDistance(playerPosition->position(), point);
        // Both sides are squared: with a range of 40000 the distance has to lie between 20000 and
        // 30000, which is about 141 to 173 metres.
        if (distance > RingStart * range && distance < RingEnd * range)
            return SpawnCandidate{point - Up * RoadLift, &road};
    }
    return {};
}

bool TrafficManager::IsRoomAt(const SpawnCandidate &candidate) const {
    // Reaches from 10 metres above the place to 10 below. What it meets first must carry the
    // road's tag, or there is no road to stand on.
    const Hit ground = Physics::Ray(candidate.position + Up * 10.0f, -Up, 20, layers1);
    if (!ground || ground.Object().Tag() != tag::Road) return false;
    // Raised by half a metre, then both directions along the road are searched for vehicles, so
    // the new car neither appears in front of one nor right behind it.
    const Vec3 from = candidate.position + Up * 0.5f;
    for (int end = 0; end < 2; ++end)
        if (Physics::Ray(from, Normalized(candidate.road->End(end) - from), FreeRoad, layers2)) return false;
    // Nor does anybody stand beside the middle of the lane
    return Physics::InBox(from, RoomForCar, FromAngles(0, candidate.road->direction, 0), layers2).empty();
}

/// Of the first two places that will do, the one that is more nearly ahead of the player.
std::optional<SpawnCandidate> TrafficManager::FindSpawnPoint(bool anyDirection) {
    if (roads.empty() || !playerPosition) return {};
    // A squared distance, as NearRoads and CandidateOn compare it with squared ones.
    const float range = VehicleStreamer::Instance->streamDistance;
    std::vector<SpawnCandidate> candidates;
    for (RoadInfo *road : NearRoads(range))
        if (const auto candidate = CandidateOn(*road, range)) candidates.push_back(*candidate);

    std::optional<SpawnCandidate> held;
    float heldAngle = 0;
    while (!candidates.empty()) {
        // Each candidate is drawn once and taken out, so the loop ends even when none will do.
        const auto drawn = candidates.begin() + Dice().Below(static_cast<int>(candidates.size()));
        const SpawnCandidate candidate = *drawn;
        candidates.erase(drawn);
        // Drawn anew for each candidate: 30, 60, 90 or 120 degrees. A place 100 degrees off passes
        // only with the widest, so cars appear mostly ahead but now and then to the side.
        const float view = ViewStep * static_cast<float>(1 + Dice().Below(4));
        const float angle =
            Angle(Flat(candidate.position - playerPosition->position()), Flat(playerPosition->forward()));
        // The angle is tested first because it costs little; the rays and the box are needed only
        // for places that pass it.
        if ((!anyDirection && angle > view) || !IsRoomAt(candidate)) continue;
        if (!held) {
            held = candidate;
            heldAngle = angle;
            continue;
        }
        if (angle < heldAngle) held = candidate;
        held->road->spawnCool = Time::Now();
        return held;
    }
    // Reached with one fitting place or with none; callers have to expect an empty result.
    return held;
}

// Police on request

VehicleInfo *TrafficManager::RequestOnDuty(int kind, CharacterInfo *target) {
    // These may also come from behind the player, as any direction will do. Without a target no
    // place is looked for and the request yields null.
    const std::optional<SpawnCandidate> place = target ? FindSpawnPoint(true) : std::nullopt;
    VehicleInfo *vehicle = place ? VehicleStreamer::Instance->SpawnVehicle(
                                       kind, place->position, place->road->direction, false, false, true)
                                 : nullptr;
    if (!vehicle) return nullptr;
    // Takes up room among all active vehicles but is not entered as police, so the limits for
    // patrols remain untouched by it.
    Count(*vehicle, false);
    vehicle->trafficVehicle = false;
    vehicle->carAI->SetEnabled(true);
    vehicle->carAI->MakeCopOnDuty(&target->Object());
    return vehicle;
}

VehicleInfo *TrafficManager::RequestSwatCar(CharacterInfo *target) {
    return RequestOnDuty(static_cast<int>(VehicleType::SwatCar), target);
}

VehicleInfo *TrafficManager::RequestFBICar(CharacterInfo *target) {
    return RequestOnDuty(static_cast<int>(VehicleType::FBICar), target);
}

// The map

RoadIntersection *TrafficManager::FindNearestRoadIntersection(Vec3 point) const {
    const auto nearer = [&](const Ref<RoadIntersection> &a, const Ref<RoadIntersection> &b) {
        return SquaredDistance(a->Position(), point) < SquaredDistance(b->Position(), point);
    };
    const auto nearest = std::min_element(intersections.begin(), intersections.end(), nearer);
    // With an empty list min_element returns the end, which must not be dereferenced.
    return nearest == intersections.end() ? nullptr : nearest->Get();
}

RoadCheckpoint *TrafficManager::FindNearestRoadCheckpoint(Vec3 point) const {
    // Only the checkpoints of the nearest junction are compared; one of a neighbouring junction is
    // not considered even if it lies nearer.
    const RoadIntersection *junction = FindNearestRoadIntersection(point);
    if (!junction) return nullptr;
    const auto nearer = [&](const Ref<RoadCheckpoint> &a, const Ref<RoadCheckpoint> &b) {
        return SquaredDistance(a->Position(), point) < SquaredDistance(b->Position(), point);
    };
    const auto nearest = std::min_element(junction->checkpoints.begin(), junction->checkpoints.end(), nearer);
    return nearest == junction->checkpoints.end() ? nullptr : nearest->Get();
}

void TrafficManager::FindTrafficPath(CarAI *car, Vec3 start, Vec3 end) {
    // The route is not there yet when this returns; trafficPath is filled some steps later.
    if (car) Start(SearchPath(car, start, end));
}

// Dijkstra's algorithm over the checkpoints, with road lengths as costs. The car is held by a Ref
// of the routine's own and tested again after each pause, since it may vanish while the search
// rests.
Routine TrafficManager::SearchPath(Ref<CarAI> car, Vec3 start, Vec3 end) {
    struct RouteNode {
        Ref<RoadCheckpoint> checkpoint;
        float distance = std::numeric_limits<float>::infinity();
        int previous = -1;
        bool settled = false;
    };
    constexpr int SettledInAStep = 15;
    const float began = Time::Now();
    // Ids serve as indices, so they have to run from 0 to totalRoadCheckpoints - 1; at() throws
    // for a larger one.
    std::vector<RouteNode> nodes(static_cast<std::size_t>(totalRoadCheckpoints));
    for (const Ref<RoadIntersection> &junction : intersections)
        for (const Ref<RoadCheckpoint> &checkpoint : junction->checkpoints)
            nodes.at(static_cast<std::size_t>(checkpoint->id)).checkpoint = checkpoint;
    const RoadCheckpoint *first = FindNearestRoadCheckpoint(start);
    const Ref<RoadIntersection> goal = FindNearestRoadIntersection(end);
    if (!first || !goal) co_return;
    nodes[static_cast<std::size_t>(first->id)].distance = 0;
    co_await NextStep();

    for (int settled = 1;; ++settled) {
        int nearest = -1;
        for (std::size_t i = 0; i < nodes.size(); ++i)
            if (!nodes[i].settled && nodes[i].distance < std::numeric_limits<float>::infinity() &&
                (nearest < 0 || nodes[i].distance < nodes[static_cast<std::size_t>(nearest)].distance))
                nearest = static_cast<int>(i);
        // Whatever is left cannot be reached from the start. The search does not stop at the goal
        // but settles all that can be reached.
        if (nearest < 0) break;
        RouteNode &node = nodes[static_cast<std::size_t>(nearest)];
        node.settled = true;
        const RoadCheckpoint &from = *node.checkpoint;
        const auto relax = [&](const Ref<RoadCheckpoint> &to, float length) {
            if (!to) return;
            RouteNode &next = nodes[static_cast<std::size_t>(to->id)];
            // Only a shorter way replaces the known one: from a node at 40 metres, a lane change
            // of 5 gives 45 and displaces 60. On a tie the earlier way stays.
            if (next.distance <= node.distance + length) return;
            next.distance = node.distance + length;
            next.previous = nearest;
        };
        relax(from.forwardNeighbor, from.forwardNeighborDistance);
        relax(from.leftNeighbor, from.leftNeighborDistance);
        relax(from.rightNeighbor, from.rightNeighborDistance);
        relax(from.leftSpecialNeighbor, from.leftSpecialNeighborDistance);
        relax(from.changeLane, from.changeLaneDistance);
        // Pauses after every 15 settled nodes, so 600 checkpoints take about 40 steps instead of
        // holding up a single one.
        if (settled % SettledInAStep == 0) co_await NextStep();
        if (!car) co_return;
    }

    // Any checkpoint of the goal junction will do, so the one with the shortest way is taken. If
    // none was reached, this stays -1 and the car gets an empty route in place of its old one.
    int last = -1;
    for (const Ref<RoadCheckpoint> &checkpoint : goal->checkpoints)
        if (const RouteNode &node = nodes[static_cast<std::size_t>(checkpoint->id)];
            node.settled && (last < 0 || node.distance < nodes[static_cast<std::size_t>(last)].distance))
            last = checkpoint->id;
    std::vector<Vec3> route;
    // Follows the links back from the goal to the first checkpoint, whose previous is -1.
    // Inserting at the front turns the order round, so the route runs from start to goal.
    for (int i = last; i >= 0; i = nodes[static_cast<std::size_t>(i)].previous)
        route.insert(route.begin(), nodes[static_cast<std::size_t>(i)].checkpoint->Position());
    if (!car) co_return;
    car->trafficPath = std::move(route);
    Log::Info("Done! Search time: {}", Time::Now() - began);
}

}
