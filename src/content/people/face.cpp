#include "content/people/body.h"

#include "content/people/figure.h"

namespace content {

namespace {

using Beard = PersonLook::Beard;
using Mask = PersonLook::Mask;

constexpr int Size = 256, FacePixels = static_cast<int>(Size * FaceShare);

/// Paints soft-edged shapes on the face. Places: x from the middle in face widths (-0.5 to 0.5), h from the chin (0) to
/// the crown (1).
class Painter {
public:
    explicit Painter(Color ground) : pixels(Size * Size * 4, 255) {
        for (int row = 0; row < FacePixels; row++) {
            for (int x = 0; x < FacePixels; x++)
                Put(x, row, ground);
        }
    }

    /// Colours where `depth` is above 0, fully from `soft` on.
    template <class Depth> void Fill(Vec2 low, Vec2 high, Color color, float strength, float soft, const Depth &depth) {
        const int left = Column(low.x), right = Column(high.x) + 1, bottom = Row(low.y), top = Row(high.y) + 1;
        for (int row = std::max(bottom, 0); row < std::min(top, FacePixels); row++) {
            for (int column = std::max(left, 0); column < std::min(right, FacePixels); column++) {
                const float x = (column + 0.5f) / FacePixels - 0.5f, h = (row + 0.5f) / FacePixels * 1.2f - 0.1f;
                const float cover = Clamp01(depth(x, h) / soft) * strength;
                if (cover > 0) Put(column, row, Lerp(Get(column, row), color, cover));
            }
        }
    }
    void Spot(Vec2 at, Vec2 half, Color color, float strength = 1, float soft = 0.15f) {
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

/// Five columns of seven dots, the lowest bit at the top.
const std::uint8_t *Dots(char letter) {
    static const std::map<char, std::array<std::uint8_t, 5>> Known = {{'A', {0x7E, 0x11, 0x11, 0x11, 0x7E}},
        {'B', {0x7F, 0x49, 0x49, 0x49, 0x36}}, {'C', {0x3E, 0x41, 0x41, 0x41, 0x22}},
        {'D', {0x7F, 0x41, 0x41, 0x22, 0x1C}}, {'E', {0x7F, 0x49, 0x49, 0x49, 0x41}},
        {'F', {0x7F, 0x09, 0x09, 0x09, 0x01}}, {'G', {0x3E, 0x41, 0x49, 0x49, 0x7A}},
        {'H', {0x7F, 0x08, 0x08, 0x08, 0x7F}}, {'I', {0x00, 0x41, 0x7F, 0x41, 0x00}},
        {'L', {0x7F, 0x40, 0x40, 0x40, 0x40}}, {'M', {0x7F, 0x02, 0x0C, 0x02, 0x7F}},
        {'N', {0x7F, 0x04, 0x08, 0x10, 0x7F}}, {'O', {0x3E, 0x41, 0x41, 0x41, 0x3E}},
        {'P', {0x7F, 0x09, 0x09, 0x09, 0x06}}, {'R', {0x7F, 0x09, 0x19, 0x29, 0x46}},
        {'S', {0x46, 0x49, 0x49, 0x49, 0x31}}, {'T', {0x01, 0x01, 0x7F, 0x01, 0x01}},
        {'U', {0x3F, 0x40, 0x40, 0x40, 0x3F}}, {'W', {0x3F, 0x40, 0x38, 0x40, 0x3F}},
        {'Y', {0x07, 0x08, 0x70, 0x08, 0x07}}};
    auto found = Known.find(letter);
    return found == Known.end() ? nullptr : found->second.data();
}

void Painter::Letters(const std::string &text) {
    const int strip = Size - FacePixels;
    for (int row = 0; row < strip; row++) {
        for (int x = 0; x < FacePixels; x++)
            Put(x, FacePixels + row, {0.05f, 0.055f, 0.07f});
    }
    const int dots = static_cast<int>(text.size()) * 6 - 1, frame = 5;
    const float wide = static_cast<float>(FacePixels - 2 * frame) / dots,
                tall = static_cast<float>(strip - 2 * frame - 8) / 7;
    for (int row = 0; row < strip; row++) {
        for (int x = 0; x < FacePixels; x++) {
            const float dot = (x - frame) / wide, line = 7 - (row - frame - 4) / tall;
            if (dot < 0 || line < 0 || dot >= dots || line >= 7) continue;
            const std::uint8_t *letter = Dots(text[static_cast<int>(dot) / 6]);
            const int column = static_cast<int>(dot) % 6;
            if (letter && column < 5 && letter[column] >> static_cast<int>(line) & 1)
                Put(x, FacePixels + row, {0.96f, 0.95f, 0.86f});
        }
    }
}

void PaintFace(Painter &paint, const PersonLook &look) {
    const Color skin = look.skin, dark = skin * 0.55f, red = Lerp(skin, {0.75f, 0.3f, 0.27f}, 0.5f);
    const bool woman = look.build == Build::Female;

    // Light and shade that the few triangles cannot hold
    paint.Spot({0, 0.02f}, {0.34f, 0.07f}, dark, 0.45f, 0.9f);
    for (float side : {-1.0f, 1.0f}) {
        paint.Spot({0.255f * side, 0.36f}, {0.14f, 0.12f}, red, 0.3f, 0.9f);
        paint.Spot({0.185f * side, 0.51f}, {0.125f, 0.075f}, dark, 0.5f, 0.8f);
        paint.Spot({0.06f * side, 0.275f}, {0.028f, 0.016f}, dark * 0.6f, 0.85f, 0.5f); // nostrils
        paint.Spot({0.085f * side, 0.31f}, {0.022f, 0.045f}, dark, 0.35f, 0.8f);
        if (look.old) {
            paint.Fill({0.1f * side - 0.08f, 0.16f}, {0.1f * side + 0.08f, 0.3f}, dark, 0.5f, 0.01f,
                [&](float x, float h) { return 0.008f - std::abs(std::abs(x) - (0.17f - (h - 0.16f) * 0.55f)); });
        }
    }
    paint.Spot({0, 0.262f}, {0.09f, 0.018f}, dark, 0.4f, 0.8f);
    if (look.old) {
        for (float h : {0.68f, 0.72f})
            paint.Fill({-0.2f, h - 0.02f}, {0.2f, h + 0.02f}, dark, 0.35f, 0.005f,
                [&](float x, float at) { return 0.005f - std::abs(at - h + x * x * 0.3f); });
    }

    // Beard
    const Color hair = look.hairColor * 0.9f;
    auto jaw = [](float x, float h) { return 0.16f + 1.1f * x * x + 0.3f * Smooth((std::abs(x) - 0.27f) / 0.14f) - h; };
    const bool full = look.beard == Beard::Full;
    if (look.beard == Beard::Stubble || full) {
        paint.Fill(
            {-0.5f, -0.1f}, {0.5f, 0.55f}, full ? hair : Lerp(skin, hair, 0.55f), full ? 0.95f : 0.5f, 0.04f, jaw);
    }
    if (look.beard == Beard::Sideburns)
        paint.Fill({-0.5f, 0.1f}, {0.5f, 0.6f}, hair, 0.9f, 0.03f,
            [](float x, float h) { return std::min(std::abs(x) - 0.34f, h - 0.12f); });
    if (look.beard == Beard::Goatee) paint.Spot({0, 0.07f}, {0.12f, 0.12f}, hair, 0.95f, 0.25f);
    if (look.beard >= Beard::Moustache) {
        paint.Fill({-0.16f, 0.2f}, {0.16f, 0.27f}, hair, 0.95f, 0.012f, [](float x, float h) {
            return 0.024f - std::abs(h - 0.236f + std::abs(x) * 0.16f) - std::max(0.0f, std::abs(x) - 0.13f);
        });
    }

    // Mouth
    const Color lips = woman ? Lerp(skin, {0.72f, 0.16f, 0.2f}, 0.62f) : Lerp(skin, {0.62f, 0.27f, 0.25f}, 0.45f);
    const float wide = woman ? 0.115f : 0.13f;
    paint.Fill({-0.2f, 0.14f}, {0.2f, 0.24f}, lips, 1, 0.008f, [&](float x, float h) {
        const float t = 1 - (x / wide) * (x / wide), middle = 0.187f;
        return h > middle ? (woman ? 0.026f : 0.019f) * t * (1 - 0.25f * std::exp(-x * x * 900)) - (h - middle)
                          : (woman ? 0.034f : 0.026f) * t - (middle - h);
    });
    paint.Fill({-0.2f, 0.15f}, {0.2f, 0.22f}, lips * 0.35f, 0.9f, 0.004f, [&](float x, float h) {
        return 0.005f - std::abs(h - 0.187f - x * x * 0.35f) - std::max(0.0f, std::abs(x) - wide) * 0.5f;
    });
    paint.Spot({0, 0.168f}, {0.05f, 0.009f}, Lerp(lips, colors::White, 0.5f), 0.35f, 0.8f);

    // Eyes
    const float open = woman ? 0.036f : 0.029f, half = 0.082f;
    for (float side : {-1.0f, 1.0f}) {
        const float at = 0.188f * side, height = 0.505f;
        auto lid = [&](float x) { // height of the upper lid above the middle
            const float t = (x - at) / half;
            return open * (1 - t * t) + 0.006f * t * side;
        };
        auto inside = [&](float x, float h) { return std::min(lid(x) - (h - height), (h - height) + lid(x) * 0.75f); };
        const Vec2 low{at - 0.11f, height - 0.07f}, high{at + 0.11f, height + 0.08f};
        paint.Fill(low, high, {0.95f, 0.94f, 0.92f}, 1, 0.008f, inside);
        auto disc = [&](float r) {
            return [&, r](float x, float h) {
                return std::min(inside(x, h), r - std::hypot(x - at, (h - height - 0.003f) * 0.84f));
            };
        };
        paint.Fill(low, high, look.eyes * 0.6f, 1, 0.005f, disc(0.034f));
        paint.Fill(low, high, look.eyes * 1.5f, 1, 0.008f, disc(0.027f));
        paint.Fill(low, high, {0.02f, 0.02f, 0.02f}, 1, 0.005f, disc(0.015f));
        paint.Spot({at + 0.012f, height + 0.014f}, {0.009f, 0.008f}, colors::White, 1, 0.4f);
        paint.Fill(low, high, {0.08f, 0.05f, 0.04f}, woman ? 1 : 0.85f, 0.005f, [&](float x, float h) { // lashes
            const float line = woman ? 0.011f : 0.007f;
            return std::abs(x - at) > half * (woman ? 1.12f : 1.02f)
                       ? -1
                       : line - std::abs(h - height - std::max(lid(x), 0.0f) - line * 0.4f);
        });
        paint.Fill(low, high, dark, 0.5f, 0.006f, [&](float x, float h) {
            return std::abs(x - at) > half ? -1 : 0.004f - std::abs(h - height - lid(x) - 0.02f);
        });
        // Brows
        const Color brow = look.old ? Lerp(hair, {0.6f, 0.6f, 0.6f}, 0.5f) : Lerp(hair, {0.1f, 0.07f, 0.05f}, 0.3f);
        paint.Fill({at - 0.14f, 0.54f}, {at + 0.14f, 0.66f}, brow, 0.92f, 0.01f, [&](float x, float h) {
            const float out = (x - at) * side; // towards the temple
            if (out < -0.105f || out > 0.115f) return -1.0f;
            const float middle = 0.592f + (woman ? 0.012f : 0) + 0.016f * (1 - std::pow((out - 0.03f) / 0.1f, 2.0f));
            return (woman ? 0.011f : 0.018f) * (1 - std::max(0.0f, out) * 5.5f) - std::abs(h - middle);
        });
    }
}

void PaintMask(Painter &paint, const PersonLook &look) {
    const Color color = look.maskColor;
    const auto slit = [](float x, float h) { return std::min(0.052f - std::abs(h - 0.515f), 0.34f - std::abs(x)); };
    switch (look.mask) {
    case Mask::None:
        break;
    case Mask::Balaclava:
        paint.Fill(
            {-0.5f, -0.1f}, {0.5f, 1.1f}, color, 1, 0.01f, [&](float x, float h) { return 0.005f - slit(x, h); });
        paint.Fill({-0.5f, 0.4f}, {0.5f, 0.62f}, color * 0.5f, 0.8f, 0.008f,
            [&](float x, float h) { return 0.008f - std::abs(slit(x, h) + 0.006f); });
        break;
    case Mask::Scarf:
        paint.Fill(
            {-0.5f, -0.1f}, {0.5f, 0.5f}, color, 1, 0.01f, [](float x, float h) { return 0.4f - 0.1f * x * x - h; });
        for (float h : {0.08f, 0.2f, 0.31f})
            paint.Fill({-0.5f, h - 0.08f}, {0.5f, h + 0.08f}, color * 0.6f, 0.6f, 0.01f,
                [&](float x, float at) { return 0.01f - std::abs(at - h - std::abs(x) * 0.14f); });
        break;
    case Mask::Plain:
    case Mask::Grin: {
        auto hole = [](float x, float h) {
            return 1 - std::hypot((std::abs(x) - 0.19f) / 0.075f, (h - 0.505f) / 0.034f);
        };
        paint.Fill({-0.5f, -0.1f}, {0.5f, 0.95f}, color, 1, 0.03f, [&](float x, float h) {
            return std::min(1 - std::hypot(x / 0.47f, (h - 0.42f) / 0.46f), -hole(x, h) * 0.5f);
        });
        paint.Fill({-0.3f, 0.44f}, {0.3f, 0.58f}, {0.05f, 0.05f, 0.05f}, 1, 0.1f,
            [&](float x, float h) { return 0.18f - std::abs(hole(x, h) + 0.05f); });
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
                        return std::min(0.025f * (1 - std::abs(h - 0.52f) * 8) - std::abs(x - 0.19f * side),
                            std::abs(h - 0.505f) - 0.045f);
                    });
        } else {
            paint.Fill({-0.2f, 0.12f}, {0.2f, 0.2f}, paintColor, 0.9f, 0.005f,
                [](float x, float h) { return std::min(0.008f - std::abs(h - 0.165f), 0.14f - std::abs(x)); });
        }
        break;
    }
    }
}

}

std::shared_ptr<Texture> PaintPerson(const PersonLook &look) {
    Painter paint(look.skin);
    PaintFace(paint, look);
    PaintMask(paint, look);
    if (!look.lettering.empty()) paint.Letters(look.lettering);
    return std::make_shared<Texture>(Size, Size, std::move(paint.pixels), true, false);
}

}
