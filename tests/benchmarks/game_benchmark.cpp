#include "benchmarks/benchmark.h"
#include "characters/actors_manager.h"
#include "characters/ai_character.h"
#include "characters/ai_character_fixed_update.h"
#include "core/world_numbers.h"
#include "engine/app.h"
#include "engine/navigation.h"
#include "engine/random.h"
#include "engine/scene.h"
#include "player/player_position.h"
#include "vehicles/car_controller.h"
#include "vehicles/vehicle_info.h"
#include "vehicles/vehicle_streamer.h"

using namespace game;

/// So many walk around the player, and stay.
static void FillStreets(int people) {
    ActorsManager &actors = *ActorsManager::Instance;
    actors.pedsPerCheck = 0;
    const Vec3 player = PlayerPosition::Instance->position();
    while (actors.LoadedPedsCount() < people) {
        const Vec2 aside = Random::Shared().InCircle() * 80.0f;
        const NavPoint place =
            Navigation::Nearest(player + Vec3(aside.x, 0, aside.y), 30, AreaBit(area::CivilianSpawn));
        if (place) actors.SpawnPed(CharacterConfigType::Civilian, place.position, Zero);
    }
    App::Advance(5);
}

BENCHMARK("sixty minds") {
    StartGame();
    FillStreets(60);
    constexpr float Frame = 1.0f / 60;
    constexpr int Frames = 300;
    const auto measure = [&] {
        return Median(15, [&] {
            for (int i = 0; i < Frames; ++i)
                App::RunFrame(Frame);
        }) / Frames;
    };
    const double alive = measure();
    for (const Ref<AICharacter> &one : ActorsManager::Instance->activePeds) {
        one->SetEnabled(false);
        one->Get<AICharacterFixedUpdate>()->SetEnabled(false);
        one->Get<NavAgent>()->SetEnabled(false);
    }
    App::Advance(1);
    Report("a frame in which they think, find their way and move", alive, "ms");
    Report("a frame in which they only stand", measure(), "ms");
    App::Close();
}

BENCHMARK("the game with sixty people and thirty driving cars, without drawing") {
    StartGame();
    FillStreets(60);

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
