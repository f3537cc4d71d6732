/*
 * Holds the list of rude words and finds them in a text. The controller copies the list when it
 * starts and BadWordFilter searches that copy, so before the start it finds nothing.
 */
#include "core/game_controller.h"
#include "core/name_validator.h"

#include "engine/text.h"

namespace game {

const std::vector<std::string> &NameValidator::RudeWords() {
    // Entries must be in lower case, because ContainsWord lowers the text but not the words.
    static const std::vector<std::string> words{"anal", "anus", "arse", "ass", "assfucker", "asshole", "assshole",
        "bastard", "bitch", "black cock", "bloody hell", "boong", "cock", "cockfucker", "cocksuck", "cocksucker",
        "coon", "coonnass", "crap", "cunt", "cyberfuck", "dick", "douche", "dummy", "erect", "erection", "erotic",
        "escort", "fag", "faggot", "fuck", "fuckoff", "fuckass", "fuckhole", "gook", "homoerotic", "hore", "lesbian",
        "lesbians", "mother fucker", "motherfuck", "motherfucker", "negro", "nigger", "orgasim", "orgasm", "penis",
        "penisfucker", "piss", "piss off", "porn", "porno", "pornography", "pussy", "retard", "sadist", "sex", "shit",
        "slut", "son of a bitch", "suck", "tits", "viagra", "whore", "xxx"};
    return words;
}

/// A word counts only when it stands alone: harmless words may contain it.
bool NameValidator::ContainsWord(const std::string &text, const std::vector<std::string> &words) {
    // Full code points are compared, so a letter outside ASCII next to a match is seen as one
    // character.
    const std::u32string lowered = ToUtf32(ToLower(text));
    const auto isWordCharacter = [&](std::size_t at) {
        // A position past the end counts as a word boundary, which lets a match end the text.
        return at < lowered.size() && (IsLetter(lowered[at]) || IsDigit(lowered[at]) || lowered[at] == U'_');
    };
    for (const std::string &entry : words) {
        const std::u32string word = ToUtf32(entry);
        // A rejected match does not end the search: "crap" inside "scrap" is passed over because
        // of the "s" before it, and a later one standing alone is still found.
        for (std::size_t at = lowered.find(word); at != std::u32string::npos; at = lowered.find(word, at + 1))
            if ((at == 0 || !isWordCharacter(at - 1)) && !isWordCharacter(at + word.size())) return true;
    }
    return false;
}

void GameController::FillBadWords() { badWords = NameValidator::RudeWords(); }
bool GameController::BadWordFilter(const std::string &text) const {
    return NameValidator::ContainsWord(text, badWords);
}

}
