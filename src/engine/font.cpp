/*
 * Finds installed font files by name, opens them with FreeType and yields measures and pictures of
 * glyphs. `Fonts` asks FacesOf for a list of faces in order of preference, and Find takes the
 * first that has the character. Files, faces, lists and glyph measures are looked up once and then
 * kept. These tables and each face's single glyph slot are shared without a lock, so calls must
 * not overlap between threads.
 */
#include "engine/font.h"

#include "engine/log.h"
#include "engine/text.h"

#include <filesystem>

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H
#include FT_STROKER_H

namespace engine {

namespace {

struct Files {
    const char *plain, *bold, *italic, *boldItalic;
};

// The first that is installed gives the game its hand; the others lend what it lacks.
const std::vector<Files> usual = {{"Lato-Semibold", "Lato-Black", "Lato-SemiboldItalic", "Lato-BlackItalic"},
    {"DejaVuSans", "DejaVuSans-Bold", "DejaVuSans-Oblique", "DejaVuSans-BoldOblique"},
    {"Loma", "Loma-Bold", "Loma-Oblique", "Loma-BoldOblique"},
    {"NotoSans-Regular", "NotoSans-Bold", "NotoSans-Italic", "NotoSans-BoldItalic"},
    {"NotoSansArabic-Regular", "NotoSansArabic-Bold", "", ""}, {"NotoSansThai-Regular", "NotoSansThai-Bold", "", ""},
    {"LiberationSans-Regular", "LiberationSans-Bold", "LiberationSans-Italic", "LiberationSans-BoldItalic"},
    {"wqy-microhei", "", "", ""}}; // Chinese, Japanese and Korean
const std::vector<Files> mono = {
    {"DejaVuSansMono", "DejaVuSansMono-Bold", "DejaVuSansMono-Oblique", "DejaVuSansMono-BoldOblique"}};
const std::vector<Files> serif = {{"DejaVuSerif", "DejaVuSerif-Bold", "DejaVuSerif-Italic", "DejaVuSerif-BoldItalic"}};

using Faces = std::vector<FontFace *>;

FT_Library Library() {
    static FT_Library library = [] {
        FT_Library made = nullptr;
        FT_Init_FreeType(&made);
        return made;
    }();
    return library;
}

/// Font files of this machine by name, without the ending.
const std::map<std::string, std::string> &Installed() {
    // Read once, at the first call; fonts installed later are found only after a restart.
    static const auto files = [] {
        namespace fs = std::filesystem;
        std::map<std::string, std::string> found;
        const char *home = std::getenv("HOME");
        const char *data = std::getenv("XDG_DATA_DIRS");
        std::vector<std::string> folders = Split(data && *data ? data : "/usr/local/share:/usr/share", ':');
        if (home) folders.push_back(std::string(home) + "/.local/share");
        for (const std::string &folder : folders) {
            std::error_code error;
            fs::recursive_directory_iterator entry(
                fs::path(folder) / "fonts", fs::directory_options::skip_permission_denied, error),
                end;
            // The calls that fill in `error` don't throw, so a folder that doesn't exist is simply
            // passed over.
            for (; !error && entry != end; entry.increment(error)) {
                std::string ending = entry->path().extension();
                // `emplace` keeps the first file of a name, so earlier folders win and the one in
                // the home folder comes last.
                if (ending == ".ttf" || ending == ".otf" || ending == ".ttc")
                    found.emplace(entry->path().stem(), entry->path());
            }
        }
        return found;
    }();
    return files;
}

FontFace *Open(const std::string &name, bool slants, bool thickens) {
    // Never freed, so the pointers given out stay valid until the program ends, even while other
    // static objects are being destroyed.
    static auto &opened = *new std::map<std::string, std::unique_ptr<FontFace>>;
    auto file = Installed().find(name);
    if (file == Installed().end()) return nullptr;
    // Each made-up form is a face of its own: a slanted and thickened "Loma" is kept as "Loma/+",
    // apart from the plain "Loma".
    auto &face = opened[name + (slants ? "/" : "") + (thickens ? "+" : "")];
    if (face) return face.get();
    FT_Face loaded = nullptr;
    if (FT_New_Face(Library(), file->second.c_str(), 0, &loaded) != 0) {
        Log::Warning("The font {} can't be read", name);
        return nullptr;
    }
    face = std::make_unique<FontFace>(loaded, static_cast<int>(opened.size()), slants, thickens);
    return face.get();
}

// Prefers drawn forms to made-up ones. For bold italic it tries the file for both, then the bold
// one slanted, then the italic one thickened, and last the plain one with both changes.
FontFace *Open(const Files &files, bool bold, bool italic) {
    if (bold && italic) {
        if (FontFace *face = Open(files.boldItalic, false, false)) return face;
    }
    if (bold) {
        if (FontFace *face = Open(files.bold, italic, false)) return face;
    }
    if (italic) {
        if (FontFace *face = Open(files.italic, false, bold)) return face;
    }
    return Open(files.plain, italic, bold);
}

const Faces &FacesOf(std::string_view family, bool bold, bool italic) {
    static auto &known = *new std::array<std::optional<Faces>, 12>;
    int kind = family == "mono" ? 1 : family == "serif" ? 2 : 0;
    // Three families with four forms each: serif, bold and upright is 2 * 4 + 2 + 0 = 10. An empty
    // list is kept too, so the error below is logged once for each slot.
    std::optional<Faces> &faces = known[static_cast<std::size_t>(kind * 4 + bold * 2 + italic)];
    if (faces) return *faces;
    faces.emplace();
    // The usual fonts follow mono and serif as well, to lend characters those lack.
    for (const std::vector<Files> *list : {kind == 1 ? &mono : kind == 2 ? &serif : nullptr, &usual}) {
        if (!list) continue;
        for (const Files &files : *list) {
            if (FontFace *face = Open(files, bold, italic)) faces->push_back(face);
        }
    }
    if (faces->empty()) Log::Error("No font is installed: texts can't be shown");
    return *faces;
}

}

// Ascent and descent add up to this in every face, so line height doesn't depend on which font is
// found.
constexpr float lineHeight = 1.2f;

FontFace::FontFace(FT_Face face, int number, bool slants, bool thickens)
    : number(number), face(face), slants(slants), thickens(thickens) {
    // Fonts made only of bitmaps may give 0 units, which must not divide.
    const float unit = 1.0f / static_cast<float>(std::max<int>(face->units_per_EM, 1));
    // The top of the H gives the height of capitals; without an H the default from the class
    // stays.
    if (std::uint32_t h = FT_Get_Char_Index(face, 'H'); h && FT_Load_Glyph(face, h, FT_LOAD_NO_SCALE) == 0) {
        capitals = static_cast<float>(face->glyph->metrics.horiBearingY) * unit;
    }
    // Capitals stand in the middle of their line, whatever the file says about it.
    ascent = (lineHeight + capitals) / 2;
    // With capitals of 0.72, ascent is 0.96 and descent 0.24, which leaves 0.24 free above the
    // capitals and 0.24 below them.
    descent = lineHeight - ascent;
}

// A character the font lacks is remembered too, with number 0. The reference outlives later calls,
// because the map doesn't move its entries when it grows.
const FontFace::Glyph &FontFace::Find(char32_t character) {
    auto [entry, isNew] = glyphs.try_emplace(character);
    Glyph &glyph = entry->second;
    if (!isNew) return glyph;
    glyph.number = FT_Get_Char_Index(face, character);
    if (glyph.number && FT_Load_Glyph(face, glyph.number, FT_LOAD_NO_SCALE) == 0) {
        glyph.advance = static_cast<float>(face->glyph->metrics.horiAdvance) /
                        static_cast<float>(std::max<int>(face->units_per_EM, 1));
    }
    return glyph;
}

// Takes glyph numbers, not characters. The result is added to the advance and is negative where a
// pair moves closer.
float FontFace::Kerning(std::uint32_t left, std::uint32_t right) const {
    if (!left || !right || !FT_HAS_KERNING(face)) return 0;
    FT_Vector closer{};
    FT_Get_Kerning(face, left, right, FT_KERNING_UNSCALED, &closer);
    return static_cast<float>(closer.x) / static_cast<float>(std::max<int>(face->units_per_EM, 1));
}

// Any failure before rendering returns an empty picture. The changes below work on the face's own
// outline, but loading the glyph anew each time keeps them from adding up.
FontFace::Picture FontFace::Draw(std::uint32_t glyph, float pixels, float shift, float outline) const {
    Picture picture;
    // FreeType counts in 64ths, and at 72 dots an inch a point is a pixel: 12.5 pixels become 800.
    if (FT_Set_Char_Size(face, 0, static_cast<FT_F26Dot6>(std::lround(pixels * 64)), 72, 72) != 0) return picture;
    // Embedded bitmaps are refused, since only outlines can be thickened, slanted or stroked.
    // Light hinting fits shapes vertically only, so the fractional `shift` keeps its effect.
    if (FT_Load_Glyph(face, glyph, FT_LOAD_NO_BITMAP | FT_LOAD_TARGET_LIGHT) != 0) return picture;
    if (face->glyph->format != FT_GLYPH_FORMAT_OUTLINE) return picture;
    FT_Outline &shape = face->glyph->outline;
    // Adds a 24th of the size: one pixel at 24 pixels.
    if (thickens) FT_Outline_Embolden(&shape, static_cast<FT_Pos>(pixels * 64 / 24));
    if (slants) {
        // 0x3800 of 0x10000 is about 0.22, so a point 10 pixels up moves 2.2 to the right while
        // the baseline stays in place.
        FT_Matrix lean{0x10000, 0x3800, 0, 0x10000};
        FT_Outline_Transform(&shape, &lean);
    }
    FT_Outline_Translate(&shape, static_cast<FT_Pos>(std::lround(shift * 64)), 0);

    FT_Glyph drawn = nullptr;
    // A separate copy, which must be released at the end whether or not rendering succeeds.
    if (FT_Get_Glyph(face->glyph, &drawn) != 0) return picture;
    if (outline > 0) {
        FT_Stroker stroker = nullptr;
        FT_Stroker_New(Library(), &stroker);
        FT_Stroker_Set(
            stroker, static_cast<FT_Fixed>(outline * 64), FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
        // Takes the outer border and replaces `drawn` with it. The result is the glyph grown on
        // all sides and filled, not a hollow ring.
        FT_Glyph_StrokeBorder(&drawn, stroker, 0, 1);
        FT_Stroker_Done(stroker);
    }
    if (FT_Glyph_To_Bitmap(&drawn, FT_RENDER_MODE_NORMAL, nullptr, 1) == 0) {
        const auto *made = reinterpret_cast<FT_BitmapGlyph>(drawn);
        picture.width = static_cast<int>(made->bitmap.width);
        picture.height = static_cast<int>(made->bitmap.rows);
        picture.left = made->left;
        picture.top = made->top;
        picture.coverage.resize(static_cast<std::size_t>(picture.width) * static_cast<std::size_t>(picture.height));
        for (int y = 0; y < picture.height; y++) {
            // Rows may be padded to `pitch`, so they are copied one by one into a picture without
            // gaps.
            const unsigned char *row = made->bitmap.buffer + std::ptrdiff_t{y} * made->bitmap.pitch;
            std::copy_n(row, picture.width, picture.coverage.begin() + std::ptrdiff_t{y} * picture.width);
        }
    }
    FT_Done_Glyph(drawn);
    return picture;
}

FontFace *Fonts::Main(std::string_view family, bool bold, bool italic) {
    const Faces &faces = FacesOf(family, bold, italic);
    return faces.empty() ? nullptr : faces.front();
}

// The glyph is returned as a copy. If no face has the character, `face` is null.
Fonts::Found Fonts::Find(std::string_view family, bool bold, bool italic, char32_t character) {
    const Faces &faces = FacesOf(family, bold, italic);
    for (FontFace *face : faces) {
        const FontFace::Glyph &glyph = face->Find(character);
        if (glyph.number) return {face, glyph};
    }
    return {};
}

}
