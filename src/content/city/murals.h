#pragma once

#include <cstdint>
#include <vector>

/// Painted adverts of the old shops, and what others have sprayed since.
namespace content::city {

constexpr int Murals = 6, Adverts = 3; // adverts first; the others take the wall's colour where nothing is sprayed
constexpr int MuralWide = 170, MuralHigh = 150;

constexpr int EmptyRows(int number) { return number < Adverts ? 0 : 22; } // above what is sprayed, and below it

std::vector<std::uint8_t> PaintMural(int number); // four bytes a pixel, from the upper left

}
