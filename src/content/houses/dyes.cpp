/*
 * Draws one square texture by arithmetic alone: small flat dye cells from the top left, and bigger
 * pictures from a fixed row downwards. The pictures are drawn once, on first use, and kept;
 * MakeSheet copies those pixels and fills in one set of dyes, so a new sheet costs no repainting.
 * PlaceOf and PlaceOfPicture turn cell numbers into texture coordinates and must follow the same
 * layout as the drawing code. Pixel rows count downwards while canvas and texture coordinates
 * count upwards, hence the flips by 1 - y.
 */
#include "content/houses/dyes.h"

#include "engine/random.h"

#include <algorithm>
#include <cmath>
#include <functional>

namespace content::houses {

namespace {

// PicturesTop is in pixels. The rows of dyes must end above it, since MakeSheet writes them last
// and would paint over the pictures.
constexpr int CellsInRow = SheetSize / DyeCell, PicturesInRow = SheetSize / PictureCell, PicturesTop = 128;

/// A small painting, seen as a square from (0, 0) at its lower left to (1, 1).
class Canvas {
public:
    // Holds only a reference and a corner, so a Canvas passed by value still draws on the same
    // sheet, which must outlive it.
    Canvas(Texture &sheet, int picture) : sheet(sheet) {
        left = picture % PicturesInRow * PictureCell;
        top = PicturesTop + picture / PicturesInRow * PictureCell;
    }
    /// Asks for the colour at every place; alpha blends.
    void Paint(const std::function<Color(float, float)> &at) {
        for (int row = 0; row < PictureCell; ++row)
            for (int column = 0; column < PictureCell; ++column) {
                // Samples the middle of each pixel; row 0 is the top and gives a y just under 1.
                const float x = (static_cast<float>(column) + 0.5f) / PictureCell,
                            y = 1 - (static_cast<float>(row) + 0.5f) / PictureCell;
                const Color color = at(x, y);
                if (color.a <= 0) continue;
                const Color before = sheet.GetPixel(left + column, top + row);
                // The alpha is used up as the share of the blend; the pixel itself ends opaque.
                sheet.SetPixel(left + column, top + row, Mix(before, color, color.a).WithAlpha(1));
            }
    }
    // Mix gives alpha 1, so this covers whatever was there and has to come before the other
    // shapes.
    void Fill(Color low, Color high) {
        Paint([&](float, float y) { return Mix(low, high, y); });
    }
    // Lower and left edges belong to the rectangle, upper and right ones don't, so two that share
    // an edge never claim the same pixel.
    void Rect(float x0, float y0, float x1, float y1, Color color) {
        Paint([&](float x, float y) { return color.WithAlpha(x >= x0 && x < x1 && y >= y0 && y < y1 ? 1 : 0); });
    }
    // flat scales the height: radius 0.16 with flat 0.25 reaches only 0.04 up and down. Alpha
    // climbs from 0 at the rim to 1 one pixel further in, which softens the edge.
    void Disc(float cx, float cy, float radius, Color color, float flat = 1) {
        Paint([&](float x, float y) {
            const float away = std::hypot(x - cx, (y - cy) / flat);
            return color.WithAlpha(std::clamp((radius - away) * PictureCell, 0.0f, 1.0f));
        });
    }
    // The second sine runs 2.3 times as fast, so the crests look uneven; together they stray at
    // most 1.4 * wave from height. steep is in radians across the picture: 5 is less than one full
    // wave, 30 nearly five.
    void Hill(float height, float wave, float phase, float steep, Color color) { // everything below a curve
        Paint([&](float x, float y) {
            const float edge =
                height + wave * std::sin(x * steep + phase) + wave * 0.4f * std::sin(x * steep * 2.3f + phase * 2);
            return color.WithAlpha(std::clamp((edge - y) * PictureCell, 0.0f, 1.0f));
        });
    }
    // Ignores both alphas and doesn't clamp share.
    static Color Mix(Color a, Color b, float share) {
        return {a.r + (b.r - a.r) * share, a.g + (b.g - a.g) * share, a.b + (b.b - a.b) * share, 1};
    }

private:
    Texture &sheet;
    int left, top;
};

constexpr Color Ink{0.15f, 0.17f, 0.22f}, Bone{0.93f, 0.90f, 0.83f};
/// Five colours that go together, for the paintings.
constexpr Color schemes[][5]{
    {{0.96f, 0.78f, 0.55f}, {0.89f, 0.49f, 0.36f}, {0.45f, 0.42f, 0.55f}, {0.24f, 0.30f, 0.42f}, {0.97f, 0.93f, 0.82f}},
    {{0.72f, 0.85f, 0.88f}, {0.36f, 0.59f, 0.63f}, {0.20f, 0.37f, 0.42f}, {0.93f, 0.83f, 0.62f}, {0.95f, 0.95f, 0.92f}},
    {{0.87f, 0.80f, 0.70f}, {0.66f, 0.68f, 0.50f}, {0.42f, 0.48f, 0.36f}, {0.79f, 0.49f, 0.33f}, {0.96f, 0.93f, 0.87f}},
    {{0.93f, 0.76f, 0.77f}, {0.78f, 0.47f, 0.52f}, {0.38f, 0.28f, 0.40f}, {0.91f, 0.69f, 0.42f}, {0.98f, 0.93f, 0.90f}},
};

// number / 4 picks the subject and number % 4 the colours: 13 is the boat in the second scheme.
// The dice are seeded from number alone, so a painting comes out the same each time, but an added
// or moved draw changes what follows it.
void PaintPainting(Canvas canvas, int number) {
    const Color *c = schemes[number % 4];
    Random dice(static_cast<std::uint64_t>(number) * 7919 + 3);
    const auto real = [&](float low, float high) { return dice.Real(low, high); };
    switch (number / 4) {
    case 0: // hills under a low sun
        canvas.Fill(c[0], c[4]);
        canvas.Disc(real(0.25f, 0.75f), 0.62f, 0.12f, c[1]);
        // From back to front, at heights 0.50, 0.35 and 0.20, each nearer hill covering the foot
        // of the one behind.
        for (int layer = 0; layer < 3; ++layer)
            canvas.Hill(
                0.50f - 0.15f * static_cast<float>(layer), 0.06f, real(0, 6), 5, layer == 0 ? c[1] : c[layer + 1]);
        break;
    case 1: // fields of colour
        canvas.Fill(c[4], c[4]);
        canvas.Rect(0.10f, 0.55f, 0.90f, 0.90f, c[number % 3]);
        // The two indices never meet: number % 3 of 0, 1 or 2 gives 2, 3 or 1 here, and neither is
        // the ground colour c[4].
        canvas.Rect(0.10f, 0.12f, 0.90f, 0.48f, c[(number + 1) % 3 + 1]);
        break;
    case 2: // circles and arcs
        canvas.Fill(c[4], c[4]);
        canvas.Disc(0.38f, 0.60f, 0.26f, c[1]);
        canvas.Disc(0.62f, 0.40f, 0.26f, c[2]);
        // Shares its centre with the disc before, leaving that one as a ring.
        canvas.Disc(0.62f, 0.40f, 0.13f, c[0]);
        canvas.Rect(0.12f, 0.16f, 0.88f, 0.19f, Ink);
        break;
    case 3: // a boat at sea
        canvas.Fill(c[1], c[4]);
        canvas.Rect(0, 0, 1, 0.38f, c[2]);
        canvas.Paint([&](float x, float y) {
            // A right triangle with its upright side at x = 0.48, narrowing to nothing at y =
            // 0.78.
            const bool sail = y > 0.42f && y < 0.78f && x > 0.48f && x < 0.48f + (0.78f - y) * 0.7f;
            return Bone.WithAlpha(sail ? 1 : 0);
        });
        // Spans y from 0.36 to 0.44, so the hull dips below the sea line at 0.38 and hides part of
        // the sail's foot.
        canvas.Disc(0.52f, 0.40f, 0.16f, Ink, 0.25f);
        canvas.Rect(0, 0, 1, 0.35f, c[2]);
        canvas.Hill(0.16f, 0.015f, 1, 30, c[1]);
        break;
    case 4: // leaves on a stem
        canvas.Fill(c[4], c[4]);
        for (int leaf = 0; leaf < 6; ++leaf) {
            const float side = leaf % 2 ? 1.0f : -1.0f, height = 0.26f + 0.10f * static_cast<float>(leaf);
            // Centre offset equals radius, so each leaf's tip just reaches the middle, where the
            // stem is drawn over it afterwards.
            canvas.Disc(0.5f + side * 0.13f, height, 0.13f, leaf % 3 ? c[2] : c[1], 0.42f);
        }
        canvas.Rect(0.49f, 0.12f, 0.515f, 0.85f, c[2]);
        break;
    case 5: // a town at night
        canvas.Fill(c[2], Ink);
        canvas.Disc(0.74f, 0.78f, 0.08f, Bone);
        for (int house = 0; house < 7; ++house) {
            // Houses stand 1/7, about 0.143, apart and are 0.13 wide, so a sliver of sky stays
            // between them. The lowest window ends 0.19 under the roof, above the ground even at
            // the least height, 0.28.
            const float x = static_cast<float>(house) / 7, height = real(0.28f, 0.62f);
            canvas.Rect(x, 0, x + 0.13f, height, Canvas::Mix(Ink, c[2], 0.35f + 0.3f * static_cast<float>(house % 2)));
            for (int window = 0; window < 4; ++window)
                if (dice.Chance(0.6f))
                    canvas.Rect(x + 0.03f + 0.05f * static_cast<float>(window % 2),
                        height - 0.09f - 0.1f * static_cast<float>(window / 2),
                        x + 0.055f + 0.05f * static_cast<float>(window % 2),
                        height - 0.05f - 0.1f * static_cast<float>(window / 2), c[0]);
        }
        break;
    case 6: // fruit on a table
        canvas.Fill(c[2], c[3]);
        canvas.Rect(0, 0, 1, 0.34f, c[0]);
        canvas.Disc(0.50f, 0.30f, 0.30f, c[4], 0.35f);
        canvas.Disc(0.40f, 0.42f, 0.11f, {0.80f, 0.32f, 0.25f});
        canvas.Disc(0.58f, 0.41f, 0.10f, {0.92f, 0.70f, 0.30f});
        canvas.Disc(0.50f, 0.52f, 0.10f, {0.55f, 0.63f, 0.33f});
        break;
    default: // stripes, broad and narrow
        canvas.Fill(c[4], c[4]);
        // Each step moves on by at least 0.045, so the loop ends; the last stripe is cut at 0.92
        // to keep the margin.
        for (float x = 0.08f; x < 0.92f;) {
            const float width = real(0.03f, 0.15f);
            canvas.Rect(x, 0.08f, std::min(0.92f, x + width), 0.92f, c[dice.Below(4)]);
            x += width + 0.015f;
        }
    }
}

// number indexes schemes directly and must be 0 to 3. It shows number % 3 + 1 people, 0.3 apart
// around the middle: photo 2 has them at 0.2, 0.5 and 0.8.
void PaintPhoto(Canvas canvas, int number) { // somebody before a wall or a meadow
    const Color skins[]{{0.86f, 0.66f, 0.52f}, {0.60f, 0.42f, 0.31f}, {0.93f, 0.76f, 0.64f}, {0.45f, 0.31f, 0.24f}};
    canvas.Fill(schemes[number][1], schemes[number][0]);
    for (int person = 0; person <= number % 3; ++person) {
        const float x = 0.5f + (static_cast<float>(person) - static_cast<float>(number % 3) / 2) * 0.3f;
        canvas.Disc(x, 0.08f, 0.24f, schemes[(number + person) % 4][2], 1.3f);
        // The dark disc goes before the face and sits higher, so only its rim is left showing as
        // hair.
        canvas.Disc(x, 0.60f, 0.14f, Ink);
        canvas.Disc(x, 0.55f, 0.12f, skins[(number + person) % 4], 1.15f);
    }
}

void PaintOthers(Texture &sheet) {
    Canvas screen(sheet, ScreenPicture);
    screen.Fill({0.18f, 0.34f, 0.52f}, {0.36f, 0.60f, 0.72f});
    screen.Hill(0.34f, 0.08f, 1, 4, {0.20f, 0.42f, 0.44f});
    screen.Rect(0.46f, 0.30f, 0.92f, 0.86f, {0.94f, 0.95f, 0.96f});
    screen.Rect(0.46f, 0.80f, 0.92f, 0.86f, {0.70f, 0.74f, 0.80f});
    // Every third line stops at 0.72 instead of 0.87, like the end of a paragraph.
    for (int line = 0; line < 6; ++line)
        screen.Rect(0.50f, 0.70f - 0.06f * static_cast<float>(line), line % 3 == 2 ? 0.72f : 0.87f,
            0.72f - 0.06f * static_cast<float>(line), {0.55f, 0.60f, 0.68f});
    Canvas television(sheet, TelevisionPicture);
    television.Fill({0.035f, 0.04f, 0.05f}, {0.09f, 0.10f, 0.13f});
    // A faint slanted gleam: at the top edge it lies between x = 0.45 and 0.70, and further down
    // it moves right.
    television.Paint([](float x, float y) {
        return Color{0.30f, 0.34f, 0.40f, x + y * 0.6f > 1.05f && x + y * 0.6f < 1.3f ? 0.16f : 0.0f};
    });
    for (int photo = 0; photo < 4; ++photo)
        PaintPhoto(Canvas(sheet, PhotoPicture + photo), photo);
    const Color bright[]{{0.90f, 0.36f, 0.32f}, {0.96f, 0.76f, 0.30f}, {0.36f, 0.66f, 0.60f}, {0.36f, 0.52f, 0.80f},
        {0.62f, 0.46f, 0.74f}, {0.94f, 0.56f, 0.36f}};
    for (int sticker = 0; sticker < 6; ++sticker) { // stars, hearts and rounds for children's walls
        Canvas canvas(sheet, StickerPicture + sticker);
        canvas.Fill(Bone, Bone);
        canvas.Paint([&](float x, float y) {
            const float dx = x - 0.5f, dy = y - 0.5f, away = std::hypot(dx, dy), angle = std::atan2(dy, dx);
            // The outline is a radius for each angle: five points between 0.16 and 0.40, a plain
            // round, or eight lobes between 0.25 and 0.38. Taking off 1.57 turns one point of the
            // star straight up.
            const float edge = sticker % 3 == 0   ? 0.28f + 0.12f * std::cos(angle * 5 - 1.57f)
                               : sticker % 3 == 1 ? 0.36f
                                                  : 0.25f + 0.13f * std::abs(std::cos(angle * 4));
            return bright[sticker].WithAlpha(away < edge ? 1 : 0);
        });
    }
    Canvas keys(sheet, KeysPicture);
    keys.Fill({0.16f, 0.17f, 0.19f}, {0.16f, 0.17f, 0.19f});
    keys.Paint([](float x, float y) {
        // Splits the picture into 14 by 5 cells; the part left of 0.16 and below 0.2 in each stays
        // dark as the gap between keys.
        const float column = x * 14, row = y * 5, inX = column - std::floor(column), inY = row - std::floor(row);
        return Color{0.36f, 0.38f, 0.42f, inX > 0.16f && inY > 0.2f && x > 0.02f && x < 0.98f ? 1.0f : 0.0f};
    });
    for (int magazine = 0; magazine < 3; ++magazine) {
        Canvas canvas(sheet, MagazinePicture + magazine);
        const Color *c = schemes[magazine];
        canvas.Fill(c[1], c[0]);
        canvas.Rect(0.08f, 0.78f, 0.92f, 0.92f, c[4]);
        canvas.Disc(0.5f, 0.42f, 0.24f, c[2]);
        canvas.Rect(0.08f, 0.10f, 0.60f, 0.14f, c[4]);
    }
}

}

// The shared pointer is itself made with new and never deleted, so the reference stays valid even
// while other statics are destroyed at exit.
const Texture &PaintedSheet() {
    static const auto &sheet = *new auto([] {
        auto made = std::make_shared<Texture>(SheetSize, SheetSize);
        for (int painting = 0; painting < PaintingCount; ++painting)
            PaintPainting(Canvas(*made, painting), painting);
        PaintOthers(*made);
        return made;
    }());
    return *sheet;
}

// Gives the middle of the cell, as far as possible from neighbouring dyes, so that filtering
// doesn't mix them in.
Vec2 PlaceOf(Dye dye) {
    const int number = static_cast<int>(dye);
    return {(static_cast<float>(number % CellsInRow) + 0.5f) * DyeCell / SheetSize,
        1 - (static_cast<float>(number / CellsInRow) + 0.5f) * DyeCell / SheetSize};
}

// low is the lower left corner and high the upper right. For picture 0, high.y is 1 - 129.5 /
// SheetSize.
void PlaceOfPicture(int picture, Vec2 &low, Vec2 &high) {
    constexpr float Inset = 1.5f; // keeps the neighbours out of the edges
    const auto left = static_cast<float>(picture % PicturesInRow * PictureCell),
               top = static_cast<float>(PicturesTop + picture / PicturesInRow * PictureCell);
    low = {(left + Inset) / SheetSize, 1 - (top + PictureCell - Inset) / SheetSize};
    high = {(left + PictureCell - Inset) / SheetSize, 1 - (top + Inset) / SheetSize};
}

// dyes must be in the order of the Dye values, as its index picks the cell that PlaceOf looks up.
std::shared_ptr<Texture> MakeSheet(const Dyes &dyes) {
    auto sheet = std::make_shared<Texture>(SheetSize, SheetSize, PaintedSheet().Pixels(), true, false);
    for (std::size_t number = 0; number < dyes.size(); ++number) {
        const int left = static_cast<int>(number) % CellsInRow * DyeCell,
                  top = static_cast<int>(number) / CellsInRow * DyeCell;
        // Fills the whole cell, though PlaceOf points only at its middle, so that blended reads
        // around that point find the same colour.
        for (int i = 0; i < DyeCell * DyeCell; ++i)
            sheet->SetPixel(left + i % DyeCell, top + i / DyeCell, dyes[number]);
    }
    sheet->smallerForms = 3;
    // Set on this copy only: the painted sheet has to keep its pixels, because each call reads
    // them again.
    sheet->keepsPixels = false;
    return sheet;
}

}
