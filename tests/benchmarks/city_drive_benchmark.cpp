/*
 * Drives one model of vehicle through the city for ten minutes of game time and measures how well
 * the driver sees and gets on. In each round `DriveAround` lets the `Driver` or its own key
 * presses move the car, then asks `SeesTheWay`, which casts rays through `Sees`. Two clocks,
 * `stands` and `now`, grow while he makes no progress or sees nothing, and the counters rise when
 * a clock passes its limit. `beginAnew` gives him a new car when he has none or has stood too
 * long.
 */
#include "benchmarks/benchmark.h"
#include "characters/singleplayer.h"
#include "content/tour/driver.h"
#include "content/tour/road.h"
#include "core/layers.h"
#include "core/vehicles.h"
#include "engine/app.h"
#include "engine/graphics.h"
#include "engine/input.h"
#include "engine/navigation.h"
#include "engine/physics.h"
#include "engine/random.h"
#include "player/player_controller.h"
#include "player/the_player.h"
#include "vehicles/car_input.h"
#include "vehicles/vehicle_info.h"
#include "vehicles/vehicle_streamer.h"

#include <algorithm>
#include <cmath>

using namespace content;
using namespace game;

namespace {

/// Whether the picture shows a free place that way, up to 13 m before the bumper; close to whatever stands there the
/// car's own nose.
bool Sees(const VehicleInfo &car, Vec3 way) {
    constexpr float Close = 7, Edge = 0.02f; // metres, share of the picture
    // The same layers serve twice: they end the free stretch before the car, and they block the
    // line from the camera.
    const LayerMask hides = Bits(layer::Default, layer::Buildings, layer::CityDetail, layer::Terrain, layer::Hedge,
        layer::StreetProps, layer::VehicleCollider);
    const float half = car.carObstacle->size.z / 2;
    const Vec3 bumper = car.Position() + way * half;
    // One more than the 13 m looked at, because the loop below stops short of `free`.
    float free = 14;
    // All hits are needed, since the ray starts inside the car and meets its own parts, which are
    // skipped. With half a length of 2.2 m, a wall at 8.5 m leaves 8.5 - 2.2 - 0.3 = 6 m: places
    // at 2, 3, 4 and 5 m are tried, and the nose too, as 6 < 7.
    for (const Hit &hit : Physics::RayAll(car.Position() + Up, way, half + free, hides))
        if (!hit.Object().IsBelow(car.Object())) free = std::min(free, hit.distance - half - 0.3f);
    std::vector<Vec3> places;
    if (free < Close) places.push_back(bumper - way + Up * (car.cameraFocus->LocalPosition().y + 0.4f));
    for (float far = 2; far < free; ++far)
        places.push_back(bumper + way * far + Up * 0.6f);
    const Camera &view = *PlayerController::Instance->GetCurrentPlayerCamera();
    const Vec3 aside = car.Object().RightAxis() * 0.7f; // a thin post hides nothing
    // A place counts if it lies before the camera, at least a fiftieth of the picture from the
    // edges, and nothing stands between. At x = 0.99 just 0.01 is left, too little.
    const auto shows = [&](Vec3 place) {
        const Vec3 at = view.ToViewport(place);
        return at.z > 0 && std::min({at.x, at.y, 1 - at.x, 1 - at.y}) > Edge &&
               !Physics::Line(view.Position(), place, hides);
    };
    // One visible place is enough, in the middle or 0.7 m to either side.
    return std::any_of(places.begin(), places.end(),
        [&](Vec3 place) { return shows(place) || shows(place + aside) || shows(place - aside); });
}

// The direction is flattened so that a pitching car does not aim the rays at ground or sky. While
// he brakes, or rolls back faster than 1 m/s, a view to the rear will do as well.
bool SeesTheWay(const VehicleInfo &car) {
    const Vec3 ahead = Normalized(Flat(car.ForwardAxis()));
    const bool backs =
        PlayerController::Instance->car_Input->Brake() || glm::dot(car.Get<Body>()->Velocity(), ahead) < -1;
    return Sees(car, ahead) || (backs && Sees(car, -ahead));
}

/// With the keys of a desk alone, as beginners do: too fast, they look late, and now and then run into whatever stands
/// there. Says where the way was hidden for long or nobody got on.
void DriveAround(int model) {
    StartGame();
    // Without --seed this is 1, so a plain run is repeatable too.
    Random::Shared() = Random(static_cast<std::uint64_t>(Seed() + 1));
    Tour tour("");
    constexpr float Minutes = 10, Stuck = 5, ForGood = 25, Blind = 2.5f, Pause = 15, Long = 1; // the others seconds
    Driver driver(tour);
    driver.fastest = 25;
    driver.late = 0.35f;
    Ref<VehicleInfo> car;
    float passed = 0, lost = 0, longest = 0, now = 0, metres = 0;
    Vec3 here = Zero; // where he got on last
    float stands = 0; // seconds since then
    int hidden = 0, stuck = 0, forGood = 0;
    // Tells the place of the last progress, not where the car is now.
    const auto tell = [&](const char *what) {
        fmt::print("        {} at {:.0f}, {:.0f} after {:.0f} s\n", what, here.x, here.z, passed);
    };
    // Keys are let go before he leaves the car. He may also have died, so the wait lasts until he
    // is alive, on foot and in the city. `here` is taken after the second of settling, so that a
    // car still dropping into place does not count as driving.
    const auto beginAnew = [&] { // in the next street
        driver.LetGo();
        if (player::Rides()) PlayerController::Instance->RemoveFromVehicle(true);
        tour.WaitUntil("the next vehicle", 60, [] { return player::Lives() && !player::Rides() && InCity(); });
        const Stretch street = StretchNear(player::Place());
        car = VehicleStreamer::Instance->SpawnVehicle(model, street.At(0, 2.5f), street.Heading(), false, true, false);
        PlayerController::Instance->PutPlayerInVehicle(&car->Object(), 0);
        tour.Wait(1);
        here = car->Position();
        stands = now = 0;
    };
    // Time spent in `beginAnew` is not part of `passed`, so the shares refer to driving alone.
    for (; passed < Minutes * 60; passed += Tour::frame) {
        // Has to come before `beginAnew`, which resets `stands` and moves `here`.
        if (stands >= ForGood) ++forGood, tell("for good");
        if (!player::Rides() || stands >= ForGood) beginAnew();
        Singleplayer::Instance->ClearWantedLevel(false, false); // nobody shoots at him
        // An empty tank would look like being stuck.
        car->fuel = 100;
        const Vec3 before = car->Position();
        // The last 2.5 s of every 15 go full ahead without the `Driver`, steering left and right
        // in turn: left from 12.5 to 15 s, right from 27.5 to 30 s.
        if (std::fmod(passed, Pause) > Pause - Blind) {
            Input::KeyDown("W");
            Input::KeyDown(std::fmod(passed, 2 * Pause) < Pause ? "A" : "D");
            tour.Wait(Tour::frame);
        } else {
            driver.GoOn();
        }
        // He lost the car in this frame, so there is nothing to measure; the next round starts
        // anew.
        if (!player::Rides()) continue;
        // The old value is kept to notice the one frame in which the limit is passed. Standing for
        // 25 s thus counts once as stuck and once as for good. Circling within 4 m of `here` is
        // standing too.
        const float stood = std::exchange(stands, stands + Tour::frame);
        if (Distance(here, car->Position()) > 4) here = car->Position(), stands = 0;
        metres += Distance(before, car->Position());
        // Works like `stands`, but one clear frame resets it. Three hidden seconds add 3 s to
        // `lost` and 1 to `hidden`.
        const float blind = std::exchange(now, SeesTheWay(*car) ? 0 : now + Tour::frame);
        if (now > 0) lost += Tour::frame;
        longest = std::max(longest, now);
        if (blind < Long && now >= Long) ++hidden, tell("hidden");
        if (stood < Stuck && stands >= Stuck) ++stuck, tell("stuck");
    }
    driver.LetGo();
    Report("driven", metres / 1000, "km");
    Report("the way is hidden", lost / passed * 100, "% of the time");
    Report("for longer than a second", hidden, "times");
    Report("at most", longest, "s");
    Report("he gets nowhere for five seconds", stuck, "times");
    Report("and not at all", forGood, "times");
    // The next benchmark opens the program again in this same process.
    App::Close();
}

}

// These drive within the process that was started, not through `ReportGames`, so --games and
// --jobs change nothing here.
BENCHMARK("through the city: a family car") { DriveAround(vehicle::Saloon); }
BENCHMARK("through the city: a police car") { DriveAround(vehicle::PoliceSaloon); }
BENCHMARK("through the city: a sports car") { DriveAround(vehicle::MidEngined); }
BENCHMARK("through the city: a saloon") { DriveAround(vehicle::MuscleCar); }
BENCHMARK("through the city: an ambulance") { DriveAround(vehicle::Ambulance); }
BENCHMARK("through the city: a fire engine") { DriveAround(vehicle::FireEngine); }
BENCHMARK("through the city: a motorcycle") { DriveAround(vehicle::Motorcycle); }
