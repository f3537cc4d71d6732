/*
 * Builds the picture for one person's face by blending soft-edged shapes into a byte buffer, one
 * over another. Each shape is a small function that is positive inside and falls through zero at
 * the edge, so `Fill` can draw lips, folds or masks with the same loop. Since later shapes cover
 * earlier ones, the order of calls is part of the result: skin, shading, beard, mouth and eyes,
 * then the mask, then the word above. The finished buffer is moved into the texture, which ends
 * the painter's use.
 */
#include "content/people/body.h"

#include "content/city/lettering.h"
#include "content/people/figure.h"

namespace content {

namespace {

using Beard = PersonLook::Beard;
using Mask = PersonLook::Mask;

// The face takes a square of `FacePixels` on a side at the lower left of the picture. The strip
// above it is left for lettering, and what lies to its right stays white.
constexpr int Size = 256, FacePixels = static_cast<int>(Size * FaceShare);

/// Paints soft-edged shapes on the face. Places: x from the middle in face widths (-0.5 to 0.5), h from the chin (0) to
/// the crown (1).
class Painter {
public:
    // All bytes begin at 255 and `Put` writes three of each four, so alpha stays opaque
    // throughout.
    explicit Painter(Color ground) : pixels(Size * Size * 4, 255) {
        for (int row = 0; row < FacePixels; row++) {
            for (int x = 0; x < FacePixels; x++)
                Put(x, row, ground);
        }
    }

    /// Colours where `depth` is above 0, fully from `soft` on.
    template <class Depth> void Fill(Vec2 low, Vec2 high, Color color, float strength, float soft, const Depth &depth) {
        // The box limits which pixels are tried, nothing more. A shape whose depth is still
        // positive at the box's border is cut off there with a hard edge, so the box must grow
        // with the shape. Boxes may reach beyond the face, as the loops clamp them.
        const int left = Column(low.x), right = Column(high.x) + 1, bottom = Row(low.y), top = Row(high.y) + 1;
        for (int row = std::max(bottom, 0); row < std::min(top, FacePixels); row++) {
            for (int column = std::max(left, 0); column < std::min(right, FacePixels); column++) {
                // Measures at the pixel's centre. The rows span h from -0.1 to 1.1, a little
                // beyond chin and crown; this must stay the inverse of `Column` and `Row`.
                const float x = (column + 0.5f) / FacePixels - 0.5f, h = (row + 0.5f) / FacePixels * 1.2f - 0.1f;
                // With `soft` 0.02, a depth of 0.01 gives half cover and 0.02 or more gives full
                // cover, which `strength` then scales down.
                const float cover = Clamp01(depth(x, h) / soft) * strength;
                if (cover > 0) Put(column, row, Lerp(Get(column, row), color, cover));
            }
        }
    }
    void Spot(Vec2 at, Vec2 half, Color color, float strength = 1, float soft = 0.15f) {
        // Depth is 1 in the middle and 0 on the ellipse's rim, so `soft` is a share of the radius
        // here: 0.15 keeps full colour out to 85% of the way, while 0.9 fades nearly from the
        // centre.
        Fill(at - half, at + half, color, strength, soft, [&](float x, float h) {
            const Vec2 d = (Vec2(x, h) - at) / half;
            return 1 - std::sqrt(d.x * d.x + d.y * d.y);
        });
    }
    void Letters(const std::string &text);

    std::vector<std::uint8_t> pixels;

private:
    static int Column(float x) { return static_cast<int>((x + 0.5f) * FacePixels); }
    static int Row(float h) { return static_cast<int>((h + 0.1f) / 1.2f * FacePixels); }
    // The buffer begins with the picture's top row, so row 0 lands in its last line, at byte 255 *
    // 256 * 4 = 261120 for x = 0.
    static std::size_t Place(int x, int row) {
        return (static_cast<std::size_t>(Size - 1 - row) * Size + x) * 4;
    } // rows from below
    void Put(int x, int row, Color color) {
        std::uint8_t *pixel = &pixels[Place(x, row)];
        pixel[0] = static_cast<std::uint8_t>(Clamp01(color.r) * 255 + 0.5f);
        pixel[1] = static_cast<std::uint8_t>(Clamp01(color.g) * 255 + 0.5f);
        pixel[2] = static_cast<std::uint8_t>(Clamp01(color.b) * 255 + 0.5f);
    }
    Color Get(int x, int row) const {
        const std::uint8_t *pixel = &pixels[Place(x, row)];
        return {pixel[0] / 255.0f, pixel[1] / 255.0f, pixel[2] / 255.0f};
    }
};

/// The word fills the strip above the face.
void Painter::Letters(const std::string &text) {
    constexpr int Strip = Size - FacePixels, Frame = 7, Wide = FacePixels - 2 * Frame, Tall = Strip - 4 * Frame;
    constexpr Color Cloth{0.05f, 0.055f, 0.07f}, Print{0.96f, 0.95f, 0.86f};
    for (int row = 0; row < Strip; row++) {
        for (int x = 0; x < FacePixels; x++)
            Put(x, FacePixels + row, Cloth);
    }
    // Here y counts downwards from the strip's top. Each call mixes from the plain cloth colour
    // and not from the pixel's present one, so a second call for the same pixel replaces the
    // first. What falls outside the strip is dropped.
    const auto print = [&](int x, int y, float cover) {
        if (x >= 0 && x < FacePixels && y >= 0 && y < Strip)
            Put(x, FacePixels + Strip - 1 - y, Lerp(Cloth, Print, cover));
    };
    // The last argument is the room divided by the word's width at this height, which fits long
    // and short words to the same strip.
    lettering::Write(text, Frame, Strip - 2 * Frame, Tall, print, Wide / lettering::WidthOf(text, Tall));
}

void PaintFace(Painter &paint, const PersonLook &look) {
    const Color skin = look.skin, dark = skin * 0.55f, red = Lerp(skin, {0.75f, 0.3f, 0.27f}, 0.5f);
    const bool woman = look.build == Build::Female;

    // Light and shade that the few triangles cannot hold
    paint.Spot({0, 0.02f}, {0.34f, 0.07f}, dark, 0.45f, 0.9f);
    for (float side : {-1.0f, 1.0f}) {
        paint.Spot({0.255f * side, 0.36f}, {0.14f, 0.12f}, red, woman ? 0.26f : 0.16f, 0.9f);
        paint.Spot({0.185f * side, 0.53f}, {0.14f, 0.08f}, dark, 0.3f, 0.9f);
        paint.Spot({0.048f * side, 0.283f}, {0.022f, 0.011f}, dark * 0.7f, 0.7f, 0.6f); // nostrils
        paint.Spot({0.08f * side, 0.315f}, {0.018f, 0.035f}, dark, 0.22f, 0.8f);
        if (look.old) {
            // A fold 0.008 to either side of a slanted line: it runs from |x| = 0.17 at h 0.16 up
            // to 0.17 - 0.14 * 0.55 = 0.093 at h 0.3, from beside the mouth towards the nose.
            paint.Fill({0.1f * side - 0.08f, 0.16f}, {0.1f * side + 0.08f, 0.3f}, dark, 0.5f, 0.01f,
                [&](float x, float h) { return 0.008f - std::abs(std::abs(x) - (0.17f - (h - 0.16f) * 0.55f)); });
        }
    }
    paint.Spot({0, 0.268f}, {0.08f, 0.014f}, dark, 0.25f, 0.8f);
    if (look.old) {
        // Two lines across the forehead that sink towards the temples, by 0.2 * 0.2 * 0.3 = 0.012
        // at their ends.
        for (float h : {0.68f, 0.72f})
            paint.Fill({-0.2f, h - 0.02f}, {0.2f, h + 0.02f}, dark, 0.35f, 0.005f,
                [&](float x, float at) { return 0.005f - std::abs(at - h + x * x * 0.3f); });
    }

    // Beard
    const Color hair = look.hairColor * 0.9f;
    // Positive below the beard's upper edge. The edge lies at 0.16 in the middle, under the lips,
    // rises with the square of x, and the last term lifts it further near the ears.
    auto jaw = [](float x, float h) { return 0.16f + 1.1f * x * x + 0.3f * Smooth((std::abs(x) - 0.27f) / 0.14f) - h; };
    const bool full = look.beard == Beard::Full;
    if (look.beard == Beard::Stubble || full) {
        paint.Fill(
            {-0.5f, -0.1f}, {0.5f, 0.55f}, full ? hair : Lerp(skin, hair, 0.55f), full ? 0.95f : 0.5f, 0.04f, jaw);
    }
    if (look.beard == Beard::Sideburns)
        paint.Fill({-0.5f, 0.15f}, {0.5f, 0.8f}, hair, 0.9f, 0.02f, [](float x, float h) { // down before the ears
            // The front edge moves from |x| = 0.375 at h 0.5 to 0.425 at h 0.25, so the strip
            // narrows downwards from 0.09 to 0.04 before the fixed rear edge at 0.465.
            const float front = 0.375f + 0.05f * Clamp01((0.5f - h) / 0.25f);
            return std::min({std::abs(x) - front, 0.465f - std::abs(x), h - 0.22f});
        });
    if (look.beard == Beard::Goatee) paint.Spot({0, 0.07f}, {0.12f, 0.12f}, hair, 0.95f, 0.25f);
    // This compares the order of the enumerators: `Moustache` and whatever is declared after it
    // get one. Moving a value in the enum changes who wears it.
    if (look.beard >= Beard::Moustache) {
        // The middle line sinks from 0.236 by 0.16 per unit of |x|. Past |x| = 0.13 the thickness
        // shrinks as well, from 0.024 to nothing at 0.154.
        paint.Fill({-0.16f, 0.2f}, {0.16f, 0.27f}, hair, 0.95f, 0.012f, [](float x, float h) {
            return 0.024f - std::abs(h - 0.236f + std::abs(x) * 0.16f) - std::max(0.0f, std::abs(x) - 0.13f);
        });
    }

    // Mouth
    const Color lips = woman ? Lerp(skin, {0.72f, 0.24f, 0.26f}, 0.55f) : Lerp(skin, {0.62f, 0.27f, 0.25f}, 0.45f);
    const float wide = woman ? 0.125f : 0.14f;
    // `t` is 1 in the middle, 0 at the corners and negative beyond, which closes the lips by
    // itself. The exponential makes the upper lip a quarter thinner at x = 0, a notch that has
    // nearly gone at 0.05.
    paint.Fill({-0.2f, 0.14f}, {0.2f, 0.24f}, lips, 1, 0.008f, [&](float x, float h) {
        const float t = 1 - (x / wide) * (x / wide), middle = 0.187f;
        return h > middle ? (woman ? 0.026f : 0.019f) * t * (1 - 0.25f * std::exp(-x * x * 900)) - (h - middle)
                          : (woman ? 0.034f : 0.026f) * t - (middle - h);
    });
    // The line between the lips comes after them so that it stays visible. It rises towards the
    // corners, for a man by 0.14 * 0.14 * 0.45 = 0.009, and runs out 0.013 beyond them.
    paint.Fill({-0.2f, 0.15f}, {0.2f, 0.22f}, lips * 0.3f, 0.95f, 0.004f, [&](float x, float h) {
        return 0.0065f - std::abs(h - 0.187f - x * x * 0.45f) - std::max(0.0f, std::abs(x) - wide) * 0.5f;
    });
    paint.Spot({0, 0.168f}, {0.05f, 0.009f}, Lerp(lips, colors::White, 0.5f), 0.35f, 0.8f);

    // Eyes. The white ones are parts of their own.
    for (float side : {-1.0f, 1.0f}) {
        const float at = EyeShape::At * side, height = EyeShape::Height, half = EyeShape::Half;
        auto lid = [&](float x) { return EyeShape::Lid(look.build, (x - at) / half, side); };
        // The lower lid mirrors the upper one at three quarters of its height. Where `lid` is
        // negative, one of the two terms is negative too, so nothing is filled beyond the corners.
        auto inside = [&](float x, float h) { return std::min(lid(x) - (h - height), (h - height) + lid(x) * 0.75f); };
        const Vec2 low{at - 0.13f, height - 0.08f}, high{at + 0.13f, height + 0.1f};
        paint.Fill(low, high, {0.95f, 0.94f, 0.92f}, 1, 0.008f, inside);
        paint.Fill(low, high, {0.07f, 0.045f, 0.04f}, woman ? 1 : 0.9f, 0.005f, [&](float x, float h) { // lashes
            // `out` counts in half eye widths, positive towards the temple. The line has 0.8 of
            // its thickness near the inner corner and all of it from `out` = -0.5 on. Clamping the
            // lid at 0 lets a woman's lashes run straight on past the outer corner, to 1.16.
            const float line = woman ? 0.013f : 0.008f, out = (x - at) * side / half;
            return out > (woman ? 1.16f : 1.02f) || out < -1.02f
                       ? -1
                       : line * Clamp01(1.2f + out * 0.4f) -
                             std::abs(h - height - std::max(lid(x), 0.0f) - line * 0.4f);
        });
        paint.Fill(low, high, dark, 0.5f, 0.006f, [&](float x, float h) { // folds above and below
            if (std::abs(x - at) > half) return -1.0f;
            return std::max(0.004f - std::abs(h - height - lid(x) - 0.024f),
                0.002f - std::abs(h - height + lid(x) * 0.75f + 0.004f));
        });
        // Brows
        const Color brow = look.old ? Lerp(hair, {0.6f, 0.6f, 0.6f}, 0.5f) : Lerp(hair, {0.1f, 0.07f, 0.05f}, 0.3f);
        paint.Fill({at - 0.14f, 0.55f}, {at + 0.14f, 0.69f}, brow, 0.95f, 0.01f, [&](float x, float h) {
            const float out = (x - at) * side; // towards the temple
            if (out < -0.1f || out > 0.125f) return -1.0f;
            // The arch is highest at 0.03 outwards, where a man's brow lies at 0.606 + 0.018 =
            // 0.624, and drops to about 0.608 at its outer end. There the thickness is down to
            // 0.375 of what it is over the inner half.
            const float middle = 0.606f + (woman ? 0.016f : 0) + 0.018f * (1 - std::pow((out - 0.03f) / 0.1f, 2.0f));
            return (woman ? 0.013f : 0.022f) * (1 - std::max(0.0f, out) * 5) - std::abs(h - middle);
        });
    }
}

void PaintMask(Painter &paint, const PersonLook &look) {
    const Color color = look.maskColor;
    // Positive inside the opening for the eyes, negative around it. The balaclava uses the sign to
    // spare the opening and the values near zero to draw a seam along it.
    const auto slit = [](float x, float h) { return std::min(0.052f - std::abs(h - 0.515f), 0.34f - std::abs(x)); };
    switch (look.mask) {
    case Mask::None:
        break;
    case Mask::Balaclava:
        paint.Fill(
            {-0.5f, -0.1f}, {0.5f, 1.1f}, color, 1, 0.01f, [&](float x, float h) { return 0.005f - slit(x, h); });
        // The seam covers slit values from -0.014 to 0.002, so nearly all of it lies on the cloth
        // and hardly any within the opening.
        paint.Fill({-0.5f, 0.4f}, {0.5f, 0.62f}, color * 0.5f, 0.8f, 0.008f,
            [&](float x, float h) { return 0.008f - std::abs(slit(x, h) + 0.006f); });
        break;
    case Mask::Scarf:
        paint.Fill(
            {-0.5f, -0.1f}, {0.5f, 0.5f}, color, 1, 0.01f, [](float x, float h) { return 0.4f - 0.1f * x * x - h; });
        // Folds that rise to both sides. At |x| = 0.5 the rise of 0.07 and the half width of 0.01
        // just fill the box's 0.08.
        for (float h : {0.08f, 0.2f, 0.31f})
            paint.Fill({-0.5f, h - 0.08f}, {0.5f, h + 0.08f}, color * 0.6f, 0.6f, 0.01f,
                [&](float x, float at) { return 0.01f - std::abs(at - h - std::abs(x) * 0.14f); });
        break;
    case Mask::Skull: {
        const Color black{0.025f, 0.02f, 0.025f}, hollow = color * 0.42f;
        // A constant depth covers the whole face, eyes included; the sockets, nose and teeth below
        // are painted anew on this ground.
        paint.Fill({-0.5f, -0.1f}, {0.5f, 1.1f}, color, 1, 0.01f, [](float, float) { return 1.0f; });
        for (float side : {-1.0f, 1.0f}) {
            paint.Spot({0.34f * side, 0.3f}, {0.13f, 0.16f}, hollow, 0.85f, 0.9f); // below the cheekbones
            paint.Spot({0.44f * side, 0.62f}, {0.12f, 0.14f}, hollow, 0.6f, 0.9f); // temples
            paint.Spot({0.185f * side, 0.5f}, {0.15f, 0.1f}, hollow, 0.9f, 0.7f);
            paint.Spot({0.185f * side, 0.5f}, {0.125f, 0.082f}, black, 1, 0.25f);
        }
        paint.Fill({-0.1f, 0.28f}, {0.1f, 0.42f}, black, 1, 0.01f, [](float x, float h) { // two halves of a nose
            // A triangle 0.07 to either side at h 0.3 that closes at 0.41. The second term lifts
            // its base by 0.02 at x = 0, which parts the two halves.
            return std::min(
                0.07f * (0.41f - h) / 0.11f - std::abs(x), h - 0.3f - 0.02f * Clamp01(1 - std::abs(x) * 40));
        });
        paint.Fill({-0.24f, 0.08f}, {0.24f, 0.24f}, black, 0.85f, 0.006f, [](float x, float h) { // teeth
            if (std::abs(x) > 0.2f - std::abs(h - 0.16f)) return -1.0f;
            // What is painted black is the gaps; the teeth are the mask's colour left between
            // them. The offset of half a period puts a gap at x = 0 and then one every 0.045.
            const float gap = 0.0045f - std::abs(std::fmod(std::abs(x) + 0.0225f, 0.045f) - 0.0225f);
            return std::max(std::min(gap, 0.055f - std::abs(h - 0.16f)), 0.006f - std::abs(h - 0.16f - x * x * 0.3f));
        });
        break;
    }
    case Mask::Plain:
    case Mask::Grin: {
        // 1 in the middle of an eyehole, 0 at its rim and negative outside; |x| serves both eyes
        // at once.
        auto hole = [](float x, float h) {
            return 1 - std::hypot((std::abs(x) - 0.19f) / 0.075f, (h - 0.505f) / 0.034f);
        };
        paint.Fill({-0.5f, -0.1f}, {0.5f, 0.95f}, color, 1, 0.03f, [&](float x, float h) {
            return std::min(1 - std::hypot(x / 0.47f, (h - 0.42f) / 0.46f), -hole(x, h) * 0.5f);
        });
        const float rim = look.mask == Mask::Grin ? 0.18f : 0.75f; // a plain one would pass for a pale face
        // This darkens `hole` values from 0.13 - 2 * `rim` to 0.13. For a grin that is -0.23 to
        // 0.13, a thin rim; for a plain mask it starts at -1.37, a broad dark ring.
        paint.Fill({-0.4f, 0.4f}, {0.4f, 0.62f}, {0.05f, 0.05f, 0.05f}, 1, 0.1f,
            [&](float x, float h) { return rim - std::abs(hole(x, h) + rim - 0.13f); });
        const Color paintColor = look.mask == Mask::Grin ? Color{0.75f, 0.08f, 0.1f} : color * 0.35f;
        if (look.mask == Mask::Grin) {
            paint.Fill({-0.4f, 0.05f}, {0.4f, 0.4f}, paintColor, 1, 0.01f, [](float x, float h) {
                return std::min(0.035f - std::abs(h - 0.15f - x * x * 1.7f), 0.31f - std::abs(x));
            });
            for (float side : {-1.0f, 1.0f})
                paint.Spot({0.29f * side, 0.37f}, {0.07f, 0.06f}, paintColor, 0.9f);
            paint.Spot({0, 0.32f}, {0.07f, 0.05f}, paintColor, 1);
            for (float side : {-1.0f, 1.0f})
                paint.Fill({0.19f * side - 0.04f, 0.4f}, {0.19f * side + 0.04f, 0.66f}, {0.1f, 0.2f, 0.6f}, 0.9f, 0.01f,
                    [&](float x, float h) {
                        // A diamond from h 0.395 to 0.645, widest at 0.52. The second term removes
                        // the band within 0.045 of the eyehole's height, so one point stays above
                        // the eye and one below.
                        return std::min(0.025f * (1 - std::abs(h - 0.52f) * 8) - std::abs(x - 0.19f * side),
                            std::abs(h - 0.505f) - 0.045f);
                    });
        } else {
            paint.Fill({-0.3f, 0.05f}, {0.3f, 0.3f}, paintColor * 0.3f, 1, 0.006f, [](float x, float h) { // smiles
                return std::min(0.016f - std::abs(h - 0.14f - x * x * 1.5f), 0.23f - std::abs(x));
            });
        }
        break;
    }
    }
}

}

// The mask must follow the face, since it leaves eyes and skin showing where it does not paint.
// Empty lettering leaves the strip white.
std::shared_ptr<Texture> PaintPerson(const PersonLook &look) {
    Painter paint(look.skin);
    PaintFace(paint, look);
    PaintMask(paint, look);
    if (!look.lettering.empty()) paint.Letters(look.lettering);
    return std::make_shared<Texture>(Size, Size, std::move(paint.pixels), true, false);
}

}
