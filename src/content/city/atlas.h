#pragma once

#include "content/city/city.h"
#include "engine/mesh.h"

#include <string_view>

/// One picture for everything that is built: rows of facades and street surfaces that repeat sideways, and signs.
/// It is nearly grey; the colour comes from the vertices.
namespace content::city {

constexpr float BayWidth = 3; // metres; a row holds four

/// The part of the picture that a row takes, from its lower to its upper edge.
struct Band {
    float low, high;
    float At(float part) const { return low + (high - low) * part; }
};
Band BandOf(Row row);

/// A word on a board; white letters.
struct SignPlace {
    Vec2 low, high;
    float ratio; // width to height
};
enum Signs { ShopSigns = 0, BusinessSigns = 24, StreetSigns = 40 };
SignPlace SignAt(int number);

struct Atlas {
    std::shared_ptr<engine::Texture> day, night; // `night` is what shines in the dark: windows and lamps
};
Atlas MakeAtlas();

}
