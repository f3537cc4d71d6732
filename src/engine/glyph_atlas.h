#pragma once

#include "engine/font.h"
#include "engine/mesh.h"

namespace engine {

/// One texture that holds what the interface is drawn with, so that few calls draw it: glyphs, the corners of round
/// shapes and small pictures.
class GlyphAtlas {
public:
    struct Place {
        Vec2 low{0, 0}, high{0, 0}; // shares of the texture, from its upper left
        Vec2 size{0, 0};            // pixels
        Vec2 offset{0, 0};          // from the pen to the upper left corner, up counts
    };

    static GlyphAtlas &Get();

    const Place &Glyph(const FontFace &face, std::uint32_t glyph, float pixels, float shift, float outline);
    /// A disc, as wide as twice its radius. `soft`: pixels over which its border fades; `hole`: radius of an empty
    /// middle.
    const Place &Disc(int radius, int soft = 0, int hole = 0);
    /// A part of a picture in the size in which it shows; none when it would take too much room.
    const Place *Copy(const std::shared_ptr<Texture> &from, Vec2 low, Vec2 high, int width, int height);
    Vec2 White() const { return white; }

    const std::shared_ptr<Texture> &Picture() const { return texture; }
    int Generation() const { return generation; } // changes when everything has moved

private:
    GlyphAtlas();
    void Empty();
    const Place &Add(std::uint64_t key, int width, int height, Vec2 offset, const std::uint8_t *coverage,
        const std::uint8_t *colors = nullptr); // none: white

    const std::shared_ptr<Texture> texture;
    std::unordered_map<std::uint64_t, Place> places;
    std::vector<std::shared_ptr<Texture>> copied; // their addresses are keys
    int copiedPixels = 0;
    Vec2 white{0, 0};
    int generation = 0;
    int x = 0, y = 0, rowHeight = 0;
};

}
