/*
 * Paints one square texture holding a small picture for each Picture value, and tells where a
 * picture lies on it. PaintPictures gives each slot a Sheet, picks a painter by the order of the
 * values and then fills the slot's margin. Painters work in coordinates from 0 to 1; outlines pass
 * through Sheet::Shape, and all pixels of a painting are set by Mix. Later strokes cover earlier
 * ones, so the order of calls is the order of depth. The dice start from the slot number, which
 * makes the result repeatable. PlaceOn and Sheet must agree on the layout of slots.
 */
#include "content/businesses/pictures.h"

#include "content/city/city.h"
#include "content/city/lettering.h"
#include "content/city/letters.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <functional>

namespace content {

using namespace engine;
using city::Dice;

namespace {

// A slot is 128 pixels wide, of which 120 are painted and 4 on each side are margin; eight by
// eight slots make 1024 pixels.
constexpr int cells = 8, cell = 128, margin = 4, inner = cell - 2 * margin, size = cells * cell; // pixels
// Stops the build once there are more than 64 pictures, since slot 64 would start below the
// texture's last row.
static_assert(static_cast<int>(Picture::Count) <= cells * cells);

constexpr Color white{1, 1, 1}, black{0.04f, 0.04f, 0.06f}, gold{1, 0.80f, 0.36f}, red{0.90f, 0.16f, 0.18f},
    blue{0.14f, 0.42f, 0.98f}, green{0.22f, 0.78f, 0.40f}, paper{0.95f, 0.92f, 0.84f};

Color Grey(float tone) { return {tone, tone, tone}; }

/// A square from 0 to 1, y upwards. What runs over an edge comes back on the other side.
class Sheet {
public:
    // The slot number gives column and row: number 10 is column 2, row 1, so painting starts at
    // pixel 260 across and 132 down. It also seeds the dice, so a picture's random details don't
    // depend on what was painted before it. Inserting a Picture value in the middle shifts the
    // slots after it and changes their random details.
    Sheet(Texture &texture, int number)
        : texture(texture), left(number % cells * cell + margin), top(number / cells * cell + margin),
          dice(static_cast<std::uint64_t>(number) + 17) {}

    // Held by reference: the texture must outlive the sheet.
    Texture &texture;
    int left, top;
    Dice dice;

    // Blends one pixel towards the colour. Its place is wrapped first, so the margin is not
    // touched from here.
    void Mix(int x, int y, Color color, float share) {
        // The remainder is taken twice because % keeps the sign in C++: -3 % 120 is -3, and adding
        // 120 brings it to 117. Pixel 120 becomes 0.
        x = (x % inner + inner) % inner;
        y = (y % inner + inner) % inner;
        // Turns y over, as sheets count upwards and the texture's rows downwards: y = 0 is the
        // lowest of the 120 rows.
        const int column = left + x, row = top + inner - 1 - y;
        if (share > 0) texture.SetPixel(column, row, Lerp(texture.GetPixel(column, row), color, std::min(share, 1.0f)));
    }
    /// Everything closer than nothing to the shape is painted; the edge is soft.
    void Shape(Vec2 low, Vec2 high, Color color, const std::function<float(Vec2)> &distance, float strength = 1) {
        // low and high bound the pixels that are visited, nothing else. A shape that reaches
        // outside them is cut off there, so callers must give a box that holds the whole shape.
        // floor, unlike a cast, also rounds negative places down.
        const auto pixel = [](float at) { return static_cast<int>(std::floor(at * inner)); };
        // One pixel more on each side leaves room for the soft edge.
        for (int y = pixel(low.y) - 1; y <= pixel(high.y) + 1; y++)
            for (int x = pixel(low.x) - 1; x <= pixel(high.x) + 1; x++) {
                // Measured at the pixel's centre and turned from sheet units into pixels; negative
                // is inside.
                const float away = distance((Vec2(x, y) + 0.5f) / static_cast<float>(inner)) * inner;
                // Cover falls from 1 to 0 over one pixel: half a pixel inside gives 1, on the edge
                // 0.5, a quarter outside 0.25. An edge on a pixel border, such as 1, gives full
                // cover within and about none beyond, so a box from 0 to 1 doesn't spill over to
                // the other side.
                Mix(x, y, color, std::clamp(0.5f - away, 0.0f, 1.0f) * strength);
            }
    }
    void Fill(Color color) {
        for (int y = 0; y < inner; y++)
            for (int x = 0; x < inner; x++)
                Mix(x, y, color, 1);
    }
    // The distance is the largest of the four to the sides, negative when the point is within all
    // of them, which keeps the corners square. For a right side at 0.8, a point at 0.9 is 0.1 or
    // 12 pixels outside. If the sides are given the wrong way round, nothing lies inside and
    // practically nothing is painted.
    void Box(float x0, float y0, float x1, float y1, Color color, float strength = 1) {
        Shape(
            {x0, y0}, {x1, y1}, color,
            [&](Vec2 p) { return std::max(std::max(x0 - p.x, p.x - x1), std::max(y0 - p.y, p.y - y1)); }, strength);
    }
    void Disc(Vec2 centre, float radius, Color color, float strength = 1) {
        Shape(
            centre - radius, centre + radius, color, [&](Vec2 p) { return glm::length(p - centre) - radius; },
            strength);
    }
    // radius runs to the middle of the band and half is half its width, so the ring reaches from
    // radius - half to radius + half.
    void Ring(Vec2 centre, float radius, float half, Color color, float strength = 1) {
        Shape(
            centre - radius - half, centre + radius + half, color,
            [&](Vec2 p) { return std::abs(glm::length(p - centre) - radius) - half; }, strength);
    }
    // Takes the nearest point of the stretch from a to b and measures from there, which gives
    // round ends.
    void Line(Vec2 a, Vec2 b, float half, Color color, float strength = 1) {
        Shape(
            glm::min(a, b) - half, glm::max(a, b) + half, color,
            [&](Vec2 p) {
                const Vec2 way = b - a;
                // t is the share of the way from a to b. Clamping holds it at the ends: from 0.2
                // to 0.8, a point at 0.9 would get 1.17 and is held at 1. The small number
                // prevents a division by zero when a and b are the same, which then paints a dot.
                const float t = std::clamp(glm::dot(p - a, way) / std::max(glm::dot(way, way), 1e-6f), 0.0f, 1.0f);
                return glm::length(p - a - way * t) - half;
            },
            strength);
    }
    /// A piece of a disc, from one angle to another; 0 points up, clockwise.
    void Slice(Vec2 centre, float radius, float from, float to, Color color) {
        Shape(centre - radius, centre + radius, color, [&](Vec2 p) {
            const Vec2 way = p - centre;
            // With x before y the angle counts from straight up and clockwise, but comes out
            // between -Pi and Pi. The loop lifts it to from or above: -3.0 becomes 3.28, which
            // falls in a slice from 3.14 to 3.49. Without it, slices on the left half would stay
            // empty.
            float angle = std::atan2(way.x, way.y);
            while (angle < from)
                angle += 2 * Pi;
            // Beyond the last angle the point simply counts as far outside, so the straight sides
            // are hard and only the arc is soft. Neighbouring slices therefore meet without a pale
            // seam.
            return angle <= to ? glm::length(way) - radius : 1.0f;
        });
    }
    // Mixes each pixel towards black or white by a random share of up to strength. It uses two
    // draws per pixel, so placing it before other random details changes them.
    void Speckle(float strength) {
        for (int y = 0; y < inner; y++)
            for (int x = 0; x < inner; x++)
                Mix(x, y, Grey(dice.Chance(50) ? 0 : 1), dice.Real(0, strength));
    }
    /// Wavering lines as in stone.
    void Veins(int count, Color color, float strength) {
        for (int i = 0; i < count; i++) {
            // A vein is 14 short strokes of 0.05, which turn by up to 0.6 radians from one to the
            // next and vary in strength. One that leaves the sheet goes on at the other side, so
            // it has no break where the picture repeats.
            Vec2 at(dice.Real(0, 1), dice.Real(0, 1));
            float angle = dice.Real(0, 6.28f);
            for (int step = 0; step < 14; step++) {
                const Vec2 next = at + Vec2(std::cos(angle), std::sin(angle)) * 0.05f;
                Line(at, next, 0.004f, color, strength * dice.Real(0.3f, 1));
                at = next;
                angle += dice.Real(-0.6f, 0.6f);
            }
        }
    }
    /// The place is the middle.
    void Write(Vec2 middle, float height, std::string_view text, Color color, float narrower = 1) {
        // capitals is the letter height in pixels. Dividing the width by narrower keeps the text
        // centred once the letters are squeezed by the same factor in the call below.
        const float capitals = height * inner, wide = lettering::WidthOf(text, capitals) / narrower;
        // Lettering counts y downwards, so the start is turned over on the way in, half a letter
        // height below the middle, and the callback turns each y back for Mix.
        lettering::Write(
            text, middle.x * inner - wide / 2, (1 - middle.y) * inner + capitals / 2, capitals,
            [&](int x, int y, float cover) { Mix(x, inner - 1 - y, color, cover); }, 1 / narrower);
    }
    /// In lamps, five by seven for a letter.
    void Shine(Vec2 middle, float height, std::string_view text, Color color, float narrower = 1) {
        // One lamp is a seventh of the height.
        const Vec2 dot(height / 7 / narrower, height / 7);
        // A letter takes six columns, five and a gap, and the last has no gap. "RACE 7" is 35
        // columns wide, and at a height of 0.14, with lamps of 0.02, it spans 0.70.
        const Vec2 from = middle - Vec2(static_cast<float>(text.size()) * 6 - 1, 7) * dot * 0.5f;
        for (std::size_t i = 0; i < text.size(); i++)
            for (int row = 0; row < 7; row++)
                for (int column = 0; column < 5; column++) {
                    if (!city::LetterDot(text[i], column, row)) continue;
                    // Row 0 is the top of a letter while y grows upwards, hence 6 - row.
                    const Vec2 at = from + Vec2(static_cast<float>(i) * 6 + static_cast<float>(column), 6 - row) * dot;
                    Box(at.x, at.y, at.x + dot.x, at.y + dot.y, color);
                }
    }
};

// Lays across by across tiles of slightly different grey, then the joints over them. The tiles
// cover the whole sheet, so it needs no Fill before it, and details meant to show must be drawn
// after it.
void Tiles(Sheet &s, int across, Color joint, float half, float variety) {
    const float step = 1 / static_cast<float>(across);
    for (int y = 0; y < across; y++)
        for (int x = 0; x < across; x++) {
            const Vec2 at = Vec2(x, y) * step;
            s.Box(at.x, at.y, at.x + step, at.y + step, Grey(1 - s.dice.Real(0, variety)));
        }
    // The joint at 0 lies half outside, and that half comes back at the far edge. Repeated sheets
    // thus share one joint of full width, and a line at 1 would be superfluous.
    for (int i = 0; i < across; i++) {
        const float at = static_cast<float>(i) * step;
        s.Box(at - half, 0, at + half, 1, joint);
        s.Box(0, at - half, 1, at + half, joint);
    }
}

// Expects the background to be painted already and adds shelves with bottles from below upwards.
void Bottles(Sheet &s, int rows) {
    const std::array tones{red, Color{0.98f, 0.55f, 0.10f}, green, Color{0.20f, 0.60f, 1}, Color{0.98f, 0.85f, 0.20f},
        white, Color{0.55f, 0.25f, 0.70f}, Color{0.36f, 0.20f, 0.12f}};
    for (int row = 0; row < rows; row++) {
        // The bottles take up to 0.72 of a row and start 0.08 above its foot. With five rows that
        // is at most 0.144 of the sheet, which leaves air under the next shelf.
        const float y = (static_cast<float>(row) + 0.08f) / static_cast<float>(rows),
                    tall = 0.72f / static_cast<float>(rows);
        s.Box(0, y - 0.02f, 1, y, Grey(0.75f));
        for (float x = 0.02f; x < 0.95f;) {
            const Color tone = s.dice.Pick(tones);
            const int alike = s.dice.Between(2, 4);
            const float high = tall * s.dice.Real(0.7f, 1);
            // Two to four alike stand together. The limit is tested here too, so a group at the
            // end is cut short; a bottle that starts before 0.95 and is 0.05 wide still ends
            // within the sheet.
            for (int i = 0; i < alike && x < 0.95f; i++, x += 0.062f) {
                s.Box(x, y, x + 0.05f, y + high * 0.72f, tone);
                // The neck starts at 0.70 of the height while the body ends at 0.72, so no gap
                // opens between them.
                s.Box(x + 0.015f, y + high * 0.7f, x + 0.035f, y + high, tone * 0.8f);
                s.Box(x, y + high * 0.25f, x + 0.05f, y + high * 0.45f, white, 0.8f);
            }
        }
    }
}

// Like the bottles, but with a background of its own and a new colour and size for each packet.
// boxes raises the greatest width from 0.14 to 0.20.
void Packets(Sheet &s, int rows, bool boxes) {
    const std::array tones{red, Color{0.98f, 0.60f, 0.12f}, green, blue, Color{0.98f, 0.85f, 0.25f},
        Color{0.85f, 0.40f, 0.70f}, Color{0.30f, 0.75f, 0.80f}};
    s.Fill(Grey(0.35f));
    for (int row = 0; row < rows; row++) {
        const float y = (static_cast<float>(row) + 0.06f) / static_cast<float>(rows),
                    tall = 0.78f / static_cast<float>(rows);
        s.Box(0, y - 0.03f, 1, y, Grey(0.92f));
        for (float x = 0.01f; x < 0.9f;) {
            const float wide = s.dice.Real(0.08f, boxes ? 0.20f : 0.14f), high = tall * s.dice.Real(0.6f, 1);
            const Color tone = s.dice.Pick(tones);
            s.Box(x, y, x + wide - 0.012f, y + high, tone);
            s.Box(x + 0.01f, y + high * 0.5f, x + wide - 0.025f, y + high * 0.75f, s.dice.Chance(60) ? white : gold);
            x += wide;
        }
    }
}

// Paints the dial without hands.
void DrawClock(Sheet &s) {
    const Vec2 middle(0.5f, 0.5f);
    s.Fill(Grey(0.3f));
    s.Disc(middle, 0.49f, {0.34f, 0.22f, 0.13f});
    s.Disc(middle, 0.42f, paper);
    for (int i = 0; i < 12; i++) {
        const float angle = static_cast<float>(i) * Pi / 6;
        // Sine for x and cosine for y make 0 point up and the angle run clockwise, so i = 3 lies
        // on the right.
        const Vec2 way(std::sin(angle), std::cos(angle));
        // i % 3 is zero for marks 0, 3, 6 and 9, which start further in and are twice as thick.
        s.Line(middle + way * (i % 3 ? 0.36f : 0.32f), middle + way * 0.39f, i % 3 ? 0.008f : 0.016f, black);
    }
}

void DrawBadge(Sheet &s) {
    s.Fill({0.10f, 0.22f, 0.52f});
    const Vec2 middle(0.5f, 0.5f);
    // Seven rays with a ball on each tip. They start in the middle, where the discs drawn
    // afterwards cover them.
    for (int i = 0; i < 7; i++) {
        const float angle = static_cast<float>(i) * 2 * Pi / 7;
        s.Line(middle, middle + Vec2(std::sin(angle), std::cos(angle)) * 0.40f, 0.075f, gold);
        s.Disc(middle + Vec2(std::sin(angle), std::cos(angle)) * 0.42f, 0.055f, gold);
    }
    s.Disc(middle, 0.30f, gold);
    // A smaller blue disc over the gold one leaves a gold rim of 0.04.
    s.Disc(middle, 0.26f, {0.10f, 0.22f, 0.52f});
    s.Ring(middle, 0.22f, 0.008f, white);
    s.Write(middle, 0.085f, "POLICE", white);
}

void DrawWanted(Sheet &s) {
    s.Fill({0.90f, 0.82f, 0.62f});
    s.Speckle(0.05f);
    s.Write({0.5f, 0.88f}, 0.13f, "WANTED", {0.30f, 0.16f, 0.10f});
    s.Box(0.2f, 0.26f, 0.8f, 0.76f, {0.62f, 0.54f, 0.42f});
    s.Disc({0.5f, 0.54f}, 0.14f, {0.36f, 0.26f, 0.20f});
    s.Box(0.28f, 0.26f, 0.72f, 0.36f, {0.26f, 0.20f, 0.17f});
    // Drawn after the head so that it lies over the face.
    s.Box(0.36f, 0.52f, 0.64f, 0.58f, black); // a mask
    s.Write({0.5f, 0.13f}, 0.13f, "$50000", red);
}

void DrawBoard(Sheet &s) {
    s.Fill({0.76f, 0.56f, 0.34f});
    s.Speckle(0.10f);
    std::array<Vec2, 9> photos;
    for (std::size_t i = 0; i < photos.size(); i++) {
        // Three by three from the lower left, each shifted by up to 0.04. Centres are at least
        // 0.24 apart and the prints 0.18 wide, so they don't overlap or reach the edge.
        photos[i] = Vec2(0.17f + 0.33f * static_cast<float>(i % 3), 0.18f + 0.32f * static_cast<float>(i / 3)) +
                    Vec2(s.dice.Real(-0.04f, 0.04f), s.dice.Real(-0.04f, 0.04f));
        const Vec2 p = photos[i];
        s.Box(p.x - 0.09f, p.y - 0.09f, p.x + 0.09f, p.y + 0.09f, paper);
        s.Box(p.x - 0.07f, p.y - 0.05f, p.x + 0.07f, p.y + 0.07f,
            i % 2 ? Color{0.35f, 0.42f, 0.50f} : Color{0.50f, 0.40f, 0.32f});
        s.Disc(p, 0.035f, {0.82f, 0.64f, 0.52f});
    }
    // The numbers are places in photos, with 4 in the middle. The threads need the shifted
    // centres, hence the array, and come after the loop to run over the prints.
    for (auto [a, b] : {std::pair{0, 4}, {4, 2}, {4, 7}, {7, 3}, {2, 5}, {1, 4}, {8, 4}})
        s.Line(photos[static_cast<std::size_t>(a)], photos[static_cast<std::size_t>(b)], 0.007f, red);
}

void DrawScreenOf(Sheet &s, Picture picture) {
    // Green is for the odds alone; the other two pictures that come here use white.
    const Color ink = picture == Picture::Odds ? Color{0.30f, 1, 0.50f} : white;
    if (picture == Picture::Odds) {
        s.Fill({0.02f, 0.07f, 0.05f});
        const char *names[]{"COMET", "JOKER", "ROSIE", "TITAN", "DUKE"}, *odds[]{"2:1", "5:1", "9:2", "3:1", "8:1"};
        for (int i = 0; i < 5; i++) {
            // Five lines from 0.86 down to 0.14. The third, i = 2, is gold in name and odds.
            const float y = 0.86f - 0.18f * static_cast<float>(i);
            s.Shine({0.32f, y}, 0.085f, names[i], i == 2 ? gold : ink);
            s.Shine({0.82f, y}, 0.085f, odds[i], i == 2 ? gold : ink);
        }
    } else if (picture == Picture::Race) {
        s.Fill({0.36f, 0.62f, 0.30f});
        s.Box(0, 0.62f, 1, 1, {0.50f, 0.74f, 0.94f});
        s.Box(0, 0.50f, 1, 0.64f, {0.25f, 0.46f, 0.24f});
        s.Box(0, 0.14f, 1, 0.44f, {0.80f, 0.62f, 0.40f});
        for (int i = 0; i < 4; i++) { // horses and their riders
            // The strokes reach from 0.022 left of this point to 0.232 right of it. With starts
            // from 0.03 to 0.75, all four horses stay between 0.008 and 0.982 and none wraps
            // round.
            const Vec2 at(0.03f + 0.24f * static_cast<float>(i), 0.17f + 0.07f * static_cast<float>(i % 2));
            const Color coat = i % 2 ? Color{0.46f, 0.24f, 0.13f} : Color{0.20f, 0.12f, 0.09f},
                        shirt = std::array{red, gold, blue, white}[static_cast<std::size_t>(i)];
            const auto stroke = [&](Vec2 from, Vec2 to, float half, Color color) {
                s.Line(at + from, at + to, half, color);
            };
            stroke({0.06f, 0.13f}, {0.13f, 0.13f}, 0.030f, coat);     // trunk
            stroke({0.14f, 0.14f}, {0.185f, 0.215f}, 0.017f, coat);   // neck
            stroke({0.185f, 0.215f}, {0.22f, 0.185f}, 0.012f, coat);  // head
            stroke({0.035f, 0.15f}, {-0.005f, 0.11f}, 0.008f, black); // tail
            constexpr Vec2 legs[][3]{{{0.05f, 0.12f}, {0.015f, 0.075f}, {-0.015f, 0.045f}},
                {{0.065f, 0.11f}, {0.055f, 0.055f}, {0.015f, 0.02f}},
                {{0.135f, 0.12f}, {0.185f, 0.095f}, {0.215f, 0.055f}},
                {{0.125f, 0.11f}, {0.155f, 0.06f}, {0.125f, 0.02f}}}; // at a gallop
            for (const auto &[hip, knee, hoof] : legs) {
                stroke(hip, knee, 0.011f, coat);
                stroke(knee, hoof, 0.007f, coat);
            }
            stroke({0.085f, 0.165f}, {0.125f, 0.215f}, 0.020f, shirt); // the rider bends forward
            stroke({0.125f, 0.205f}, {0.155f, 0.17f}, 0.008f, shirt);
            s.Disc(at + Vec2(0.143f, 0.247f), 0.019f, shirt);
        }
        s.Box(0, 0.12f, 1, 0.14f, white);
    } else {
        s.Fill({0.32f, 0.02f, 0.04f});
        s.Shine({0.5f, 0.74f}, 0.14f, "RACE 7", white);
        // Four characters make 23 columns of 0.30 / 7, or 0.986 of the width. A fifth at this
        // height would run over the edge and come back on the left.
        s.Shine({0.5f, 0.36f}, 0.30f, "2:47", gold);
    }
}

void DrawWheel(Sheet &s) {
    const Vec2 middle(0.5f, 0.5f);
    s.Fill(black);
    const std::array tones{red, gold, Color{0.20f, 0.30f, 0.85f}, white, green, Color{0.75f, 0.25f, 0.80f}};
    // Eighteen slices of 20 degrees take six colours three times round. As 18 divides evenly by 6,
    // the last slice and the first differ as well.
    for (int i = 0; i < 18; i++)
        s.Slice(middle, 0.47f, static_cast<float>(i) * Pi / 9, static_cast<float>(i + 1) * Pi / 9,
            tones[static_cast<std::size_t>(i) % tones.size()]);
    // Covers the outer edge of the slices, from 0.45 to 0.49.
    s.Ring(middle, 0.47f, 0.02f, gold);
    s.Disc(middle, 0.13f, gold);
    s.Disc(middle, 0.09f, red);
}

void DrawCompass(Sheet &s) {
    const Vec2 middle(0.5f, 0.5f);
    s.Fill({0.93f, 0.90f, 0.82f});
    s.Disc(middle, 0.48f, {0.16f, 0.36f, 0.30f});
    s.Disc(middle, 0.44f, {0.90f, 0.86f, 0.77f});
    // Draws four arms, each of two triangles: middle, tip and a corner beside the arm. One is
    // light and one dark, which makes the arm look folded.
    const auto star = [&](float turn, float length, Color light, Color dark) {
        for (int i = 0; i < 4; i++) {
            const float angle = turn + static_cast<float>(i) * Pi / 2;
            const Vec2 out(std::sin(angle), std::cos(angle)), side(out.y, -out.x);
            for (float half : {-1.0f, 1.0f}) {
                const Vec2 tip = middle + out * length, corner = middle + (out + side * half) * 0.08f;
                s.Shape(middle - length, middle + length, half < 0 ? light : dark, [&](Vec2 p) {
                    const auto beyond = [&](Vec2 a, Vec2 b) {
                        // The distance from p to the line through a and b, by the cross product.
                        // The triangles mirror each other and run round in opposite directions;
                        // multiplying by half, -1 or 1, makes the inside negative for both.
                        return ((b.x - a.x) * (p.y - a.y) - (b.y - a.y) * (p.x - a.x)) * half / glm::length(b - a);
                    };
                    // A point is inside when it is on the inner side of all three lines, so the
                    // largest distance decides.
                    return std::max({beyond(middle, tip) * 1.0f, beyond(tip, corner), beyond(corner, middle)});
                });
            }
        }
    };
    // The short diagonal star goes first, so the long one lies over its inner parts.
    star(Pi / 4, 0.30f, {0.86f, 0.70f, 0.42f}, {0.66f, 0.50f, 0.26f});
    star(0, 0.42f, {0.28f, 0.52f, 0.42f}, {0.12f, 0.30f, 0.25f});
    s.Ring(middle, 0.46f, 0.008f, gold);
    s.Disc(middle, 0.05f, gold);
}

/// Paintings, signs and sheets of paper.
void DrawHanging(Sheet &s, Picture picture) {
    // Paints what lies under a wavy line. The sine adds at most wave to the height, so height +
    // wave is a sufficient upper bound.
    const auto below = [&](float height, float wave, float phase, float steep, Color color) {
        s.Shape({0, 0}, {1, height + wave}, color,
            [=](Vec2 p) { return p.y - height - wave * std::sin(p.x * steep + phase); });
    };
    switch (picture) {
    case Picture::Hills:
        s.Fill({0.96f, 0.80f, 0.60f});
        s.Disc({0.66f, 0.66f}, 0.12f, {0.99f, 0.93f, 0.74f});
        // The hills go from the farthest and highest to the nearest and lowest; the other way
        // round, the far ones would hide the near ones.
        below(0.52f, 0.07f, 1, 5, {0.66f, 0.52f, 0.56f});
        below(0.38f, 0.06f, 3, 7, {0.38f, 0.46f, 0.42f});
        below(0.20f, 0.05f, 5, 6, {0.24f, 0.34f, 0.26f});
        for (float x : {0.16f, 0.24f, 0.80f})
            s.Shape({x - 0.05f, 0.2f}, {x + 0.05f, 0.5f}, {0.14f, 0.24f, 0.20f},
                [x](Vec2 p) { return std::max(std::abs(p.x - x) - (0.48f - p.y) * 0.16f, 0.22f - p.y); });
        break;
    case Picture::Harbour:
        s.Fill({0.70f, 0.84f, 0.90f});
        s.Box(0, 0, 1, 0.40f, {0.20f, 0.44f, 0.56f});
        for (int i = 0; i < 14; i++)
            s.Box(s.dice.Real(0, 0.9f), 0.02f + 0.026f * static_cast<float>(i), s.dice.Real(0.1f, 1),
                0.026f + 0.026f * static_cast<float>(i), {0.46f, 0.68f, 0.76f}, 0.5f);
        for (const auto &[x, size] : {std::pair{0.34f, 1.0f}, {0.72f, 0.62f}}) {
            // The smaller boat is set a little higher, at about 0.363 against 0.34, and so looks
            // farther off.
            const float y = 0.34f + 0.06f * (1 - size);
            s.Shape({x - 0.2f, y - 0.1f}, {x + 0.2f, y + 0.02f}, {0.36f, 0.18f, 0.12f}, [=](Vec2 p) {
                // The hull lies between keel and deck and narrows downwards: for size 1, half its
                // width is 0.14 at the deck and 0.091 at the keel.
                return std::max(
                    {p.y - y, y - 0.07f * size - p.y, std::abs(p.x - x) - (0.10f + (p.y - y) * 0.5f) * 1.4f * size});
            });
            s.Shape({x - 0.2f, y}, {x + 0.2f, y + 0.5f}, {0.97f, 0.94f, 0.86f}, [=](Vec2 p) {
                const float up = (p.y - y - 0.02f) / size;
                // The sail is a triangle on the right of the mast, widest at its foot and closing
                // at 0.42. up is divided by size so both boats have the same form.
                return std::max({-up, x - p.x, p.x - x - (0.42f - up) * 0.36f * size});
            });
            s.Line({x, y}, {x, y + 0.44f * size}, 0.006f, {0.24f, 0.16f, 0.12f});
        }
        break;
    case Picture::Portrait:
        s.Fill({0.24f, 0.20f, 0.17f});
        s.Disc({0.5f, 0.55f}, 0.42f, {0.36f, 0.29f, 0.22f});
        s.Shape({0.1f, 0}, {0.9f, 0.4f}, {0.12f, 0.13f, 0.20f},
            [](Vec2 p) { return glm::length((p - Vec2(0.5f, 0)) * Vec2(0.9f, 1.1f)) - 0.36f; });
        // The collar is a wedge that widens upwards from 0.14. The head comes later and covers its
        // upper end.
        s.Shape({0.4f, 0.1f}, {0.6f, 0.4f}, white, [](Vec2 p) { return std::abs(p.x - 0.5f) - (p.y - 0.14f) * 0.28f; });
        s.Line({0.5f, 0.20f}, {0.5f, 0.34f}, 0.020f, red);
        s.Disc({0.5f, 0.58f}, 0.155f, {0.86f, 0.68f, 0.55f});
        s.Shape({0.3f, 0.6f}, {0.7f, 0.85f}, {0.74f, 0.74f, 0.72f}, [](Vec2 p) {
            // The hair is the part of a slightly larger disc that lies above a slanting line, so
            // the face stays free below it.
            return std::max(glm::length(p - Vec2(0.5f, 0.60f)) - 0.18f, 0.655f - p.y + (p.x - 0.5f) * 0.15f);
        });
        for (float x : {0.45f, 0.55f})
            s.Disc({x, 0.59f}, 0.013f, black);
        s.Line({0.46f, 0.505f}, {0.55f, 0.505f}, 0.008f, {0.60f, 0.30f, 0.26f});
        break;
    case Picture::Shapes:
        s.Fill({0.95f, 0.91f, 0.83f});
        s.Box(0.10f, 0.46f, 0.52f, 0.90f, {0.84f, 0.38f, 0.24f});
        // At a strength of 0.92 a little of the square underneath shines through.
        s.Disc({0.60f, 0.48f}, 0.25f, {0.16f, 0.34f, 0.44f}, 0.92f);
        s.Box(0.56f, 0.10f, 0.88f, 0.34f, gold);
        s.Line({0.08f, 0.16f}, {0.92f, 0.76f}, 0.009f, black);
        break;
    case Picture::CityMap:
        s.Fill({0.80f, 0.80f, 0.70f});
        s.Box(0, 0, 1, 0.20f, {0.36f, 0.62f, 0.80f});
        s.Disc({0.30f, 0.62f}, 0.12f, {0.62f, 0.80f, 0.52f});
        // Five streets in each direction, all a little slanted. They come after the park and
        // before the coast road and the marks, which lie on top.
        for (int i = 0; i < 5; i++) {
            const float at = 0.12f + 0.19f * static_cast<float>(i);
            s.Line({at, 0.22f}, {at + 0.05f, 1}, 0.012f, white);
            s.Line(
                {0, 0.26f + 0.16f * static_cast<float>(i)}, {1, 0.30f + 0.16f * static_cast<float>(i)}, 0.012f, white);
        }
        s.Line({0, 0.24f}, {1, 0.22f}, 0.020f, {0.98f, 0.76f, 0.30f});
        for (Vec2 at : {Vec2(0.62f, 0.66f), Vec2(0.42f, 0.40f), Vec2(0.80f, 0.46f)})
            s.Disc(at, 0.022f, red);
        break;
    case Picture::Chart:
        s.Fill({0.97f, 0.98f, 1});
        for (int i = 0; i < 6; i++) {
            const float x = 0.12f + 0.135f * static_cast<float>(i);
            // A bar gains at most 0.06 from the dice, but the step to the next is 0.09, so the
            // bars rise from left to right whatever is drawn.
            s.Box(x, 0.14f, x + 0.09f, 0.26f + 0.09f * static_cast<float>(i) + s.dice.Real(0, 0.06f),
                i == 5 ? Color{0.98f, 0.62f, 0.20f} : Color{0.30f, 0.58f, 0.90f});
        }
        s.Line({0.10f, 0.36f}, {0.90f, 0.88f}, 0.010f, red);
        s.Box(0.08f, 0.12f, 0.94f, 0.135f, Grey(0.4f));
        break;
    case Picture::Notice:
        s.Fill(white);
        s.Box(0, 0.84f, 1, 1, {0.16f, 0.36f, 0.62f});
        for (int i = 0; i < 3; i++) {
            const float y = 0.66f - 0.26f * static_cast<float>(i);
            s.Disc({0.18f, y}, 0.085f, i == 1 ? Color{0.98f, 0.76f, 0.20f} : red);
            s.Disc({0.18f, y}, 0.058f, white);
            s.Line({0.14f, y - 0.04f}, {0.22f, y + 0.04f}, 0.013f, i == 1 ? black : red);
            // The third line of text ends at 0.68 instead of 0.92, like the end of a paragraph.
            for (int line = 0; line < 3; line++)
                s.Box(0.34f, y + 0.045f - 0.05f * static_cast<float>(line), line == 2 ? 0.68f : 0.92f,
                    y + 0.065f - 0.05f * static_cast<float>(line), Grey(0.45f));
        }
        break;
    case Picture::Diploma:
        s.Fill({0.96f, 0.93f, 0.84f});
        s.Box(0.06f, 0.06f, 0.94f, 0.94f, gold, 0.6f);
        // Paper painted over the gold leaves a frame 0.02 wide.
        s.Box(0.08f, 0.08f, 0.92f, 0.92f, {0.96f, 0.93f, 0.84f});
        s.Box(0.26f, 0.74f, 0.74f, 0.80f, {0.30f, 0.22f, 0.16f});
        for (int line = 0; line < 4; line++)
            s.Box(0.18f, 0.60f - 0.08f * static_cast<float>(line), 0.82f, 0.615f - 0.08f * static_cast<float>(line),
                Grey(0.55f));
        s.Disc({0.74f, 0.20f}, 0.075f, red);
        s.Disc({0.74f, 0.20f}, 0.045f, gold);
        break;
    case Picture::FireSign:
        s.Fill({0.86f, 0.08f, 0.08f});
        s.Box(0.36f, 0.14f, 0.60f, 0.62f, white);
        s.Disc({0.48f, 0.62f}, 0.12f, white);
        s.Box(0.44f, 0.70f, 0.52f, 0.84f, white);
        s.Line({0.50f, 0.80f}, {0.76f, 0.70f}, 0.026f, white);
        break;
    // Catches whatever value has no case above, so a new hanging picture shows this sign until it
    // gets one.
    default: // high voltage
        s.Fill({0.99f, 0.82f, 0.12f});
        s.Line({0.58f, 0.88f}, {0.38f, 0.50f}, 0.05f, black);
        s.Line({0.38f, 0.50f}, {0.62f, 0.52f}, 0.045f, black);
        s.Line({0.62f, 0.52f}, {0.44f, 0.14f}, 0.045f, black);
        break;
    }
}

void DrawFloor(Sheet &s, Picture picture) {
    switch (picture) {
    case Picture::WetTiles:
        Tiles(s, 3, Grey(0.55f), 0.008f, 0.10f);
        s.Speckle(0.04f);
        break;
    case Picture::Horseshoes:
        s.Fill({0.10f, 0.34f, 0.21f});
        for (Vec2 at : {Vec2(0.25f, 0.28f), Vec2(0.75f, 0.78f)}) {
            s.Ring(at, 0.11f, 0.022f, {0.72f, 0.62f, 0.30f});
            // Opens the ring at the bottom by painting over it in the ground colour. Both colours
            // have to stay the same, and the speckle comes last so the patch has the same grain as
            // the rest.
            s.Box(at.x - 0.06f, at.y - 0.16f, at.x + 0.06f, at.y - 0.04f, {0.10f, 0.34f, 0.21f});
        }
        s.Speckle(0.07f);
        break;
    case Picture::Marble:
        s.Fill(Grey(0.99f));
        s.Veins(9, {0.72f, 0.64f, 0.56f}, 0.5f);
        Tiles(s, 1, Grey(0.80f), 0.004f, 0);
        s.Veins(9, {0.76f, 0.68f, 0.60f}, 0.45f);
        break;
    case Picture::Fans:
        s.Fill({0.46f, 0.07f, 0.11f});
        // The two fans are half a sheet apart in both directions, so the repeated picture shows
        // staggered rows.
        for (Vec2 at : {Vec2(0.25f, 0.15f), Vec2(0.75f, 0.65f)}) {
            for (int i = -3; i <= 3; i++) {
                // Seven ribs, from -1.08 to 1.08 radians around straight up.
                const float angle = static_cast<float>(i) * 0.36f;
                s.Line(at, at + Vec2(std::sin(angle), std::cos(angle)) * 0.24f, 0.010f, {0.82f, 0.56f, 0.22f});
                s.Disc(at + Vec2(std::sin(angle), std::cos(angle)) * 0.27f, 0.020f, {0.92f, 0.66f, 0.28f});
            }
            s.Disc(at, 0.035f, {0.92f, 0.66f, 0.28f});
        }
        s.Speckle(0.07f);
        break;
    case Picture::Limestone:
        Tiles(s, 1, Grey(0.80f), 0.005f, 0.03f);
        s.Speckle(0.05f);
        break;
    case Picture::Parquet:
        for (int row = 0; row < 10; row++) {
            const float y = static_cast<float>(row) / 10;
            float x = s.dice.Real(0, 0.4f);
            // Three boards at steps of 0.34 cover 1.02, enough for any start. From 0.3, the third
            // runs from 0.98 to 1.315 and comes back in on the left up to 0.315, so the row has no
            // break at the edge.
            for (int i = 0; i < 3; i++, x += 0.34f)
                s.Box(x, y, x + 0.335f, y + 0.094f, Grey(s.dice.Real(0.80f, 1)));
            s.Box(0, y + 0.094f, 1, y + 0.1f, Grey(0.6f));
        }
        s.Speckle(0.05f);
        break;
    case Picture::IceFloor:
        s.Fill(white);
        // Both joints are centred on the edge, and half of each appears on the opposite side.
        // Tiles laid next to each other show one whole line.
        s.Box(0, -0.003f, 1, 0.003f, Grey(0.86f));
        s.Box(-0.003f, 0, 0.003f, 1, Grey(0.86f));
        break;
    case Picture::Linoleum:
        s.Fill(Grey(0.95f));
        for (int i = 0; i < 60; i++)
            s.Disc({s.dice.Real(0, 1), s.dice.Real(0, 1)}, s.dice.Real(0.004f, 0.012f), Grey(s.dice.Real(0.7f, 1)));
        for (int i = 0; i < 7; i++) { // scratches
            const Vec2 at(s.dice.Real(0, 1), s.dice.Real(0, 1));
            s.Line(at, at + Vec2(s.dice.Real(-0.2f, 0.2f), s.dice.Real(-0.1f, 0.1f)), 0.003f, Grey(0.75f), 0.6f);
        }
        break;
    case Picture::Concrete:
        s.Fill(Grey(0.92f));
        s.Speckle(0.09f);
        s.Veins(4, Grey(0.62f), 0.35f);
        break;
    case Picture::Coffers:
        s.Fill(Grey(0.98f));
        s.Box(0.14f, 0.14f, 0.86f, 0.86f, Grey(0.80f));
        s.Box(0.20f, 0.20f, 0.80f, 0.80f, Grey(0.68f));
        // A lighter strip along the lower side of the recess, drawn over it to suggest depth.
        s.Box(0.20f, 0.20f, 0.80f, 0.24f, Grey(0.90f));
        s.Disc({0.5f, 0.5f}, 0.07f, gold);
        break;
    case Picture::Panels:
        s.Fill(Grey(0.97f));
        s.Box(0, -0.006f, 1, 0.006f, Grey(0.78f));
        s.Box(-0.006f, 0, 0.006f, 1, Grey(0.78f));
        break;
    default:
        Tiles(s, 2, Grey(0.78f), 0.006f, 0.02f);
        for (int i = 0; i < 90; i++)
            s.Disc({s.dice.Real(0, 1), s.dice.Real(0, 1)}, 0.005f, Grey(0.72f));
        break;
    }
}

void DrawWall(Sheet &s, Picture picture) {
    switch (picture) {
    case Picture::Damask:
        s.Fill(Grey(0.93f));
        for (Vec2 at : {Vec2(0.25f, 0.25f), Vec2(0.75f, 0.75f)}) {
            s.Ring(at, 0.10f, 0.016f, white);
            s.Disc(at, 0.045f, white);
            for (float side : {-1.0f, 1.0f})
                s.Line(at + Vec2(0, side * 0.10f), at + Vec2(0, side * 0.20f), 0.02f, white);
        }
        break;
    case Picture::Wainscot:
        s.Fill(Grey(0.92f));
        s.Box(0.08f, 0.10f, 0.92f, 0.90f, Grey(0.70f));
        s.Box(0.11f, 0.13f, 0.89f, 0.87f, Grey(0.98f));
        break;
    case Picture::Planks:
        for (int i = 0; i < 8; i++) {
            const float x = static_cast<float>(i) / 8;
            s.Box(x, 0, x + 0.125f, 1, Grey(s.dice.Real(0.82f, 1)));
            // The groove is on the left of a plank only; on the right the next plank brings its
            // own, and after the last one the repeated sheet does.
            s.Box(x, 0, x + 0.008f, 1, Grey(0.55f));
            for (int line = 0; line < 3; line++) {
                const float at = x + s.dice.Real(0.02f, 0.11f);
                s.Line({at, 0}, {at + s.dice.Real(-0.01f, 0.01f), 1}, 0.003f, Grey(0.72f), 0.6f);
            }
        }
        break;
    default: // deposit boxes
        s.Fill(Grey(0.45f));
        for (int y = 0; y < 6; y++)
            for (int x = 0; x < 4; x++) {
                // Four across and six high, each place 0.25 by 0.167. The doors are smaller than
                // that, and the dark ground shows between them.
                const Vec2 at(static_cast<float>(x) / 4, static_cast<float>(y) / 6);
                s.Box(at.x + 0.012f, at.y + 0.012f, at.x + 0.238f, at.y + 0.155f, Grey(s.dice.Real(0.78f, 0.92f)));
                s.Disc(at + Vec2(0.06f, 0.085f), 0.014f, gold);
                s.Disc(at + Vec2(0.18f, 0.085f), 0.014f, Grey(0.3f));
            }
        break;
    }
}

void DrawThing(Sheet &s, Picture picture) {
    const Vec2 middle(0.5f, 0.5f);
    const auto word = [&](std::string_view text, Color ground, Color ink) {
        s.Fill(ground); // hangs on a board that is three to four times as wide as high
        // Reckons the width of one dot if the word is to fill 0.90 of the sheet, at five columns
        // and a gap for a letter. "CASHIER" has 41 columns of 0.022 against a height of 0.086, so
        // it is drawn about 3.9 times narrower, and a wide board stretches it back. text must not
        // be empty.
        const float wide = 0.90f / (static_cast<float>(text.size()) * 6 - 1), high = 0.60f / 7;
        s.Write(middle, 0.60f, text, ink, high / wide);
    };
    switch (picture) {
    case Picture::Fridge:
        s.Fill({0.62f, 0.84f, 1});
        Bottles(s, 5);
        break;
    case Picture::Goods:
        return Packets(s, 4, true);
    case Picture::Snacks:
        return Packets(s, 5, false);
    case Picture::Odds:
    case Picture::Race:
    case Picture::Countdown:
        return DrawScreenOf(s, picture);
    case Picture::Reels: {
        s.Fill(white);
        const std::array tones{red, gold, green, Color{0.60f, 0.20f, 0.75f}};
        for (int x = 0; x < 3; x++) {
            for (int y = 0; y < 3; y++) {
                const Vec2 at(0.17f + 0.33f * static_cast<float>(x), 0.17f + 0.33f * static_cast<float>(y));
                // The middle row shows three sevens; the rows above and below get random colours.
                if (y == 1)
                    s.Write(at, 0.22f, "7", red);
                else
                    s.Disc(at, 0.09f, s.dice.Pick(tones));
            }
            s.Box(0.325f * static_cast<float>(x), 0, 0.325f * static_cast<float>(x) + 0.02f, 1, black);
        }
        s.Box(0, 0.47f, 1, 0.49f, red, 0.7f);
        break;
    }
    case Picture::SlotArt:
        s.Fill({0.85f, 0.10f, 0.55f});
        for (int i = 0; i < 12; i++)
            s.Slice(middle, 0.8f, static_cast<float>(i) * Pi / 6, (static_cast<float>(i) + 0.5f) * Pi / 6,
                {0.10f, 0.85f, 0.90f});
        s.Box(0.04f, 0.34f, 0.96f, 0.66f, {0.30f, 0.02f, 0.24f});
        s.Write(middle, 0.19f, "LUCKY", gold);
        break;
    case Picture::Cards:
        s.Fill({0.05f, 0.42f, 0.26f});
        s.Ring({0.5f, 1.0f}, 0.62f, 0.008f, gold);
        for (int i = 0; i < 5; i++) {
            const float angle = (static_cast<float>(i) - 2) * 0.42f;
            const Vec2 at = Vec2(0.5f, 1.0f) + Vec2(std::sin(angle), -std::cos(angle)) * 0.78f;
            s.Box(at.x - 0.045f, at.y - 0.065f, at.x + 0.045f, at.y + 0.065f, white);
            s.Disc(at, 0.02f, i % 2 ? red : black);
        }
        break;
    case Picture::Roulette:
        s.Fill({0.05f, 0.42f, 0.26f});
        for (int y = 0; y < 4; y++)
            for (int x = 0; x < 4; x++)
                s.Box(0.04f + 0.11f * static_cast<float>(x), 0.10f + 0.20f * static_cast<float>(y),
                    0.14f + 0.11f * static_cast<float>(x), 0.28f + 0.20f * static_cast<float>(y),
                    (x + y) % 2 ? red : black);
        s.Disc({0.74f, 0.5f}, 0.235f, {0.36f, 0.20f, 0.10f});
        // An even number of slices, so red and black alternate across the start as well.
        for (int i = 0; i < 18; i++)
            s.Slice({0.74f, 0.5f}, 0.19f, static_cast<float>(i) * Pi / 9, static_cast<float>(i + 1) * Pi / 9,
                i % 2 ? red : black);
        s.Disc({0.74f, 0.5f}, 0.10f, {0.55f, 0.34f, 0.16f});
        s.Disc({0.74f, 0.5f}, 0.03f, gold);
        break;
    case Picture::Wheel:
        return DrawWheel(s);
    case Picture::Clock:
        return DrawClock(s);
    case Picture::Badge:
        return DrawBadge(s);
    case Picture::Wanted:
        return DrawWanted(s);
    case Picture::Poster:
        s.Fill({0.16f, 0.46f, 0.80f});
        s.Disc({0.5f, 0.58f}, 0.26f, {0.98f, 0.80f, 0.28f});
        s.Shape({0, 0}, {1, 0.5f}, {0.10f, 0.26f, 0.36f},
            [](Vec2 p) { return p.y - 0.34f - 0.08f * std::sin(p.x * 12.56f); });
        s.Write({0.5f, 0.12f}, 0.11f, "SUMMER", white);
        break;
    case Picture::Board:
        return DrawBoard(s);
    case Picture::Rack:
        s.Fill({0.04f, 0.05f, 0.08f});
        for (int row = 0; row < 14; row++) {
            const float y = 0.03f + 0.068f * static_cast<float>(row);
            s.Box(0.04f, y, 0.96f, y + 0.052f, {0.11f, 0.13f, 0.18f});
            // A lamp that fails its draw stays dark. The second colour draw is made only if the
            // first fails: most lamps are blue, and the rest divide evenly into green and orange.
            for (int i = 0; i < 12; i++)
                if (s.dice.Chance(45))
                    s.Disc({0.10f + 0.07f * static_cast<float>(i), y + 0.026f}, 0.010f,
                        s.dice.Chance(80)   ? Color{0.25f, 0.95f, 1}
                        : s.dice.Chance(50) ? Color{0.40f, 1, 0.50f}
                                            : Color{1, 0.60f, 0.20f});
        }
        break;
    case Picture::Screen:
        s.Fill({0.07f, 0.16f, 0.30f});
        s.Box(0, 0.90f, 1, 1, {0.22f, 0.48f, 0.85f});
        for (int i = 0; i < 7; i++)
            s.Box(0.08f, 0.78f - 0.11f * static_cast<float>(i), 0.08f + s.dice.Real(0.25f, 0.8f),
                0.83f - 0.11f * static_cast<float>(i), i % 3 ? Color{0.62f, 0.80f, 0.96f} : gold, 0.9f);
        break;
    case Picture::Logo:
        s.Fill({0.02f, 0.05f, 0.14f});
        s.Ring(middle, 0.30f, 0.045f, {0.25f, 0.62f, 1});
        s.Ring(middle, 0.17f, 0.035f, {0.55f, 0.85f, 1});
        s.Disc(middle, 0.06f, white);
        s.Line({0.5f, 0.5f}, {0.84f, 0.84f}, 0.03f, white);
        break;
    case Picture::Compass:
        return DrawCompass(s);
    case Picture::Locker:
        s.Fill(Grey(0.55f));
        s.Box(0.03f, 0.02f, 0.97f, 0.98f, Grey(0.95f));
        for (int i = 0; i < 4; i++)
            s.Box(0.25f, 0.80f + 0.035f * static_cast<float>(i), 0.75f, 0.815f + 0.035f * static_cast<float>(i),
                Grey(0.45f));
        s.Box(0.80f, 0.44f, 0.88f, 0.56f, Grey(0.35f));
        break;
    case Picture::Papers:
        s.Fill({0.80f, 0.62f, 0.44f});
        for (int i = 0; i < 6; i++) {
            // The centres keep far enough from the edges for a sheet of 0.22 by 0.28 to fit, so
            // none wraps round. Later sheets lie over earlier ones.
            const Vec2 at(s.dice.Real(0.15f, 0.85f), s.dice.Real(0.15f, 0.85f));
            s.Box(at.x - 0.11f, at.y - 0.14f, at.x + 0.11f, at.y + 0.14f,
                i % 4 == 3 ? Color{0.98f, 0.90f, 0.50f} : white);
            for (int line = 0; line < 4; line++)
                s.Box(at.x - 0.08f, at.y - 0.09f + 0.05f * static_cast<float>(line), at.x + 0.06f,
                    at.y - 0.08f + 0.05f * static_cast<float>(line), Grey(0.55f));
        }
        break;
    case Picture::Lottery:
        s.Fill({0.98f, 0.86f, 0.16f});
        s.Write({0.5f, 0.70f}, 0.14f, "LOTTO", {0.80f, 0.06f, 0.10f});
        s.Write({0.5f, 0.34f}, 0.17f, "$12 M", {0.06f, 0.20f, 0.60f});
        s.Ring(middle, 0.47f, 0.015f, red);
        break;
    case Picture::Stars:
        s.Fill({1, 0.46f, 0.10f});
        for (int i = 0; i < 12; i++) {
            const float angle = static_cast<float>(i) * Pi / 6;
            s.Line(middle, middle + Vec2(std::sin(angle), std::cos(angle)) * 0.46f, 0.09f, {1, 0.92f, 0.20f});
        }
        s.Write(middle, 0.20f, "$2", red);
        break;
    case Picture::Binders:
        s.Fill({0.30f, 0.28f, 0.27f});
        for (int row = 0; row < 4; row++)
            for (int i = 0; i < 11; i++) {
                const std::array tones{Color{0.30f, 0.42f, 0.62f}, Color{0.62f, 0.28f, 0.26f},
                    Color{0.34f, 0.50f, 0.38f}, Grey(0.84f), Color{0.80f, 0.66f, 0.36f}};
                const float x = 0.02f + 0.088f * static_cast<float>(i), y = 0.03f + 0.25f * static_cast<float>(row);
                // Leaves out a binder now and then, and the dark ground shows as a gap.
                if (s.dice.Chance(10)) continue;
                s.Box(x, y, x + 0.078f, y + 0.19f, s.dice.Pick(tones));
                s.Box(x + 0.016f, y + 0.10f, x + 0.062f, y + 0.15f, white);
            }
        break;
    case Picture::Keypad:
        s.Fill({0.12f, 0.13f, 0.16f});
        for (int y = 0; y < 4; y++)
            for (int x = 0; x < 10; x++)
                s.Box(0.04f + 0.093f * static_cast<float>(x), 0.10f + 0.21f * static_cast<float>(y),
                    0.118f + 0.093f * static_cast<float>(x), 0.27f + 0.21f * static_cast<float>(y), Grey(0.42f));
        break;
    case Picture::BetWord:
        return word("BETS", {0.02f, 0.16f, 0.09f}, gold);
    case Picture::ExchangeWord:
        return word("TELLER", {0.06f, 0.20f, 0.16f}, gold);
    case Picture::CashierWord:
        return word("CASHIER", {0.20f, 0.02f, 0.06f}, gold);
    case Picture::PoliceWord:
        return word("POLICE", {0.08f, 0.18f, 0.44f}, white);
    case Picture::CorpWord:
        return word("BLUE CORP", {0.02f, 0.05f, 0.14f}, {0.50f, 0.80f, 1});
    case Picture::EvidenceWord:
        return word("EVIDENCE", {0.55f, 0.08f, 0.06f}, white);
    case Picture::JewelWord:
        return word("DIAMONDS", {0.05f, 0.07f, 0.22f}, {1, 0.80f, 0.62f});
    case Picture::VaultWord:
        return word("VAULT", {0.10f, 0.12f, 0.15f}, gold);
    case Picture::CellsWord:
        return word("CELLS", {0.14f, 0.18f, 0.22f}, white);
    // A value without a case gives a plain white picture instead of an unpainted slot.
    default:
        s.Fill(white);
        break;
    }
}

}

// Turns a place on a picture, from 0 to 1 with y upwards, into one on the whole texture. For
// picture 10, the lower left corner is pixel 260 across and 252 down, which gives 0.254 and 0.754.
// Places outside 0 to 1 are not held back and soon land in a neighbouring slot.
Vec2 PlaceOn(Picture picture, Vec2 at) {
    const int number = static_cast<int>(picture);
    // The same reckoning as in Sheet's constructor; if one changes alone, the wrong part of the
    // texture is shown.
    const Vec2 corner(number % cells * cell + margin, number / cells * cell + margin);
    const Vec2 pixel = corner + Vec2(at.x, 1 - at.y) * static_cast<float>(inner);
    return {pixel.x / size, 1 - pixel.y / size};
}

// Paints everything anew on each call and keeps no copy, so the caller should hold on to the
// result.
std::shared_ptr<Texture> PaintPictures() {
    auto texture = std::make_shared<Texture>(size, size);
    for (int i = 0; i < static_cast<int>(Picture::Count); i++) {
        Sheet sheet(*texture, i);
        const auto picture = static_cast<Picture>(i);
        // The tests run upwards through the order of the Picture values, and the first that fits
        // wins. A value moved or added in the wrong group goes to the wrong painter and ends in
        // its default case.
        if (picture == Picture::Plain)
            sheet.Fill(white);
        else if (picture <= Picture::Acoustic)
            DrawFloor(sheet, picture);
        else if (picture <= Picture::Safes)
            DrawWall(sheet, picture);
        else if (picture <= Picture::CellsWord)
            DrawThing(sheet, picture);
        else
            DrawHanging(sheet, picture);
        // What lies beyond the edge, so that smaller forms and neighbours stay clean
        const bool repeats = picture <= Picture::Planks;
        const int left = i % cells * cell, top = i / cells * cell;
        for (int y = 0; y < cell; y++)
            for (int x = 0; x < cell; x++) {
                // For a repeating picture the margin holds what lies on the opposite side: x = 0
                // takes column 116 and x = 124 takes column 0. Otherwise the nearest edge pixel is
                // stretched outwards, so x = 0 takes column 0 and x = 127 column 119.
                const int fromX = repeats ? (x - margin + inner) % inner : std::clamp(x - margin, 0, inner - 1),
                          fromY = repeats ? (y - margin + inner) % inner : std::clamp(y - margin, 0, inner - 1);
                // True in the margin alone. The painted pixels are read and not changed, so the
                // order of the loops doesn't matter.
                if (fromX != x - margin || fromY != y - margin)
                    texture->SetPixel(
                        left + x, top + y, texture->GetPixel(left + margin + fromX, top + margin + fromY));
            }
    }
    // Tied to the margin: if each form is half the size of the last, 4 pixels shrink to 2, 1 and a
    // half. More forms would need a wider margin to keep neighbours apart.
    texture->smallerForms = 3;
    return texture;
}

}
