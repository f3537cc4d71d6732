#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

typedef struct FT_FaceRec_ *FT_Face;

namespace engine {

/// One font file. Lengths are shares of the text's size.
class FontFace {
public:
    struct Glyph {
        std::uint32_t number = 0; // 0: the font lacks the character
        float advance = 0;
    };

    FontFace(FT_Face face, int number, bool slants, bool thickens);
    const Glyph &Find(char32_t character);
    float Kerning(std::uint32_t left, std::uint32_t right) const;

    /// A glyph's picture: coverage, one byte a pixel.
    struct Picture {
        int width = 0, height = 0;
        int left = 0, top = 0; // from the pen to the upper left corner, pixels, up counts
        std::vector<std::uint8_t> coverage;
    };
    /// `shift`: the pen's place between two pixels. `outline`: thickness of a line around it, pixels; 0: the glyph
    /// itself.
    Picture Draw(std::uint32_t glyph, float pixels, float shift, float outline) const;

    const int number;
    float ascent = 0.95f, descent = 0.25f, capitals = 0.72f;

private:
    FT_Face face;
    bool slants, thickens; // made up, as no file has that form
    std::unordered_map<char32_t, Glyph> glyphs;
};

class Fonts {
public:
    struct Found {
        FontFace *face = nullptr;
        FontFace::Glyph glyph;
    };
    /// The character in the family's form, or in the first other font that has it. An unknown family is the usual one.
    static Found Find(std::string_view family, bool bold, bool italic, char32_t character);
    static FontFace *Main(std::string_view family, bool bold, bool italic); // none when the system has no font at all
};

}
