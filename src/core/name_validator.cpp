/*
 * Checks names, passwords and clan texts and escapes the characters that would break up web
 * answers. Small helpers test length, characters and neighbours, and the public checks combine
 * them with their own limits. Functions that return a message check the length first, so that the
 * player is told the most specific reason; an empty message means that the text passes.
 */
#include "core/name_validator.h"

#include "engine/text.h"

#include <algorithm>
#include <array>
#include <string_view>

namespace game::NameValidator {

namespace {

// Covers ASCII alone, so ConsistsOf refuses accented letters byte by byte.
bool IsLetter(char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); }
bool IsDigit(char c) { return c >= '0' && c <= '9'; }

int CountLetters(const std::string &text) {
    return static_cast<int>(std::count_if(text.begin(), text.end(), IsLetter));
}
int CountChar(const std::string &text, char character) {
    return static_cast<int>(std::count(text.begin(), text.end(), character));
}
bool ContainsChar(std::string_view set, char character) { return set.find(character) != std::string_view::npos; }

// The two neighbours need not be equal: with the set "_." both "__" and "_." are found.
bool HasAdjacentPair(const std::string &text, std::string_view set) {
    return std::adjacent_find(text.begin(), text.end(),
               [set](char a, char b) { return ContainsChar(set, a) && ContainsChar(set, b); }) != text.end();
}

// The length counts bytes, which equals characters for every text that passes the character test.
bool ConsistsOf(const std::string &text, std::size_t shortest, std::size_t longest, std::string_view marks) {
    return text.size() >= shortest && text.size() <= longest && std::all_of(text.begin(), text.end(), [marks](char c) {
        return IsLetter(c) || IsDigit(c) || ContainsChar(marks, c);
    });
}

// The limit holds for each mark by itself: with a count of 2, two dots and two underscores pass
// together.
bool AtMost(const std::string &text, std::string_view each, int count) {
    return std::all_of(each.begin(), each.end(), [&](char mark) { return CountChar(text, mark) <= count; });
}

/// Letters make up at least half, and nobody hides behind rows of marks.
bool ReadsAsName(const std::string &text, std::string_view neverNeighbours) {
    // "ab12" passes with two letters against two digits, while "a12" fails with one against two.
    // The bracket sets refuse rows such as "))" or "[(", but "](" is allowed, so one bracketed
    // part may follow another.
    const int letters = CountLetters(text);
    return letters >= 1 && letters >= static_cast<int>(text.size()) - letters &&
           !HasAdjacentPair(text, neverNeighbours) && !HasAdjacentPair(text, "])") && !HasAdjacentPair(text, "[(") &&
           !HasAdjacentPair(text, " ");
}

}

bool IsValidPlayerName(const std::string &name) {
    return ConsistsOf(name, 3, 24, "_.[]() ") && AtMost(name, " _.[]()", 2) && ReadsAsName(name, "_.");
}

bool IsValidGameName(const std::string &name) {
    return ConsistsOf(name, 3, 32, "_.[]&-() ") && AtMost(name, "_.&", 1) && AtMost(name, "-[]()", 2) &&
           ReadsAsName(name, "_.&-");
}

// Empty stands for a game without a password. The empty set of marks leaves letters and digits.
bool IsValidGamePassword(const std::string &password) { return password.empty() || ConsistsOf(password, 3, 10, ""); }

std::string GameSettingsError(const std::string &name, bool havePassword, const std::string &password) {
    const auto isBetween = [](const std::string &text, int shortest, int longest) {
        // Counted in UTF-16 units and not in bytes, so a name with accented letters gets the
        // message about its characters and not a wrong one about its length.
        const int length = engine::Utf16Length(text);
        return length >= shortest && length <= longest;
    };
    if (!isBetween(name, 3, 32)) return "ERROR: Enter a name between 3 and 32 characters!";
    if (!IsValidGameName(name) || IsRude(name))
        return "ERROR: Invalid game name! Please try something else!";
    // Without the option, whatever stands in the password field is ignored. With it, an empty
    // password fails the length check below.
    if (!havePassword) return "";
    if (!isBetween(password, 3, 10)) return "ERROR: Invalid password length!";
    return IsValidGamePassword(password) ? "" : "ERROR: Invalid password! Please try something else!";
}

std::string EncodeNameEscapes(const std::string &text) {
    // "a(b)=c" becomes "a%1b%2%3c". None of the codes contains a character that a later
    // replacement looks for, so the order does not matter.
    return engine::Replace(engine::Replace(engine::Replace(text, "(", "%1"), ")", "%2"), "=", "%3");
}

std::string DecodeNameEscapes(const std::string &text) {
    std::string decoded;
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (text[i] != '%') {
            decoded += text[i];
            continue;
        }
        const char code = i + 1 < text.size() ? text[i + 1] : '\0';
        // A percent sign without a valid code is dropped and the character after it is kept:
        // "50%x" becomes "50x".
        if (code < '1' || code > '3') continue;
        // The code picks its character by distance from '1': '3' gives index 2, the equal sign.
        decoded += "()="[code - '1'];
        ++i;
    }
    return decoded;
}

std::string ClanTextError(const std::string &text, ClanText kind) {
    struct Rule {
        int shortest, longest;
        const char *length;            // what is said when it is wrong
        const char *symbols = nullptr; // none: any
        int most = 0;
        const char *where = "", *tooMany = "";
    };
    // The order must follow ClanText, whose value is the index. A rule without symbols checks
    // nothing but length and rude words.
    static constexpr std::array rules{
        Rule{3, 40, "The clan name must be between 3 and 40 characters long!", " .-_&()$:!", 6, "clan name",
            "The clan name has too many symbols!"},
        Rule{2, 6, "The clan tag must be between 2 and 6 characters long!", ".-_&:!", 2, "clan tag",
            "The clan tag has too many symbols!"},
        Rule{0, 100, "The clan motto must contain up to 100 characters!"},
        Rule{0, 1000, "The clan description must contain up to 1000 characters!"},
        Rule{3, 30, "Clan rank names must be between 3 and 30 characters long!", " .-&$:!", 2, "rank name",
            "The rank name has too many symbols!"},
    };
    const auto index = static_cast<std::size_t>(kind);
    if (index >= rules.size()) return "";
    const Rule &rule = rules[index];
    const int length = engine::Utf16Length(text);
    if (length < rule.shortest || length > rule.longest) return rule.length;
    if (rule.symbols) {
        const std::u32string characters = engine::ToUtf32(text);
        int symbols = 0;
        // Taken by reference because the address tells below whether this is the first character.
        for (const char32_t &character : characters) {
            // Characters outside ASCII become '\0' and are refused below with the character shown
            // in the message.
            const char plain = character < 128 ? static_cast<char>(character) : '\0';
            // In a tag, "$" counts like a letter and does not use up the allowance for symbols.
            if (IsLetter(plain) || IsDigit(plain) || (kind == ClanText::Tag && plain == '$')) continue;
            if (kind == ClanText::Name && plain == ' ' && &character == characters.data())
                return "The clan name can't begin with ' ' character!";
            if (plain == '\0' || !ContainsChar(rule.symbols, plain))
                return "Character '" + engine::ToUtf8(std::u32string_view(&character, 1)) +
                       "' is not accepted in the " + rule.where + "!";
            symbols++;
        }
        // Spaces count as symbols in names. A text of symbols alone is refused even within the
        // limit: the tag ".-" has the two that are allowed, but nothing else.
        if (symbols > rule.most || symbols == static_cast<int>(characters.size())) return rule.tooMany;
    }
    return IsRude(text) ? "Inappropriate words!" : "";
}

}
