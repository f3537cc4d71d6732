/*
 * Measures what the driving decisions of thirty traffic cars cost in a frame. It lets the traffic
 * fill up, then runs 3000 frames and after each one gives every active driver an extra turn,
 * timing only these turns.
 */
#include "benchmarks/benchmark.h"
#include "engine/app.h"
#include "engine/time.h"
#include "traffic/car_ai.h"
#include "traffic/car_ai_traffic_driving.h"
#include "traffic/traffic_manager.h"
#include "vehicles/vehicle_info.h"
#include "vehicles/vehicle_streamer.h"


using namespace game;

BENCHMARK("thirty drivers in the city's traffic") {
    StartGame();
    TrafficManager &traffic = *TrafficManager::Instance;
    traffic.maxVehicles = 30;
    // Waits at most 120 seconds for the cars. Fewer than thirty will do, since the result is
    // worked out from the time of one turn.
    for (int i = 0; i < 120 && traffic.activeVehicles < 30; ++i)
        App::Advance(1);

    // One more turn of each driver between two frames, in which the cars go on
    constexpr int Frames = 3000;
    constexpr float Frame = 1.0f / 60;
    double spent = 0;
    int turns = 0;
    for (int i = 0; i < Frames; ++i) {
        App::RunFrame(Frame);
        const double begun = Worked();
        for (const auto &entry : VehicleStreamer::Instance->spawnedVehicles) {
            CarAI *driver = entry->vehicleInfo ? entry->vehicleInfo->carAI.Get() : nullptr;
            if (!driver || !driver->aiTrafficDriving->IsActiveAndEnabled()) continue;
            static_cast<Component &>(*driver->aiTrafficDriving).OnStep();
            ++turns;
        }
        spent += Worked() - begun;
    }
    Report("drivers", static_cast<double>(turns) / Frames, "");
    // The time of one turn, for thirty drivers, times the number of steps that fall into one
    // frame: with steps of 0.02 s that would be 0.83.
    Report("thirty of them, a frame of 1/60 s", spent / turns * 30 * (Frame / Time::Step), "ms");
    App::Close();
}
