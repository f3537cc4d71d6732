/*
 * Computes a night skyline in code and hands it out as one shared sprite. The painters work in
 * turn on a single float picture: sky, then three rows of towers from far to near, each covering
 * what stands behind it, and the water last, because it copies rows finished by then. One random
 * source with a fixed seed runs through sky and towers, so adding or reordering a draw changes
 * what is painted after it.
 */
#include "content/icons/icons.h"

#include "engine/mesh.h"
#include "engine/random.h"

#include <array>
#include <cmath>

namespace content::icons {

namespace {

constexpr int Width = 1280, Height = 720, Shore = 565; // pixels; the water begins at the shore

using Picture = std::vector<Vec3>;

Vec3 &At(Picture &picture, int x, int y) {
    return picture[static_cast<std::size_t>(y) * Width + static_cast<std::size_t>(x)];
}

void PaintSky(Picture &picture, Random &random) {
    constexpr Vec3 Top(0.035f, 0.05f, 0.13f), Middle(0.16f, 0.12f, 0.30f), Horizon(0.86f, 0.40f, 0.32f);
    constexpr Vec2 Moon(1010, 116);
    for (int y = 0; y < Shore; ++y) {
        const float down = static_cast<float>(y) / Shore;
        // Both blends give Middle where they meet. The power keeps Horizon low: at 0.775, halfway
        // through the second blend, only 0.5^1.5 = 0.35 of it is mixed in.
        const Vec3 sky = down < 0.55f ? glm::mix(Top, Middle, down / 0.55f)
                                      : glm::mix(Middle, Horizon, std::pow((down - 0.55f) / 0.45f, 1.5f));
        for (int x = 0; x < Width; ++x) {
            const float away = glm::length(Vec2(x, y) - Moon);
            // A halo that fades with distance, plus a disc: full within 33.5 pixels, gone from
            // 34.5, so its rim is one soft pixel wide.
            At(picture, x, y) = sky + Vec3(0.30f, 0.28f, 0.26f) * std::exp(-away / 60) +
                                Vec3(0.72f, 0.70f, 0.60f) * Clamp01(34.5f - away);
        }
    }
    for (int i = 0; i < 260; ++i) {
        const int x = random.Below(Width), y = random.Below(300);
        At(picture, x, y) += Vec3(random.Real(0.15f, 0.75f) * (1 - static_cast<float>(y) / 320));
    }
}

/// A row of towers, from the far ones in the haze to the near, dark ones with lit windows.
void PaintTowers(Picture &picture, Random &random, float tall, Vec3 wall, float lit, int step) {
    for (int x = -20; x < Width;) {
        // The sine makes the skyline swell along x: its factor lies between 0.15 and 1.15, so with
        // tall = 300 no tower exceeds 345 pixels.
        const int width = random.Inclusive(38, 92),
                  height = static_cast<int>(
                      tall * random.Real(0.45f, 1) * (0.65f + 0.5f * std::sin(static_cast<float>(x) * 0.0052f + 0.3f)));
        const int roof = random.Inclusive(0, 2), top = Shore - height;
        const Vec3 shade = wall * random.Real(0.85f, 1.15f),
                   lamp = random.Chance(0.75f) ? Vec3(1, 0.78f, 0.42f) : Vec3(0.7f, 0.86f, 1);
        const auto paint = [&](int left, int right, int from) {
            for (int y = std::max(from, 0); y < Shore; ++y)
                for (int at = std::max(left, 0); at < std::min(right, Width); ++at)
                    At(picture, at, y) = shade;
        };
        paint(x, x + width, top);
        if (roof == 1) paint(x + width / 4, x + width * 3 / 4, top - 14);
        if (roof == 2) paint(x + width / 2 - 1, x + width / 2 + 1, top - 34);
        // With step = 10 a window is 5 wide and 6 high, every 10 columns and 13 rows. The lowest
        // can start at row 556 and end at 561, above the shore, so only columns need a bounds
        // check.
        for (int y = top + 7; y < Shore - 8; y += step + 3) {
            for (int at = x + 5; at + step / 2 < x + width - 4; at += step) {
                if (!random.Chance(lit)) continue;
                const Vec3 glow = lamp * random.Real(0.55f, 1);
                for (int row = 0; row < step / 2 + 1; ++row)
                    for (int column = 0; column < step / 2; ++column)
                        if (at + column >= 0 && at + column < Width) At(picture, at + column, y + row) = glow;
            }
        }
        x += width + random.Inclusive(0, 7);
    }
}

/// The harbour mirrors it all, in broken stripes.
void PaintWater(Picture &picture) {
    for (int y = Shore; y < Height; ++y) {
        const float down = static_cast<float>(y - Shore) / (Height - Shore);
        // The 155 rows of water squeeze in 293 rows of city, from row 564 up to row 272. All lie
        // above the shore, so writing in place never reads water already painted.
        const int mirrored = Shore - 1 - static_cast<int>(static_cast<float>(y - Shore) * 1.9f);
        for (int x = 0; x < Width; ++x) {
            const float wave =
                std::sin(static_cast<float>(y) * 0.9f + std::sin(static_cast<float>(x) * 0.021f) * 2) * (2 + 9 * down);
            const int from = std::clamp(x + static_cast<int>(wave), 0, Width - 1);
            At(picture, x, y) =
                glm::mix(At(picture, from, mirrored) * 0.62f, Vec3(0.03f, 0.04f, 0.09f), 0.25f + 0.6f * down);
        }
    }
}

}

SpritePtr NightCity() {
    static const SpritePtr made = [] {
        Random random(42);
        Picture picture(static_cast<std::size_t>(Width) * Height);
        PaintSky(picture, random);
        PaintTowers(picture, random, 300, {0.36f, 0.21f, 0.33f}, 0.06f, 8);
        PaintTowers(picture, random, 230, {0.17f, 0.12f, 0.25f}, 0.22f, 9);
        PaintTowers(picture, random, 130, {0.055f, 0.055f, 0.12f}, 0.34f, 10);
        PaintWater(picture);
        std::vector<std::uint8_t> pixels;
        pixels.reserve(picture.size() * 4);
        for (const Vec3 &color : picture) {
            // Moon, stars and lamps may have pushed a value past 1; without the clamp it would not
            // fit a byte.
            for (int part = 0; part < 3; ++part)
                pixels.push_back(static_cast<std::uint8_t>(Clamp01(color[part]) * 255));
            pixels.push_back(255);
        }
        Sprite sprite;
        sprite.texture = std::make_shared<Texture>(Width, Height, std::move(pixels), true, false);
        return std::make_shared<const Sprite>(sprite);
    }();
    return made;
}

}
