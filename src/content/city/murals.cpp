/*
 * Paints murals as pixel colours and turns them into bytes. PaintMural has Paint lay out the
 * picture with that number on a Canvas, from the back to the front, then wears the adverts a
 * little and writes four bytes a pixel. Shapes and words all reach the picture through
 * Canvas::Mix, which blends by cover. The words come from lettering, whose Prepare has to run on
 * the game's thread before murals are painted on another.
 */
#include "content/city/murals.h"

#include "content/city/city.h"
#include "content/city/lettering.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace content::city {

namespace {

constexpr Color cream{0.93f, 0.87f, 0.72f}, red{0.76f, 0.24f, 0.18f}, ink{0.16f, 0.17f, 0.22f},
    teal{0.16f, 0.46f, 0.46f}, amber{0.92f, 0.66f, 0.24f}, white{1, 1, 1};

/// Places in pixels from the upper left.
class Canvas {
public:
    explicit Canvas(Color ground) : colors(static_cast<std::size_t>(MuralWide * MuralHigh), ground) {}

    void Mix(int x, int y, Color color, float cover) {
        // Pixels outside the picture and cover of 0 or less are dropped here, and cover above 1 is
        // cut, so shapes may reach over the edge and pass on any depth.
        if (x < 0 || y < 0 || x >= MuralWide || y >= MuralHigh || cover <= 0) return;
        Color &pixel = colors[static_cast<std::size_t>(y * MuralWide + x)];
        pixel = engine::Lerp(pixel, color, std::min(cover, 1.0f));
    }
    /// Colours where `depth`, in pixels, is above 0.
    template <class Depth> void Fill(Color color, const Depth &depth) {
        // Depth is taken at the pixel's centre, and the added 0.5 turns it into cover: -0.5 gives
        // nothing, 0 on the very edge gives half and 0.5 gives all, which makes an edge one pixel
        // soft.
        for (int y = 0; y < MuralHigh; y++)
            for (int x = 0; x < MuralWide; x++)
                Mix(x, y, color, depth(static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f) + 0.5f);
    }
    void Disc(Vec2 middle, float radius, Color color) {
        Fill(color, [&](float x, float y) { return radius - std::hypot(x - middle.x, y - middle.y); });
    }
    void Box(Vec2 low, Vec2 high, Color color, float round = 0) {
        // `half` is smaller by `round`, and the distance from that inner box rounds the corners. A
        // box 26 wide with a round of 8 has an inner half of 5, and 5 + 8 brings back the 13.
        const Vec2 middle = (low + high) * 0.5f, half = (high - low) * 0.5f - Vec2(round, round);
        Fill(color, [&](float x, float y) {
            const Vec2 out = glm::max(glm::abs(Vec2(x, y) - middle) - half, Vec2(0, 0));
            return std::min(round - glm::length(out),
                std::min(half.x + round - std::abs(x - middle.x), half.y + round - std::abs(y - middle.y)));
        });
    }
    void Rays(Vec2 middle, int count, Color color) {
        Fill(color, [&](float x, float y) {
            // The angle is counted in rays, so its fraction tells the place within one. The outer
            // quarters of each are painted: with 18 rays, 10 degrees of every 20. A whole `count`
            // closes without a seam where atan2 jumps from half a turn to minus half a turn.
            const float angle = std::atan2(y - middle.y, x - middle.x) / (2 * engine::Pi) * static_cast<float>(count);
            return (std::abs(angle - std::floor(angle) - 0.5f) - 0.25f) * 40;
        });
    }
    void Write(std::string_view word, float middle, float foot, float capitals, Color color) {
        lettering::Write(word, middle - lettering::WidthOf(word, capitals) / 2, foot, capitals,
            [&](int x, int y, float cover) { Mix(x, y, color, cover); });
    }
    /// Fat letters that lean and dance, with an edge and a shine.
    void Spray(std::string_view word, float capitals, Color low, Color high, Color edge) {
        std::vector<float> cover(colors.size());
        // Letters advance by 0.94 of their width to stand closer. The lean moves their tops to the
        // right, by about 13 pixels at a height of 62, and starting 8 further left makes up for
        // about half of that.
        float pen = (MuralWide - lettering::WidthOf(word, capitals) * 0.94f) / 2 - 8;
        for (std::size_t i = 0; i < word.size(); i++) {
            // Even letters stand 6 lower and odd ones 7 higher. At a height of 66 the word with
            // its edge covers about rows 30 to 119, which keeps clear of the 22 rows that
            // EmptyRows promises above and below.
            const float foot = (MuralHigh + capitals) / 2 + (i % 2 ? -7.0f : 6.0f);
            lettering::Write(word.substr(i, 1), pen, foot, capitals, [&](int x, int y, float share) {
                x += static_cast<int>((foot - static_cast<float>(y)) * 0.22f); // leaning
                if (x < 0 || y < 0 || x >= MuralWide || y >= MuralHigh) return;
                float &there = cover[static_cast<std::size_t>(y * MuralWide + x)];
                // The larger share wins, so letters that touch don't add up.
                there = std::max(there, share);
            });
            pen += lettering::WidthOf(word.substr(i, 1), capitals) * 0.94f;
        }
        // The body is painted over the wider border, which leaves about three pixels of edge
        // around each letter.
        const std::vector<float> border = Thickened(cover, 5), body = Thickened(cover, 2);
        for (int y = 0; y < MuralHigh; y++)
            for (int x = 0; x < MuralWide; x++) {
                const auto at = static_cast<std::size_t>(y * MuralWide + x);
                // 1 at the top of a letter centred in the picture and 0 at its foot. Letters that
                // dance go a little beyond both; PaintMural clamps the channels.
                const float up = 0.5f - (static_cast<float>(y) - MuralHigh / 2.0f) / capitals;
                Mix(x, y, edge, border[at]);
                Mix(x, y, engine::Lerp(low, high, up), body[at]);
            }
    }

    /// Everything that is covered spreads by so many pixels.
    static std::vector<float> Thickened(const std::vector<float> &cover, int radius) {
        struct Dot {
            int x, y;
            float share;
        };
        std::vector<Dot> brush;
        for (int y = -radius; y <= radius; y++)
            for (int x = -radius; x <= radius; x++) {
                const float away = std::hypot(static_cast<float>(x), static_cast<float>(y));
                // The rim of the brush is soft: with a radius of 2, a dot 1 away has a full share,
                // one 2 away has half, and the corners fall out.
                const float share = std::min(static_cast<float>(radius) + 0.5f - away, 1.0f);
                if (share > 0) brush.push_back({x, y, share});
            }
        std::vector<float> thick(cover.size());
        // A margin of `radius` keeps every dot of the brush inside the picture without a test for
        // each. Cover in that margin spreads nothing, so letters have to stay clear of it.
        for (int y = radius; y < MuralHigh - radius; y++)
            for (int x = radius; x < MuralWide - radius; x++) {
                const int at = y * MuralWide + x;
                if (cover[static_cast<std::size_t>(at)] <= 0) continue;
                for (const Dot &dot : brush) {
                    float &there = thick[static_cast<std::size_t>(at + dot.y * MuralWide + dot.x)];
                    there = std::max(there, dot.share * cover[static_cast<std::size_t>(at)]);
                }
            }
        return thick;
    }

    std::vector<Color> colors;
};

Canvas Paint(int number) {
    constexpr float middle = MuralWide / 2.0f;
    switch (number) {
    case 0: {
        Canvas advert(red);
        advert.Rays({middle, 78}, 18, {0.70f, 0.20f, 0.16f});
        advert.Disc({middle, 78}, 52, cream);
        advert.Box({middle - 13, 52}, {middle + 13, 118}, teal, 8);
        advert.Box({middle - 5, 34}, {middle + 5, 60}, teal, 3);
        advert.Box({middle - 6, 30}, {middle + 6, 37}, amber, 2);
        advert.Box({middle - 13, 76}, {middle + 13, 98}, cream, 1);
        advert.Write("SODA", middle, 91, 8, red);
        advert.Write("TARVELLO", middle, 22, 16, cream);
        advert.Write("COLD & CLEAR", middle, 145, 12, cream);
        return advert;
    }
    case 1: {
        Canvas advert(cream);
        // The smaller cream box covers all but a frame four pixels wide.
        advert.Box({6, 6}, {MuralWide - 6, MuralHigh - 6}, teal, 4);
        advert.Box({10, 10}, {MuralWide - 10, MuralHigh - 10}, cream, 3);
        advert.Write("FRESH", middle, 44, 26, red);
        advert.Fill(amber, [&](float x, float y) { // a loaf
            const Vec2 at((x - middle) / 52, (y - 80) / 22);
            // 1 minus the length is the depth as a part of the radius; times 22 it becomes pixels,
            // exact at the top and bottom of the loaf.
            return (1 - glm::length(at)) * 22;
        });
        for (const float cut : {-24.0f, 0.0f, 24.0f})
            advert.Fill(cream, [&](float x, float y) {
                // A slanted stripe 2.2 to each side of its line. Beyond 11 rows from row 76 the
                // depth shrinks, so the cut runs to a point.
                return 2.2f - std::abs((x - middle - cut) + (y - 78) * 0.6f) - std::max(std::abs(y - 76) - 11, 0.0f);
            });
        advert.Write("BREAD", middle, 133, 24, ink);
        return advert;
    }
    case 2: {
        Canvas advert({0.20f, 0.30f, 0.46f});
        // The middle lies on the lower edge, so only the upper half of the rays and discs shows.
        advert.Rays({middle, 150}, 32, {0.24f, 0.36f, 0.54f});
        advert.Disc({middle, 150}, 62, amber);
        advert.Disc({middle, 150}, 50, red);
        advert.Write("RADIO", middle, 40, 27, cream);
        advert.Write("88.8", middle, 78, 27, amber);
        advert.Write("ALL NIGHT", middle, 136, 11, cream);
        return advert;
    }
    case 3: {
        Canvas wall(white);
        wall.Spray("NOX", 62, {0.80f, 0.16f, 0.30f}, {1, 0.62f, 0.24f}, {0.14f, 0.10f, 0.20f});
        return wall;
    }
    case 4: {
        Canvas wall(white);
        wall.Spray("RIO", 66, {0.10f, 0.42f, 0.66f}, {0.42f, 0.92f, 0.80f}, {0.10f, 0.12f, 0.22f});
        return wall;
    }
    default: {
        Canvas wall(white);
        wall.Spray("K7!", 64, {0.42f, 0.20f, 0.70f}, {0.96f, 0.56f, 0.86f}, {0.97f, 0.96f, 0.92f});
        return wall;
    }
    }
}

}

std::vector<std::uint8_t> PaintMural(int number) {
    const Canvas canvas = Paint(number);
    std::vector<std::uint8_t> pixels;
    pixels.reserve(canvas.colors.size() * 4);
    // Seeded by the number alone, so a mural comes out the same each time.
    Dice dice(static_cast<std::uint64_t>(number) + 40);
    for (const Color &color : canvas.colors) {
        // One throw for all three channels darkens a pixel by up to 7 percent without changing its
        // hue. Sprayed murals are left as they are, so their bare ground stays pure white.
        const float worn = number < Adverts ? 1 - dice.Real(0, 0.07f) : 1;
        for (const float part : {color.r, color.g, color.b})
            pixels.push_back(static_cast<std::uint8_t>(std::clamp(part * worn, 0.0f, 1.0f) * 255));
        pixels.push_back(255);
    }
    return pixels;
}

}
