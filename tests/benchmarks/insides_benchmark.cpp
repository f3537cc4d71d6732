/*
 * Times by the real clock how long the first ten businesses take to have their insides made as
 * meshes.
 */
#include "benchmarks/benchmark.h"
#include "content/businesses/inside.h"
#include "content/city/city.h"
#include "engine/time.h"

#include <fmt/core.h>

BENCHMARK("the insides of the businesses are drawn") {
    const auto &buildings = content::city::TheCity().openBuildings;
    double from = engine::Time::RealSeconds();
    // Called ahead and timed alone, so that the pictures do not count towards the first business.
    content::InsideMaterials();
    fmt::print("    pictures {:.0f} ms\n", (engine::Time::RealSeconds() - from) * 1000);
    for (std::size_t i = 0; i < 10; ++i) {
        from = engine::Time::RealSeconds();
        const auto mesh = content::DrawInside(buildings[i]);
        fmt::print("    {:<16} {:5.0f} ms, {} triangles\n", buildings[i].name,
            (engine::Time::RealSeconds() - from) * 1000, mesh->TriangleCount());
    }
}
