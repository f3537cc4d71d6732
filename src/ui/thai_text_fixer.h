#pragma once

#include "core/game.h"

namespace game {

/// Puts Thai vowels and tones where they don't collide: fonts hold shifted forms of them.
class ThaiTextFixer {
public:
    static std::string Adjust(const std::string &text);
    static bool IsToneMark(char16_t letter);
};

/// Shows a Thai text.
class TestThai : public Component {
public:
    Ref<Label> uiText;
    void UpdateText(const std::string &text);
};

}
