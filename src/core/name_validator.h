#pragma once

#include <string>
#include <vector>

namespace game {

/// Which names and passwords the game accepts.
namespace NameValidator {
bool IsValidPlayerName(const std::string &name);
bool IsValidGameName(const std::string &name);
bool IsValidGamePassword(const std::string &password);
/// What is wrong with a game's name or password, for the player; empty: nothing.
std::string GameSettingsError(const std::string &name, bool havePassword, const std::string &password);
std::string EncodeNameEscapes(const std::string &text); // brackets and equal signs, which mark fields of web answers
std::string DecodeNameEscapes(const std::string &text);

const std::vector<std::string> &RudeWords();
bool ContainsWord(const std::string &text, const std::vector<std::string> &words);
inline bool IsRude(const std::string &text) { return ContainsWord(text, RudeWords()); }

enum class ClanText : int { Name, Tag, Motto, Description, RankName };
std::string ClanTextError(const std::string &text, ClanText kind); // for the player; empty when it passes
}

}
