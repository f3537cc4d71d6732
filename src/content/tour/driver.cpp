#include "content/tour/driver.h"

#include "content/city/city.h"
#include "core/world_numbers.h"
#include "engine/input.h"
#include "engine/physics.h"
#include "engine/random.h"
#include "player/player_controller.h"
#include "player/the_player.h"
#include "vehicles/vehicle_info.h"
#include "vehicles/vehicle_streamer.h"

#include <algorithm>
#include <limits>

namespace content {

using namespace game;

namespace {

constexpr float Lost = 6; // seconds without getting on: then he looks for the street anew

const VehicleInfo &Car() { return *player::Car(); }
Vec3 Velocity() { return Car().Get<Body>()->Velocity(); }

const city::Checkpoint &At(int checkpoint) {
    return city::TheCity().checkpoints.at(static_cast<std::size_t>(checkpoint));
}

Vec3 NearestOn(const city::RoadSegment &road, Vec3 place) {
    const Vec3 along = Normalized(road.ends[1] - road.ends[0]);
    const float length = Distance(road.ends[0], road.ends[1]);
    return road.ends[0] + along * Clamp(glm::dot(place - road.ends[0], along), 0, length);
}

/// How far to the right it lies of where the car looks, in degrees.
float Aside(Vec3 place) {
    return DeltaAngle(YawOf(Car().Rotation()), YawOf(LookRotation(Flat(place - Car().Position()))));
}

}

bool Driver::GetIn(Errand &walker, float mostMetres) {
    const PlayerController &player = *PlayerController::Instance;
    constexpr float Hidden = 60; // metres more: rather one that he sees than one in a yard
    std::vector<std::pair<float, Ref<VehicleInfo>>> cars;
    for (const auto &entry : VehicleStreamer::Instance->spawnedVehicles) {
        VehicleInfo *car = entry->vehicleInfo.Get();
        if (!car || !car->IsActiveAndEnabled() || car->IsLocked() || car->helicopter() || car->GetSpeed() >= 4 ||
            car->vehicleType == VehicleType::CivMoto || car->IsPoliceVehicle() != player::IsCop())
            continue;
        const float far = Distance(car->Position(), player::Place());
        if (far >= mostMetres) continue;
        const bool seen = !Physics::Line(
            player::Place() + Up * 0.7f, car->Position() + Up * 1.2f, Bits(layer::Default, layer::Buildings));
        cars.emplace_back(far + (seen ? 0 : Hidden), *car);
    }
    std::sort(cars.begin(), cars.end(), [](const auto &a, const auto &b) { return a.first < b.first; });
    for (const auto &[far, one] : cars) {
        const Ref<VehicleInfo> car = one;
        const auto door = [&] { return car->seats.front()->Position() - car->Object().RightAxis() * 1.5f; };
        const auto offered = [&] { return !car || player.candidateVehicle == &car->Object(); };
        walker.spared = offered;
        try {
            walker.WalkTo(door(), 0.5f, 20);
        } catch (const Killed &) {
            throw;
        } catch (const std::runtime_error &) { // it has driven away, or stands where nobody gets to
        }
        walker.spared = nullptr;
        if (!car || !offered()) continue;
        walker.LetGo();
        tour.Tap("Enter vehicle");
        tour.Wait(0.5f);
        if (player::Rides()) return true;
    }
    return false;
}

/// The first checkpoint ahead.
int Driver::NearestWay() {
    int nearest = -1;
    float least = std::numeric_limits<float>::infinity();
    for (const city::RoadSegment &road : city::TheCity().roads) {
        const float far = Distance(Car().Position(), NearestOn(road, Car().Position()));
        const float turn = std::abs(DeltaAngle(road.yaw, YawOf(Car().Rotation())));
        if (far + turn * 0.1f >= least) continue;
        least = far + turn * 0.1f;
        nearest = road.checkpoint;
    }
    return nearest;
}

Vec3 Driver::HeadFor(Vec3 place) {
    const city::City &city = city::TheCity();
    constexpr float OtherLane = 8, Unreached = std::numeric_limits<float>::infinity(); // metres
    const auto passes = [&](const city::RoadSegment &road) { return NearestOn(road, place); };
    const auto far = [&](const city::RoadSegment &road) { return Distance(Flat(passes(road)), Flat(place)); };
    const city::RoadSegment &nearest = *std::min_element(
        city.roads.begin(), city.roads.end(), [&](const auto &a, const auto &b) { return far(a) < far(b); });
    togo.assign(city.checkpoints.size(), Unreached);
    for (const city::RoadSegment &road : city.roads)
        if (Distance(passes(road), passes(nearest)) < OtherLane) togo[static_cast<std::size_t>(road.checkpoint)] = 0;
    for (bool shorter = true; std::exchange(shorter, false);)
        for (std::size_t from = 0; from < togo.size(); ++from) {
            const city::Checkpoint &here = city.checkpoints[from];
            for (const int way : {here.forward, here.left, here.right}) {
                if (way < 0) continue;
                const float length = togo[static_cast<std::size_t>(way)] + Distance(here.position, At(way).position);
                if (length >= togo[from]) continue;
                togo[from] = length;
                shorter = true;
            }
        }
    return passes(nearest);
}

int Driver::WayFrom(int checkpoint) const {
    constexpr int AcrossJunction = 6;
    float best = -std::numeric_limits<float>::infinity();
    int chosen = checkpoint;
    for (const int way : {At(checkpoint).forward, At(checkpoint).left, At(checkpoint).right}) {
        if (way < 0) continue;
        int end = way; // of the street into which it leads
        for (int steps = 0; steps < AcrossJunction && At(end).forward >= 0; ++steps)
            end = At(end).forward;
        const float liked = !togo.empty() ? -togo[static_cast<std::size_t>(way)]
                            : wish        ? wish(At(end).position)
                                          : Random::Shared().Real(0, 1);
        if (liked <= best) continue;
        best = liked;
        chosen = way;
    }
    return chosen;
}

float Driver::FreeWay(float aside, float length) const {
    constexpr float Height = 0.7f;
    const Vec3 way = AngleAxis(YawOf(Car().Rotation()) + aside, Up) * Forward;
    const LayerMask solid = Bits(layer::Default, layer::Buildings, layer::StreetProps, layer::CityDetail,
        layer::VehicleCollider, layer::Vehicle, layer::Character);
    float free = length;
    for (const float side : {-1.0f, -0.5f, 0.0f, 0.5f, 1.0f}) { // lamp posts are thin
        const Vec3 from = Car().Position() + Up * Height + Car().Object().RightAxis() * side;
        for (const Hit &hit : Physics::RayAll(from, way, length, solid))
            if (&hit.Object() != &Car().Object() && !hit.Object().IsBelow(Car().Object()))
                free = std::min(free, hit.distance);
    }
    return free;
}

/// Where there is most room.
float Driver::OpenSide() const {
    constexpr float Far = 25; // metres
    float best = 0, room = 0;
    for (const float aside : {0.0f, -30.0f, 30.0f, -60.0f, 60.0f, -90.0f, 90.0f})
        if (const float free = FreeWay(aside, Far); free > room + 1) room = free, best = aside;
    return best;
}

Driver::Keys Driver::Decide() {
    constexpr float Reached = 7, Standing = 1.2f, Backs = 1.6f; // metres, seconds, seconds
    constexpr float InBends = 8, Brakes = 5;                    // metres a second, and for each second
    if (next < 0) next = NearestWay(), then = WayFrom(next);
    float far = Distance(Flat(At(next).position), Flat(Car().Position()));
    if (far < Reached) {
        next = std::exchange(then, WayFrom(then));
        far = Distance(Flat(At(next).position), Flat(Car().Position()));
    }

    const float speed = Length(Velocity()), wanted = stood > Lost ? OpenSide() : Aside(At(next).position);
    if (backing > 0) {
        backing -= Tour::frame;
        return {.brake = true, .steer = wanted > 0 ? -1.0f : 1.0f};
    }
    standing = speed < 0.8f ? standing + Tour::frame : 0;
    if (standing > Standing) {
        standing = 0;
        backing = std::min(Backs + stood * 0.2f, 4.0f); // farther when it did not help
    }

    const float sees = Clamp(speed * 1.5f, 9, 40);
    float way = wanted, least = std::numeric_limits<float>::infinity(), free = 0;
    for (const float turn : {0.0f, -9.0f, 9.0f, -20.0f, 20.0f, -35.0f, 35.0f, -55.0f, 55.0f}) {
        const float aside = Clamp(wanted, -60, 60) + turn, length = FreeWay(aside, sees);
        const float cost = std::abs(turn) + (sees - length) / sees * 90;
        if (cost >= least) continue;
        least = cost, way = aside, free = length;
    }
    const float turning = Car().Get<Body>()->AngularVelocity().y;
    const float error = way - turning * 0.3f;
    const float bend = std::abs(DeltaAngle(YawOf(LookRotation(Flat(At(next).position - Car().Position()))),
        YawOf(LookRotation(Flat(At(then).position - At(next).position)))));
    float pace = fastest;
    if (std::abs(wanted) > 25 || free < speed * 0.8f) pace = std::min(pace, InBends);
    if (bend > 25) pace = std::min(pace, std::sqrt(InBends * InBends + 2 * Brakes * far));
    return {.gas = (speed < pace), .brake = (speed > pace + 3), .steer = std::abs(error) < 3 ? 0.0f : error};
}

void Driver::GoOn() {
    if (!player::Rides()) return;
    decided.push_back(Decide());
    if (static_cast<float>(decided.size()) * Tour::frame > late) {
        Press(decided.front());
        decided.pop_front();
    }
    stood += Tour::frame;
    if (Distance(here, Car().Position()) > 4) {
        here = Car().Position();
        if (stood > Lost) next = -1;
        stood = 0;
    }
    tour.Wait(Tour::frame);
}

void Driver::Stop() {
    constexpr float Longest = 5; // seconds
    for (float braked = 0; braked < Longest && player::Rides() && Length(Velocity()) > 0.7f; braked += Tour::frame) {
        Press({.brake = true});
        tour.Wait(Tour::frame);
    }
    LetGo();
}

void Driver::Press(const Keys &keys) {
    const auto hold = [](const char *key, bool down) { down ? Input::KeyDown(key) : Input::KeyUp(key); };
    hold("W", keys.gas);
    hold("S", keys.brake);
    hold("A", keys.steer < 0);
    hold("D", keys.steer > 0);
}

void Driver::LetGo() {
    Press({});
    decided.clear();
    next = then = -1;
    stood = standing = backing = 0;
}

}
