#include "benchmarks/benchmark.h"
#include "characters/actors_manager.h"
#include "engine/app.h"
#include "engine/scene.h"
#include "player/player_position.h"
#include "vehicles/car_controller.h"
#include "vehicles/vehicle_info.h"
#include "vehicles/vehicle_streamer.h"

using namespace game;

BENCHMARK("the game with sixty people and thirty driving cars, without drawing") {
    StartGame();
    ActorsManager::Instance->maxPeds = ActorsManager::Instance->pedsDensity = 60;
    App::Advance(5);

    // They go round in circles near the player
    std::vector<CarController *> cars;
    const Vec3 player = PlayerPosition::Instance->position();
    for (int i = 0; i < 30; ++i) {
        VehicleInfo *vehicle = VehicleStreamer::Instance->SpawnVehicle(
            0, player + Vec3(i % 6 * 14.0f - 35, 1, i / 6 * 14.0f + 12), 0, true, true, true);
        if (!vehicle) continue;
        vehicle->PowerEngine(true);
        cars.push_back(vehicle->carController.Get());
    }
    constexpr float Seconds = 10, Frame = 1.0f / 60;
    const double each = Median(15, [&] {
        for (float passed = 0; passed < Seconds; passed += Frame) {
            for (CarController *car : cars)
                car->Move(1, 0.2f, 0, 0);
            App::RunFrame(Frame);
        }
    });
    Report("a frame of 1/60 s", each / (Seconds / Frame), "ms");
    Report("faster than real time", Seconds * 1000 / each, "times");
    App::Close();
}
