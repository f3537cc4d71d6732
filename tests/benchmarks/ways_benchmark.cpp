/*
 * Measures how long the navigation mesh of the whole city takes to build, and how long it takes to
 * find ways on it. After the build the doors are linked, and ways are searched between all pairs
 * of places in the businesses and at the robbers' spawn points. At the end all links are closed,
 * to time a search that cannot succeed.
 */
#include "benchmarks/benchmark.h"
#include "content/city/doors.h"
#include "content/city/piece.h"
#include "content/city/piece_scenes.h"
#include "core/businesses.h"
#include "engine/app.h"
#include "engine/jobs.h"
#include "engine/navigation.h"
#include "engine/scene.h"

using namespace engine;
using namespace content::city;

BENCHMARK("ways through the city") {
    const EmptyWorld world;
    const std::shared_ptr<NavSource> source = MakeNavSource();
    source->cacheKey.clear();
    const auto began = std::chrono::steady_clock::now();
    Navigation::Build(*source);
    // The building goes on in jobs after Build returns, so the clock may be read only when these
    // are done.
    Jobs::WaitForAll();
    const std::chrono::duration<double> took = std::chrono::steady_clock::now() - began;
    Report("its mesh is made on all cores within", took.count(), "s");
    LinkDoors(Scenes::Main());
    App::Advance(3);
    std::vector<Vec3> places;
    for (std::size_t i = 0; i < 10; i++)
        places.push_back(TheCity().openBuildings[i].spots[0].spot.position - Up);
    for (const Spot &spot : TheCity().robberSpawns)
        places.push_back(spot.position - Up);
    double sum = 0, longest = 0;
    int found = 0, all = 0;
    NavPath path;
    // Each place is paired with every place, itself included, and in both directions: 15 places
    // would give 225 searches.
    for (Vec3 from : places)
        for (Vec3 to : places) {
            const double time = Median(1, [&] { Navigation::FindPath(from, to, path); });
            sum += time;
            longest = std::max(longest, time);
            found += path.state == NavPath::State::Complete;
            all++;
        }
    Report("from anywhere to anywhere, on average", sum / all, "ms");
    Report("the longest", longest, "ms");
    Report("ways found", 100.0 * found / all, "%");
    const Vec3 vault = TheCity().openBuildings[game::business::JewelryStore].spots[0].spot.position - Up;
    // This must stay last, since with the links closed the searches above would find fewer ways.
    for (NavLink *link : Scenes::Main().All<NavLink>())
        link->SetOpen(false);
    Report("where no way leads", Median(20, [&] { Navigation::FindPath(places.back(), vault, path); }), "ms");
}
