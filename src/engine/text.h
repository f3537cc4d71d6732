#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// Text is UTF-8. Limits count UTF-16 units. Numbers are written and read with a point whatever the language.
int Utf16Length(std::string_view text);
std::string CutToUtf16Length(std::string_view text, int most); // never through a character
std::u16string ToUtf16(std::string_view text);
std::string ToUtf8(std::u16string_view text);
std::u32string ToUtf32(std::string_view text);
std::string ToUtf8(std::u32string_view text);

std::string ToLower(std::string_view text);
std::string ToUpper(std::string_view text);
bool IsLetter(char32_t character);
bool IsDigit(char32_t character);

std::vector<std::string> Split(std::string_view text, char separator); // keeps empty pieces
std::vector<std::string> Split(std::string_view text, std::string_view separator);
std::string Join(const std::vector<std::string> &pieces, std::string_view separator);
std::string Trim(std::string_view text);
std::string Replace(std::string text, std::string_view what, std::string_view with);
bool StartsWith(std::string_view text, std::string_view start);
bool Contains(std::string_view text, std::string_view piece);

int ToInt(std::string_view text, int otherwise = 0); // `otherwise` for anything that does not read as a whole number
float ToFloat(std::string_view text, float otherwise = 0);
std::optional<int> ReadInt(std::string_view text);
std::optional<float> ReadFloat(std::string_view text);
std::string ToText(int value);
std::string ToText(float value);                    // the shortest form that reads back the same
std::string ToText(double value, int mostDecimals); // without trailing zeros; halves are rounded away from zero

/// Replaces {0}, {1} … in a text that comes from data.
std::string Fill(std::string_view text, const std::vector<std::string> &values);

}
