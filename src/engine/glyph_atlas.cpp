/*
 * Packs glyphs, discs and resized pictures into one texture and finds them again by a 64-bit key.
 * A request builds its key, then returns the place known for it or makes the pixels and hands them
 * to Add, which fills rows from the top down. When no row is left, Add empties everything and
 * starts anew, so a Place holds only until the generation changes.
 */
#include "engine/glyph_atlas.h"

namespace engine {

constexpr int wide = 2048, tall = 2048; // pixels

GlyphAtlas &GlyphAtlas::Get() {
    static auto &atlas = *new GlyphAtlas;
    return atlas;
}

GlyphAtlas::GlyphAtlas()
    : texture(std::make_shared<Texture>(
          wide, tall, std::vector<std::uint8_t>(static_cast<std::size_t>(wide) * tall * 4), true, false)) {
    texture->smallerForms = 0; // everything is shown about as large as it lies here
    Empty();
}

// The white block goes in first under key 0, which the others cannot equal as they have bit 61, 62
// or 63 set. It covers pixels 1 to 5 both ways, so its middle lies at 3 / 2048, where filtering
// meets nothing but white.
void GlyphAtlas::Empty() {
    places.clear();
    copied.clear();
    copiedPixels = 0;
    x = y = rowHeight = 0;
    generation++;
    const std::vector<std::uint8_t> full(16, 255);
    const Place &block = Add(0, 4, 4, {0, 0}, full.data());
    white = (block.low + block.high) * 0.5f;
}

const GlyphAtlas::Place &GlyphAtlas::Add(
    std::uint64_t key, int width, int height, Vec2 offset, const std::uint8_t *coverage, const std::uint8_t *colors) {
    constexpr int gap = 1; // clear white: what is enlarged or turned mixes some of it in
    const int across = width + 2 * gap, down = height + 2 * gap;
    // A row is as high as its highest entry; what no longer fits to the right starts the next row
    // beneath it.
    if (x + across > wide) {
        x = 0;
        y += rowHeight;
        rowHeight = 0;
    }
    if (y + down > tall) {
        // The second call lands behind the white block. References handed out earlier point to
        // erased entries from here on.
        Empty();
        return Add(key, width, height, offset, coverage, colors);
    }
    std::vector<std::uint8_t> &pixels = texture->Pixels();
    for (int row = 0; row < down; row++) {
        std::uint8_t *pixel = &pixels[(static_cast<std::size_t>(y + row) * wide + static_cast<std::size_t>(x)) * 4];
        for (int column = 0; column < across; column++, pixel += 4) {
            const bool inside = row >= gap && row < gap + height && column >= gap && column < gap + width;
            std::fill_n(pixel, 3, std::uint8_t{255});
            // Both inputs advance only inside the border, so they hold just width times height
            // entries, row by row; a glyph without pixels reads none and still gets a place.
            pixel[3] = inside ? *coverage++ : 0;
            if (!inside || !colors) continue;
            std::copy_n(colors, 3, pixel);
            colors += 3;
        }
    }
    texture->Changed(y, y + down);

    Place &place = places[key];
    place.low = Vec2(x + gap, y + gap) / Vec2(wide, tall);
    place.high = place.low + Vec2(width, height) / Vec2(wide, tall);
    place.size = {width, height};
    place.offset = offset;
    x += across;
    rowHeight = std::max(rowHeight, down);
    return place;
}

const GlyphAtlas::Place &GlyphAtlas::Glyph(
    const FontFace &face, std::uint32_t glyph, float pixels, float shift, float outline) {
    auto part = [](float value, int steps, int bits) {
        return static_cast<std::uint64_t>(
            std::clamp(std::lround(value * static_cast<float>(steps)), 0l, (1l << bits) - 1));
    };
    // Sizes count in quarter pixels: 18.2 and 18.3 both become 73 and share the picture drawn
    // first. Shift has two bits, so 0.9 gives 4 and is held at 3; unclamped it would spill into
    // the neighbouring bits.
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
            // A ramp of one pixel across the border: with radius 4 the pixel at column 7, row 4
            // lies 3.54 from the middle and gets 0.96, stored as 246.
            float inside = std::clamp(static_cast<float>(radius) - distance + 0.5f, 0.0f, 1.0f);
            if (soft > 0) inside = Smooth((static_cast<float>(radius) - distance) / static_cast<float>(soft));
            if (hole > 0) inside *= std::clamp(distance - static_cast<float>(hole) + 0.5f, 0.0f, 1.0f);
            coverage.push_back(static_cast<std::uint8_t>(std::lround(inside * 255)));
        }
    }
    return Add(key, side, side, {0, 0}, coverage.data());
}

const GlyphAtlas::Place *GlyphAtlas::Copy(
    const std::shared_ptr<Texture> &from, Vec2 low, Vec2 high, int width, int height) {
    constexpr int most = wide * tall / 4; // the rest is for glyphs
    std::uint64_t key = from->Version();
    for (const std::uint64_t part : {reinterpret_cast<std::uint64_t>(from.get()),
             static_cast<std::uint64_t>(std::lround(low.x * 65535)) << 48 |
                 static_cast<std::uint64_t>(std::lround(low.y * 65535)) << 32 |
                 static_cast<std::uint64_t>(std::lround(high.x * 65535)) << 16 |
                 static_cast<std::uint64_t>(std::lround(high.y * 65535)),
             static_cast<std::uint64_t>(width) << 32 | static_cast<std::uint64_t>(height)}) {
        key = (key ^ part) * 0x9E3779B97F4A7C15ull;
        key ^= key >> 29;
    }
    // The shift clears the three highest bits, so the mark at bit 61 keeps copies apart from
    // glyphs (63) and discs (62).
    key = key >> 3 | 1ull << 61;
    if (const auto known = places.find(key); known != places.end()) return &known->second;
    if (from->Pixels().empty() || copiedPixels + width * height > most) return nullptr;

    // Each pixel is the mean of those it covers
    const Vec2 size(from->Width(), from->Height()), corner = low * size,
                                                    step = (high - low) * size / Vec2(width, height);
    std::vector<std::uint8_t> coverage, colors;
    for (int row = 0; row < height; row++)
        for (int column = 0; column < width; column++) {
            // 256 pixels shown in 100 give a step of 2.56: column 1 covers 2.56 to 5.12, so pixel
            // 2 counts 0.44, 3 and 4 fully and 5 with 0.12. The loops' x and y hide the members of
            // that name.
            const Vec2 start = corner + step * Vec2(column, row), end = start + step;
            Vec4 sum(0);
            float whole = 0;
            for (int y = static_cast<int>(start.y); static_cast<float>(y) < end.y - 1e-3f; y++)
                for (int x = static_cast<int>(start.x); static_cast<float>(x) < end.x - 1e-3f; x++) {
                    const Vec2 at(x, y), covered = glm::min(at + 1.0f, end) - glm::max(at, start);
                    const float share = std::max(covered.x, 0.0f) * std::max(covered.y, 0.0f);
                    const Color pixel =
                        from->GetPixel(std::clamp(x, 0, from->Width() - 1), std::clamp(y, 0, from->Height() - 1));
                    // Weighted by alpha, so that the colour of transparent pixels does not bleed
                    // into the edges; dividing by sum.w below takes the weight out again.
                    sum += Vec4(pixel.r * pixel.a, pixel.g * pixel.a, pixel.b * pixel.a, pixel.a) * share;
                    whole += share;
                }
            const float alpha = sum.w / std::max(whole, 1e-6f);
            coverage.push_back(static_cast<std::uint8_t>(std::lround(Clamp01(alpha) * 255)));
            for (int part = 0; part < 3; part++)
                colors.push_back(
                    sum.w > 1e-6f ? static_cast<std::uint8_t>(std::lround(Clamp01(sum[part] / sum.w) * 255)) : 255);
        }
    const Place &place = Add(key, width, height, {0, 0}, coverage.data(), colors.data());
    // Only after Add, which may empty the atlas and with it this list and the count. Holding the
    // texture keeps its address from passing to another while the key is in use.
    copied.push_back(from);
    copiedPixels += width * height;
    return &place;
}

}
