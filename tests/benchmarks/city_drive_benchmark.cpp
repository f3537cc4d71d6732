#include "benchmarks/benchmark.h"
#include "content/tour/driver.h"
#include "content/tour/road.h"
#include "core/world_numbers.h"
#include "engine/graphics.h"
#include "engine/input.h"
#include "engine/navigation.h"
#include "engine/physics.h"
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

/// Whether the picture shows a free place that way, up to 13 m before the bumper; close to a wall the car's own nose.
bool Sees(const VehicleInfo &car, Vec3 way) {
    constexpr float Close = 6, Edge = 0.02f; // metres, share of the picture
    const LayerMask walls = Bits(layer::Default, layer::Buildings, layer::CityDetail, layer::Terrain),
                    hides = walls | Bits(layer::Hedge, layer::StreetProps, layer::VehicleCollider);
    const float half = car.carObstacle->size.z / 2;
    const Vec3 bumper = car.Position() + way * half;
    const Hit wall = Physics::Ray(car.Position() + Up, way, half + 14, walls);
    const float free = wall ? wall.distance - half - 0.3f : 14;
    std::vector<Vec3> places;
    if (free < Close) places.push_back(bumper - way + Up * (car.cameraFocus->LocalPosition().y + 0.4f));
    for (const float far : {2.0f, 5.0f, 9.0f, 13.0f})
        if (far < free) places.push_back(bumper + way * far + Up * 0.6f);
    const Camera &view = *PlayerController::Instance->GetCurrentPlayerCamera();
    return std::any_of(places.begin(), places.end(), [&](Vec3 place) {
        const Vec3 at = view.ToViewport(place);
        const bool shows = at.z > 0 && std::min({at.x, at.y, 1 - at.x, 1 - at.y}) > Edge;
        return shows && !Physics::Line(view.Position(), place, hides);
    });
}

bool SeesTheWay(const VehicleInfo &car) {
    const Vec3 ahead = Normalized(Flat(car.ForwardAxis()));
    const bool backs =
        PlayerController::Instance->car_Input->Brake() || glm::dot(car.Get<Body>()->Velocity(), ahead) < -1;
    return Sees(car, ahead) || (backs && Sees(car, -ahead));
}

}

/// With the keys of a desk alone, as beginners do: too fast, they look late, and now and then run into whatever stands
/// there.
BENCHMARK("ten minutes through the city by car") {
    StartGame();
    Tour tour("");
    constexpr int Minutes = 10;
    constexpr float Stuck = 5, ForGood = 25, Blind = 2.5f; // seconds
    float lost = 0, longest = 0, now = 0, metres = 0;
    int stuck = 0, forGood = 0;
    for (const int model : {101, 107, 113, 120, 123}) {
        const Stretch street = StretchNear(player::Place());
        VehicleInfo *car =
            VehicleStreamer::Instance->SpawnVehicle(model, street.At(0, 2.5f), street.Heading(), false, true, false);
        PlayerController::Instance->PutPlayerInVehicle(&car->Object(), 0);
        tour.Wait(1);
        Driver driver(tour);
        driver.fastest = 25;
        driver.late = 0.35f;
        Vec3 here = car->Position(); // where he got on last
        float stands = 0;            // seconds since then
        for (float passed = 0; passed < Minutes * 60 / 5 && player::Rides(); passed += Tour::frame) {
            const Vec3 before = car->Position();
            if (std::fmod(passed, 15.0f) > 15 - Blind) {
                Input::KeyDown("W");
                Input::KeyDown(passed < 60 ? "A" : "D");
                tour.Wait(Tour::frame);
            } else {
                driver.GoOn();
            }
            if (!player::Rides()) break;
            const float stood = std::exchange(stands, stands + Tour::frame);
            if (Distance(here, car->Position()) > 4) here = car->Position(), stands = 0;
            metres += Distance(before, car->Position());
            now = SeesTheWay(*car) ? 0 : now + Tour::frame;
            if (now > 0) lost += Tour::frame;
            longest = std::max(longest, now);
            stuck += stood < Stuck && stands >= Stuck;
            if (stands < ForGood) continue;
            ++forGood;
            break;
        }
        driver.LetGo();
        if (player::Rides()) PlayerController::Instance->RemoveFromVehicle(true);
    }
    Report("driven", metres / 1000, "km");
    Report("the way is hidden", lost / (Minutes * 60) * 100, "% of the time");
    Report("for so long at most", longest, "s");
    Report("stuck", stuck, "times");
    Report("for good", forGood, "times");
}
