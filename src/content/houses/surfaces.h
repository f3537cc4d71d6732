#pragma once

#include "engine/mesh.h"

#include <array>

namespace content::houses {

using namespace engine;

/// Pictures that repeat over walls and floors. Their colour comes from the house.
struct Surfaces {
    static constexpr int Papers = 6, Tiles = 6, Floors = 8;
    std::array<std::shared_ptr<Texture>, Papers> wallpapers; // from skirting to ceiling
    std::array<std::shared_ptr<Texture>, Tiles> wallTiles;   // likewise
    std::array<std::shared_ptr<Texture>, Floors> floors;     // planks, tiles, parquet, marble
    std::shared_ptr<Texture> daylight;                       // behind the windows: sky over a garden, out of focus
    std::shared_ptr<Texture> glows;                          // where furniture shines by itself
};
Surfaces PaintSurfaces(); // takes a while; from any thread

}
