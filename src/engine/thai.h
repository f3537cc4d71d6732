#pragma once

#include <string>
#include <vector>

namespace engine {

bool IsThaiToneMark(char16_t letter);

/// Thai vowels and tones lie above and below the letters. Fonts hold shifted forms of them, for where the usual ones
/// would float or run into a tall letter.
struct ThaiMarks {
    explicit ThaiMarks(const std::u16string &text);

    std::u16string placed;
    std::vector<std::size_t> from; // the letter of the text that each stands for
};

}
