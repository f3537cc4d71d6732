#pragma once

#include <functional>
#include <string_view>

/// Words in the typeface of number plates, for pictures that are painted beside the game's thread.
namespace content::lettering {

/// Draws the letters, which only the game's thread may do; later calls find them ready.
void Prepare();

/// Pixels, for capitals of that height.
float WidthOf(std::string_view word, float capitals);

/// The pen begins at `left`, and the letters stand on `foot`; y counts downwards. `put` gets each covered pixel.
/// `stretch` makes them wider.
void Write(std::string_view word, float left, float foot, float capitals,
    const std::function<void(int x, int y, float cover)> &put, float stretch = 1);

}
