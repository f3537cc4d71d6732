#pragma once

#include <map>
#include <string>
#include <vector>

namespace game {

/// An answer of the account service: groups "(key=value)" one after the other. Fewer than two groups count as no
/// answer.
class KeyValueAnswer {
public:
    explicit KeyValueAnswer(const std::string &text);

    explicit operator bool() const { return values.size() >= 2; }
    bool Has(const std::string &key) const { return values.contains(key); }
    std::string Text(const std::string &key) const;
    int Int(const std::string &key) const; // 0 when missing or unreadable
    std::vector<std::string> List(const std::string &key) const;

private:
    std::map<std::string, std::string> values;
};

/// How the answer to a login calls a field of the saved game.
std::string NameAtLogin(const std::string &field);

}
