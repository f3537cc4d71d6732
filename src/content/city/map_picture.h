#pragma once

#include "content/city/city.h"
#include "engine/mesh.h"

#include <memory>
#include <string>
#include <vector>

/// The city as a map shows it: coast, streets by rank, parks, buildings and water.
namespace content::city {

/// The square of land that the picture holds, in metres. Beyond it there is nothing but the sea.
constexpr Vec2 MapLow{-574, -450}, MapHigh{706, 830};
constexpr Color MapSea{0.20f, 0.36f, 0.53f};

std::shared_ptr<engine::Texture> DrawMap(int pixels);

/// Where to write the name of a part of the city.
struct MapName {
    std::string text;
    Vec2 place; // metres
    bool large;
};
const std::vector<MapName> &MapNames();

}
