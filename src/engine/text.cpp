/*
 * Converts, cuts, splits and fills UTF-8 text, and reads and writes numbers the same way in every
 * locale. Whatever depends on characters goes through ICU's UTF-16 strings and back, while
 * searching and splitting work on the bytes. Reading is strict, so a text is either a number as a
 * whole or not one; the rounding writer and the placeholders build on that reading.
 */
#include "engine/text.h"

#include <charconv>

#include <unicode/locid.h>
#include <unicode/uchar.h>
#include <unicode/unistr.h>

namespace engine {

static icu::UnicodeString FromUtf8(std::string_view text) {
    return icu::UnicodeString::fromUTF8({text.data(), static_cast<std::int32_t>(text.size())});
}

static std::string ToUtf8(const icu::UnicodeString &text) {
    std::string utf8;
    return text.toUTF8String(utf8);
}

int Utf16Length(std::string_view text) { return FromUtf8(text).length(); }

std::string CutToUtf16Length(std::string_view text, int most) {
    icu::UnicodeString characters = FromUtf8(text);
    // A negative limit gives an empty text. If the limit falls inside a pair, the cut moves back
    // before it: a letter followed by a pair has length 3, and cut to 2 only the letter remains.
    if (characters.length() <= most) return std::string(text);
    // Half of a surrogate pair is no character.
    return ToUtf8(characters.tempSubString(0, characters.getChar32Start(std::max(most, 0))));
}

std::u16string ToUtf16(std::string_view text) {
    icu::UnicodeString characters = FromUtf8(text);
    return {characters.getBuffer(), static_cast<std::size_t>(characters.length())};
}

std::string ToUtf8(std::u16string_view text) {
    return ToUtf8(icu::UnicodeString(text.data(), static_cast<std::int32_t>(text.size())));
}

std::u32string ToUtf32(std::string_view text) {
    icu::UnicodeString characters = FromUtf8(text);
    std::u32string result;
    // Steps by whole characters, so a surrogate pair gives one element and not two.
    for (std::int32_t i = 0; i < characters.length(); i = characters.moveIndex32(i, 1)) {
        result += static_cast<char32_t>(characters.char32At(i));
    }
    return result;
}

std::string ToUtf8(std::u32string_view text) {
    icu::UnicodeString characters;
    for (char32_t character : text)
        characters.append(static_cast<UChar32>(character));
    return ToUtf8(characters);
}

std::string ToLower(std::string_view text) { return ToUtf8(FromUtf8(text).toLower(icu::Locale::getRoot())); }
std::string ToUpper(std::string_view text) { return ToUtf8(FromUtf8(text).toUpper(icu::Locale::getRoot())); }
bool IsLetter(char32_t character) { return u_isalpha(static_cast<UChar32>(character)); }
bool IsDigit(char32_t character) { return u_isdigit(static_cast<UChar32>(character)); }

std::vector<std::string> Split(std::string_view text, std::string_view separator) {
    std::vector<std::string> pieces;
    std::size_t start = 0, end;
    // An empty separator would be found at the same place for ever, so the text then stays in one
    // piece.
    while (!separator.empty() && (end = text.find(separator, start)) != std::string_view::npos) {
        pieces.emplace_back(text.substr(start, end - start));
        start = end + separator.size();
    }
    // What follows the last separator, even if empty: \"a,\" gives \"a\" and \"\", and an empty
    // text gives one empty piece.
    pieces.emplace_back(text.substr(start));
    return pieces;
}

std::vector<std::string> Split(std::string_view text, char separator) {
    return Split(text, std::string_view(&separator, 1));
}

std::string Join(const std::vector<std::string> &pieces, std::string_view separator) {
    std::string text;
    for (const std::string &piece : pieces) {
        // Compares addresses, not contents, so a later piece equal to the first still gets its
        // separator.
        if (&piece != &pieces.front()) text += separator;
        text += piece;
    }
    return text;
}

std::string Trim(std::string_view text) {
    icu::UnicodeString characters = FromUtf8(text);
    std::int32_t start = 0, end = characters.length();
    // Looking at single UTF-16 units is enough, since no white space lies outside the basic plane.
    while (start < end && u_isUWhiteSpace(characters[start]))
        start++;
    while (end > start && u_isUWhiteSpace(characters[end - 1]))
        end--;
    return ToUtf8(characters.tempSubStringBetween(start, end));
}

std::string Replace(std::string text, std::string_view what, std::string_view with) {
    if (what.empty()) return text;
    // Goes on behind what was put in, so replacing \"a\" with \"aa\" comes to an end.
    for (std::size_t at = 0; (at = text.find(what, at)) != std::string::npos; at += with.size()) {
        text.replace(at, what.size(), with);
    }
    return text;
}

bool StartsWith(std::string_view text, std::string_view start) { return text.starts_with(start); }
bool Contains(std::string_view text, std::string_view piece) { return text.find(piece) != std::string_view::npos; }

// Numbers

template <class Number> static std::optional<Number> ReadNumber(std::string_view text) {
    constexpr std::string_view blanks = " \t\r\n";
    std::size_t start = text.find_first_not_of(blanks);
    if (start == std::string_view::npos) return {};
    text = text.substr(start, text.find_last_not_of(blanks) + 1 - start);
    // The standard reader knows no plus sign. \"+-5\" keeps its plus and is refused; without the
    // check it would pass as -5.
    if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
    Number number{};
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // Refuses numbers out of range and anything left over, as in \"12px\".
    if (error != std::errc() || end != text.data() + text.size()) return {};
    return number;
}

std::optional<int> ReadInt(std::string_view text) { return ReadNumber<int>(text); }

std::optional<float> ReadFloat(std::string_view text) {
    std::optional<float> number = ReadNumber<float>(text);
    // The reader also accepts words such as \"inf\" and \"nan\", which are not wanted here.
    return number && std::isfinite(*number) ? number : std::nullopt;
}

int ToInt(std::string_view text, int otherwise) { return ReadInt(text).value_or(otherwise); }
float ToFloat(std::string_view text, float otherwise) { return ReadFloat(text).value_or(otherwise); }
std::string ToText(int value) { return fmt::format("{}", value); }
std::string ToText(float value) { return fmt::format("{}", value); }

std::string ToText(double value, int mostDecimals) {
    if (!std::isfinite(value)) return fmt::format("{}", value);
    // Fifteen significant digits are what the number means to a reader: 2.675 is stored as 2.67499999999999982 and
    // becomes 2.68. So the rounding is done on the digits.
    std::string scientific = fmt::format("{:.14e}", std::abs(value));
    int exponent = ToInt(std::string_view(scientific).substr(scientific.find('e') + 1));
    std::string digits = scientific.substr(0, 1) + scientific.substr(2, 14);
    // Leading zeros put the units digit first: 0.05 becomes 005…, which with one decimal rounds to
    // 0.1.
    if (exponent < 0) {
        digits.insert(0, static_cast<std::size_t>(-exponent), '0');
        exponent = 0;
    }
    auto whole = static_cast<std::size_t>(exponent) + 1,
         kept = whole + static_cast<std::size_t>(std::max(mostDecimals, 0));
    // Makes sure there is a digit to round by, for large numbers or many decimals.
    if (digits.size() < kept + 1) digits.resize(kept + 1, '0');
    bool up = digits[kept] >= '5';
    digits.resize(kept);
    // Carries to the left while nines turn to zeros. If the carry is left over, a 1 goes in front:
    // 9.99 with one decimal goes from 99 to 00 to 100, which reads as 10.
    for (std::size_t i = kept; up && i-- > 0;) {
        up = digits[i] == '9';
        digits[i] = up ? '0' : static_cast<char>(digits[i] + 1);
    }
    if (up) {
        digits.insert(0, 1, '1');
        whole++;
    }
    std::string text = digits.substr(0, whole), decimals = digits.substr(whole);
    // If all are zeros the search finds nothing, and adding one to that wraps to 0, so all are
    // erased and no point is written.
    decimals.erase(decimals.find_last_not_of('0') + 1);
    if (!decimals.empty()) text += "." + decimals;
    // A small negative number rounded to nothing is written as 0, without a minus.
    return value < 0 && text != "0" ? "-" + text : text;
}

std::string Fill(std::string_view text, const std::vector<std::string> &values) {
    std::string result;
    for (std::size_t i = 0; i < text.size(); i++) {
        std::size_t close = text[i] == '{' ? text.find('}', i) : std::string_view::npos;
        std::optional<int> number =
            close == std::string_view::npos ? std::nullopt : ReadInt(text.substr(i + 1, close - i - 1));
        // Anything else in braces stays as it is: with one value, {7} is copied unchanged. Only
        // the brace is passed over then, so in \"{{0}\" the inner placeholder is still filled.
        // Values put in are not searched again.
        if (number && *number >= 0 && *number < static_cast<int>(values.size())) {
            result += values[static_cast<std::size_t>(*number)];
            i = close;
        } else {
            result += text[i];
        }
    }
    return result;
}

}
