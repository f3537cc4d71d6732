#pragma once

#include "engine/web.h"

#include <string>
#include <vector>

namespace game {

using engine::Fields;
using engine::WebAnswer;

/// The one way to the game's web service. Its address is a setting; without one the game is played offline.
class WebService {
public:
    static bool Available();
    // An empty answer when there is no service. Values are encoded.
    static WebAnswer Get(const std::string &script, const Fields &query);
    static WebAnswer Post(const std::string &script, const Fields &form);
};

/// What a script has to say. Success comes with data or without; a refusal with a message for the player.
class ServiceAnswer {
public:
    enum class Kind { Success, Refusal, Failure };

    explicit ServiceAnswer(const WebAnswer &answer);
    explicit ServiceAnswer(const std::string &text);

    Kind kind = Kind::Failure;
    std::string data;                // of a success: what follows the mark
    std::string message;             // of a refusal, safe to show
    std::vector<std::string> fields; // of a success: the whole text split at ","; the data begin at 1

    explicit operator bool() const { return kind == Kind::Success; }
    int Int(std::size_t field) const; // 0 when missing or no number
    std::string Text(std::size_t field) const;
};

}
