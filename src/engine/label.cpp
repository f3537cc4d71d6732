/*
 * Makes layouts of a label's text and answers from them how large the text is, where it begins and
 * which link lies under a point. SetInLines does the work for three separate slots, so measuring
 * on one line or at another width does not throw away the layout that is shown. A slot is reused
 * until the version, which SetText raises, or a compared setting differs. Two helpers stand beside
 * this: Plain takes the effect out of tags, and Legible lightens a color for a dark ground.
 */
#include "engine/text.h"
#include "engine/text_layout.h"
#include "engine/ui_frame.h"

#include <cmath>

namespace engine {

/// A layout with everything that it was made from: it is made anew only when something of that has changed.
struct Label::Set {
    std::uint32_t version = 0;
    TextSettings settings;
    std::shared_ptr<const SpriteSheet> sprites; // keeps the address from being used again
    float height = -1;                          // that the text was shrunk to fit; -1: none
    float leastSize = 0;
    TextLayout layout;
};

// The same text again leaves the version alone, and with it the finished layouts.
void Label::SetText(std::string to) {
    if (to == text) return;
    text = std::move(to);
    version++;
}

static bool Same(const TextSettings &a, const TextSettings &b) {
    return a.size == b.size && a.rich == b.rich && a.bold == b.bold && a.lineSpacing == b.lineSpacing &&
           a.sprites == b.sprites && a.width == b.width && a.wraps == b.wraps && a.align == b.align && a.font == b.font;
}

// The reference can be relied on until the same slot is made anew. A negative height means that
// nothing is shrunk.
const TextLayout &Label::SetInLines(float width, float height, bool wrapped, std::shared_ptr<Set> &kept) const {
    TextSettings settings{size, 1, rich, bold, lineSpacing, font, sprites.get(), width, wrapped, align};
    if (kept && kept->version == version && kept->height == height && kept->leastSize == leastSize &&
        Same(kept->settings, settings))
        return kept->layout;

    auto made = std::make_shared<Set>();
    made->version = version;
    // Stored before the fitting changes the factor, so the next call compares like with like.
    made->settings = settings;
    made->sprites = sprites;
    made->height = height;
    made->leastSize = leastSize;
    made->layout = engine::SetInLines(text, settings);
    if (height >= 0 && size > 0) {
        auto tooLarge = [&](const TextLayout &layout) {
            return layout.height > height + 0.1f || layout.width > width + 0.1f;
        };
        if (tooLarge(made->layout)) {
            // Halves the range six times. With size 40 and least size 20 it begins at 0.5 to 1,
            // tries 0.75 first, and ends less than 0.01 wide.
            float low = std::min(leastSize / size, 1.0f), high = 1;
            for (int i = 0; i < 6; i++) {
                settings.factor = (low + high) / 2;
                (tooLarge(engine::SetInLines(text, settings)) ? high : low) = settings.factor;
            }
            // Not the last factor tried, which may have been too large. "low" is one that fits, or
            // the least size, which is used even if it does not fit.
            settings.factor = low;
            made->layout = engine::SetInLines(text, settings);
        }
    }
    // For the shown slot only: the measuring ones must report the full width.
    if (shortens && &kept == &shown && made->layout.width > width + 0.1f) {
        settings.shortens = true;
        made->layout = engine::SetInLines(text, settings);
    }
    kept = made;
    return kept->layout;
}

const TextLayout &Label::Shown() const {
    const UiRect *rect = Get<UiRect>();
    Vec2 room = rect ? rect->Size() : Vec2(0);
    return SetInLines(room.x, fits ? room.y : -1, wraps, shown);
}

// The upper left corner in the label's own coordinates, y upward. With a low edge at -50, a room
// of 100 and a text of 40 in the middle, 30 stay free above, and y is -50 + 100 - 30 = 20.
Vec2 Label::Corner(const TextLayout &layout) const {
    const UiRect *rect = Get<UiRect>();
    if (!rect) return {0, 0};
    Vec2 room = rect->Size(), low = rect->LocalLow();
    float above = upright == Upright::Top      ? 0
                  : upright == Upright::Middle ? (room.y - layout.height) / 2
                                               : room.y - layout.height;
    return {low.x, low.y + room.y - above};
}

float Label::PreferredWidth() const {
    const UiRect *rect = Get<UiRect>();
    return SetInLines(rect ? rect->Size().x : 0, -1, false, onOneLine).width;
}

float Label::PreferredHeight(float width) const {
    const UiRect *rect = Get<UiRect>();
    if (width <= 0) width = rect ? rect->Size().x : 0;
    return SetInLines(width, -1, wraps, measured).height;
}

std::string Label::LinkAt(Vec2 screen) const {
    const TextLayout &layout = Shown();
    if (layout.links.empty()) return {};
    // Measured from the corner of the text, so y falls from line to line. A line with its top at
    // -20 and a height of 20 takes -20 down to just above -40; the shared edge belongs to one line
    // only.
    Vec2 at = UiFrame::Of(Object()).FromScreen(screen) - Corner(layout);
    for (const TextLayout::Mark &mark : layout.marks) {
        if (mark.link < 0 || at.x < mark.x || at.x >= mark.x + mark.advance) continue;
        const TextLayout::Line &line = layout.lines[static_cast<std::size_t>(mark.line)];
        if (at.y <= line.top && at.y > line.top - line.height) return layout.links[static_cast<std::size_t>(mark.link)];
    }
    return {};
}

std::string Label::Plain(std::string_view text) {
    // No tag begins with an invisible joiner. Marks that turn the reading direction would reach beyond the text.
    std::string plain;
    for (char32_t c : ToUtf32(text)) {
        if ((c >= 0x202A && c <= 0x202E) || (c >= 0x2066 && c <= 0x2069)) continue;
        plain += ToUtf8(std::u32string_view(&c, 1));
        // "<b>" becomes "<", the joiner and "b>", which is shown as it stands.
        if (c == '<') plain += "\u2060";
    }
    return plain;
}

// Relative luminance, from 0 for black to 1 for white: the sRGB parts are made linear first, then
// weighted.
static float Brightness(Color color) {
    const auto linear = [](float part) {
        return part <= 0.04045f ? part / 12.92f : std::pow((part + 0.055f) / 1.055f, 2.4f);
    };
    return 0.2126f * linear(color.r) + 0.7152f * linear(color.g) + 0.0722f * linear(color.b);
}

Color Legible(Color color, Color ground) {
    // A contrast of 4.5 to 1, solved for the lighter color: a ground of 0.1 asks for 4.5 * 0.15 -
    // 0.05 = 0.625. Above a ground of about 0.18 even white falls short, and the 20 steps end the
    // loop.
    const float least = 4.5f * (Brightness(ground) + 0.05f) - 0.05f;
    const Color white = colors::White.WithAlpha(color.a);
    for (int step = 1; step <= 20 && Brightness(color) < least; ++step)
        color = Lerp(color, white, 0.08f);
    return color;
}

}
