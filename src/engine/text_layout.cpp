/*
 * Turns marked-up UTF-8 text into placed glyphs, sprites and bars, grouped in lines. SetInLines
 * makes two passes over one Read: TagReader takes out the tags and fills it with characters,
 * styles and links, then Setter measures each paragraph, breaks it and writes the TextLayout.
 * Setter may alter characters or insert some, so each keeps its index in the text as it was with
 * tags, and CaretAt searches by that index. Sizes from tags stay unscaled until Setter applies
 * settings.factor. Named sprites missing from the label's own sheet come from a list for the whole
 * process, which Label::ShareSprites must have filled before the layout is made.
 */
#include "engine/text_layout.h"

#include "engine/mesh.h"
#include "engine/text.h"
#include "engine/thai.h"

#include <unicode/ubidi.h>
#include <unicode/ubrk.h>
#include <unicode/uchar.h>
#include <unicode/ushape.h>

namespace engine {

namespace {

constexpr std::size_t longestText = 20000; // characters that a label shows; nobody reads more
constexpr std::size_t longestTag = 128;
constexpr float spriteMargin = 0.2f; // of the text's size, on either side: letters and their outline keep clear of it

// Reading tags

struct Style {
    // Before settings.factor; Setter::SizeOf applies that.
    float size = 18;
    Color color;
    bool colored = false, bold = false, italic = false, underlined = false, struck = false;
    bool lineColored = false; // <s color=…>
    Color lineColor;
    float raised = 0; // <voffset>
    std::string font;
    // Index into Read::links, or -1 outside a link.
    int link = -1;
};

// One item of the line: a letter, or something a tag has put in its place. TagReader sets kind,
// code, style, source, value and the sprite; Setter::Measure later fills in face, glyph and
// advance. For kinds other than Letter the code stays 0, so tests for a space or a hyphen pass
// over them.
struct Character {
    enum class Kind : std::uint8_t { Letter, Sprite, Space, Place, Break };
    char32_t code = 0;
    int style = 0;
    // Index in the UTF-32 text, counting tags and carriage returns. Two characters share one when
    // a Thai letter needed a second mark.
    int source = 0;
    Kind kind = Kind::Letter;
    float value = 0; // width of a space, or a place on the line
    // Null when no sheet has the sprite; the character then takes no room.
    SpritePtr sprite;
    float spriteScale = 1;
    Color color; // of a sprite
    FontFace *face = nullptr;
    std::uint32_t glyph = 0;
    // Scaled width, with the kerning towards the next character added. It stays 0 for what has no
    // glyph, and such characters count neither for a line's height nor for its bars.
    float advance = 0;
};

struct Read {
    std::vector<Character> characters;
    std::vector<Style> styles;
    std::vector<std::string> links;
    bool complex = false; // holds scripts that run right to left or need more than spaces to break lines
};

/// Red is light enough to be read on dark ground.
const std::map<std::string, Color, std::less<>> &ColorNames() {
    // The keys must be in lower case, because ReadColor lowers what it looks up. The map is never
    // destroyed, so it stays usable while other static objects are torn down.
    static const auto &names = *new std::map<std::string, Color, std::less<>>{{"black", colors::Black},
        {"white", colors::White}, {"red", {1, 0.33f, 0.27f}}, {"green", {0, 0.5f, 0}}, {"lime", colors::Green},
        {"blue", colors::Blue}, {"yellow", {1, 0.92f, 0.016f}}, {"orange", {1, 0.5f, 0}},
        {"purple", {0.63f, 0.13f, 0.94f}}, {"grey", colors::Grey}, {"gray", colors::Grey}, {"cyan", {0, 1, 1}},
        {"lightblue", {0.68f, 0.85f, 0.9f}}, {"magenta", {1, 0, 1}}, {"pink", {1, 0.6f, 0.75f}},
        {"brown", {0.65f, 0.16f, 0.16f}}, {"silver", {0.75f, 0.75f, 0.75f}}, {"maroon", {0.5f, 0, 0}},
        {"navy", {0, 0, 0.5f}}, {"olive", {0.5f, 0.5f, 0}}, {"teal", {0, 0.5f, 0.5f}}};
    return names;
}

// Searched from front to back, so a name found in two sheets belongs to the one shared first.
std::vector<std::shared_ptr<const SpriteSheet>> &SharedSheets() {
    static auto &sheets = *new std::vector<std::shared_ptr<const SpriteSheet>>;
    return sheets;
}

// Takes a name or # with 3, 4, 6 or 8 hex digits; 4 and 8 include alpha, which is otherwise 1.
// Anything else gives nullopt, and the caller decides whether the tag then shows as text.
std::optional<Color> ReadColor(std::string_view text) {
    if (text.empty()) return std::nullopt;
    if (text[0] != '#') {
        auto named = ColorNames().find(ToLower(text));
        return named == ColorNames().end() ? std::nullopt : std::optional(named->second);
    }
    text.remove_prefix(1);
    std::array<int, 8> digits{};
    if (text.size() != 3 && text.size() != 4 && text.size() != 6 && text.size() != 8) return std::nullopt;
    for (std::size_t i = 0; i < text.size(); i++) {
        char c = text[i];
        if (c >= '0' && c <= '9')
            digits[i] = c - '0';
        else if (c >= 'a' && c <= 'f')
            digits[i] = c - 'a' + 10;
        else if (c >= 'A' && c <= 'F')
            digits[i] = c - 'A' + 10;
        else
            return std::nullopt;
    }
    std::array<float, 4> parts{1, 1, 1, 1};
    bool brief = text.size() < 6;
    for (std::size_t i = 0; i < (brief ? text.size() : text.size() / 2); i++) {
        // A single digit is doubled, as 17 * d equals 16 * d + d: "#f80" gives 255, 136, 0, hence
        // 1, 0.533, 0. In the long form "80" is 8 * 16 + 0 = 128, hence 0.502.
        parts[i] = static_cast<float>(brief ? digits[i] * 17 : digits[2 * i] * 16 + digits[2 * i + 1]) / 255;
    }
    return Color{parts[0], parts[1], parts[2], parts[3]};
}

struct Tag {
    std::string name;
    bool closes = false;
    std::vector<std::pair<std::string, std::string>> values; // the first has no name when it belongs to the tag's

    // A missing key and an empty value look the same to the caller. The first match wins, and the
    // view points into this Tag, so it must not outlive it.
    std::string_view Value(std::string_view key) const {
        for (const auto &[name, value] : values)
            if (name == key) return value;
        return {};
    }
};

/// Reads `name=value other="value"`, or tells that this is no tag.
std::optional<Tag> ReadTag(std::string_view inner) {
    Tag tag;
    if (!inner.empty() && inner[0] == '/') {
        tag.closes = true;
        inner.remove_prefix(1);
    }
    // The # stays in the value, since ReadColor needs it to tell digits from a name.
    if (!inner.empty() && inner[0] == '#') { // <#FF0000>
        tag.name = "color";
        tag.values.emplace_back("", inner);
        return tag;
    }
    std::size_t at = 0;
    auto word = [&] {
        std::size_t start = at;
        while (at < inner.size() && std::isalpha(static_cast<unsigned char>(inner[at])))
            at++;
        return ToLower(inner.substr(start, at - start));
    };
    auto skipSpaces = [&] {
        while (at < inner.size() && inner[at] == ' ')
            at++;
    };
    // Without a quote the value ends at the next space. The end character is skipped too, and a
    // quote left open takes the rest of the tag.
    auto value = [&] {
        char quote = at < inner.size() && (inner[at] == '"' || inner[at] == '\'') ? inner[at++] : ' ';
        std::size_t start = at;
        while (at < inner.size() && inner[at] != quote)
            at++;
        std::string found(inner.substr(start, at - start));
        if (at < inner.size()) at++;
        return found;
    };
    tag.name = word();
    // Text such as "<3" has no word here, so it is no tag and stays visible.
    if (tag.name.empty()) return std::nullopt;
    if (at < inner.size() && inner[at] == '=') {
        at++;
        tag.values.emplace_back("", value());
    }
    // For sprite name="coin" color=#f00 this adds the pairs name, coin and color, #f00. A word
    // without = refuses the whole tag, so an unquoted value can't hold spaces: link=a b is no tag.
    for (skipSpaces(); at < inner.size(); skipSpaces()) {
        std::string key = word();
        if (key.empty() || at >= inner.size() || inner[at] != '=') return std::nullopt;
        at++;
        tag.values.emplace_back(key, value());
    }
    return tag;
}

/// "14", "120%", "0.2em", "+2": units, a share of `whole`, or of the text's size.
std::optional<float> ReadLength(std::string_view text, float whole, float em) {
    // The unit is cut off first, then the number is read and multiplied: "120%" with whole 18 has
    // a unit of 0.18 and gives 21.6; "0.2em" with em 18 gives 3.6. A plus is dropped here, so a
    // caller to whom the sign means "relative" must look at the text itself.
    float unit = 1;
    auto cut = [&](std::string_view ending, float worth) {
        // An ending with nothing before it is not cut, so at least one character is left.
        if (text.size() <= ending.size() || text.substr(text.size() - ending.size()) != ending) return false;
        text.remove_suffix(ending.size());
        unit = worth;
        return true;
    };
    if (!cut("%", whole / 100) && !cut("em", em)) cut("px", 1);
    if (!text.empty() && text[0] == '+') text.remove_prefix(1);
    std::optional<float> number = ReadFloat(text);
    if (!number || !std::isfinite(*number)) return std::nullopt;
    return *number * unit;
}

// Walks through the text once, keeping the style in force in current and one stack of former
// values for each property. It holds references to settings and read, which must outlive it.
class TagReader {
public:
    TagReader(const TextSettings &settings, Read &read) : settings(settings), read(read) {
        current.size = settings.size;
        current.bold = settings.bold;
        current.font = settings.font;
        // Style 0 is the label's own, so there is a style for characters before any tag.
        read.styles.push_back(current);
    }

    void Run(std::u32string_view text) {
        // The limit counts what has been added, breaks and sprites too, but not the characters of
        // tags.
        for (std::size_t i = 0; i < text.size() && read.characters.size() < longestText; i++) {
            char32_t c = text[i];
            source = static_cast<int>(i);
            if (settings.rich && c == '<') {
                if (std::size_t length = Take(text.substr(i))) {
                    // The loop adds the last step: for "<b>" Take returns 3, i moves by 2 here and
                    // by 1 in the loop.
                    i += length - 1;
                    continue;
                }
            }
            if (c == '\r') continue;
            if (c == '\n')
                Add(Character::Kind::Break);
            else
                Add(Character::Kind::Letter).code = c == '\t' ? U' ' : c;
            // Latin, Greek and Cyrillic lie below 0x590 and do with the simple line breaking in
            // Setter::Paragraph. Typographic quotes and dashes lie above it, so they also send the
            // whole text through the Unicode library.
            read.complex |= c >= 0x590;
        }
    }

private:
    // A style is stored only when a character needs it, so several tags in a row make one entry.
    // The returned reference holds until the next Add, which may move the vector.
    Character &Add(Character::Kind kind) {
        if (changed) read.styles.push_back(current);
        changed = false;
        Character &added = read.characters.emplace_back();
        added.kind = kind;
        added.source = source;
        added.style = static_cast<int>(read.styles.size()) - 1;
        return added;
    }

    /// Length of the tag that begins here; 0 when it is none and shows as it stands.
    std::size_t Take(std::u32string_view text) {
        // Gives up at a second <, a line end or more than longestTag characters, so a lone < in a
        // sentence shows as a letter and the real tag after it still gets its turn.
        std::string inner;
        std::size_t end = 1;
        for (; end < text.size() && text[end] != '>'; end++) {
            if (end > longestTag || text[end] == '<' || text[end] == '\n' || text[end] == 0) return 0;
            inner += ToUtf8(text.substr(end, 1));
        }
        if (end == text.size()) return 0;
        std::optional<Tag> tag = ReadTag(inner);
        return tag && Apply(*tag) ? end + 1 : 0;
    }

    /// A closing tag gives back what its opening one has changed, whatever was opened since.
    template <class T> void Change(std::vector<T> &before, T &field, bool closes, const T &to) {
        // Each property has its own stack: in <b><i></b> the bold ends and the italic stays. A
        // closing tag without an opening one changes nothing, yet is still taken out of the text.
        // When closing, the argument to is ignored, so callers may pass a filler.
        changed = true;
        if (!closes) {
            before.push_back(field);
            field = to;
        } else if (!before.empty()) {
            field = before.back();
            before.pop_back();
        }
    }

    // False means that the tag shows as plain text. A branch must therefore refuse before it calls
    // Change or Add, or the text would show the tag and also feel its effect.
    bool Apply(const Tag &tag) {
        std::string_view value = tag.Value("");
        const bool closes = tag.closes;
        if (tag.name == "color") {
            std::optional<Color> color = ReadColor(value);
            if (!closes && !color) return false;
            // The flag and the colour go on the stack together, so closing the outermost tag gives
            // back the label's own colour, not just a colour value.
            Change(colorsBefore, coloring, closes, {true, color.value_or(Color())});
            current.colored = coloring.first;
            current.color = coloring.second;
        } else if (tag.name == "b") {
            Change(boldBefore, current.bold, closes, true);
        } else if (tag.name == "i") {
            Change(italicBefore, current.italic, closes, true);
        } else if (tag.name == "u") {
            Change(underlinedBefore, current.underlined, closes, true);
        } else if (tag.name == "s") {
            Change(struckBefore, current.struck, closes, true);
            std::optional<Color> color = closes ? std::nullopt : ReadColor(tag.Value("color"));
            current.lineColored = color.has_value();
            current.lineColor = color.value_or(Color());
        } else if (tag.name == "size") {
            std::optional<float> size = ReadLength(value, settings.size, settings.size);
            if (!closes && !size) return false;
            // Sizes refer to the label's size, not to the tag around them. With 18, "+2" gives 20
            // and "-5" gives 13, while 50% inside 50% is still 9.
            if (size && (value[0] == '+' || value[0] == '-')) *size += settings.size;
            // A player's text shall not cover the screen.
            float largest = std::max(settings.size * 4, 60.0f);
            // With a label size of 18 the largest is 72; with 10 it is 60.
            Change(sizesBefore, current.size, closes, std::clamp(size.value_or(0), 1.0f, largest));
        } else if (tag.name == "voffset") {
            std::optional<float> raised = ReadLength(value, current.size, current.size);
            if (!closes && !raised) return false;
            Change(raisedBefore, current.raised, closes,
                std::clamp(raised.value_or(0), -3 * settings.size, 3 * settings.size));
        } else if (tag.name == "font") {
            Change(fontsBefore, current.font, closes, std::string(value));
        } else if (tag.name == "link") {
            // Each opening tag gets its own entry, even when the same target comes twice, so its
            // index tells the links apart.
            if (!closes) read.links.emplace_back(value);
            Change(linksBefore, current.link, closes, static_cast<int>(read.links.size()) - 1);
        } else if (tag.name == "space") {
            std::optional<float> width = ReadLength(value, settings.width, current.size);
            // A closing tag is swallowed without effect; an opening one whose width can't be read
            // shows as text. The tag pos does the same.
            if (closes || !width) return closes;
            // May be negative, which moves what follows back over what stands before.
            Add(Character::Kind::Space).value =
                std::clamp(*width, -4 * current.size, std::max(settings.width, 20 * current.size));
        } else if (tag.name == "pos") {
            std::optional<float> place = ReadLength(value, settings.width, current.size);
            if (closes || !place) return closes;
            float widest = std::max(settings.width, 1000.0f);
            Add(Character::Kind::Place).value = std::clamp(*place, -widest, widest);
        } else if (tag.name == "br") {
            Add(Character::Kind::Break);
        } else if (tag.name == "sprite") {
            return closes || AddSprite(tag);
        } else {
            return false;
        }
        return true;
    }

    // The sprite may be named by the tag's own value, by name or by index, in this order. A number
    // refers only to the label's own sheet; a name is looked for there first and then in the
    // shared sheets. One that isn't found still adds a character, without width, so the tag
    // doesn't show.
    bool AddSprite(const Tag &tag) {
        std::string_view wanted = tag.Value("");
        if (wanted.empty()) wanted = tag.Value("name");
        if (wanted.empty()) wanted = tag.Value("index");
        if (wanted.empty()) return false;
        Character &added = Add(Character::Kind::Sprite);
        if (std::optional<Color> color = ReadColor(tag.Value("color"))) added.color = *color;
        const SpriteSheet *sheet = settings.sprites;
        if (std::optional<int> number = ReadInt(wanted)) {
            if (sheet && *number >= 0 && *number < static_cast<int>(sheet->sprites.size())) {
                added.sprite = sheet->sprites[static_cast<std::size_t>(*number)];
                added.spriteScale = sheet->size;
            }
            return true; // a number that the label lacks shows nothing
        }
        if (sheet) {
            for (std::size_t i = 0; i < std::min(sheet->names.size(), sheet->sprites.size()); i++) {
                if (sheet->names[i] != wanted) continue;
                added.sprite = sheet->sprites[i];
                added.spriteScale = sheet->size;
                return true;
            }
        }
        // When nothing is found this gives null and leaves the scale at 1.
        added.sprite = SharedSprite(wanted, added.spriteScale);
        return true;
    }

    const TextSettings &settings;
    Read &read;
    Style current;
    bool changed = false;
    int source = 0;
    std::pair<bool, Color> coloring;
    std::vector<std::pair<bool, Color>> colorsBefore;
    std::vector<float> sizesBefore, raisedBefore;
    std::vector<std::string> fontsBefore;
    std::vector<int> linksBefore;
    std::vector<bool> boldBefore, italicBefore, underlinedBefore, struckBefore;
};

// Scripts

/// The characters of a paragraph as the Unicode library wants them; what is no letter reads as a space or an object.
std::u16string ParagraphOf(
    const std::vector<Character> &characters, std::size_t from, std::size_t to, std::vector<std::size_t> &owners) {
    // The owners get one entry for each UTF-16 unit, the index of its character, because the
    // library counts in units and a character above 0xFFFF takes two.
    std::u16string text;
    for (std::size_t i = from; i < to; i++) {
        const Character &c = characters[i];
        char32_t code = c.kind == Character::Kind::Letter   ? c.code
                        : c.kind == Character::Kind::Sprite ? U'\xFFFC'
                                                            : U' ';
        if (code > 0xFFFF) {
            // Makes a surrogate pair; 0xD7C0 is 0xD800 less the 0x40 that 0x10000 >> 10 gives. For
            // 0x1F600 the halves are 0xD7C0 + 0x7D = 0xD83D and 0xDC00 + 0x200 = 0xDE00.
            text += static_cast<char16_t>(0xD7C0 + (code >> 10));
            text += static_cast<char16_t>(0xDC00 + (code & 0x3FF));
            owners.insert(owners.end(), 2, i);
        } else {
            text += static_cast<char16_t>(code);
            owners.push_back(i);
        }
    }
    return text;
}

/// Joins Arabic letters, finds where lines may break, and the direction of every character.
void Prepare(std::vector<Character> &characters, std::size_t from, std::size_t to, std::vector<bool> &breaks,
    std::vector<std::uint8_t> &levels) {
    std::vector<std::size_t> owners;
    std::u16string text = ParagraphOf(characters, from, to, owners);
    const auto length = static_cast<std::int32_t>(text.size());
    UErrorCode error = U_ZERO_ERROR;

    // Opened once and kept for all calls. It works on the local text, so every call has to set its
    // own before asking for breaks. As it is shared without a lock, layouts must not be made on
    // two threads at once.
    static UBreakIterator *lines = [] {
        UErrorCode failed = U_ZERO_ERROR;
        return ubrk_open(UBRK_LINE, "", nullptr, 0, &failed);
    }();
    if (lines) {
        ubrk_setText(lines, text.data(), length, &error);
        for (std::int32_t at = ubrk_first(lines); U_SUCCESS(error) && at != UBRK_DONE; at = ubrk_next(lines)) {
            // The library also reports the start and the end of the text. These are no places to
            // break, and the end has no owner.
            if (at > 0 && at < length) breaks[owners[static_cast<std::size_t>(at)]] = true;
        }
    }

    // Without such a character the levels stay 0 and there is nothing to join, so the rest can be
    // left out.
    bool rightToLeft = std::any_of(text.begin(), text.end(), [](char16_t c) {
        return (c >= 0x590 && c < 0x900) || (c >= 0xFB1D && c < 0xFE00) || (c >= 0xFE70 && c < 0xFEFF) || c == 0x202B ||
               c == 0x202E || c == 0x2067;
    });
    if (!rightToLeft) return;

    error = U_ZERO_ERROR;
    UBiDi *order = ubidi_open();
    ubidi_setPara(order, text.data(), length, UBIDI_DEFAULT_LTR, nullptr, &error);
    if (const UBiDiLevel *found = U_SUCCESS(error) ? ubidi_getLevels(order, &error) : nullptr) {
        // Even levels run left to right, odd ones right to left. Both halves of a surrogate pair
        // write the same character's level.
        for (std::size_t i = 0; i < text.size(); i++)
            levels[owners[i]] = found[i];
    }
    ubidi_close(order);

    error = U_ZERO_ERROR;
    std::u16string joined(text.size(), u' ');
    // The length has to stay fixed, so that unit i of the result still belongs to owners[i]. When
    // lam and alef become one sign, the place left over is filled with a space.
    constexpr std::uint32_t joining =
        U_SHAPE_LETTERS_SHAPE | U_SHAPE_LENGTH_FIXED_SPACES_NEAR | U_SHAPE_TEXT_DIRECTION_LOGICAL;
    std::int32_t made = u_shapeArabic(text.data(), length, joined.data(), length, joining, &error);
    if (U_FAILURE(error) || made != length) return;
    for (std::size_t i = 0; i < text.size(); i++) {
        Character &c = characters[owners[i]];
        if (c.kind != Character::Kind::Letter || text[i] == joined[i]) continue;
        // A space that was there before has been skipped above, so this one is a filler. Code 0 is
        // invisible to Measure and gets no width, but the character keeps its source and the caret
        // can still find it.
        c.code = joined[i] == u' ' ? U'\0' : joined[i]; // the second letter of two that became one
    }
}

/// One letter may need two marks: then another character follows it. Returns how many have come.
std::size_t PlaceMarks(std::vector<Character> &characters, std::size_t from, std::size_t to, std::vector<bool> &breaks,
    std::vector<std::uint8_t> &levels) {
    std::vector<std::size_t> owners;
    const std::u16string text = ParagraphOf(characters, from, to, owners);
    const ThaiMarks marks(text);
    if (marks.placed == text) return 0;
    // Goes backwards, so an insertion moves only characters that are already done and the
    // remaining owners stay right. If output units 3 and 4 come from the same input, unit 4 is
    // inserted behind the owner first, then unit 3 changes the owner itself.
    for (std::size_t i = marks.placed.size(); i-- > 0;) {
        if (marks.placed[i] == text[marks.from[i]]) continue;
        std::size_t owner = owners[marks.from[i]];
        if (i > 0 && marks.from[i] == marks.from[i - 1]) {
            const auto next = static_cast<std::ptrdiff_t>(owner) + 1;
            characters.insert(characters.begin() + next, Character(characters[owner]));
            // No line may begin between the two marks, and the copied level keeps both in the same
            // run when the line is reordered. The three lists must grow together, as they share
            // their indices.
            breaks.insert(breaks.begin() + next, false);
            levels.insert(levels.begin() + next, levels[owner]);
            ++owner;
        }
        characters[owner].code = marks.placed[i];
    }
    return marks.placed.size() - text.size();
}

// Measure gives these neither face nor width: control characters, zero-width and direction marks,
// variation selectors. Tabs don't come here as such, since TagReader has made them spaces.
bool IsInvisible(char32_t c) {
    return c < 0x20 || (c >= 0x200B && c <= 0x200F) || (c >= 0x202A && c <= 0x202E) || (c >= 0x2060 && c <= 0x206F) ||
           c == 0xFEFF || (c >= 0xFE00 && c <= 0xFE0F) || c == 0xFFFD;
}

// Lines

class Setter {
public:
    Setter(Read &read, const TextSettings &settings) : read(read), settings(settings) {}

    TextLayout Run() {
        auto &characters = read.characters;
        // breaks[i] means that a line may begin at character i; levels[i] is its direction, 0
        // unless Prepare finds another.
        breaks.assign(characters.size() + 1, false);
        levels.assign(characters.size(), 0);
        std::size_t from = 0;
        // Runs one past the end, so the last paragraph needs no break after it. Empty text thus
        // makes one line, and "a\n" makes two.
        for (std::size_t i = 0; i <= characters.size(); i++) {
            if (i < characters.size() && characters[i].kind != Character::Kind::Break) continue;
            // Inserted marks push the break further back, so the loop has to go on from the
            // returned end.
            i = Paragraph(from, i);
            from = i + 1;
        }
        layout.links = std::move(read.links);
        layout.height = -top;
        for (const TextLayout::Line &line : layout.lines)
            layout.width = std::max(layout.width, line.width);
        return std::move(layout);
    }

private:
    float SizeOf(const Character &c) const {
        return read.styles[static_cast<std::size_t>(c.style)].size * settings.factor;
    }

    /// Returns its end, which may have moved.
    std::size_t Paragraph(std::size_t from, std::size_t to) {
        auto &characters = read.characters;
        if (read.complex && to > from) {
            // The order matters: Prepare fills the levels that PlaceMarks copies, and Measure must
            // come after both because they change the codes.
            Prepare(characters, from, to, breaks, levels);
            to += PlaceMarks(characters, from, to, breaks, levels);
        } else {
            for (std::size_t i = from + 1; i < to; i++) {
                char32_t before = characters[i - 1].code;
                // A line may begin after a space, or after a hyphen that no space follows.
                breaks[i] = before == U' ' || (before == U'-' && characters[i].code != U' ');
            }
        }
        for (std::size_t i = from; i < to; i++)
            Measure(i, i > from ? &characters[i - 1] : nullptr);

        if (settings.shortens) {
            // The whole paragraph becomes one line; returning to instead of the cut end leaves out
            // what didn't fit.
            Line(from, Shorten(from, to));
            return to;
        }
        const bool wraps = settings.wraps && settings.width > 0;
        // The small allowance keeps rounding in the sums from wrapping text that is exactly as
        // wide as the rectangle.
        const float widest = settings.width + 0.01f;
        std::size_t start = from, lastBreak = from;
        float x = 0;
        for (std::size_t i = from; i < to; i++) {
            const Character &c = characters[i];
            if (breaks[i]) lastBreak = i;
            if (c.kind == Character::Kind::Place) x = c.value * settings.factor;
            bool blank = c.kind == Character::Kind::Letter && c.code == U' ';
            // A space never starts a new line; it hangs over the edge, and Line doesn't count it.
            // The test i > start gives every line at least one character, even one that is wider
            // than the label.
            if (wraps && !blank && x + c.advance > widest && i > start) {
                std::size_t end = lastBreak > start ? lastBreak : i; // a word too long for a line is cut
                Line(start, end);
                start = lastBreak = end;
                x = 0;
                // What stood between the break and i moves to the new line. With letters of 10, a
                // space of 5 and a width of 40, "ab cd" overflows at d (35 + 10); the line ends
                // before c, and x starts again with the 10 of c.
                for (std::size_t k = end; k < i; k++)
                    x += characters[k].advance;
            }
            x += c.advance;
        }
        Line(start, to);
        return to;
    }

    /// Returns where what fits ends. Its last character has become three dots, unless all of it fits.
    std::size_t Shorten(std::size_t from, std::size_t to) {
        constexpr char32_t Dots = U'\x2026';
        std::size_t last = from;
        float x = 0;
        for (std::size_t i = from; i < to; i++) {
            const Character &c = read.characters[i];
            const Style &style = read.styles[static_cast<std::size_t>(c.style)];
            const Fonts::Found dots = Fonts::Find(style.font, style.bold, style.italic, Dots);
            // Finds the last character that could give way to the dots. With letters of 12, dots
            // of 10 and a width of 50, index 3 still fits (36 + 10) and index 4 doesn't (48 + 10),
            // so five letters become three and the dots.
            if (x + dots.glyph.advance * SizeOf(c) <= settings.width) last = i;
            x += c.advance;
        }
        if (x <= settings.width + 0.01f) return to;
        // The dots move up to the last letter, without a gap. If not even they fit, last is still
        // from and they stand alone.
        while (last > from && read.characters[last - 1].code == U' ')
            last--;
        Character &end = read.characters[last];
        end.kind = Character::Kind::Letter;
        end.code = Dots;
        Measure(last, nullptr);
        return last + 1;
    }

    // Must be called from left to right in the paragraph, since kerning is added to the advance of
    // the character before, which has to be measured by then. Passing null leaves the kerning out.
    void Measure(std::size_t number, Character *before) {
        Character &c = read.characters[number];
        const Style &style = read.styles[static_cast<std::size_t>(c.style)];
        const float size = SizeOf(c);
        if (c.kind == Character::Kind::Space) c.advance = c.value * settings.factor;
        if (c.kind == Character::Kind::Sprite && c.sprite) c.advance = SpriteSize(c).x + 2 * spriteMargin * SizeOf(c);
        if (c.kind != Character::Kind::Letter || IsInvisible(c.code)) return;
        // In a right-to-left run an opening bracket has to be drawn as a closing one.
        if (levels[number] & 1) c.code = static_cast<char32_t>(u_charMirror(static_cast<UChar32>(c.code)));
        Fonts::Found found = Fonts::Find(style.font, style.bold, style.italic, c.code);
        // Letters that no font has show as a box; other signs without a glyph vanish and take no
        // room.
        if (!found.face && IsLetter(c.code))
            found = Fonts::Find(style.font, style.bold, style.italic, U'\x25A1'); // an empty box
        if (!found.face) return;
        c.face = found.face;
        c.glyph = found.glyph.number;
        c.advance = found.glyph.advance * size;
        if (before && before->face == c.face) before->advance += c.face->Kerning(before->glyph, c.glyph) * size;
    }

    // The character must have a sprite. Its height follows the text, its width the shape of its
    // part of the texture: half the width and a quarter of the height of a 256 by 256 texture is
    // 128 by 64, so at height 20 it is 40 wide.
    Vec2 SpriteSize(const Character &c) const {
        float height = SizeOf(c) * c.spriteScale;
        Vec2 share = c.sprite->high - c.sprite->low;
        float aspect = 1;
        if (c.sprite->texture && share.y != 0) {
            aspect = share.x * static_cast<float>(c.sprite->texture->Width()) /
                     (share.y * static_cast<float>(c.sprite->texture->Height()));
        }
        return {height * std::clamp(std::abs(aspect), 0.05f, 20.0f), height};
    }

    // Places the characters from from up to to as the next line and moves top below it. An empty
    // range still makes a line, with a height.
    void Line(std::size_t from, std::size_t to) {
        auto &characters = read.characters;
        // As high as its largest letter; an empty one as the text around it
        float size = 0;
        FontFace *tallest = nullptr;
        for (std::size_t i = from; i < to; i++) {
            if (characters[i].advance == 0 || SizeOf(characters[i]) <= size) continue;
            size = SizeOf(characters[i]);
            tallest = characters[i].face;
        }
        if (size == 0) {
            // An empty line takes the size of its own break character, or of the last character
            // when it follows the final break.
            std::size_t near = std::min(from, characters.empty() ? 0 : characters.size() - 1);
            size = characters.empty() ? settings.size * settings.factor : SizeOf(characters[near]);
        }
        // The label's main font gives the proportions, so a font from a tag doesn't shift the
        // baseline. The tallest letter's face is only a substitute for it.
        FontFace *face = Fonts::Main(settings.font, settings.bold, false);
        if (!face) face = tallest;
        const float ascent = face ? face->ascent : 0.95f, descent = face ? face->descent : 0.25f;
        const float height = (ascent + descent) * size * settings.lineSpacing;
        TextLayout::Line line;
        line.top = top;
        line.height = height;
        // Extra line spacing is shared between above and below. With ascent 0.95, descent 0.25,
        // size 20 and spacing 1.5 the height is 36, of which 12 are extra, so the baseline lies 6
        // + 19 = 25 below top.
        line.baseline = top - (height - (ascent + descent) * size) / 2 - ascent * size;
        // Behind the last character it is one more than the last source, which lets CaretAt find
        // an empty last line.
        line.firstSource = from < characters.size() ? characters[from].source
                           : characters.empty()     ? 0
                                                    : characters.back().source + 1;
        top -= height;

        // In the order in which it is read from left to right
        std::vector<std::size_t> order(to - from);
        for (std::size_t i = 0; i < order.size(); i++)
            order[i] = from + i;
        if (std::any_of(levels.begin() + static_cast<std::ptrdiff_t>(from),
                levels.begin() + static_cast<std::ptrdiff_t>(to), [](auto level) { return level > 0; })) {
            std::vector<std::int32_t> visual(to - from);
            ubidi_reorderVisual(levels.data() + from, static_cast<std::int32_t>(visual.size()), visual.data());
            for (std::size_t i = 0; i < order.size(); i++)
                order[i] = from + static_cast<std::size_t>(visual[i]);
        }
        // Spaces at the end don't count
        std::size_t last = to;
        while (last > from && characters[last - 1].kind == Character::Kind::Letter && characters[last - 1].code == U' ')
            last--;

        // Remember where this line's marks and bars begin, because aligning moves them only after
        // the width is known.
        const std::size_t first = layout.marks.size(), firstBar = layout.bars.size();
        const int number = static_cast<int>(layout.lines.size());
        float x = 0;
        // Here i is the index in reading order, while x grows in visual order; last is compared
        // with i for that reason.
        for (std::size_t i : order) {
            const Character &c = characters[i];
            const Style &style = read.styles[static_cast<std::size_t>(c.style)];
            if (c.kind == Character::Kind::Place) x = c.value * settings.factor;
            TextLayout::Mark mark;
            mark.x = x;
            mark.y = line.baseline + style.raised * settings.factor;
            mark.advance = c.advance;
            mark.size = SizeOf(c);
            mark.face = c.face;
            mark.glyph = c.code == U' ' ? 0 : c.glyph;
            mark.color = c.kind == Character::Kind::Sprite ? c.color : style.color;
            mark.colored = style.colored;
            mark.line = number;
            mark.link = style.link;
            mark.source = c.source;
            if (c.kind == Character::Kind::Sprite && c.sprite) {
                mark.sprite = c.sprite;
                mark.spriteSize = SpriteSize(c);
            }
            if (c.advance != 0 && i < last) {
                if (style.underlined) AddBar(mark, style, firstBar, -0.14f);
                if (style.struck) AddBar(mark, style, firstBar, 0.26f);
            }
            x += c.advance;
            if (i < last) line.width = std::max(line.width, x);
            layout.marks.push_back(std::move(mark));
        }

        // Negative when the line is wider than the rectangle; a centred line then sticks out
        // equally on both sides.
        float room = settings.width - line.width;
        if (settings.width > 0 && settings.align != Label::Align::Left)
            line.left = settings.align == Label::Align::Middle ? room / 2 : room;
        for (std::size_t i = first; i < layout.marks.size(); i++)
            layout.marks[i].x += line.left;
        for (std::size_t i = firstBar; i < layout.bars.size(); i++)
            layout.bars[i].low.x += line.left;
        layout.lines.push_back(line);
    }

    // Lengthens an earlier bar when it has the same height and colour and ends where this one
    // begins: letters at 0 and 10, each 10 wide, share a bar of 20. Another text size gives
    // another height and so a new bar.
    void AddBar(const TextLayout::Mark &mark, const Style &style, std::size_t firstOfLine, float height) {
        TextLayout::Bar bar;
        bar.low = {mark.x, mark.y + height * mark.size};
        bar.size = {mark.advance, 0.07f * mark.size};
        bar.colored = style.colored || style.lineColored;
        bar.color = style.lineColored ? style.lineColor : style.color;
        // One long bar, not one for each letter; the last two may be the lines under and through the letter before.
        for (std::size_t i = std::max(firstOfLine + 2, layout.bars.size()) - 2; i < layout.bars.size(); i++) {
            TextLayout::Bar &old = layout.bars[i];
            if (old.low.y != bar.low.y || old.colored != bar.colored || !(old.color == bar.color)) continue;
            if (std::abs(old.low.x + old.size.x - bar.low.x) > 0.01f) continue;
            old.size.x += bar.size.x;
            return;
        }
        layout.bars.push_back(bar);
    }

    Read &read;
    const TextSettings &settings;
    TextLayout layout;
    std::vector<bool> breaks;
    std::vector<std::uint8_t> levels;
    float top = 0;
};

}

TextLayout SetInLines(std::string_view text, const TextSettings &settings) {
    Read read;
    // This cut counts bytes, 160000 of them, and leaves room for tags; TagReader then applies the
    // limit on characters.
    TagReader(settings, read).Run(ToUtf32(text.substr(0, longestText * 8)));
    TextLayout layout = Setter(read, settings).Run();
    static std::uint64_t made = 0;
    // Begins at 1, so 0 remains for a layout that wasn't made here.
    layout.serial = ++made;
    return layout;
}

Vec2 TextLayout::CaretAt(int character) const {
    const Mark *before = nullptr;
    for (const Mark &mark : marks) {
        if (mark.source == character) return {mark.x, lines[static_cast<std::size_t>(mark.line)].baseline};
        // Marks stand in visual order, so the nearest one before is the one with the greatest
        // source, not the last one seen. It serves characters without a mark, such as breaks and
        // tags.
        if (mark.source < character && (!before || mark.source > before->source)) before = &mark;
    }
    // Behind the last of its line, or on an empty one
    std::size_t number = lines.size() - 1;
    while (number > 0 && lines[number].firstSource > character)
        number--;
    bool follows = before && before->line == static_cast<int>(number);
    return {follows ? before->x + before->advance : lines[number].left, lines[number].baseline};
}

// Writes size only when the name is found, so the caller's value stands otherwise.
SpritePtr SharedSprite(std::string_view name, float &size) {
    for (const auto &sheet : SharedSheets()) {
        for (std::size_t i = 0; i < std::min(sheet->names.size(), sheet->sprites.size()); i++) {
            if (sheet->names[i] != name) continue;
            size = sheet->size;
            return sheet->sprites[i];
        }
    }
    return nullptr;
}

void Label::ShareSprites(std::shared_ptr<const SpriteSheet> sheet) {
    auto &sheets = SharedSheets();
    // Null and a sheet that is already in the list are ignored; sheets are compared by pointer,
    // not by content. The list keeps each sheet alive.
    if (sheet && std::find(sheets.begin(), sheets.end(), sheet) == sheets.end()) sheets.push_back(std::move(sheet));
}

}
