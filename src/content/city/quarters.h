#pragma once

#include "content/city/city.h"

#include <array>
#include <optional>
#include <string_view>

/// The colours by which one knows a quarter of the city. Whatever stands or lies there takes them from its row.
namespace content::city {

struct Quarter {
    std::string_view district; // of the plan
    Color paving, kerb;
    Color road;                // tints the asphalt
    Color crossing;            // paved, where people cross
    std::optional<Color> lane; // along the kerb of streets with traffic
    Color bay;                 // where cars are parked
    Color cloth, stripe;       // of awnings and banners
    bool bunting = false;      // hangs over its narrow streets
    std::array<Color, 5> leaves;
    std::array<Color, 8> walls;
};

const Quarter &QuarterOf(std::string_view district); // the last row for all that have none of their own
const Quarter &QuarterAt(Vec2 place);
const Quarter &QuarterOf(const Ground &ground);

}
