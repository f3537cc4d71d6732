/*
 * Takes an answer apart into keys and values once, in the constructor, and lets callers read them
 * as text, number or list. A missing key reads as empty text.
 */
#include "core/key_value_answer.h"

#include "engine/text.h"

namespace game {

// The text "(a=1)(b=x=y)" gives a as "1" and b as "x=y", since the first equal sign divides.
// Pieces without one are skipped, and the first of two equal keys wins.
KeyValueAnswer::KeyValueAnswer(const std::string &text) {
    for (const std::string &opened : engine::Split(text, '('))
        for (const std::string &piece : engine::Split(opened, ')'))
            if (const std::size_t equals = piece.find('='); equals != std::string::npos)
                values.emplace(piece.substr(0, equals), piece.substr(equals + 1));
}

std::string KeyValueAnswer::Text(const std::string &key) const {
    const auto found = values.find(key);
    return found == values.end() ? std::string() : found->second;
}

int KeyValueAnswer::Int(const std::string &key) const { return engine::ToInt(Text(key)); }

std::vector<std::string> KeyValueAnswer::List(const std::string &key) const {
    const std::string text = Text(key);
    return text.empty() ? std::vector<std::string>() : engine::Split(text, ',');
}

std::string NameAtLogin(const std::string &field) {
    // These fields keep their name at login; others get a prefix, so "money" is looked up as
    // "sg_money".
    const bool asItIs = field.starts_with("r_") || field.starts_with("c_") || field == "progress" ||
                        field.starts_with("robbersCharacter") || field.starts_with("copsCharacter");
    return asItIs ? field : "sg_" + field;
}

}
