#pragma once

#include "content/city/city.h"
#include "core/businesses.h"
#include "engine/mesh.h"

#include <algorithm>
#include <cmath>
#include <string_view>

/// One picture for everything that is built: rows of facades and street surfaces that repeat sideways, and signs.
/// It is nearly grey; the colour comes from the vertices.
namespace content::city {

constexpr float BayWidth = 3;                        // metres; a row holds four
constexpr Color AsphaltTone{0.365f, 0.385f, 0.435f}; // of the streets in the picture and of crossings without one

/// The part of the picture that a row takes, from its lower to its upper edge.
struct Band {
    float low, high;
    float At(float part) const { return low + (high - low) * part; }
};
Band BandOf(Row row);

// An arched window, in shares of its row: where it begins, where it starts to narrow, and its top
constexpr float ArchFoot = 0.10f, ArchSpring = 0.58f, ArchTop = 0.84f;
inline float ArchHalfAt(float up) { // its width there is twice that share of the row's length
    const float rise = (up - ArchSpring) / (ArchTop - ArchSpring);
    return 0.07f * (rise <= 0 ? 1 : std::sqrt(std::max(0.0f, 1 - rise * rise)));
}

/// What shines at night: lamps and neon, side by side in the lamps' row. Its other half is a pane with light behind.
enum class Glow { Warm, White, Blue, Pink, Green, Gold, Red, Count };
constexpr float GlowAt(Glow glow) { return (static_cast<float>(glow) + 0.5f) / static_cast<float>(Glow::Count) / 2; }
struct PicturePlace {
    Vec2 low, high;
};
constexpr PicturePlace LitPane{{0.52f, 0.03f}, {0.98f, 0.97f}};

/// What stands in shop windows. By night, too, its colours show, as if lamps hung over it.
enum class Ware {
    Red,
    Honey,
    Green,
    Cream,
    Navy,
    Plum,
    Orange,
    Sky,
    Paper,
    Leaf,
    Crust,
    Clay,
    Rose,
    Sun,
    Mauve,
    Sponge,
    Wood,
    Steel,
    Count
};
constexpr Color WareColors[]{{0.78f, 0.26f, 0.22f}, {0.92f, 0.74f, 0.34f}, {0.24f, 0.50f, 0.42f}, {0.90f, 0.87f, 0.80f},
    {0.24f, 0.34f, 0.58f}, {0.56f, 0.30f, 0.42f}, {0.86f, 0.50f, 0.26f}, {0.40f, 0.56f, 0.72f}, {0.95f, 0.93f, 0.88f},
    {0.34f, 0.58f, 0.30f}, {0.82f, 0.56f, 0.28f}, {0.78f, 0.44f, 0.30f}, {0.95f, 0.40f, 0.46f}, {0.98f, 0.82f, 0.30f},
    {0.70f, 0.44f, 0.80f}, {0.93f, 0.80f, 0.62f}, {0.52f, 0.38f, 0.27f}, {0.30f, 0.30f, 0.32f}};
constexpr float WareAt(Ware ware) { // in the doors' row
    return 0.5f + (static_cast<float>(ware) + 0.5f) / static_cast<float>(Ware::Count) / 2;
}

/// A word on a board; white letters.
constexpr float BoardTone = 0.27f; // of the board, the letters being 1
struct SignPlace {
    Vec2 low, high;
    float ratio; // width to height
};
enum Signs {
    ShopSigns = 0,
    BooksSign = 2,
    FlowersSign = 3,
    MarketSign = 8,
    FashionSign = 13,
    BusinessSigns = 24,
    DollarSign = BusinessSigns + business::Count,
    DepotSign,
    ChargeSign,
    BusSign,
    PhoneSign,
    HotelSign,
    GarageSign,
    StreetSigns
};
SignPlace SignAt(int number);
Row WindowsUnder(int sign); // that show what the word promises

PicturePlace MuralAt(int number);

struct Atlas {
    std::shared_ptr<engine::Texture> day, night; // `night` is what shines in the dark: windows and lamps
    float crisp;                                 // the share that facades and streets take; below lie the signs
};
Atlas MakeAtlas();

}
