/*
 * Times whole frames of an otherwise empty world with thirty or a hundred cars, first parked, then
 * driven in curves. The drivers live until Drive returns, so both measurements and the final speed
 * concern the same cars. That mean speed shows whether they really got going.
 */
#include "benchmarks/benchmark.h"
#include "support/test_driver.h"

#include "core/vehicles.h"
#include "engine/app.h"
#include "support/stand_ins.h"

using namespace content;

// A frame at thirty frames a second holds one or two physics steps
static void Drive(int count) {
    const EmptyWorld world;
    AddStandIns();
    PaveStreet(-1, 6, -2, 3);
    std::vector<std::unique_ptr<TestDriver>> drivers;
    // Thirty to a row, 15 m apart, with 40 m between rows: car 34 stands at x = 4 * 15 - 220 =
    // -160, z = 40, and has the model Saloon + 4.
    for (int i = 0; i < count; ++i)
        drivers.push_back(std::make_unique<TestDriver>(
            vehicle::Saloon + i % 5, Vec3(static_cast<float>(i % 30) * 15 - 220, 0.02f, static_cast<float>(i / 30) * 40)));
    App::Advance(1);
    Report("parked, a frame", Median(100, [] { App::RunFrame(1.0f / 30); }), "ms");
    for (const auto &driver : drivers) {
        driver->Start();
        driver->gas.pressed = true;
    }
    App::Advance(2);
    int frame = 0;
    Report("driving, a frame",
        Median(300,
            [&] {
                ++frame;
                // A cycle of 80 frames: 20 to the right, 20 straight on, 20 to the left, 20
                // straight on.
                for (const auto &driver : drivers)
                    driver->right.pressed = frame % 80 < 20, driver->left.pressed = frame % 80 >= 40 && frame % 80 < 60;
                App::RunFrame(1.0f / 30);
            }),
        "ms");
    float speed = 0;
    for (const auto &driver : drivers)
        speed += driver->Speed() / static_cast<float>(drivers.size());
    Report("their speed in the end", speed, "m/s");
}

BENCHMARK("thirty driving cars, without drawing") { Drive(30); }
BENCHMARK("a hundred driving cars, without drawing") { Drive(100); }
