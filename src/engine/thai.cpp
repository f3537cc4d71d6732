/*
 * Swaps Thai marks, and two letters, for the shifted forms that fonts keep in the 0xF700 range.
 * One pass over the text looks at the neighbours of each letter, and the small tests above it sort
 * letters by shape and place. `placed` and `from` grow together, so they have the same length, and
 * the numbers in `from` never step back.
 */
#include "engine/thai.h"

namespace engine {

namespace {

template <class... Letters> bool IsOneOf(char16_t letter, Letters... letters) { return ((letter == letters) || ...); }
bool IsBetween(char16_t letter, char16_t first, char16_t last) { return letter >= first && letter <= last; }

bool IsTall(char16_t letter) { return IsOneOf(letter, 0x0E1B, 0x0E1D, 0x0E1F, 0x0E2C); }
bool IsUpperMark(char16_t letter) {
    return IsBetween(letter, 0x0E34, 0x0E37) || IsOneOf(letter, 0x0E31, 0x0E47, 0x0E4D);
}
bool IsLowerVowel(char16_t letter) { return IsBetween(letter, 0x0E38, 0x0E3A); }
bool IsToneBase(char16_t letter) { return IsBetween(letter, 0x0E01, 0x0E30) || IsOneOf(letter, 0x0E40, 0x0E41); }
bool IsAmMark(char16_t letter) { return IsOneOf(letter, 0x0E33, 0x0E4D); }

constexpr char16_t LeftAm = 0xF711, Aa = 0x0E32, Am = 0x0E33;
// Goes below zero, and the cast to 16 bits wraps it: 0x0E48 - 0x1735 becomes 0xF713. The next two
// make 0xF705 and 0xF70A of the same tone.
char16_t LeftTone(char16_t tone) { return static_cast<char16_t>(tone - 0x1735); }
char16_t LowLeftTone(char16_t tone) { return static_cast<char16_t>(tone - 0x1743); }
char16_t LowTone(char16_t tone) { return static_cast<char16_t>(tone - 0x173E); }

char16_t LeftMark(char16_t mark) {
    switch (mark) {
    case 0x0E31:
        return 0xF710;
    case 0x0E47:
        return 0xF712;
    case 0x0E4D:
        return LeftAm;
    default:
        return static_cast<char16_t>(mark - 0x0E34 + 0xF701);
    }
}

}

bool IsThaiToneMark(char16_t letter) { return IsBetween(letter, 0x0E48, 0x0E4C); }

ThaiMarks::ThaiMarks(const std::u16string &text) {
    const std::size_t count = text.size();
    const auto put = [&](char16_t letter, std::size_t of) {
        placed += letter;
        from.push_back(of);
    };
    for (std::size_t i = 0; i < count; ++i) {
        char16_t letter = text[i];
        const char16_t before = i > 0 ? text[i - 1] : u'\0', after = i + 1 < count ? text[i + 1] : u'\0';
        if (IsThaiToneMark(letter) && i > 0) {
            // A lower vowel takes no room above, so the tone goes by the letter before it.
            const char16_t base = i >= 2 && IsLowerVowel(before) ? text[i - 2] : before;
            if (IsToneBase(base) && IsAmMark(after)) {
                if (IsTall(base)) {
                    // The tone stands above the ring, so the ring goes first. 0x0E1B 0x0E48 0x0E33
                    // becomes 0x0E1B 0xF711 0xF713 0x0E32, from letters 0, 1, 1 and 2: one more
                    // than the text had.
                    put(LeftAm, i);
                    put(LeftTone(letter), after == Am ? i : i + 1);
                    ++i;
                    if (after == Am) put(Aa, i);
                    continue;
                }
            } else if (IsToneBase(base)) {
                // Nothing stands between letter and tone here, so the tone comes down.
                letter = IsTall(base) ? LowLeftTone(letter) : LowTone(letter);
            }
            if (i >= 2 && IsUpperMark(before) && IsTall(text[i - 2])) letter = LeftTone(letter);
        } else if (IsUpperMark(letter) && IsTall(before)) {
            letter = LeftMark(letter);
        } else if (IsLowerVowel(letter) && IsOneOf(before, 0x0E0E, 0x0E0F)) {
            letter = static_cast<char16_t>(letter - 0x1720);
        } else if (letter == 0x0E10 && IsLowerVowel(after)) {
            letter = 0xF700;
        } else if (letter == 0x0E0D && IsLowerVowel(after)) {
            letter = 0xF70F;
        }
        put(letter, i);
    }
}

}
