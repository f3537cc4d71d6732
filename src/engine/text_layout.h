#pragma once

#include "engine/font.h"
#include "engine/ui.h"

namespace engine {

struct TextSettings {
    float size = 18;
    float factor = 1; // shrinks everything, sizes from tags too
    bool rich = true, bold = false;
    float lineSpacing = 1;
    std::string font;
    const SpriteSheet *sprites = nullptr;
    float width = 0; // of the rectangle
    bool wraps = false;
    Label::Align align = Label::Align::Left;
    bool shortens = false;
};

/// A text set in lines. Units from its upper left corner, y up, so that everything lies at negative heights.
struct TextLayout {
    struct Mark {
        float x = 0, y = 0; // left end, on the baseline
        float advance = 0, size = 0;
        FontFace *face = nullptr;
        std::uint32_t glyph = 0; // 0: nothing to draw
        SpritePtr sprite;
        Vec2 spriteSize{0, 0};
        Color color;
        bool colored = false; // else it has the label's colour
        int line = 0, link = -1;
        int source = 0; // number of the character it stands for
    };
    struct Bar { // under or through the text
        Vec2 low{0, 0}, size{0, 0};
        Color color;
        bool colored = false;
    };
    struct Line {
        float top = 0, height = 0, baseline = 0, left = 0, width = 0;
        int firstSource = 0;
    };

    std::vector<Mark> marks;
    std::vector<Bar> bars;
    std::vector<Line> lines;
    std::vector<std::string> links;
    float width = 0, height = 0;
    std::uint64_t serial = 0; // no two have the same

    Vec2 CaretAt(int character) const; // its place on the baseline
};

TextLayout SetInLines(std::string_view text, const TextSettings &settings);

/// Sprites by name, for every label.
SpritePtr SharedSprite(std::string_view name, float &size);

}
