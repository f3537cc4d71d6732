#pragma once

#include "content/houses/dyes.h"

#include <string>

namespace content::houses {

/// How one owner lives.
struct Taste {
    Dyes dyes;
    Color floor, ceiling, tiles;
    Color WallOf(const std::string &kindOfRoom, int room) const;

    std::array<Color, 6> walls; // hall, living, kitchen, three bedrooms
};

const Taste &TasteOf(int house);

}
