/*
 * Finds the longest frame while the inside of a house is built during play, since that is the
 * hitch a player would feel. The scene with the houses is made first, slice by slice; then four
 * houses are loaded in turn, each by running frames until its creator reports that it is done.
 */
#include "benchmarks/benchmark.h"
#include "content/houses/house_scene.h"
#include "engine/app.h"
#include "engine/scene.h"
#include "houses/house_creator.h"
#include "houses/house_interiors_data.h"
#include "support/stand_ins.h"

#include <chrono>
#include <thread>

#include <fmt/core.h>

BENCHMARK("houses are built while the game goes on") {
    const EmptyWorld world;
    engine::SceneObject::New("Catalogue").Add<game::HouseInteriorsData>();
    AddStandIns();
    // BuildHouseScene gets the next number each time and returns false when nothing is left to do.
    for (int slice = 0; content::houses::BuildHouseScene(engine::Scenes::Main(), slice); ++slice)
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
    game::HouseCreator &creator = *game::HouseCreator::Instance;
    for (const int house : {0, 10, 28, 34}) {
        int frames = 0;
        double longest = 0;
        creator.LoadInterior(house);
        for (; creator.IsInteriorLoading(house); ++frames) {
            const double before = Worked();
            engine::App::RunFrame(1.0f / 60);
            longest = std::max(longest, Worked() - before);
        }
        Report(fmt::format("house {}, {} frames: the longest", house, frames), longest, "ms");
    }
}
