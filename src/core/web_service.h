#pragma once

#include "engine/routine.h"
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

/// Over when the answer is there; without a service at once.
engine::Wait Answered(WebAnswer answer);

/// What a script has to say. Scripts answer in several forms: whoever asks names the one that he expects, and whatever
/// does not fit is a failure.
class ServiceAnswer {
public:
    enum class Form {
        Fields, // 1337,field,field …
        Json,   // 1337{…}; a refusal is 1338 and its text
        Done,   // 1337 and nothing else. Here and in the next two a refusal is 0,text
        Value,  // 1337,value
        Result, // 1,field,field … or 1,text
        Lists   // {a,b,…}{a,b,…} …
    };
    enum class Kind { Success, Refusal, Failure };

    ServiceAnswer(const WebAnswer &answer, Form form);
    ServiceAnswer(const std::string &text, Form form);

    Kind kind = Kind::Failure;
    std::string data;    // what follows the mark and its comma
    std::string message; // of a refusal, safe to show
    std::vector<std::string>
        fields; // of a success: the whole text split at ",", so the data begin at 1. Of lists: each

    explicit operator bool() const { return kind == Kind::Success; }
    int Int(std::size_t field) const; // 0 when missing or no number
    std::string Text(std::size_t field) const;

private:
    void Succeed(const std::string &text, std::size_t mark);
    void Refuse(const std::string &text, std::size_t mark);
};

}
