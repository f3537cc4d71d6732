/*
 * Paints the city's one tall picture and a half-size companion that holds the light given off at
 * night. MakeAtlas runs the steps in a fixed order: wall and ground rows through Painter and
 * PaintRow, then shop windows that sample those rows, then the rows' spilled edges, the signs, the
 * murals and last the shrunken shine. Both buffers share one layout, so a byte offset found in one
 * is valid in the other until the shrinking. BandOf, SignAt and MuralAt work out places from the
 * same constants and sign layout that the painting uses, so they need no pixels, but a change to
 * the layout moves both sides together.
 */
#include "content/city/atlas.h"

#include "content/city/lettering.h"
#include "content/city/murals.h"
#include "content/city/shop_windows.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <stdexcept>
#include <vector>

namespace content::city {

using engine::Clamp01;
using engine::InverseLerp;

namespace {

// Pixels count from the upper left here, while the places handed out count upwards from the lower
// edge, hence the many "1 - y / height" below.
constexpr int width = 512, height = 4096;
// A slot of 108 pixels holds 96 painted lines with 6 spare ones above and 6 below, which MakeAtlas
// fills with copies of the outermost lines.
constexpr int slot = 108, margin = 6, rowHeight = slot - 2 * margin;
constexpr int muralTop = height - 2 * MuralHigh;       // two rows of three
// The rows are numbered by the enum, so a row with its own painting has to stand before Manor;
// Manor itself gets no slot and BandOf sends it to Villa.
constexpr int rowCount = static_cast<int>(Row::Manor); // which looks like a villa
// From top to bottom the picture holds the rows, then the signs, then the murals from muralTop on.
// SignShapes checks that the middle part doesn't grow into the last.
constexpr int signTop = slot * rowCount;

// Colours as stored in the picture, with 1 as full brightness. Values somewhat above 1 are fine,
// as Dot clamps them.
struct Grey {
    float r, g, b;
};
constexpr Grey white{1, 1, 1}, light{0.86f, 0.86f, 0.86f}, middle{0.66f, 0.66f, 0.66f}, dark{0.40f, 0.40f, 0.42f};
constexpr Grey glass{0.28f, 0.36f, 0.44f}, bright{0.52f, 0.66f, 0.78f}, frame{1.0f, 1.0f, 1.0f};

// A share of 0 gives the first colour and 1 the second; nothing is clamped, so the caller keeps
// the share between them.
Grey Mixed(Grey from, Grey to, float share) {
    return {from.r + (to.r - from.r) * share, from.g + (to.g - from.g) * share, from.b + (to.b - from.b) * share};
}

/// Light as pictures store it, and back.
float Coded(float light) { return std::pow(light, 1 / 2.2f); }
// Tints have to be multiplied as light, not as stored values: half the light is stored as about
// 0.73, and decoding 0.73 gives about 0.5 again.
float Decoded(float stored) { return std::pow(stored, 2.2f); }

// Road and StopLine both start from this tone, so that no seam shows where their surfaces meet.
constexpr Grey asphalt{AsphaltTone.r, AsphaltTone.g, AsphaltTone.b};

enum class Home { Perhaps, In, Away }; // whether a window is lit at night

// Paints into a single row's slot, in both pictures at once. Coordinates are shares of the row,
// and the light set by Shine goes along with each Dot until it is changed. Later strokes cover
// earlier ones, by day and by night, so the order of calls decides what lies in front.
class Painter {
public:
    // The dice are seeded from the slot's top, so a row gets the same lit windows whenever the
    // picture is made, whatever other rows do.
    Painter(std::vector<std::uint8_t> &pixels, std::vector<std::uint8_t> &shine, int top)
        : pixels(pixels), shine(shine), top(top), dice(static_cast<std::uint64_t>(top) + 3) {}

    /// In shares of the row; y from the lower edge.
    void Box(float x0, float y0, float x1, float y1, Grey color) {
        for (int y = static_cast<int>(std::lround((1 - y1) * rowHeight));
             y < static_cast<int>(std::lround((1 - y0) * rowHeight)); y++)
            for (int x = static_cast<int>(std::lround(x0 * width)); x < static_cast<int>(std::lround(x1 * width)); x++)
                Dot(x, y, color);
    }
    // The one place where Box, Disc and the pixel loops of PaintRow write, and so the one where
    // day colour and shine are kept in step.
    void Dot(int x, int y, Grey color) {
        // Upwards and downwards a stroke is cut off at the row's edge, or it would paint into the
        // margin and the neighbouring slot.
        if (y < 0 || y >= rowHeight) return;
        // Sideways a stroke wraps round, because a row repeats along a wall: x = -2 lands on pixel
        // 510. Office relies on it for the bar that straddles its left end.
        std::uint8_t *pixel =
            &pixels[static_cast<std::size_t>(((top + margin + y) * width + ((x % width + width) % width)) * 4)];
        pixel[0] = static_cast<std::uint8_t>(std::clamp(color.r, 0.0f, 1.0f) * 255);
        pixel[1] = static_cast<std::uint8_t>(std::clamp(color.g, 0.0f, 1.0f) * 255);
        pixel[2] = static_cast<std::uint8_t>(std::clamp(color.b, 0.0f, 1.0f) * 255);
        pixel[3] = 255;
        // Inside this class "light" is the member with the current shine and hides the grey of the
        // same name. The offset within pixels serves for shine too, as both have the same size.
        std::copy_n(light, 3, &shine[static_cast<std::size_t>(pixel - pixels.data())]);
    }
    // Stays in force for whatever is painted next, so a caller that lights something has to go
    // back to 0, 0, 0 before painting its dark surroundings.
    void Shine(std::uint8_t r, std::uint8_t g, std::uint8_t b) { light[0] = r, light[1] = g, light[2] = b; }
    /// Panes with the sky in them, brighter towards the top. At night somebody is at home behind some.
    void Pane(float x0, float y0, float x1, float y1, float tone = 1, Home who = Home::Perhaps) {
        // Two of the five entries are dark, two are warm lamps, and the last is a faint bluish
        // light. Entry 0 serves Away and entry 2 serves In.
        const std::uint8_t homes[][3]{{0, 0, 0}, {0, 0, 0}, {230, 180, 105}, {200, 140, 70}, {60, 60, 75}};
        // Rolled even when the caller has settled who is at home, so that settling one window
        // doesn't change the lights of those painted after it.
        const int chance = dice.Below(5);
        const auto &home = homes[who == Home::Perhaps ? chance : who == Home::In ? 2 : 0];
        Shine(home[0], home[1], home[2]);
        int steps = 6;
        for (int i = 0; i < steps; i++) {
            float a = static_cast<float>(i) / static_cast<float>(steps),
                  b = static_cast<float>(i + 1) / static_cast<float>(steps);
            // The glass is painted in six flat bands. With a tone of 1 the highest one gets 5/6 *
            // 0.8, or about two thirds of the way from glass to bright; a lower tone makes a
            // duller pane.
            float t = a * 0.8f * tone;
            Box(x0, y0 + (y1 - y0) * a, x1, y0 + (y1 - y0) * b,
                {glass.r + (bright.r - glass.r) * t, glass.g + (bright.g - glass.g) * t,
                    glass.b + (bright.b - glass.b) * t});
        }
        // Puts the light out again, which also means that a Shine set before a Pane is lost after
        // it.
        Shine(0, 0, 0);
    }
    // Takes more off green and blue than off red, so white comes out warm: at a strength of 0.48
    // it gives 122, 110, 91. Nothing clamps here, so a part of the colour times the strength has
    // to stay within 0 to 1.
    void ShineAs(Grey color, float strength) {
        Shine(static_cast<std::uint8_t>(color.r * 255 * strength), static_cast<std::uint8_t>(color.g * 230 * strength),
            static_cast<std::uint8_t>(color.b * 190 * strength));
    }
    // Works from back to front: the frame as one full box, the glass over its middle, then
    // reflection and shadow on the glass, and last the bars, which thus stay unshaded.
    void Window(float x0, float y0, float x1, float y1, int panes = 2, float tone = 1, Home home = Home::Perhaps) {
        // The same three pixels both ways: 0.006 of 512 is 3.07, and the factor width / rowHeight
        // turns it into 0.032 of the 96 lines.
        constexpr float edge = 0.006f, tall = edge * width / rowHeight;
        // A band just under the frame, there for windows of two or more panes. The barred ones of
        // Yard pass 1 and go without.
        if (panes > 1)
            Darken(x0 - edge * 1.4f, y0 - tall * 4.2f, x1 + edge * 1.4f, y0 - tall * 1.6f, 0.88f); // its sill
        Box(x0 - edge * 1.4f, y0 - tall * 1.6f, x1 + edge * 1.4f, y1 + tall * 1.2f, frame);
        Pane(x0, y0, x1, y1, tone, home);
        Gleam(x0, y0, x1, y1);
        Darken(x0, y1 - 5.0f / rowHeight, x1, y1, 0.62f); // the wall's shadow
        // Ends five lines below the pane's top, where the shadow above has already been laid;
        // darkening that corner twice would leave 0.38 of its colour instead of 0.62.
        Darken(x0, y0, x0 + 3.0f / width, y1 - 5.0f / rowHeight, 0.62f);
        for (int i = 1; i < panes; i++) {
            float x = x0 + (x1 - x0) * static_cast<float>(i) / static_cast<float>(panes);
            Box(x - edge / 2, y0, x + edge / 2, y1, frame);
        }
    }
    /// Changes only what is seen by day.
    void Darken(float x0, float y0, float x1, float y1, float share) {
        // Rounds just as Box does, so a shadow given the same corners covers exactly the same
        // pixels.
        for (int y = static_cast<int>(std::lround((1 - y1) * rowHeight));
             y < static_cast<int>(std::lround((1 - y0) * rowHeight)); y++)
            for (int x = static_cast<int>(std::lround(x0 * width)); x < static_cast<int>(std::lround(x1 * width)); x++)
                Scale(x, y, share);
    }
    /// The sky, mirrored in a slanting stripe.
    void Gleam(float x0, float y0, float x1, float y1) {
        const int left = static_cast<int>(std::lround(x0 * width)), right = static_cast<int>(std::lround(x1 * width)),
                  top = static_cast<int>(std::lround((1 - y1) * rowHeight)),
                  bottom = static_cast<int>(std::lround((1 - y0) * rowHeight)), wide = right - left;
        for (int y = top; y < bottom; y++)
            for (int x = left; x < right; x++) {
                // Each line down shifts the pattern 0.6 pixels to the left, which makes it slant.
                // In a window 46 pixels wide the broad stripe covers pixels 29 to 39 of the top
                // line. A window without width never gets here, so nothing is divided by 0.
                const float at = static_cast<float>(x - left) + static_cast<float>(y - top) * 0.6f,
                            share = at / static_cast<float>(wide);
                // A broad stripe and a thin one beside it. Scale stops at 255, so bright glass
                // can't wrap round to dark.
                if ((share > 0.62f && share < 0.86f) || (share > 0.93f && share < 1.0f)) Scale(x, y, 1.17f);
            }
    }
    void Disc(float x, float y, float radius, Grey color) { // in shares of the row's length
        // A row is 512 pixels long but 96 high, so the radius has to grow by that ratio as a share
        // of the height for the disc to come out round.
        const float high = radius * width / rowHeight;
        for (int py = static_cast<int>((1 - y - high) * rowHeight); py < static_cast<int>((1 - y + high) * rowHeight);
             py++)
            for (int px = static_cast<int>((x - radius) * width); px <= static_cast<int>((x + radius) * width); px++) {
                // Measured from the pixel's centre, with the height converted back into shares of
                // the length so that both distances can be added. A radius of 0.0025 is about 1.3
                // pixels.
                const float dx = (static_cast<float>(px) + 0.5f) / width - x,
                            dy = (1 - (static_cast<float>(py) + 0.5f) / rowHeight - y) * rowHeight / width;
                if (dx * dx + dy * dy < radius * radius) Dot(px, py, color);
            }
    }

    /// The front of something as wide as the row, from however far away.
    void Show(const engine::Mesh &mesh, float high) {
        // Sixteen points a pixel smooth the edges of thin frames and goods; more would cost time
        // for each triangle and pixel.
        constexpr int Samples = 4; // across and down each pixel
        constexpr float wide = 4 * BayWidth;
        // Three indices in a row make a triangle. Depth is ignored, so triangles cover one another
        // in the order of the mesh: what stands in front has to come later in it.
        const std::vector<std::uint32_t> &corners = mesh.parts[0];
        for (std::size_t i = 0; i + 2 < corners.size(); i += 3) {
            Vec2 at[3];
            for (std::size_t k = 0; k < 3; k++) {
                const Vec3 place = mesh.positions[corners[i + k]];
                // Metres to pixels: 4 * BayWidth fills the 512 across, and the given height the 96
                // lines, with the ground at the bottom.
                at[k] = Vec2(place.x / wide * width, (1 - place.y / high) * rowHeight);
            }
            const float area = Cross(at[1] - at[0], at[2] - at[0]);
            // Triangles seen edge on have no area to paint, and dividing by it below would fail.
            // The sign is kept, so both windings work.
            if (std::abs(area) < 1e-3f) continue;
            const Vec2 low = glm::floor(glm::min(at[0], glm::min(at[1], at[2]))),
                       end = glm::ceil(glm::max(at[0], glm::max(at[1], at[2])));
            // The first corner's colour stands for the whole triangle; colours that differ between
            // corners are not blended.
            const Color tone = mesh.colors[corners[i]];
            // Cut to the row here, because Blend neither wraps nor checks where it writes, unlike
            // Dot.
            for (int y = std::max(0, static_cast<int>(low.y)); y < std::min(rowHeight, static_cast<int>(end.y)); y++)
                for (int x = std::max(0, static_cast<int>(low.x)); x < std::min(width, static_cast<int>(end.x)); x++) {
                    int covered = 0;
                    Vec2 picked{0, 0};
                    for (int sample = 0; sample < Samples * Samples; sample++) {
                        const Vec2 point =
                            Vec2(x, y) + (Vec2(sample % Samples, sample / Samples) + 0.5f) / float{Samples};
                        // The shares of the second and third corner in this point; the first has
                        // what is left of 1. At the second corner itself b is 1 and c is 0. A
                        // negative share, or a sum above 1, means the point lies outside.
                        const float b = Cross(point - at[0], at[2] - at[0]) / area,
                                    c = Cross(at[1] - at[0], point - at[0]) / area;
                        if (b < 0 || c < 0 || b + c > 1) continue;
                        covered++;
                        picked += mesh.places[corners[i]] * (1 - b - c) + mesh.places[corners[i + 1]] * b +
                                  mesh.places[corners[i + 2]] * c;
                    }
                    if (covered == 0) continue;
                    // Takes the mean place of the points that were hit, so a pixel on the rim
                    // doesn't sample beyond the triangle. With 4 of 16 points hit, a quarter of
                    // the old colour is replaced.
                    Blend(x, y, picked / static_cast<float>(covered), tone,
                        static_cast<float>(covered) / (Samples * Samples));
                }
        }
    }

private:
    /// That share of the pixel takes the tone and what is painted at that place of the whole picture.
    void Blend(int x, int y, Vec2 place, Color tone, float share) {
        // Reads from the very picture it writes to, so the source has to be painted before. A
        // place counts upwards from the lower edge, and it must lie inside the picture, as it is
        // turned into an index unchecked.
        const auto to = static_cast<std::size_t>(((top + margin + y) * width + x) * 4),
                   from = static_cast<std::size_t>(
                       (static_cast<int>((1 - place.y) * height) * width + static_cast<int>(place.x * width)) * 4);
        const float tones[]{tone.r, tone.g, tone.b};
        for (std::size_t part = 0; part < 3; part++) {
            // The tone is light while the picture is stored coded, hence the way there and back: a
            // tone of 0.5 on stored white gives 186, not 127.
            const float day = Coded(tones[part] * Decoded(static_cast<float>(pixels[from + part]) / 255)) * 255;
            pixels[to + part] = static_cast<std::uint8_t>(
                std::min(255.0f, engine::Lerp(static_cast<float>(pixels[to + part]), day, share)));
            // The shine is taken over without the tone, so a lit source glows as strongly under a
            // dark tint as under a light one.
            shine[to + part] = static_cast<std::uint8_t>(
                engine::Lerp(static_cast<float>(shine[to + part]), static_cast<float>(shine[from + part]), share));
        }
    }
    // Wraps and cuts off like Dot but leaves the shine alone, which is what lets shadows and
    // reflections fall on a lit window.
    void Scale(int x, int y, float share) {
        if (y < 0 || y >= rowHeight) return;
        std::uint8_t *pixel =
            &pixels[static_cast<std::size_t>(((top + margin + y) * width + ((x % width + width) % width)) * 4)];
        for (int part = 0; part < 3; part++)
            pixel[part] = static_cast<std::uint8_t>(std::min(255.0f, static_cast<float>(pixel[part]) * share));
    }

    // References, so both buffers have to outlive the painter and keep their size while it works.
    std::vector<std::uint8_t> &pixels, &shine;
    int top;
    Dice dice;
    // A new painter starts dark, which is why most rows never call Shine.
    std::uint8_t light[3]{0, 0, 0};
};

/// On a window's sill.
void FlowerBox(Painter &paint, float left, float right, float foot) {
    constexpr Grey blossoms[]{{0.92f, 0.36f, 0.34f}, {0.96f, 0.78f, 0.30f}, {0.94f, 0.62f, 0.70f}};
    constexpr float apart = 0.0125f;
    paint.Box(left, foot, right, foot + 0.06f, {0.58f, 0.40f, 0.30f});
    paint.Box(left, foot + 0.06f, right, foot + 0.11f, {0.36f, 0.56f, 0.30f});
    // A blossom ends 0.011 after its step begins, so the test keeps the last one from sticking out
    // over the box. A box 0.114 long, as in Homes, gets nine.
    for (int i = 0; left + 0.011f + apart * static_cast<float>(i) < right; i++) {
        // Every second blossom sits 0.02 higher, about two lines, so they don't form a straight
        // band.
        const float x = left + 0.004f + apart * static_cast<float>(i), y = foot + 0.075f + (i % 2 ? 0.02f : 0);
        paint.Box(x, y, x + 0.007f, y + 0.03f, blossoms[i % 3]);
    }
}

// Starts from plain white and lays the parts over it, far ones first. Much is kept in pale greys,
// which leaves room for a tint. A row without a case of its own stays white.
void PaintRow(Painter &paint, Row row) {
    paint.Box(0, 0, 1, 1, white);
    // Four bays of 128 pixels. The number lets a row vary one of them, so that the repeat is less
    // plain to see.
    auto bays = [&](auto draw) {
        for (int i = 0; i < 4; i++)
            draw(static_cast<float>(i) * 0.25f, i);
    };
    switch (row) {
    case Row::Homes:
        paint.Box(0, 0, 1, 0.04f, light);
        bays([&](float x, int i) {
            paint.Window(x + 0.075f, 0.30f, x + 0.175f, 0.80f, 2, i == 2 ? 0.5f : 1);
            paint.Box(x + 0.060f, 0.23f, x + 0.19f, 0.27f, light);
            if (i == 1) FlowerBox(paint, x + 0.068f, x + 0.182f, 0.26f);
        });
        break;
    case Row::TownHouse:
        paint.Box(0, 0.95f, 1, 1, light);
        paint.Box(0, 0.92f, 1, 0.95f, middle);
        bays([&](float x, int i) {
            paint.Box(x + 0.058f, 0.84f, x + 0.192f, 0.89f, light);
            paint.Window(x + 0.08f, 0.20f, x + 0.17f, 0.80f, 2, i == 1 ? 0.6f : 1);
            paint.Box(x + 0.045f, 0.20f, x + 0.070f, 0.80f, {0.55f, 0.62f, 0.58f}); // shutters
            paint.Box(x + 0.180f, 0.20f, x + 0.205f, 0.80f, {0.55f, 0.62f, 0.58f});
            if (i % 2 == 0) FlowerBox(paint, x + 0.072f, x + 0.178f, 0.15f);
        });
        break;
    case Row::Balconies:
        bays([&](float x, int i) {
            // Covers nearly the whole bay before the window goes on it; slab, bars and rail follow
            // last, since they stand in front of the glass.
            paint.Box(x + 0.02f, 0.02f, x + 0.23f, 0.86f, middle); // in the shade of the balcony above
            paint.Window(x + 0.05f, 0.04f, x + 0.20f, 0.80f, 3, i % 2 ? 0.5f : 0.9f);
            paint.Box(x + 0.012f, 0.0f, x + 0.238f, 0.07f, white);
            for (int bar = 0; bar < 12; bar++)
                paint.Box(x + 0.018f + static_cast<float>(bar) * 0.019f, 0.07f,
                    x + 0.023f + static_cast<float>(bar) * 0.019f, 0.34f, light);
            paint.Box(x + 0.012f, 0.33f, x + 0.238f, 0.37f, white);
        });
        break;
    case Row::Office:
        // One pane per office, as Pane rolls its dice once per call; a single wide one would light
        // or darken the whole floor.
        for (int i = 0; i < 8; i++) // every office has its own hours
            paint.Pane(static_cast<float>(i) * 0.125f, 0.28f, static_cast<float>(i + 1) * 0.125f, 0.88f);
        paint.Box(0, 0.24f, 1, 0.28f, middle);
        for (int i = 0; i < 8; i++) {
            float x = static_cast<float>(i) * 0.125f;
            // Box paints with the light out, so blinds also hide the lamp behind them: in offices
            // 1, 4 and 7 only the strip from 0.28 to 0.60 can glow.
            if (i % 3 == 1) paint.Box(x, 0.60f, x + 0.125f, 0.88f, {0.74f, 0.74f, 0.70f}); // blinds
            paint.Box(x - 0.004f, 0.28f, x + 0.004f, 0.88f, light);
        }
        break;
    case Row::Glass:
        // Mostly covered by the boxes below; what stays visible is the strip above 0.96.
        paint.Pane(0, 0, 1, 1, 1.3f);
        for (int i = 0; i < 8; i++) {
            float x = static_cast<float>(i) * 0.125f;
            // (i * 5) % 3 runs 0, 2, 1, 0, 2, and so on, giving tones of 0.97, 1.05 and 1.01, so
            // that neighbouring panes differ a little.
            float tone = 0.97f + 0.08f * static_cast<float>((i * 5) % 3) / 2;
            // Lights are fixed here instead of rolled: two panes warm, one faint, the rest dark.
            if (i == 1 || i == 6)
                paint.Shine(150, 138, 100);
            else if (i == 3)
                paint.Shine(50, 56, 62);
            else
                paint.Shine(0, 0, 0);
            paint.Box(x, 0.14f, x + 0.125f, 0.96f, {0.62f * tone, 0.74f * tone, 0.84f * tone});
            paint.Box(x, 0.14f, x + 0.125f, 0.40f, {0.50f * tone, 0.62f * tone, 0.72f * tone});
            paint.Shine(0, 0, 0);
            paint.Box(x - 0.003f, 0, x + 0.003f, 1, {0.86f, 0.90f, 0.94f});
        }
        paint.Box(0, 0, 1, 0.12f, {0.34f, 0.42f, 0.50f});
        paint.Box(0, 0.12f, 1, 0.15f, {0.9f, 0.94f, 0.97f});
        break;
    case Row::Brick:
        for (int y = 0; y < rowHeight; y++)
            for (int x = 0; x < width; x++) {
                // Courses are 6 pixels high and bricks 16 long, with every second course shifted
                // by half a brick. 96 and 512 are multiples of these, so the pattern goes on
                // without a break where the row repeats.
                bool joint = y % 6 == 0 || (x + (y / 6 % 2) * 8) % 16 == 0;
                float tone = 0.82f + 0.16f * static_cast<float>(((x + (y / 6 % 2) * 8) / 16 * 7 + y / 6 * 13) % 5) / 4;
                paint.Dot(x, y, joint ? Grey{0.94f, 0.92f, 0.90f} : Grey{tone, tone, tone});
            }
        bays([&](float x, int i) {
            paint.Box(x + 0.065f, 0.80f, x + 0.185f, 0.88f, {0.95f, 0.93f, 0.9f});
            paint.Window(x + 0.08f, 0.26f, x + 0.17f, 0.78f, 2, i == 3 ? 0.5f : 1);
            paint.Box(x + 0.065f, 0.19f, x + 0.185f, 0.24f, {0.95f, 0.93f, 0.9f});
        });
        break;
    case Row::ShopFront:
    case Row::ShopClothes:
    case Row::ShopBooks:
    case Row::ShopFlowers:
        // Only the base, the board and the upper edge. The space between 0.10 and 0.74 stays white
        // until MakeAtlas draws the shop windows into it with Show.
        paint.Box(0, 0, 1, 0.10f, dark);
        paint.Box(0, 0.74f, 1, 0.97f, {0.42f, 0.42f, 0.44f}); // the board above the windows
        paint.Box(0, 0.97f, 1, 1, light);
        break;
    case Row::Hall:
        for (int i = 0; i < 64; i++) {
            float x = static_cast<float>(i) / 64;
            // A rib is 8 pixels, half of it pale and half in shade; the pale halves alternate
            // between white and light.
            paint.Box(x, 0, x + 0.5f / 64, 1, i % 2 ? white : light);
            paint.Box(x + 0.5f / 64, 0, x + 1.0f / 64, 1, {0.78f, 0.78f, 0.78f});
        }
        paint.Box(0, 0, 1, 0.08f, middle);
        bays([&](float x, int i) {
            if (i == 1) { // a gate
                paint.Box(x + 0.01f, 0, x + 0.24f, 0.56f, white);
                for (int k = 0; k < 9; k++)
                    paint.Box(x + 0.022f, 0.01f + 0.058f * static_cast<float>(k), x + 0.228f,
                        0.055f + 0.058f * static_cast<float>(k), middle);
            }
            paint.Window(x + 0.04f, 0.72f, x + 0.21f, 0.88f, 4, 0.8f);
        });
        break;
    case Row::Hotel:
        paint.Box(0, 0, 1, 0.07f, light);
        bays([&](float x, int i) {
            paint.Box(x + 0.035f, 0.10f, x + 0.215f, 0.88f, {0.90f, 0.90f, 0.92f});
            paint.Window(x + 0.055f, 0.16f, x + 0.195f, 0.82f, 2, i % 3 == 0 ? 0.6f : 1);
            // Drawn after the window, so it covers the left quarter of the glass and its light as
            // well.
            if (i % 2) paint.Box(x + 0.055f, 0.16f, x + 0.090f, 0.82f, {0.92f, 0.88f, 0.78f}); // curtains
        });
        break;
    case Row::Arches:
        paint.Box(0, 0, 1, 0.08f, light);
        paint.Box(0, 0.93f, 1, 1, light);
        bays([&](float x, int i) {
            // Goes pixel by pixel, as Box can't follow a curve. ArchHalfAt gives half the
            // opening's width at a height, so the painted shape follows that function.
            for (int y = 0; y < rowHeight; y++) {
                const float up = 1 - (static_cast<float>(y) + 0.5f) / rowHeight;
                // Bays 0 and 2 are dark, 1 is fully lit and 3 about half. The second factor makes
                // the light stronger towards the top; it stays below 1.15, so even 190 times it
                // fits into a byte.
                const float home =
                    std::array{0.0f, 1.0f, 0.0f, 0.55f}[static_cast<std::size_t>(i)] * (0.35f + 0.8f * up);
                if (up < ArchFoot || up > ArchTop) continue;
                const float half = ArchHalfAt(up) * width;
                for (int px = -static_cast<int>(half) - 2; px <= static_cast<int>(half) + 2; px++) {
                    // Distance from the middle to the pixel's centre. With half = 10.2 the pixel
                    // at 9.5 is fully inside, the one at 10.5 gets a share of 0.2, and the one at
                    // 11.5 is left out.
                    const float across = std::abs(static_cast<float>(px) + 0.5f),
                                inside = Clamp01(half - across + 0.5f);
                    if (inside <= 0) continue; // the rim is as soft as a pixel can be
                    // In the lit bays, curtains hang from the sides and leave the narrowest gap at
                    // a height of 0.4, where they begin at 45 percent of the half width; above and
                    // below they part further.
                    const float curtain =
                        i % 2 ? Clamp01(across - half * (0.45f + 0.4f * std::abs(up - 0.4f)) + 0.5f) : 0;
                    const Grey pane = Mixed(Mixed(glass, bright, up * 0.7f), {0.80f, 0.76f, 0.68f}, curtain);
                    // The upright bar is two pixels wide, one on either side of the middle, and
                    // the crossbar sits at ArchSpring. Neither gives light.
                    const bool bar = across < 1 || std::abs(up - ArchSpring) < 0.012f;
                    // Scaled by the same share as the colour, so the glow fades out at the rim
                    // together with the glass.
                    const auto lit = [&](float strongest) { return static_cast<std::uint8_t>(strongest * inside); };
                    if (bar)
                        paint.Shine(0, 0, 0);
                    else
                        paint.Shine(lit(190 * home * (1 - 0.45f * curtain)), lit(145 * home * (1 - 0.55f * curtain)),
                            lit(82 * home * (1 - 0.6f * curtain)));
                    paint.Dot(static_cast<int>((x + 0.125f) * width) + px, y, Mixed(white, bar ? white : pane, inside));
                }
            }
            // The last pixel of the arch may have left its light on, and the pilasters would glow
            // with it.
            paint.Shine(0, 0, 0);
            paint.Box(x - 0.014f, 0.08f, x + 0.014f, 0.93f, {0.93f, 0.93f, 0.93f}); // pilasters
            paint.Box(x + 0.014f, 0.08f, x + 0.018f, 0.93f, middle);
        });
        break;
    case Row::Villa:
        paint.Box(0, 0, 1, 0.05f, middle);
        bays([&](float x, int i) {
            // Even bays are bare wall; the return ends this bay, not the row.
            if (i % 2 == 0) return;
            // Who is at home is settled here: bay 1 stays dark and bay 3 is lit, so a villa shows
            // one of each wherever both bays are in view.
            paint.Window(x + 0.045f, 0.36f, x + 0.185f, 0.80f, 3, i == 1 ? 0.7f : 1, i == 1 ? Home::Away : Home::In);
            for (const float shutter : {0.008f, 0.194f}) {
                paint.Box(x + shutter, 0.34f, x + shutter + 0.028f, 0.82f, {0.46f, 0.58f, 0.56f});
                for (int slat = 0; slat < 7; slat++)
                    paint.Box(x + shutter + 0.004f, 0.37f + 0.062f * static_cast<float>(slat), x + shutter + 0.024f,
                        0.385f + 0.062f * static_cast<float>(slat), {0.36f, 0.47f, 0.46f});
            }
            paint.Box(x + 0.030f, 0.29f, x + 0.20f, 0.33f, light);
            if (i == 1) FlowerBox(paint, x + 0.05f, x + 0.18f, 0.31f);
        });
        break;
    case Row::Road:
    case Row::NarrowRoad: {
        paint.Box(0, 0, 1, 1, asphalt);
        Grey worn{0.338f, 0.357f, 0.405f};
        // Two worn strips on either side of the middle line, laid first so that the markings stay
        // on top.
        for (float lane : {0.16f, 0.34f, 0.66f, 0.84f})
            paint.Box(0, lane - 0.03f, 1, lane + 0.03f, worn);
        constexpr Grey paintWhite{0.93f, 0.93f, 0.90f};
        // The narrow road differs just in having no lines along its edges.
        if (row == Row::Road) {
            paint.Box(0, 0.025f, 1, 0.04f, paintWhite);
            paint.Box(0, 0.96f, 1, 0.975f, paintWhite);
        }
        // Two dashes to a row, each 0.27 long with a gap of 0.23, so the rhythm holds where the
        // row repeats.
        for (int i = 0; i < 2; i++)
            paint.Box(static_cast<float>(i) * 0.5f, 0.488f, static_cast<float>(i) * 0.5f + 0.27f, 0.512f, paintWhite);
        break;
    }
    case Row::Setts:
        for (int i = 0; i < 32; i++)
            for (int k = 0; k < 24; k++) {
                // Stones of 16 by 4 pixels in five tones from 0.90 to 1, picked by arithmetic so
                // that no dice are needed.
                const float x = static_cast<float>(i) / 32, y = static_cast<float>(k) / 24,
                            tone = 0.90f + 0.10f * static_cast<float>((i * 7 + k * 11 + i * k) % 5) / 4;
                paint.Box(x, y, x + 1.0f / 32, y + 1.0f / 24, {tone, tone, tone});
            }
        break;
    case Row::StopLine:
        paint.Box(0, 0, 1, 1, asphalt);
        paint.Box(0, 0.52f, 1, 0.96f, {0.95f, 0.95f, 0.95f});
        break;
    case Row::Pavement:
        for (int i = 0; i < 16; i++) // slabs, no two neighbours laid on the same day
            for (int k = 0; k < 6; k++) {
                const float x = static_cast<float>(i) / 16, y = static_cast<float>(k) / 6;
                const float tone = 0.93f + 0.07f * static_cast<float>((i * 7 + k * 11 + i * k) % 5) / 4;
                paint.Box(x, y, x + 1.0f / 16, y + 1.0f / 6, {tone, tone, tone});
                // The joints lie within the slab's own left and lower edge, about a pixel wide, so
                // the next slab doesn't paint over them.
                paint.Box(x, y, x + 0.002f, y + 1.0f / 6, {0.74f, 0.73f, 0.72f});
                paint.Box(x, y, x + 1.0f / 16, y + 0.011f, {0.74f, 0.73f, 0.72f});
            }
        for (const Vec2 gum : {Vec2(0.09f, 0.3f), Vec2(0.33f, 0.72f), Vec2(0.56f, 0.2f), Vec2(0.81f, 0.55f)})
            paint.Disc(gum.x, gum.y, 0.0025f, {0.62f, 0.60f, 0.58f});
        break;
    case Row::Tiles:
        for (int y = 0; y < rowHeight; y++)
            for (int x = 0; x < width; x++) {
                // Here y counts from the top, unlike in Box, so the two dark lines at the start of
                // each 12 form the shade beneath the course above. Odd courses are shifted by half
                // a tile.
                int line = y / 12, across = (x + line % 2 * 8) % 16;
                float tone = (y % 12 < 2 ? 0.72f : 0.90f + 0.1f * static_cast<float>((x / 16 * 3 + line * 7) % 4) / 3) *
                             (across < 2 ? 0.9f : 1);
                paint.Dot(x, y, {tone, tone, tone});
            }
        break;
    case Row::Door:
        // Patches for the wares: white by day, glowing at night in the ware's own colour.
        // WareColors holds light, so it is coded before it goes into the picture.
        for (int i = 0; i < static_cast<int>(Ware::Count); i++) {
            const Color ware = WareColors[i];
            const float x = WareAt(static_cast<Ware>(i)), half = 0.25f / static_cast<float>(Ware::Count);
            paint.ShineAs({Coded(ware.r), Coded(ware.g), Coded(ware.b)}, 0.48f);
            paint.Box(x - half, 0, x + half, 1, white);
        }
        paint.Shine(0, 0, 0);
        bays([&](float x, int i) {
            // Doors take the left half of the row, with two kinds in bays 0 and 1.
            if (i > 1) return;
            constexpr Grey brass{0.96f, 0.84f, 0.54f};
            const bool painted = i == 1; // a house's, in the vertices' colour
            const Grey leaf = painted ? Grey{0.92f, 0.92f, 0.92f} : Grey{0.62f, 0.50f, 0.42f};
            const auto panel = [&](float x0, float y0, float x1, float y1) { // the light comes from above
                // Three boxes, one over another: the dark one stays visible at the top and left,
                // the pale one at the bottom and right, and the middle is nearly the leaf's
                // colour. That makes the panel look sunken.
                paint.Box(x0, y0, x1, y1, Mixed(leaf, dark, 0.55f));
                paint.Box(x0 + 0.003f, y0, x1, y1 - 0.015f, Mixed(leaf, white, 0.35f));
                paint.Box(
                    x0 + 0.003f, y0 + 0.015f, x1 - 0.003f, y1 - 0.015f, Mixed(leaf, dark, painted ? 0.08f : 0.2f));
            };
            paint.Box(x + 0.03f, 0.02f, x + 0.22f, 0.94f, leaf);
            if (painted) {
                for (const float side : {0.048f, 0.132f})
                    for (const Vec2 part : {Vec2(0.08f, 0.36f), Vec2(0.46f, 0.72f)})
                        panel(x + side, part.x, x + side + 0.070f, part.y);
                paint.Pane(x + 0.048f, 0.77f, x + 0.202f, 0.89f);
                paint.Box(x + 0.100f, 0.395f, x + 0.150f, 0.43f, brass); // for letters
                paint.Box(x + 0.204f, 0.40f, x + 0.213f, 0.45f, brass);
                return;
            }
            panel(x + 0.055f, 0.14f, x + 0.195f, 0.42f);
            paint.Box(x + 0.038f, 0.03f, x + 0.212f, 0.09f, {0.80f, 0.70f, 0.48f}); // against kicks
            paint.Box(x + 0.052f, 0.52f, x + 0.198f, 0.88f, Mixed(leaf, dark, 0.5f));
            paint.Pane(x + 0.058f, 0.54f, x + 0.192f, 0.86f);
            paint.Box(x + 0.124f, 0.54f, x + 0.127f, 0.86f, leaf);
            paint.Box(x + 0.058f, 0.695f, x + 0.192f, 0.707f, leaf);
            paint.Box(x + 0.200f, 0.43f, x + 0.209f, 0.52f, brass);
        });
        break;
    case Row::Lamp:
        // Patches side by side in the left half, one for each Glow. The colours follow the order
        // of that enum, so a new Glow needs its entry at the same position.
        for (int i = 0; i < static_cast<int>(Glow::Count); i++) {
            constexpr std::uint8_t colors[][3]{{255, 225, 165}, {225, 235, 255}, {60, 130, 255}, {255, 60, 150},
                {70, 255, 130}, {255, 180, 60}, {255, 45, 25}};
            const float wide = 0.5f / static_cast<float>(Glow::Count);
            paint.Shine(colors[i][0], colors[i][1], colors[i][2]);
            paint.Box(wide * static_cast<float>(i), 0, wide * static_cast<float>(i + 1), 1, white);
        }
        for (int i = 0; i < 24; i++) { // a pane, lighter towards the top, where the lamps hang
            const float t = static_cast<float>(i) / 24;
            // From 0.3 of the full light at the bottom to almost all of it at the top: red goes
            // from 52 to 169.
            const auto lamps = [t](float strongest) {
                return static_cast<std::uint8_t>(strongest * (0.3f + 0.7f * t));
            };
            paint.Shine(lamps(175), lamps(135), lamps(80));
            paint.Box(0.5f, t, 1, t + 1.0f / 24,
                {glass.r + (bright.r - glass.r) * t, glass.g + (bright.g - glass.g) * t,
                    glass.b + (bright.b - glass.b) * t});
        }
        break;
    case Row::Planks:
        for (int i = 0; i < 32; i++)
            paint.Box(static_cast<float>(i) / 32, 0, static_cast<float>(i) / 32 + 0.004f, 1, middle);
        break;
    case Row::Yard:
        paint.Box(0, 0, 1, 0.15f, {0.60f, 0.59f, 0.58f}); // the plinth
        paint.Box(0, 0.15f, 1, 0.165f, {0.46f, 0.45f, 0.45f});
        paint.Box(0.415f, 0.0f, 0.505f, 0.66f, middle); // the back door, of steel
        paint.Box(0.422f, 0.0f, 0.498f, 0.64f, {0.36f, 0.42f, 0.42f});
        paint.Box(0.430f, 0.08f, 0.490f, 0.28f, {0.32f, 0.38f, 0.38f});
        paint.Box(0.430f, 0.34f, 0.490f, 0.58f, {0.32f, 0.38f, 0.38f});
        paint.Box(0.484f, 0.29f, 0.493f, 0.33f, {0.85f, 0.85f, 0.80f});
        paint.Shine(255, 215, 150);
        paint.Box(0.445f, 0.72f, 0.475f, 0.76f, white); // the lamp above it
        paint.Shine(0, 0, 0);
        for (float x : {0.55f, 0.88f}) { // barred windows
            paint.Window(x, 0.52f, x + 0.07f, 0.76f, 1, 0.5f);
            for (int bar = 0; bar < 5; bar++)
                paint.Box(x + 0.008f + 0.013f * static_cast<float>(bar), 0.52f,
                    x + 0.011f + 0.013f * static_cast<float>(bar), 0.76f, dark);
        }
        paint.Box(0.36f, 0.24f, 0.40f, 0.46f, {0.74f, 0.75f, 0.72f}); // meters
        paint.Box(0.364f, 0.34f, 0.396f, 0.43f, {0.45f, 0.47f, 0.48f});
        paint.Box(0.378f, 0.46f, 0.381f, 1, middle);
        for (int slat = 0; slat < 5; slat++) // a vent
            paint.Box(0.07f, 0.62f + 0.028f * static_cast<float>(slat), 0.12f,
                0.635f + 0.028f * static_cast<float>(slat), dark);
        for (int course = 0; course < 12; course++) // plaster has fallen off the bricks
            for (int brick = 0; brick < 8; brick++) {
                const float y = 0.70f + 0.021f * static_cast<float>(course),
                            x = 0.15f + 0.021f * static_cast<float>(brick) + (course % 2 ? 0.0105f : 0);
                // How far a brick lies from the middle of the patch, with a shift per course that
                // makes the rim ragged. Course 0 keeps bricks 3 and 4, course 5 keeps bricks 0 to
                // 6.
                const float off =
                    std::abs(static_cast<float>(brick) - 3.5f + 0.5f * static_cast<float>(course * 5 % 3)) +
                    std::abs(static_cast<float>(course) - 5.5f) * 0.45f;
                if (off > 3.9f) continue;
                // Mortar first, then the brick over its upper half: a course is only about two
                // lines high, one for each.
                paint.Box(x - 0.002f, y, x + 0.021f, y + 0.021f, {0.86f, 0.84f, 0.81f});
                const float tone = 0.9f + 0.1f * static_cast<float>((brick * 3 + course) % 3);
                paint.Box(x, y + 0.0105f, x + 0.019f, y + 0.021f, {0.74f * tone, 0.52f * tone, 0.43f * tone});
            }
        paint.Box(0.655f, 0.78f, 0.735f, 0.96f, {0.80f, 0.81f, 0.80f}); // air conditioning
        paint.Box(0.655f, 0.78f, 0.735f, 0.795f, middle);
        paint.Box(0.662f, 0.81f, 0.728f, 0.945f, {0.52f, 0.54f, 0.55f});
        for (int slat = 0; slat < 6; slat++)
            paint.Box(0.662f, 0.812f + 0.0225f * static_cast<float>(slat), 0.728f,
                0.823f + 0.0225f * static_cast<float>(slat), {0.70f, 0.72f, 0.72f});
        paint.Box(0.735f, 0.85f, 0.88f, 0.862f, {0.50f, 0.50f, 0.50f}); // its cable
        for (float x : {0.02f, 0.52f}) {                                // downpipes
            paint.Box(x, 0.03f, x + 0.010f, 1, {0.58f, 0.60f, 0.60f});
            paint.Box(x + 0.010f, 0.03f, x + 0.014f, 1, {0.70f, 0.70f, 0.70f});
            paint.Box(x - 0.003f, 0.50f, x + 0.013f, 0.53f, dark);
        }
        break;
    case Row::Bare:
        paint.Box(0, 0, 1, 0.02f, {0.86f, 0.86f, 0.86f}); // the joint between two storeys
        for (int i = 0; i < 12; i++) {                    // where rain has run down
            const float x = 0.03f + 0.083f * static_cast<float>(i), tone = 0.93f + 0.02f * static_cast<float>(i % 3);
            // Streaks start at the top edge and end at different heights, from 0.30 to 0.60, with
            // widths that vary too.
            paint.Box(x, 0.30f + 0.05f * static_cast<float>(i * 5 % 7), x + 0.008f + 0.006f * static_cast<float>(i % 4),
                1, {tone, tone, tone});
        }
        break;
    default:
        break;
    }
}

// Numbers run through shops, then businesses, then the plan's streets; a number past the last
// street gives an empty word. The position in the lists is the sign's number, so a new word in
// between shifts those after it.
std::string_view WordOf(int number) {
    static constexpr std::string_view shops[]{"BAKERY", "COFFEE", "BOOKS", "FLOWERS", "TOYS", "PIZZA", "SHOES",
        "HAIR & CO", "MARKET", "PHARMACY", "COMICS", "MUSIC", "BURGERS", "FASHION", "DELI", "TEA ROOM", "GARDEN",
        "NOODLES", "PLANTS", "ANTIQUES", "LAUNDRY", "GAMES", "FISH & CHIPS", "TAILOR"};
    static constexpr std::string_view businesses[]{"FUEL 24", "FUEL 24", "BET CENTER", "JEWELRY", "CASINO",
        "CENTRAL BANK", "WATCHES", "BLUE CORP", "POLICE", "POLICE", "$", "DEPOT", "E CHARGE", "BUS", "PHONE", "HOTEL",
        "YOUR GARAGE"};
    // The constants are used as sign numbers elsewhere in this code, so a word added without
    // adjusting them stops the build.
    static_assert(std::size(shops) == BusinessSigns && std::size(businesses) == StreetSigns - BusinessSigns);
    if (number < BusinessSigns) return shops[number];
    if (number < StreetSigns) return businesses[number - BusinessSigns];
    const auto &streets = ThePlan().streets;
    return static_cast<std::size_t>(number - StreetSigns) < streets.size()
               ? streets[static_cast<std::size_t>(number - StreetSigns)].name
               : "";
}

/// Where a sign lies in the picture, in pixels. The larger a word hangs, the finer it is painted.
struct SignShape {
    // Capitals are 24, 36 or 14 pixels tall, which gives boards of 34, 51 or 20 lines and side
    // margins of 8, 12 or 4.
    int left, top, wide, capitals;
    int High() const { return capitals * 10 / 7; }
    int Margin() const { return capitals / 3; } // beside the word
};
// Laid out once, on the first call, and kept. PaintSign and SignAt both read this list, which is
// why a word is looked up where it was painted.
const std::vector<SignShape> &SignShapes() {
    static const std::vector<SignShape> shapes = [] {
        std::vector<SignShape> made;
        for (int sign = 0; sign < StreetSigns + static_cast<int>(ThePlan().streets.size()); sign++) {
            SignShape shape{0, 0, 0, sign < BusinessSigns || sign == GarageSign ? 24 : sign < StreetSigns ? 36 : 14};
            const std::string_view word = WordOf(sign);
            shape.wide = static_cast<int>(std::ceil(lettering::WidthOf(word, static_cast<float>(shape.capitals)))) +
                         2 * shape.Margin();
            made.push_back(shape);
        }
        // Holds pointers into made, so nothing may be added to made from here on. Sorting the
        // pointers leaves the shapes themselves in the order of their numbers.
        std::vector<SignShape *> order; // long words first: the others fill what they leave
        for (SignShape &shape : made)
            order.push_back(&shape);
        std::stable_sort(order.begin(), order.end(), [](const SignShape *a, const SignShape *b) {
            // Compares the height first, then the width, both descending; equal signs keep their
            // order, so the layout is the same each time.
            return std::pair(a->capitals, a->wide) > std::pair(b->capitals, b->wide);
        });
        struct Line {
            int top, high, used;
        };
        std::vector<Line> lines;
        int end = signTop;
        for (SignShape *shape : order) {
            // Takes the first line of the same height with enough room left: words of 300 and 200
            // pixels share a line, and one of 20 more has to go elsewhere.
            auto line = std::find_if(lines.begin(), lines.end(),
                [&](const Line &one) { return one.high == shape->High() && one.used + shape->wide <= width; });
            if (line == lines.end()) {
                // Inserting may move the vector's contents, so the iterator is taken anew from the
                // result.
                line = lines.insert(line, {end, shape->High(), 0});
                end += shape->High();
            }
            shape->left = line->used, shape->top = line->top;
            line->used += shape->wide;
        }
        // More streets or longer names can cause this. Without the check, the murals, painted
        // later, would cover the lowest signs.
        if (end > muralTop) throw std::logic_error("the city's signs don't fit into its picture");
        return made;
    }();
    return shapes;
}

/// The words over shops and businesses shine at night.
void PaintSign(std::vector<std::uint8_t> &pixels, std::vector<std::uint8_t> &shine, int number) {
    const SignShape &shape = SignShapes().at(static_cast<std::size_t>(number));
    constexpr std::array blue{0.13f, 0.30f, 0.66f}, grey{BoardTone, BoardTone, BoardTone};
    const std::array<float, 3> board = number < StreetSigns ? grey : blue; // streets have theirs in white on blue
    // The whole board is filled first, margins included, as the letters are then mixed into its
    // colour.
    for (int y = 0; y < shape.High(); y++)
        for (int x = 0; x < shape.wide; x++)
            for (std::size_t part = 0; part < 3; part++)
                pixels[static_cast<std::size_t>(((shape.top + y) * width + shape.left + x) * 4) + part] =
                    static_cast<std::uint8_t>(board[part] * 255);
    const auto capitals = static_cast<float>(shape.capitals);
    lettering::Write(WordOf(number), static_cast<float>(shape.left + shape.Margin()),
        static_cast<float>(shape.top) + (static_cast<float>(shape.High()) + capitals) / 2, capitals,
        [&](int x, int y, float ink) {
            // Signs are packed without a gap, so ink that reaches over the board's edge would
            // stain the next word.
            if (x < shape.left || x >= shape.left + shape.wide || y < shape.top || y >= shape.top + shape.High())
                return;
            const auto at = static_cast<std::size_t>((y * width + x) * 4);
            // Full ink gives white, none leaves the board, and the values between smooth the
            // letters' edges.
            for (std::size_t part = 0; part < 3; part++)
                pixels[at + part] = static_cast<std::uint8_t>((board[part] + (1 - board[part]) * ink) * 255);
            // Street names reflect no light of their own, so they leave the shine at 0.
            if (number >= StreetSigns) return;
            for (std::size_t part = 0; part < 3; part++)
                shine[at + part] = static_cast<std::uint8_t>(std::array<float, 3>{235, 205, 150}[part] * ink);
        });
}

}

Row WindowsUnder(int sign) {
    using enum Row;
    // Runs parallel to the shops in WordOf: entry 2 is BOOKS there and ShopBooks here. Change both
    // lists together. Other numbers, negative ones too, get the plain ShopFront.
    static constexpr Row shops[]{ShopFront, ShopFront, ShopBooks, ShopFlowers, ShopBooks, ShopFront, ShopClothes,
        ShopFront, ShopFront, ShopFront, ShopBooks, ShopBooks, ShopFront, ShopClothes, ShopFront, ShopFront,
        ShopFlowers, ShopFront, ShopFlowers, ShopBooks, ShopClothes, ShopBooks, ShopFront, ShopClothes};
    return sign >= 0 && sign < static_cast<int>(std::size(shops)) ? shops[sign] : ShopFront;
}

Band BandOf(Row row) {
    if (row == Row::Manor) row = Row::Villa;
    float top = static_cast<float>(static_cast<int>(row) * slot + margin);
    return {1 - (top + rowHeight) / height, 1 - top / height};
}

SignPlace SignAt(int number) {
    const SignShape &shape = SignShapes().at(static_cast<std::size_t>(number));
    const auto left = static_cast<float>(shape.left), top = static_cast<float>(shape.top),
               wide = static_cast<float>(shape.wide), high = static_cast<float>(shape.High());
    // Drawn in by half a pixel on each side, to the centres of the outer pixels, so that smoothing
    // doesn't fetch the neighbouring sign. The last value is the width over the height, for sizing
    // the board.
    return {{(left + 0.5f) / width, 1 - (top + high - 0.5f) / height},
        {(left + wide - 0.5f) / width, 1 - (top + 0.5f) / height}, wide / high};
}

// Mural 4 lies in column 1 of the second row. The division has to come before the multiplication,
// as it drops the remainder.
static Vec2 CornerOf(int mural) { // pixels
    return {static_cast<float>(mural % 3 * MuralWide), static_cast<float>(muralTop + mural / 3 * MuralHigh)};
}

PicturePlace MuralAt(int number) {
    const Vec2 corner = CornerOf(number);
    // Skips the mural's empty lines above and below, plus one more pixel, which together with the
    // one at the sides keeps neighbours from showing at the edge.
    const auto empty = static_cast<float>(EmptyRows(number) + 1);
    return {{(corner.x + 1) / width, 1 - (corner.y + MuralHigh - empty) / height},
        {(corner.x + MuralWide - 1) / width, 1 - (corner.y + empty) / height}};
}

Atlas MakeAtlas() {
    // White and opaque, with no shine. The painting leaves the shine's fourth byte at 0
    // throughout.
    std::vector<std::uint8_t> pixels(static_cast<std::size_t>(width * height * 4), 255), shine(pixels.size(), 0);
    for (int row = 0; row < rowCount; row++) {
        // One painter per row, so neither a light left on, as at the end of Lamp, nor the state of
        // the dice carries over.
        Painter painter(pixels, shine, row * slot);
        PaintRow(painter, static_cast<Row>(row));
    }
    // Has to wait until the loop above is done, as the windows take their surfaces from finished
    // rows.
    for (const int sign : {MarketSign, FashionSign, BooksSign, FlowersSign}) { // one of each kind of window
        const Row shop = WindowsUnder(sign);
        constexpr float high = 4; // metres; some are a little lower, others higher
        engine::Mesh front;
        for (int bay = 0; bay < 4; bay++)
            DrawShopBay({sign, {0.97f, 0.97f, 0.97f}, {BayWidth * static_cast<float>(bay), 0}, {1, 0}, BayWidth, 0,
                            high, bay, static_cast<std::uint64_t>(bay) + 7},
                front);
        Painter(pixels, shine, static_cast<int>(shop) * slot).Show(front, high);
    }
    for (int row = 0; row < rowCount; row++) {
        // The edges go on beyond the row, so that from afar none bleeds into the next.
        for (auto *picture : {&pixels, &shine})
            for (int i = 0; i < margin; i++) {
                auto line = [&](int y) { return picture->begin() + static_cast<long>((row * slot + y) * width * 4); };
                std::copy_n(line(margin), width * 4, line(i));
                std::copy_n(line(margin + rowHeight - 1), width * 4, line(margin + rowHeight + i));
            }
    }
    for (int sign = 0; sign < StreetSigns + static_cast<int>(ThePlan().streets.size()); sign++)
        PaintSign(pixels, shine, sign);
    // Copied line by line into the day picture alone, so murals stay dark at night.
    for (int mural = 0; mural < Murals; mural++) {
        const std::vector<std::uint8_t> picture = PaintMural(mural);
        const Vec2 corner = CornerOf(mural);
        for (int y = 0; y < MuralHigh; y++)
            std::copy_n(&picture[static_cast<std::size_t>(y * MuralWide * 4)], MuralWide * 4,
                &pixels[static_cast<std::size_t>(
                    ((static_cast<int>(corner.y) + y) * width + static_cast<int>(corner.x)) * 4)]);
    }
    // The shine is soft: half the size will do.
    std::vector<std::uint8_t> small(shine.size() / 4);
    for (int y = 0; y < height / 2; y++) {
        // Two neighbouring lines are read together, each step moving on by two pixels, or 8 bytes,
        // while the result moves on by one.
        const std::uint8_t *above = &shine[static_cast<std::size_t>(y * 2 * width * 4)], *below = above + width * 4;
        std::uint8_t *mean = &small[static_cast<std::size_t>(y * width * 2)];
        for (int x = 0; x < width / 2; x++, above += 8, below += 8, mean += 4)
            for (int part = 0; part < 3; part++)
                mean[part] =
                    static_cast<std::uint8_t>((above[part] + above[part + 4] + below[part] + below[part + 4]) / 4);
    }
    // The buffers are handed over here, so nothing may paint after this. The last value is the
    // share of the height, from the top, that the rows take up before the signs begin.
    return {std::make_shared<engine::Texture>(width, height, std::move(pixels)),
        std::make_shared<engine::Texture>(width / 2, height / 2, std::move(small)),
        static_cast<float>(signTop) / height};
}

}
