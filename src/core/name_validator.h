#pragma once

#include <string>

namespace game {

/// Which names and passwords the game accepts.
namespace NameValidator {
bool IsValidPlayerName(const std::string &name);
bool IsValidGameName(const std::string &name);
bool IsValidGamePassword(const std::string &password);
std::string DecodeNameEscapes(const std::string &text);
}

}
