#include "benchmarks/benchmark.h"
#include "content/tour/driver.h"
#include "content/tour/road.h"
#include "core/world_numbers.h"
#include "engine/graphics.h"
#include "engine/physics.h"
#include "player/player_controller.h"
#include "player/the_player.h"
#include "vehicles/vehicle_info.h"
#include "vehicles/vehicle_streamer.h"

#include <algorithm>

using namespace content;
using namespace game;

namespace {

/// Whether one sees his own roof and the road before the bumper, as far as it is free.
bool SeesTheRoad(const VehicleInfo &car) {
    constexpr float Far = 10, Bumper = 2.5f; // metres
    const LayerMask solid = Bits(layer::Default, layer::Buildings, layer::CityDetail, layer::Terrain);
    const Vec3 roof = car.Position() + Up * car.height, ahead = car.ForwardAxis();
    const Hit wall = Physics::Ray(car.Position() + Up * 0.7f, ahead, Bumper + Far, solid);
    const Vec3 road =
        car.Position() + Up * 0.4f + ahead * std::max(Bumper, (wall ? wall.distance : Bumper + Far) - 0.5f);
    const Camera &view = *PlayerController::Instance->GetCurrentPlayerCamera();
    const bool backing = glm::dot(car.Get<Body>()->Velocity(), ahead) < -1;
    if (!backing && glm::dot(view.ForwardAxis(), ahead) < 0) return false;
    return !Physics::Line(view.Position(), roof, solid) && !Physics::Line(view.Position(), road, solid);
}

}

/// With the keys of a desk alone, as beginners do: too fast, and they look late.
BENCHMARK("ten minutes through the city by car") {
    StartGame();
    Tour tour("");
    constexpr int Minutes = 10;
    constexpr float Stuck = 5, ForGood = 25; // seconds
    float lost = 0, longest = 0, now = 0, metres = 0;
    int stuck = 0, forGood = 0;
    for (const int model : {101, 105, 110, 113, 121}) {
        const Stretch street = StretchNear(player::Place());
        VehicleInfo *car =
            VehicleStreamer::Instance->SpawnVehicle(model, street.At(0, 2.5f), street.Heading(), false, true, false);
        PlayerController::Instance->PutPlayerInVehicle(&car->Object(), 0);
        tour.Wait(1);
        Driver driver(tour);
        driver.fastest = 25;
        driver.late = 0.35f;
        for (float passed = 0; passed < Minutes * 60 / 5 && player::Rides(); passed += Tour::frame) {
            const Vec3 before = car->Position();
            const float stood = driver.stood;
            driver.GoOn();
            if (!player::Rides()) break;
            metres += Distance(before, car->Position());
            now = SeesTheRoad(*car) ? 0 : now + Tour::frame;
            if (now > 0) lost += Tour::frame;
            longest = std::max(longest, now);
            stuck += stood < Stuck && driver.stood >= Stuck;
            if (driver.stood < ForGood) continue;
            ++forGood;
            break;
        }
        driver.LetGo();
        if (player::Rides()) PlayerController::Instance->RemoveFromVehicle(true);
    }
    Report("driven", metres / 1000, "km");
    Report("the road is hidden", lost / (Minutes * 60) * 100, "% of the time");
    Report("for so long at most", longest, "s");
    Report("stuck", stuck, "times");
    Report("for good", forGood, "times");
}
