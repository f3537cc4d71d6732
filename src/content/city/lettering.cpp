/*
 * Draws words pixel by pixel from pictures of the printable ASCII signs, made once at a large size
 * and shared by later calls. WidthOf and Write scale by the height of the capitals, so a word
 * measured for one height fits when written at it with a stretch of 1. Prepare makes the pictures
 * ahead of the first word, which would otherwise wait for them.
 */
#include "content/city/lettering.h"

#include "engine/font.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace content::lettering {

namespace {

struct Letter {
    engine::FontFace::Picture picture;
    float advance = 0; // pixels of the picture
};

constexpr float size = 96; // of the letters as they are drawn; words are smaller
constexpr char first = ' ', last = '~';

struct Alphabet {
    std::array<Letter, last - first + 1> letters;
    float capitals = size * 0.72f;

    Alphabet() {
        for (char sign = first; sign <= last; ++sign) {
            const engine::Fonts::Found found = engine::Fonts::Find("", true, false, static_cast<char32_t>(sign));
            // A sign without a face keeps an empty picture and an advance of 0, so it leaves no
            // mark and no gap.
            if (!found.face) continue;
            Letter &letter = letters[static_cast<std::size_t>(sign - first)];
            letter.picture = found.face->Draw(found.glyph.number, size, 0, 0);
            letter.advance = found.glyph.advance * size;
            capitals = found.face->capitals * size;
        }
    }
};

const Alphabet &TheAlphabet() {
    static const Alphabet alphabet;
    return alphabet;
}

const Letter &LetterOf(char sign) {
    // Signs outside the range are moved to its nearest end, which keeps the index valid: a tab is
    // treated as a space.
    return TheAlphabet().letters[static_cast<std::size_t>(std::clamp(sign, first, last) - first)];
}

/// The mean of a box of the picture, which may reach beyond it.
float CoverIn(const engine::FontFace::Picture &picture, float left, float top, float width, float height) {
    const int fromX = static_cast<int>(std::floor(left)), toX = static_cast<int>(std::ceil(left + width)),
              fromY = static_cast<int>(std::floor(top)), toY = static_cast<int>(std::ceil(top + height));
    float sum = 0;
    for (int y = std::max(fromY, 0); y < std::min(toY, picture.height); ++y) {
        const float high = std::min(static_cast<float>(y + 1), top + height) - std::max(static_cast<float>(y), top);
        for (int x = std::max(fromX, 0); x < std::min(toX, picture.width); ++x) {
            const float wide =
                std::min(static_cast<float>(x + 1), left + width) - std::max(static_cast<float>(x), left);
            // Pixels count by the part of them inside the box. What lies beyond the picture adds
            // nothing but still counts in the division, so a box half over the edge of a full
            // picture gives 0.5.
            sum += high * wide * static_cast<float>(picture.coverage[static_cast<std::size_t>(y * picture.width + x)]);
        }
    }
    return sum / (width * height * 255);
}

}

void Prepare() { TheAlphabet(); }

float WidthOf(std::string_view word, float capitals) {
    float wide = 0;
    for (const char sign : word)
        wide += LetterOf(sign).advance;
    // Takes no account of stretch; a stretched word is this width times the stretch.
    return wide * capitals / TheAlphabet().capitals;
}

void Write(std::string_view word, float left, float foot, float capitals,
    const std::function<void(int x, int y, float cover)> &put, float stretch) {
    // Pixels of a letter's picture in one of the word's
    const float high = TheAlphabet().capitals / capitals, wide = high / stretch;
    for (const char sign : word) {
        const Letter &letter = LetterOf(sign);
        const float x0 = left + static_cast<float>(letter.picture.left) / wide,
                    y0 = foot - static_cast<float>(letter.picture.top) / high;
        const int right = static_cast<int>(std::ceil(x0 + static_cast<float>(letter.picture.width) / wide)),
                  bottom = static_cast<int>(std::ceil(y0 + static_cast<float>(letter.picture.height) / high));
        for (int y = static_cast<int>(std::floor(y0)); y < bottom; ++y)
            for (int x = static_cast<int>(std::floor(x0)); x < right; ++x) {
                const float cover = CoverIn(letter.picture, (static_cast<float>(x) - x0) * wide,
                    (static_cast<float>(y) - y0) * high, wide, high);
                // Neighbouring letters may report the same pixel, and x and y are not held to any
                // picture, so put has to cope with both.
                if (cover > 0) put(x, y, std::min(cover, 1.0f));
            }
        left += letter.advance / wide;
    }
}

}
