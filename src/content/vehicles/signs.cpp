/*
 * Paints words and a chequered strip into one shared picture and tells callers where they lie, so
 * that many signs need just one material. Picture and material are made at first use. `Reserve`
 * hands out space from left to right in rows of equal height, and the painting methods remember
 * each place, so a repeated request paints nothing. Space is not given back, and the picture's 512
 * rows of pixels hold nine rows of signs.
 */
#include "content/vehicles/signs.h"

#include "engine/font.h"

namespace content {

namespace {

constexpr int Side = 1024, Height = 56, Margin = 8, Edge = 3, LetterSize = 52;

}

Signs::Signs()
    : picture(std::make_shared<Texture>(Side, Side / 2)),
      material(std::make_shared<Material>(Material::Kind::Transparent, colors::White, picture)) {}

Signs &Signs::Get() {
    static Signs signs;
    return signs;
}

std::shared_ptr<Material> Signs::Paint() { return Get().material; }

Signs::Place Signs::Reserve(int wide) {
    // A sign is never split, so one that does not fit starts a new row. Callers read `nextX` and
    // `nextY` afterwards to find their space and must paint before anything else is reserved.
    if (nextX + wide > Side) nextX = 0, nextY += Height;
    const Vec2 size(picture->Width(), picture->Height());
    // One pixel inside the edge, so that neighbours do not shine through
    const Vec2 low(nextX + 1, picture->Height() - nextY - Height + 1),
        high(nextX + wide - 1, picture->Height() - nextY - 1);
    const Place place{low / size, high / size, static_cast<float>(wide) / Height};
    nextX += wide;
    return place;
}

Signs::Place Signs::Write(const std::string &text, Color ink, Color ground) {
    Signs &signs = Get();
    // Has to come before the painting, since letters are blended from the ground: with equal
    // colours only the alpha changes at their edges.
    if (ground.a == 0) ground = ink.WithAlpha(0); // no dark fringe
    const std::string key = fmt::format("{} {} {} {} {} {}", text, ink.r, ink.b, ground.r, ground.b, ground.a);
    const auto known = signs.written.find(key);
    if (known != signs.written.end()) return known->second;

    float width = 0;
    for (const char letter : text)
        width += Fonts::Find("", true, false, letter).glyph.advance * LetterSize;
    Place place = signs.Reserve(static_cast<int>(width) + 2 * Margin);
    // Undoes the one pixel that `Reserve` moved inwards. The result is exact because the side is a
    // power of two.
    const int left = static_cast<int>(place.low.x * Side) - 1, top = signs.nextY;
    for (int y = 0; y < Height; ++y) {
        for (int x = left; x < signs.nextX; ++x)
            signs.picture->SetPixel(x, top + y, ground);
        // Only an opaque ground is framed; lettering without a plate skips this.
        if (ground.a < 1) continue;
        for (int edge = 0; edge < Edge; ++edge) // a plate is seen on a car of its own colour, too
            for (const int x : {left + edge, signs.nextX - 1 - edge})
                signs.picture->SetPixel(x, top + y, Lerp(ground, ink, 0.8f));
        if (y < Edge || y >= Height - Edge)
            for (int x = left; x < signs.nextX; ++x)
                signs.picture->SetPixel(x, top + y, Lerp(ground, ink, 0.8f));
    }
    float pen = static_cast<float>(left + Margin);
    for (const char letter : text) {
        const Fonts::Found found = Fonts::Find("", true, false, letter);
        if (!found.face) continue;
        const FontFace::Picture glyph = found.face->Draw(found.glyph.number, LetterSize, 0, 0);
        // Centres the capitals in the row. If they are 36 pixels high, the baseline lies (56 + 36)
        // / 2 = 46 below the top and they fill 10 to 46.
        const int x = static_cast<int>(pen) + glyph.left,
                  y = top + (Height + static_cast<int>(found.face->capitals * LetterSize)) / 2 - glyph.top;
        for (int i = 0; i < glyph.width * glyph.height; ++i) {
            const float cover = static_cast<float>(glyph.coverage[i]) / 255;
            if (cover > 0) signs.picture->SetPixel(x + i % glyph.width, y + i / glyph.width, Lerp(ground, ink, cover));
        }
        pen += found.glyph.advance * LetterSize;
    }
    signs.picture->Changed();
    if (ground.a == 0) { // clear of the neighbours' frames, however small the picture gets
        const Vec2 inwards = Vec2(Edge + 1) / Vec2(signs.picture->Width(), signs.picture->Height());
        place.low += inwards, place.high -= inwards;
    }
    // Stored after the trimming, so later calls get the same place as the first.
    return signs.written[key] = place;
}

Signs::Place Signs::Chequers() {
    Signs &signs = Get();
    const auto known = signs.written.find("");
    if (known != signs.written.end()) return known->second;
    constexpr int Squares = 16;
    const Place place = signs.Reserve(Squares * Height / 2);
    // `Reserve` has already moved on to the right edge, so the width is taken off again.
    const int left = signs.nextX - Squares * Height / 2;
    for (int y = 0; y < Height; ++y) {
        for (int x = 0; x < Squares * Height / 2; ++x) {
            // Squares are half a row high, 28 pixels, which makes two rows of 16 and a strip 448
            // wide. Adding both indices makes neighbours alternate.
            const bool dark = (x / (Height / 2) + y / (Height / 2)) % 2 == 0;
            signs.picture->SetPixel(
                left + x, signs.nextY + y, dark ? Color{0.05f, 0.05f, 0.05f} : Color{0.95f, 0.95f, 0.95f});
        }
    }
    signs.picture->Changed();
    return signs.written[""] = place;
}

}
