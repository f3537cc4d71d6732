#include "engine/glyph_atlas.h"

namespace engine {

constexpr int largestSide = 2048;

GlyphAtlas &GlyphAtlas::Get() {
    static auto &atlas = *new GlyphAtlas;
    return atlas;
}

void GlyphAtlas::Empty(int side) {
    std::vector<std::uint8_t> pixels(static_cast<std::size_t>(side) * static_cast<std::size_t>(side) * 4, 255);
    for (std::size_t i = 3; i < pixels.size(); i += 4)
        pixels[i] = 0;
    texture = std::make_shared<Texture>(side, side, std::move(pixels), true, false);
    places.clear();
    x = y = rowHeight = 0;
    generation++;
    const std::vector<std::uint8_t> full(16, 255);
    const Place &block = Add(0, 4, 4, {0, 0}, full.data());
    white = (block.low + block.high) * 0.5f;
}

const GlyphAtlas::Place &GlyphAtlas::Add(
    std::uint64_t key, int width, int height, Vec2 offset, const std::uint8_t *coverage) {
    constexpr int gap = 1;
    const int side = texture->Width();
    if (x + width + 2 * gap > side) {
        x = 0;
        y += rowHeight;
        rowHeight = 0;
    }
    if (y + height + 2 * gap > side) {
        Empty(std::min(side * 2, largestSide));
        return Add(key, width, height, offset, coverage);
    }
    const int left = x + gap, top = y + gap;
    std::vector<std::uint8_t> &pixels = texture->Pixels();
    for (int row = 0; row < height; row++) {
        std::size_t at =
            (static_cast<std::size_t>(top + row) * static_cast<std::size_t>(side) + static_cast<std::size_t>(left)) *
                4 +
            3;
        for (int column = 0; column < width; column++, at += 4)
            pixels[at] = *coverage++;
    }
    texture->Changed();
    x += width + 2 * gap;
    rowHeight = std::max(rowHeight, height + 2 * gap);

    Place &place = places[key];
    place.low = Vec2(left, top) / static_cast<float>(side);
    place.high = Vec2(left + width, top + height) / static_cast<float>(side);
    place.size = {width, height};
    place.offset = offset;
    return place;
}

const GlyphAtlas::Place &GlyphAtlas::Glyph(
    const FontFace &face, std::uint32_t glyph, float pixels, float shift, float outline) {
    auto part = [](float value, int steps, int bits) {
        return static_cast<std::uint64_t>(
            std::clamp(std::lround(value * static_cast<float>(steps)), 0l, (1l << bits) - 1));
    };
    std::uint64_t key = 1ull << 63 | part(pixels, 4, 12) << 48 | part(shift, 4, 2) << 44 | part(outline, 4, 8) << 36 |
                        static_cast<std::uint64_t>(face.number & 0xFFF) << 24 | (glyph & 0xFFFFFF);
    auto known = places.find(key);
    if (known != places.end()) return known->second;
    FontFace::Picture picture = face.Draw(glyph, pixels, shift, outline);
    return Add(key, picture.width, picture.height, {picture.left, picture.top}, picture.coverage.data());
}

const GlyphAtlas::Place &GlyphAtlas::Disc(int radius, int soft, int hole) {
    std::uint64_t key = 1ull << 62 | static_cast<std::uint64_t>(radius) << 32 | static_cast<std::uint64_t>(soft) << 16 |
                        static_cast<std::uint64_t>(hole);
    auto known = places.find(key);
    if (known != places.end()) return known->second;
    const int side = 2 * radius;
    std::vector<std::uint8_t> coverage;
    for (int row = 0; row < side; row++) {
        for (int column = 0; column < side; column++) {
            float distance =
                std::hypot(static_cast<float>(column - radius) + 0.5f, static_cast<float>(row - radius) + 0.5f);
            float inside = std::clamp(static_cast<float>(radius) - distance + 0.5f, 0.0f, 1.0f);
            if (soft > 0) inside = Smooth((static_cast<float>(radius) - distance) / static_cast<float>(soft));
            if (hole > 0) inside *= std::clamp(distance - static_cast<float>(hole) + 0.5f, 0.0f, 1.0f);
            coverage.push_back(static_cast<std::uint8_t>(std::lround(inside * 255)));
        }
    }
    return Add(key, side, side, {0, 0}, coverage.data());
}

}
