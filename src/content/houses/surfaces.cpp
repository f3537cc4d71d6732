/*
 * Paints the textures for walls, floors, the view behind windows and the parts that glow. Make
 * walks over the pixels and asks a painter for the colour at u and v, so each pattern is a plain
 * function of place with no state. Walls and floors come out as shades of grey between 0 and 1.
 * PaintSurfaces hands each painter its slot in the array as the pattern number, which is why the
 * switches and tables here have to keep step with the array sizes in the header.
 */
#include "content/houses/surfaces.h"

#include "content/houses/recipes.h"

#include <algorithm>
#include <cmath>
#include <functional>

namespace content::houses {

namespace {

// Gives the same value from 0 to 1, both included, for the same pair, so tiles and planks keep
// their tone from pixel to pixel. The sums are done unsigned, where overflow simply wraps and
// negative input does no harm.
float Hash(int a, int b) {
    auto n = static_cast<std::uint32_t>(a) * 374761393u + static_cast<std::uint32_t>(b) * 668265263u;
    n = (n ^ (n >> 13)) * 1274126177u;
    return static_cast<float>((n ^ (n >> 16)) & 0xffff) / 65535.0f;
}

/// Soft waves that repeat after one.
float Cloud(float x, float y) {
    return 0.5f +
           0.25f * std::sin(2 * Pi * (x * 2 + 0.3f * std::sin(2 * Pi * y))) *
               std::sin(2 * Pi * (y * 3 + 0.2f * std::sin(4 * Pi * x))) +
           0.25f * std::sin(2 * Pi * (x * 5 + y * 2));
}

// Samples at pixel centres, so u and v never quite reach 0 or 1. Rows count downwards while v
// counts upwards: with 512 rows, row 0 gets v = 0.999 and the last row 0.001, the foot of a wall.
std::shared_ptr<Texture> Make(int width, int height, const std::function<Color(float, float)> &at) {
    auto made = std::make_shared<Texture>(width, height);
    for (int row = 0; row < height; ++row)
        for (int column = 0; column < width; ++column)
            made->SetPixel(column, row,
                at((static_cast<float>(column) + 0.5f) / static_cast<float>(width),
                    1 - (static_cast<float>(row) + 0.5f) / static_cast<float>(height)));
    made->keepsPixels = false;
    return made;
}

Color Grey(float shade) { return {shade, shade, shade}; }

/// Less light reaches the foot and the head of a wall.
float Corners(float metres) {
    // The foot darkens over the lowest 0.55 m and the head over the last 0.45 m. The root makes
    // the light return quickly: the foot factor is 0.8 at the floor, 0.9 at 0.14 m and 1 from 0.55
    // m on.
    const float foot = std::clamp(metres / 0.55f, 0.0f, 1.0f),
                head = std::clamp((WallHeight - metres) / 0.45f, 0.0f, 1.0f);
    return (0.80f + 0.20f * std::sqrt(foot)) * (0.86f + 0.14f * std::sqrt(head));
}

/// 1 within a line between two places.
bool Line(float at, float from, float to) { return at >= from && at < to; }

std::shared_ptr<Texture> PaintWallpaper(int pattern) {
    return Make(128, 512, [pattern](float u, float v) {
        // Above the painted share the picture is plain white. Below it, v is stretched so that y
        // is the height over the floor in metres.
        if (v > PaintedShare) return Grey(1);
        const float y = v / PaintedShare * WallHeight;
        float shade = 0.985f + 0.015f * Hash(static_cast<int>(u * 128), static_cast<int>(v * 512));
        switch (pattern) {
        case 1: // broad stripes, hardly to be seen
            // The factors on u in these patterns are whole numbers, which lets the right edge of
            // the picture run on into the left one.
            shade *= std::fmod(u * 4, 1.0f) < 0.5f ? 1.0f : 0.955f;
            break;
        case 2: // panelled up to the hip
            if (y < 1.0f) {
                const float field = std::fmod(u * 2, 1.0f);
                // From here a later line overrules an earlier one, so the order matters: ground,
                // rail, shadow under the rail, then the frame and the field inside it. These
                // shades replace the fine noise instead of scaling it.
                shade = 1.05f;
                if (Line(y, 0.96f, 1.0f)) shade = 1.1f;
                if (Line(y, 0.945f, 0.96f)) shade = 0.82f;
                if (Line(field, 0.12f, 0.88f) && Line(y, 0.20f, 0.84f))
                    shade = Line(field, 0.15f, 0.85f) && Line(y, 0.23f, 0.81f) ? 1.03f : 0.9f;
            }
            break;
        case 3: { // small diamonds, every second one with a heart
            constexpr float Size = 0.1025f;
            const float row = y / (Size * 1.4f), line = std::floor(row);
            // Odd rows are moved by half a cell. For the sides of the picture to meet, WallPattern
            // has to hold a whole number of cells.
            const float column = u * WallPattern / Size + (static_cast<int>(line) % 2 ? 0.5f : 0.0f);
            // The distances to the middle of the cell across and up are added, which makes the
            // lines of equal value diamonds. Below 0.22 the paper is darkened, and below 0.08 it
            // returns to its own shade.
            const float away = std::abs(column - std::floor(column) - 0.5f) + std::abs(row - line - 0.5f);
            if (away < 0.22f) shade *= away < 0.08f ? 1.0f : 0.95f;
            break;
        }
        case 4: // narrow boards up to the hip
            if (y < 1.1f) shade = Line(std::fmod(u * 8, 1.0f), 0, 0.12f) ? 0.86f : 1.06f;
            if (Line(y, 1.1f, 1.15f)) shade = 1.1f;
            if (Line(y, 1.085f, 1.1f)) shade = 0.8f;
            break;
        case 5: // a border below the ceiling
            if (Line(y, 2.50f, 2.62f)) shade *= std::fmod(u * 8, 1.0f) < 0.5f ? 0.86f : 0.94f;
            if (Line(y, 2.48f, 2.50f) || Line(y, 2.62f, 2.64f)) shade *= 0.78f;
            break;
        default:
            break;
        }
        // Shades above 1 are cut off here, so they show only where Corners darkens: 1.05 at the
        // very floor becomes 0.84, while in the fully lit part it ends as 1.
        return Grey(std::min(1.0f, shade * Corners(y)));
    });
}

std::shared_ptr<Texture> PaintWallTiles(int pattern) {
    return Make(128, 512, [pattern](float u, float v) {
        if (v > PaintedShare) return Grey(1);
        const float x = u * WallPattern, y = v / PaintedShare * WallHeight;
        // True for patterns 0 and 3. The others stop at 2.05 m with a darker strip of 3 cm above,
        // and plain wall over that.
        const bool high = pattern % 3 == 0; // tiled to the ceiling, or to above the shoulder
        const float edge = high ? WallHeight : 2.05f;
        if (y > edge) return Grey((y < edge + 0.03f ? 0.84f : 1.0f) * Corners(y));
        // Width and height of a tile in metres, one pair for each pattern, so Surfaces::Tiles
        // cannot grow without new entries here.
        constexpr float sizes[][2]{{0.205f, 0.205f}, {0.205f, 0.1025f}, {0.41f, 0.205f}, {0.1025f, 0.1025f},
            {0.205f, 0.41f}, {0.205f, 0.1025f}};
        const float w = sizes[pattern][0], h = sizes[pattern][1], row = std::floor(y / h);
        const bool bricks = pattern == 1 || pattern == 5;
        const float column = x / w + (bricks && static_cast<int>(row) % 2 ? 0.5f : 0.0f);
        // Place within the tile in metres. The joint is taken from the low edges alone, as the
        // neighbour's own low edge closes the other two sides.
        const float inX = (column - std::floor(column)) * w, inY = y - row * h;
        const bool joint = inX < 0.007f || inY < 0.007f;
        // Every tile height in the table divides 1.23 evenly, for example 6 times 0.205 or 3 times
        // 0.41, so the border is exactly one full row. Another height would cut through tiles.
        const bool border = Line(y, 1.23f, 1.23f + h);
        float shade =
            0.95f + 0.05f * Hash(static_cast<int>(std::floor(column)) % static_cast<int>(WallPattern / w + 0.5f),
                                static_cast<int>(row));
        if (border) shade *= 0.66f;
        return Grey(std::min(1.0f, (joint ? 0.80f : shade) * Corners(y)));
    });
}

std::shared_ptr<Texture> PaintFloor(int pattern) {
    return Make(256, 256, [pattern](float u, float v) {
        // Count is the number of rows, contrast the spread of tones between them; wide only scales
        // the grain. The result can pass 1 a little and is clamped at the end.
        const auto planks = [&](float wide, int count, float contrast) {
            const float row = v * static_cast<float>(count);
            const int number = static_cast<int>(row);
            // Each row holds one plank as long as the picture, with its end at a place set by the
            // hash.
            const float shift = u * 1.0f + Hash(number, 5), plank = shift - std::floor(shift);
            const float inRow = row - std::floor(row),
                        tone = Hash(number, static_cast<int>(std::floor(shift * 1.0f)) % 1 + 7);
            const float grain = 0.03f *
                                std::sin(60 * inRow + 9 * std::sin(2 * Pi * u * 2 + static_cast<float>(number))) *
                                (0.5f + Hash(number, 3));
            if (inRow < 0.035f || plank < 0.004f) return 0.74f;
            return (1 - contrast) + contrast * tone + grain * wide;
        };
        float shade = 1;
        switch (pattern) {
        case 0:
            shade = planks(1, 14, 0.10f);
            break;
        case 2:
            shade = planks(1.2f, 12, 0.15f);
            break;
        case 6:
            shade = planks(0.7f, 8, 0.08f);
            break;
        case 4: { // herringbone
            const float s = 16, x = u * s, y = v * s;
            const int i = static_cast<int>(std::floor(x)), j = static_cast<int>(std::floor(y)),
                      block = ((i - j) % 4 + 4) % 4;
            const float fx = x - std::floor(x), fy = y - std::floor(y);
            const bool lying = block < 2;
            const float across = lying ? fy : fx,
                        along = lying ? fx + static_cast<float>(block) : fy + static_cast<float>(3 - block);
            // Counts back to the first cell of the piece, so both halves get one tone. Cells (4,
            // 4) and (5, 4) are blocks 0 and 1, and both give 4 * 31 + 4 = 128.
            const int number = lying ? (i - block) * 31 + j : i * 31 + (j - (3 - block)) + 500;
            // At the left edge the first cell can lie at -1 and make the number negative, hence
            // the remainder taken twice.
            shade = 0.88f + 0.12f * Hash(((number % 64) + 64) % 64, 11) + 0.02f * std::sin(30 * across);
            if (across < 0.07f || along < 0.07f || along > 1.96f) shade = 0.80f;
            break;
        }
        case 1:
        case 3:
        case 5: {
            const float count = pattern == 1 ? 4 : pattern == 3 ? 6 : 8;
            const float x = u * count, y = v * count, inX = x - std::floor(x), inY = y - std::floor(y),
                        joint = pattern == 1 ? 0.018f : 0.035f;
            const int i = static_cast<int>(x), j = static_cast<int>(y);
            shade = 0.92f + 0.08f * Hash(i, j) - 0.04f * Cloud(u * 2, v * 2);
            // Every second tile is dark. This repeats cleanly because pattern 5 has an even count
            // of 8 tiles.
            if (pattern == 5 && (i + j) % 2) shade *= 0.55f;
            if (inX < joint || inY < joint) shade = 0.72f;
            break;
        }
        default: { // polished slabs with fine veins
            const float x = u * 4, y = v * 4, inX = x - std::floor(x), inY = y - std::floor(y);
            const int i = static_cast<int>(x), j = static_cast<int>(y);
            shade = (i + j) % 2 ? 0.80f : 1.0f;
            const float vein =
                std::abs(Cloud(u + 0.13f * static_cast<float>(i), v + 0.31f * static_cast<float>(j)) - 0.5f);
            shade *= vein < 0.02f ? 0.92f : 0.97f + 0.03f * Cloud(v, u);
            if (inX < 0.012f || inY < 0.012f) shade = 0.66f;
        }
        }
        return Grey(std::clamp(shade, 0.0f, 1.0f));
    });
}

std::shared_ptr<Texture> PaintDaylight() {
    auto made = Make(64, 64, [](float u, float v) {
        const auto mix = [](Color a, Color b, float t) { return Lerp(a, b, std::clamp(t, 0.0f, 1.0f)); };
        // Painted from back to front: sky, then trees, then the lawn over their foot. The factors
        // set how soft an edge is; with 7 the trees fade in over a seventh of the picture's
        // height.
        Color color = mix({0.97f, 0.98f, 0.96f}, {0.70f, 0.85f, 0.97f}, (v - 0.3f) * 1.6f);
        const float trees = 0.34f + 0.10f * std::sin(u * 9 + 1) + 0.05f * std::sin(u * 23);
        color = mix(color, {0.62f, 0.76f, 0.56f}, (trees - v) * 7);
        return mix(color, {0.78f, 0.86f, 0.64f}, (0.13f - v) * 9);
    });
    return made;
}

/// What shines by itself: lamps, embers, screens.
std::shared_ptr<Texture> MakeGlows() {
    Dyes dyes;
    // Black means no glow, so just the three dyes set below and the two screens give light.
    dyes.fill(colors::Black);
    dyes[static_cast<std::size_t>(Dye::Glow)] = {1, 0.93f, 0.78f};
    dyes[static_cast<std::size_t>(Dye::Shade)] = {0.42f, 0.34f, 0.22f};
    dyes[static_cast<std::size_t>(Dye::Ember)] = {0.8f, 0.3f, 0.08f};
    std::shared_ptr<Texture> sheet = MakeSheet(dyes);
    for (int picture = 0; picture < PictureCount; ++picture) {
        // All pictures but these two are multiplied by 0 and turn black, since printed things must
        // not shine.
        const float strength = picture == ScreenPicture ? 0.75f : picture == TelevisionPicture ? 0.25f : 0;
        Vec2 low, high;
        PlaceOfPicture(picture, low, high);
        // Rows run downwards, so the picture's high edge gives the first row. One more pixel on
        // each side is treated too, which keeps undimmed colour from bleeding in at the rim when
        // the texture is smoothed.
        for (int y = static_cast<int>((1 - high.y) * SheetSize) - 1; y <= static_cast<int>((1 - low.y) * SheetSize) + 1;
             ++y)
            for (int x = static_cast<int>(low.x * SheetSize) - 1; x <= static_cast<int>(high.x * SheetSize) + 1; ++x)
                sheet->SetPixel(x, y, (sheet->GetPixel(x, y) * strength).WithAlpha(1));
    }
    return sheet;
}

}

Surfaces PaintSurfaces() {
    Surfaces made;
    // The list's index becomes the pattern number, so each painter meets only the numbers below
    // its array's size.
    const auto fill = [](auto &list, auto paint) {
        for (std::size_t i = 0; i < list.size(); ++i)
            list[i] = paint(static_cast<int>(i));
    };
    fill(made.wallpapers, PaintWallpaper);
    fill(made.wallTiles, PaintWallTiles);
    fill(made.floors, PaintFloor);
    made.daylight = PaintDaylight();
    made.glows = MakeGlows();
    return made;
}

}
