/*
 * Holds a small dot typeface and tells whether one dot of a letter is set. `letters` and
 * `letterShapes` run in parallel: LetterDot finds a letter's place in the first and reads a row at
 * that place in the second. Both are constants, so nothing has to be prepared before the first
 * call.
 */
#pragma once

#include <array>
#include <cctype>
#include <cstdint>
#include <string_view>

/// Letters of five by seven dots, for screens in the city's pictures.
namespace content::city {

// The order must match `letterShapes` entry for entry: a letter added here needs its seven rows at
// the same place there.
constexpr std::string_view letters = "ABCDEFGHIJKLMNOPQRSTUVWXYZ&' 0123456789$%:.-!/";
// A bit for each dot, the leftmost highest; rows from the top
constexpr std::array<std::array<std::uint8_t, 7>, letters.size()> letterShapes{
    {{14, 17, 17, 31, 17, 17, 17}, {30, 17, 17, 30, 17, 17, 30}, {14, 17, 16, 16, 16, 17, 14},
        {30, 17, 17, 17, 17, 17, 30}, {31, 16, 16, 30, 16, 16, 31}, {31, 16, 16, 30, 16, 16, 16},
        {14, 17, 16, 23, 17, 17, 14}, {17, 17, 17, 31, 17, 17, 17}, {14, 4, 4, 4, 4, 4, 14}, {1, 1, 1, 1, 17, 17, 14},
        {17, 18, 20, 24, 20, 18, 17}, {16, 16, 16, 16, 16, 16, 31}, {17, 27, 21, 21, 17, 17, 17},
        {17, 25, 21, 19, 17, 17, 17}, {14, 17, 17, 17, 17, 17, 14}, {30, 17, 17, 30, 16, 16, 16},
        {14, 17, 17, 17, 21, 18, 13}, {30, 17, 17, 30, 20, 18, 17}, {15, 16, 16, 14, 1, 1, 30}, {31, 4, 4, 4, 4, 4, 4},
        {17, 17, 17, 17, 17, 17, 14}, {17, 17, 17, 17, 17, 10, 4}, {17, 17, 17, 21, 21, 27, 17},
        {17, 17, 10, 4, 10, 17, 17}, {17, 17, 10, 4, 4, 4, 4}, {31, 1, 2, 4, 8, 16, 31}, {12, 18, 20, 8, 21, 18, 13},
        {4, 4, 8, 0, 0, 0, 0}, {0, 0, 0, 0, 0, 0, 0}, {14, 17, 19, 21, 25, 17, 14}, {4, 12, 4, 4, 4, 4, 14},
        {14, 17, 1, 6, 8, 16, 31}, {31, 2, 4, 2, 1, 17, 14}, {2, 6, 10, 18, 31, 2, 2}, {31, 16, 30, 1, 1, 17, 14},
        {6, 8, 16, 30, 17, 17, 14}, {31, 1, 2, 4, 8, 8, 8}, {14, 17, 17, 14, 17, 17, 14}, {14, 17, 17, 15, 1, 2, 12},
        {4, 15, 20, 14, 5, 30, 4}, {24, 25, 2, 4, 8, 19, 3}, {0, 12, 12, 0, 12, 12, 0}, {0, 0, 0, 0, 0, 12, 12},
        {0, 0, 0, 31, 0, 0, 0}, {4, 4, 4, 4, 4, 0, 4}, {0, 1, 2, 4, 8, 16, 0}}};

/// Column and row from the upper left. Unknown letters are empty.
inline bool LetterDot(char letter, int column, int row) {
    // Lower case is read as capitals. The cast to unsigned char is needed because toupper is
    // undefined for negative chars.
    const auto place = letters.find(static_cast<char>(std::toupper(static_cast<unsigned char>(letter))));
    // The top row of A is 14, or 01110: column 1 shifts by 3 and gives 1, column 4 shifts by 0 and
    // gives 0. The caller keeps columns within 0 to 4 and rows within 0 to 6.
    return place != std::string_view::npos &&
           (letterShapes[place][static_cast<std::size_t>(row)] >> (4 - column) & 1) != 0;
}

}
