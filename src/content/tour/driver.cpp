/*
 * Drives a car through the city by pressing keys, as a player would. GoOn is one frame of it:
 * Decide chooses the keys, a queue delays them, Press holds them, and the distance covered shows
 * whether he is stuck. Decide follows the checkpoints of the streets, with the next one and the
 * one after it known in advance, swerves where swept boxes find something solid, and backs out or
 * wriggles when he stands still. HeadFor works out how far each checkpoint is from a goal, and
 * NearestWay and WayFrom go by that; without a goal, a wish or chance picks the turns. He must sit
 * in a car first, which GetIn sees to.
 */
#include "content/tour/driver.h"

#include "content/city/city.h"
#include "core/areas.h"
#include "core/layers.h"
#include "engine/input.h"
#include "engine/physics.h"
#include "engine/random.h"
#include "player/player_controller.h"
#include "player/the_player.h"
#include "vehicles/vehicle_info.h"
#include "vehicles/vehicle_streamer.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace content {

using namespace game;

namespace {

constexpr float Lost = 6, Wedged = 10; // seconds without getting on: then he looks for the street anew

// There is no check for a missing car, so whatever uses this may run only while the player rides.
const VehicleInfo &Car() { return *player::Car(); }
Vec3 Velocity() { return Car().Get<Body>()->Velocity(); }
float Long() { return Car().carObstacle->size.z; }

const city::Checkpoint &At(int checkpoint) {
    return city::TheCity().checkpoints.at(static_cast<std::size_t>(checkpoint));
}

Vec3 NearestOn(const city::RoadSegment &road, Vec3 place) {
    const Vec3 along = Normalized(road.ends[1] - road.ends[0]);
    const float length = Distance(road.ends[0], road.ends[1]);
    // The clamp keeps the point on the road: for a road 100 m long, a place 120 m along its line
    // gives the road's end.
    return road.ends[0] + along * Clamp(glm::dot(place - road.ends[0], along), 0, length);
}

/// How far to the right it lies of where the car looks, in degrees.
float Aside(Vec3 place) {
    return DeltaAngle(YawOf(Car().Rotation()), YawOf(LookRotation(Flat(place - Car().Position()))));
}

}

bool Driver::GetIn(Errand &walker, float mostMetres) {
    const PlayerController &player = *PlayerController::Instance;
    // A hidden car 50 m away counts as 110, so one in sight at 100 m is tried before it. The limit
    // of the search applies to the true distance.
    constexpr float Hidden = 60; // metres more: rather one that he sees than one in a yard
    std::vector<std::pair<float, Ref<VehicleInfo>>> cars;
    for (const auto &entry : VehicleStreamer::Instance->spawnedVehicles) {
        VehicleInfo *car = entry->vehicleInfo.Get();
        // The comparison with IsCop lets a cop take police cars alone, and a civilian anything but
        // those.
        if (!car || !car->IsActiveAndEnabled() || car->IsLocked() || car->helicopter() || car->GetSpeed() >= 4 ||
            car->vehicleType == VehicleType::CivMoto || car->IsPoliceVehicle() != player::IsCop() ||
            car->GetFuel() <= 0) // he has just left it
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
        // A metre and a half to the left of the front seat, where one gets in.
        const auto door = [&] { return car->seats.front()->Position() - car->Object().RightAxis() * 1.5f; };
        // Also true when the car is gone, so that the walk to it ends at once. That is why the car
        // itself is tested again after the walk.
        const auto offered = [&] { return !car || player.candidateVehicle == &car->Object(); };
        walker.spared = offered;
        try {
            walker.WalkTo(door(), 0.5f, 20);
        } catch (const Killed &) {
            // Being killed ends the whole search, while a walk that fails otherwise just rules out
            // this car and leads to the next.
            throw;
        } catch (const std::runtime_error &) { // it has driven away, or stands where nobody gets to
        }
        walker.spared = nullptr;
        if (!car || !offered()) continue;
        walker.LetGo();
        tour.Tap("Enter vehicle");
        tour.Wait(0.5f);
        // Tapping may have come to nothing; then the next car has its turn.
        if (player::Rides()) return true;
    }
    return false;
}

/// The first checkpoint ahead. Who heads for a place turns round for it.
int Driver::NearestWay() const {
    constexpr float Detour = 60; // metres
    const city::City &city = city::TheCity();
    const auto far = [](const city::RoadSegment &road) {
        const float turn = std::abs(DeltaAngle(road.yaw, YawOf(Car().Rotation())));
        // Each degree of turning counts as 0.1 m, so a road that runs the opposite way is treated
        // as 18 m farther off.
        return Distance(Car().Position(), NearestOn(road, Car().Position())) + turn * 0.1f;
    };
    std::vector<float> ways;
    for (const city::RoadSegment &road : city.roads)
        ways.push_back(far(road));
    const float nearest = *std::min_element(ways.begin(), ways.end());
    // With a goal, roads more than 60 m worse than the nearest are ruled out, and the others are
    // judged by the whole way: to the road, to its checkpoint and on from there. Without a goal
    // the nearest road stands.
    for (std::size_t i = 0; i < ways.size() && !togo.empty(); ++i) {
        const int checkpoint = city.roads[i].checkpoint;
        ways[i] = ways[i] > nearest + Detour ? std::numeric_limits<float>::infinity()
                                             : ways[i] + Distance(Car().Position(), At(checkpoint).position) +
                                                   togo[static_cast<std::size_t>(checkpoint)];
    }
    return city.roads[static_cast<std::size_t>(std::min_element(ways.begin(), ways.end()) - ways.begin())].checkpoint;
}

/// Where he steers for: the next checkpoint. To the first one lead small streets, round houses and yards.
Vec3 Driver::Ahead() {
    // Yards and pavements are made dear instead of forbidden, because the car may be standing on
    // one and has to get off it. Insides of buildings are left out altogether.
    constexpr AreaMask outside = AllAreas & ~AreaBit(area::BuildingInterior);
    constexpr float Replan = 0.5f, Near = 9; // seconds, metres
    if (!astray) return At(next).position;
    planned += Tour::frame;
    if (back.corners.empty() || planned > Replan) {
        planned = 0;
        AreaCosts costs = EvenCosts;
        costs[area::CivilianSpawn] = costs[area::NoCars] = 8;
        costs[area::Walkable] = 4;
        Navigation::FindPath(Car().Position(), At(next).position, back, outside, costs);
    }
    // Corners within nine metres are skipped, or he would try to turn towards a point that he is
    // already passing.
    for (const Vec3 corner : back.corners)
        if (Distance(Flat(corner), Flat(Car().Position())) > Near) return corner;
    return At(next).position;
}

Vec3 Driver::HeadFor(Vec3 place) {
    const city::City &city = city::TheCity();
    constexpr float OtherLane = 8, Unreached = std::numeric_limits<float>::infinity(); // metres
    const auto passes = [&](const city::RoadSegment &road) { return NearestOn(road, place); };
    const auto far = [&](const city::RoadSegment &road) { return Distance(Flat(passes(road)), Flat(place)); };
    const city::RoadSegment &nearest = *std::min_element(
        city.roads.begin(), city.roads.end(), [&](const auto &a, const auto &b) { return far(a) < far(b); });
    togo.assign(city.checkpoints.size(), Unreached);
    // The goal can be reached from any road that passes within 8 m of the nearest point, so the
    // opposite lane counts as arriving, too.
    for (const city::RoadSegment &road : city.roads)
        if (Distance(passes(road), passes(nearest)) < OtherLane) togo[static_cast<std::size_t>(road.checkpoint)] = 0;
    // Goes over all checkpoints until a pass shortens nothing. If the goal's checkpoint has 0, one
    // 50 m before it gets 50, and one 80 m before that 130. Those with no way to the goal stay
    // infinite.
    for (bool shorter = true; std::exchange(shorter, false);)
        for (std::size_t from = 0; from < togo.size(); ++from) {
            const city::Checkpoint &here = city.checkpoints[from];
            for (const int way : {here.forward, here.left, here.right}) {
                // A negative number means that no street leads that way.
                if (way < 0) continue;
                const float length = togo[static_cast<std::size_t>(way)] + Distance(here.position, At(way).position);
                if (length >= togo[from]) continue;
                togo[from] = length;
                shorter = true;
            }
        }
    // The point on the road, not the place itself: that is where the car can get to.
    return passes(nearest);
}

int Driver::WayFrom(int checkpoint) const {
    constexpr int AcrossJunction = 6;
    float best = -std::numeric_limits<float>::infinity();
    // The answer when no way leads on, or when none of them reaches the goal: he is sent to the
    // same checkpoint.
    int chosen = checkpoint;
    for (const int way : {At(checkpoint).forward, At(checkpoint).left, At(checkpoint).right}) {
        if (way < 0) continue;
        int end = way; // of the street into which it leads
        // A wish judges the end of the street after the turn, up to six checkpoints on, since
        // those just behind a junction lie close together.
        for (int steps = 0; steps < AcrossJunction && At(end).forward >= 0; ++steps)
            end = At(end).forward;
        // A goal goes before a wish, and a wish before chance. The shorter way is liked better,
        // hence the minus.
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
    const Quat heading = AngleAxis(YawOf(Car().Rotation()) + aside, Up);
    const Vec3 way = heading * Forward, size{Car().carObstacle->size.x / 2, 0.2f, 0.1f};
    const LayerMask solid = Bits(layer::Default, layer::Buildings, layer::StreetProps, layer::CityDetail,
        layer::VehicleCollider, layer::Vehicle, layer::Character);
    for (float passed = 0; passed < length;) {
        // Measured from the middle of the car, so the result includes half the car's length;
        // Decide adds that half to the room it asks for.
        const Vec3 from = Car().Position() + Up * Height + way * passed;
        const Hit hit = Physics::SweepBox(from, size, heading, way, length - passed, solid);
        if (!hit) break;
        passed += hit.distance;
        if (&hit.Object() != &Car().Object() && !hit.Object().IsBelow(Car().Object())) return passed;
        // What was hit belongs to the car itself: the sweep starts again 0.1 m behind it, and the
        // distance covered so far is kept.
        passed += 0.1f;
    }
    return length;
}

/// Where there is most room.
float Driver::OpenSide() const {
    constexpr float Far = 25; // metres
    float best = 0, room = 0;
    // Another side must offer over a metre more than the best so far. With 10 m ahead and 10.8 m
    // on the left he keeps straight on, so small differences don't make him waver.
    for (const float aside : {0.0f, -30.0f, 30.0f, -60.0f, 60.0f, -90.0f, 90.0f})
        if (const float free = FreeWay(aside, Far); free > room + 1) room = free, best = aside;
    return best;
}

Driver::Keys Driver::Decide() {
    constexpr float Reached = 7, Turns = 6, Tail = 1.5f;         // metres
    constexpr float Standing = 1.2f, Straight = 0.8f, Backs = 4; // seconds
    constexpr float InBends = 8, Brakes = 5;                     // metres a second, and for each second
    // A negative number means that there is no plan, either at the start or because GoOn or LetGo
    // dropped it.
    if (next < 0) {
        next = NearestWay();
        then = WayFrom(next);
        astray = true;
        back.Clear();
    }
    float far = Distance(Flat(At(next).position), Flat(Car().Position()));
    if (far < Reached) {
        // The new "then" is worked out from the old one before the exchange, so the plan moves on
        // by one checkpoint and stays two long.
        next = std::exchange(then, WayFrom(then));
        astray = false;
        far = Distance(Flat(At(next).position), Flat(Car().Position()));
    }

    const float speed = Length(Velocity());
    if (stood > Wedged) return Wriggle(speed);
    // After six seconds without getting on, the street no longer matters and he makes for the most
    // room; after ten, the line above takes over.
    const float wanted = stood > Lost ? OpenSide() : Aside(Ahead());
    if (backing > 0) { // first straight, or the nose stays caught beside a post; later only where the tail has room
        backing -= Tour::frame;
        // In reverse the wheels are turned away from where he wants to go, which brings the nose
        // round towards it.
        const float backed = Backs - backing, steer = wanted > 0 ? -1.0f : 1.0f, room = Turns + Long() / 2;
        // Backing lasts four seconds at most. After two it may end early, if the car has come to a
        // stop or there is room in front again.
        if (backed > Backs / 2 && (speed < 0.3f || FreeWay(Clamp(wanted, -60, 60), room) >= room)) backing = 0;
        // He looks behind on the side to which the tail swings: for a steer of -1 that is 210
        // degrees, behind on the left.
        const bool swings = backed > Straight && FreeWay(180 - 30 * steer, room) > Tail + Long() / 2;
        return {.brake = true, .steer = swings ? steer : 0};
    }
    standing = speed < 0.8f ? standing + Tour::frame : 0;
    if (standing > Standing) {
        // Counting starts anew, so that after backing he has time to move off before he is taken
        // for stuck again.
        standing = 0;
        backing = Backs;
    }

    // He looks a second and a half ahead: 18 m at 12 metres a second, but at least 9 m and at most
    // 40.
    const float sees = Clamp(speed * 1.5f, 9, 40);
    float way = wanted, least = std::numeric_limits<float>::infinity(), free = 0;
    for (const float turn : {0.0f, -9.0f, 9.0f, -20.0f, 20.0f, -35.0f, 35.0f, -55.0f, 55.0f}) {
        const float aside = Clamp(wanted, -60, 60) + turn, length = FreeWay(aside, sees);
        // Half of the view blocked costs 45, the same as 45 degrees of swerving, so a free way at
        // 20 degrees beats it. Small turns come first and win ties.
        const float cost = std::abs(turn) + (sees - length) / sees * 90;
        if (cost >= least) continue;
        least = cost, way = aside, free = length;
    }
    const float turning = Car().Get<Body>()->AngularVelocity().y;
    // Takes off part of the present turning, so that he straightens up before he overshoots: with
    // 10 to go and a turning of 40 the error is -2, and the wheel is let go.
    const float error = way - turning * 0.3f;
    const float bend = std::abs(DeltaAngle(YawOf(LookRotation(Flat(At(next).position - Car().Position()))),
        YawOf(LookRotation(Flat(At(then).position - At(next).position)))));
    float pace = fastest;
    if (std::abs(wanted) > 25 || free < speed * 0.8f) pace = std::min(pace, InBends);
    // The speed from which he can still brake to 8 at the checkpoint: about 16 with 20 m to go,
    // less the closer he gets.
    if (bend > 25) pace = std::min(pace, std::sqrt(InBends * InBends + 2 * Brakes * far));
    // Between the pace and three above it he neither accelerates nor brakes, or the two keys would
    // alternate.
    return {.gas = (speed < pace), .brake = (speed > pace + 3), .steer = std::abs(error) < 3 ? 0.0f : error};
}

/// Caught before and behind, he turns the car to and fro on the spot, little by little.
Driver::Keys Driver::Wriggle(float speed) {
    constexpr float Blocked = 1; // second
    // The side is chosen once and kept until GoOn sees him get away; a new choice in each frame
    // could undo the turning so far.
    if (turns == 0) turns = OpenSide() < 0 ? -1.0f : 1.0f;
    standing = speed < 0.3f ? standing + Tour::frame : 0;
    if (standing > Blocked) {
        standing = 0;
        forth = !forth;
    }
    // Two seconds out of six go straight. As wriggling starts after ten, he steers until the
    // twelfth and holds the wheel straight until the fourteenth.
    const bool straight = std::fmod(stood, 6.0f) < 2; // maybe the wheels' lock holds him
    // The wheel changes over along with the direction, so that going forward and going back turn
    // the car the same way round.
    return {.gas = forth, .brake = !forth, .steer = straight ? 0 : forth ? turns : -turns};
}

void Driver::GoOn() {
    // Returns without letting any time pass, so a loop around it has to look for itself whether he
    // still rides.
    if (!player::Rides()) return;
    decided.push_back(Decide());
    // He reacts late on purpose: with frames of 0.1 s and a delay of 0.25 the first keys are
    // pressed when the third decision is in. With no delay they are pressed in the same frame.
    if (static_cast<float>(decided.size()) * Tour::frame > late) {
        Press(decided.front());
        decided.pop_front();
    }
    stood += Tour::frame;
    // Getting on means being 4 m away from the last such place, so rocking to and fro on the spot
    // does not count.
    if (Distance(here, Car().Position()) > 4) {
        here = Car().Position();
        // He may have ended up in another street by now, so the old checkpoints are dropped and
        // Decide plans again.
        if (stood > Lost) next = -1;
        stood = turns = 0;
    }
    tour.Wait(Tour::frame);
}

void Driver::Stop() {
    constexpr float Longest = 5; // seconds
    // Ends while the car still rolls a little, since the brake key is also the one that drives it
    // backwards.
    for (float braked = 0; braked < Longest && player::Rides() && Length(Velocity()) > 0.7f; braked += Tour::frame) {
        Press({.brake = true});
        tour.Wait(Tour::frame);
    }
    LetGo();
}

void Driver::Press(const Keys &keys) {
    const auto hold = [](const char *key, bool down) { down ? Input::KeyDown(key) : Input::KeyUp(key); };
    // All four keys are set each time, so those no longer wanted are released, and an empty set
    // releases everything.
    hold("W", keys.gas);
    hold("S", keys.brake);
    hold("A", keys.steer < 0);
    hold("D", keys.steer > 0);
}

void Driver::LetGo() {
    Press({});
    // Decisions still waiting must not be pressed on the next drive. The distances to the goal are
    // kept, so he can set off again for the same place.
    decided.clear();
    next = then = -1;
    stood = standing = backing = turns = 0;
}

}
