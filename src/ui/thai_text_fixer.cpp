/*
 * Converts UTF-8 to UTF-16, where the Thai marks are placed, and back again before a label shows
 * it.
 */
#include "ui/thai_text_fixer.h"

#include "engine/text.h"
#include "engine/thai.h"
#include "engine/ui.h"

namespace game {

bool ThaiTextFixer::IsToneMark(char16_t letter) { return IsThaiToneMark(letter); }
std::string ThaiTextFixer::Adjust(const std::string &text) { return ToUtf8(ThaiMarks(ToUtf16(text)).placed); }

void TestThai::UpdateText(const std::string &text) { uiText->SetText(ThaiTextFixer::Adjust(text)); }

}
