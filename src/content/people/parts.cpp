#include "content/people/parts.h"

#include "content/people/dressmaker.h"

#include <bit>
#include <numeric>

namespace content {

namespace {

constexpr Color Dyed{1, 1, 1, 0}; // white that takes the colour chosen for the part
constexpr int Swatch = 16;        // pixels of one colour on the palette

/// What the mesh of a part is sewn from: the colours come later.
PersonLook Undyed(PersonLook look) {
    look.skin = colors::White; // the picture holds the tone
    look.hairColor = look.topColor = look.legsColor = look.shoes = Dyed;
    return look;
}

std::shared_ptr<Texture> PlainPicture(Color color) {
    auto picture = std::make_shared<Texture>(Swatch, Swatch, std::vector<std::uint8_t>(), true, false);
    for (int i = 0; i < Swatch * Swatch; i++)
        picture->SetPixel(i % Swatch, i / Swatch, color);
    return picture;
}

std::shared_ptr<Texture> PictureOf(const PersonLook &look, Piece piece) {
    static const auto plain = PlainPicture(colors::White);
    if (piece == Piece::Arms || piece == Piece::Calves) return PlainPicture(look.skin);
    if (piece == Piece::Top || piece == Piece::Rest) return look.lettering.empty() ? plain : PaintPerson(look);
    if (piece != Piece::Head) return plain;
    PersonLook bare = look;
    bare.lettering.clear();
    const auto face = PaintPerson(bare);
    const int size = face->Width(), corner = static_cast<int>(size * (1 - FaceShare));
    for (int y = 0; y < corner; y++) { // neck and ears
        for (int x = size - corner; x < size; x++)
            face->SetPixel(x, y, look.skin);
    }
    return face;
}

struct Sheet {
    std::shared_ptr<Texture> texture;
    std::vector<Vec4> places; // of each picture: left, bottom, width, height, as shares of the sheet
};

/// Puts pictures side by side in rows of that width, in the given order; returns the height they take.
int FillRows(const std::vector<const Texture *> &pictures, const std::vector<int> &order, int width,
    std::vector<glm::ivec2> &corners) {
    glm::ivec2 at{0, 0};
    int row = 0;
    for (int i : order) {
        if (at.x + pictures[i]->Width() > width) at = {0, at.y + row}, row = 0;
        corners[i] = at;
        at.x += pictures[i]->Width();
        row = std::max(row, pictures[i]->Height());
    }
    return at.y + row;
}

/// The tallest first, on the smallest sheet that holds them.
Sheet Pack(const std::vector<const Texture *> &pictures) {
    constexpr int Most = 2048;
    std::vector<int> order(pictures.size());
    std::iota(order.begin(), order.end(), 0);
    std::stable_sort(
        order.begin(), order.end(), [&](int a, int b) { return pictures[a]->Height() > pictures[b]->Height(); });
    std::vector<glm::ivec2> corners(pictures.size());
    int width = pictures[order[0]]->Width(), height = 0;
    for (;; width *= 2) {
        height = static_cast<int>(std::bit_ceil(static_cast<unsigned>(FillRows(pictures, order, width, corners))));
        if (height <= width || width >= Most) break;
    }
    Sheet sheet;
    std::vector<std::uint8_t> pixels(static_cast<std::size_t>(width) * height * 4, 255);
    for (std::size_t i = 0; i < pictures.size(); i++) {
        const Texture &from = *pictures[i];
        for (int y = 0; y < from.Height(); y++) {
            std::copy_n(&from.Pixels()[static_cast<std::size_t>(y) * from.Width() * 4], from.Width() * 4,
                &pixels[(static_cast<std::size_t>(corners[i].y + y) * width + corners[i].x) * 4]);
        }
        sheet.places.push_back(Vec4(corners[i].x, height - corners[i].y - from.Height(), from.Width(), from.Height()) /
                               Vec4(width, height, width, height));
    }
    sheet.texture = std::make_shared<Texture>(width, height, std::move(pixels), true, false);
    sheet.texture->smallerForms = 3; // more would mix neighbours
    sheet.texture->keepsPixels = false;
    return sheet;
}

Vec2 Within(Vec4 frame, Vec2 place) { return Vec2(frame.x, frame.y) + place * Vec2(frame.z, frame.w); }

}

Part CutPart(const PersonLook &look, Piece piece) {
    const PersonLook undyed = Undyed(look);
    const auto cut = [&](bool near) {
        tailor::Dressmaker maker(undyed, near);
        maker.Make();
        return maker.Cut(piece);
    };
    const Color color = piece == Piece::Hair    ? look.hairColor
                        : piece == Piece::Top   ? look.topColor
                        : piece == Piece::Legs  ? look.legsColor
                        : piece == Piece::Shoes ? look.shoes
                                                : colors::White;
    return {cut(true), cut(false), PictureOf(look, piece), color};
}

/// One square for each part's colour, eight in a row.
static std::shared_ptr<Texture> PaletteOf(const std::vector<Part> &parts) {
    auto palette = std::make_shared<Texture>(Swatch * 8, Swatch * 2, std::vector<std::uint8_t>(), true, false);
    for (int i = 0; i < static_cast<int>(parts.size()); i++) {
        for (int pixel = 0; pixel < Swatch * Swatch; pixel++)
            palette->SetPixel(i % 8 * Swatch + pixel % Swatch, i / 8 * Swatch + pixel / Swatch,
                parts[static_cast<std::size_t>(i)].color.WithAlpha(0));
    }
    return palette;
}

PersonBody Combine(const std::vector<Part> &parts) {
    const auto palette = PaletteOf(parts);
    std::vector<const Texture *> pictures = {palette.get()};
    for (const Part &part : parts) {
        if (std::find(pictures.begin(), pictures.end(), part.picture.get()) == pictures.end())
            pictures.push_back(part.picture.get());
    }
    const Sheet sheet = Pack(pictures);
    PersonBody body{std::make_shared<Mesh>(), std::make_shared<Mesh>(), sheet.texture};
    for (std::size_t i = 0; i < parts.size(); i++) {
        const auto found = std::find(pictures.begin(), pictures.end(), parts[i].picture.get()) - pictures.begin();
        const Vec2 swatch = Within(sheet.places[0], {(i % 8 + 0.5f) / 8, 1 - (i / 8 + 0.5f) / 2});
        for (auto [from, to] : {std::pair(parts[i].near, body.near), std::pair(parts[i].far, body.far)}) {
            const std::size_t first = to->positions.size();
            to->Add(*from, Mat4(1), 0);
            to->lightmapPlaces.resize(first);
            to->lightmapPlaces.resize(to->positions.size(), swatch);
            for (std::size_t vertex = first; vertex < to->places.size(); vertex++)
                to->places[vertex] = Within(sheet.places[found], to->places[vertex]);
        }
    }
    return body;
}

std::shared_ptr<Material> SheetMaterial(std::shared_ptr<Texture> sheet) {
    auto material = std::make_shared<Material>(Material::Kind::Lit, colors::White, std::move(sheet));
    material->SetNumber("_Dyed", 1);
    return material;
}

}
