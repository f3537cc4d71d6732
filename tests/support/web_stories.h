#pragma once

#include "engine/text.h"
#include "multiplayer/message_examples.h"

#include <string>
#include <utility>
#include <vector>

/// Requests to the web service with the answers that may come, and how the game stands after each:
/// multiplayer/web_examples.txt, which explains itself.
struct WebStory {
    struct Answer {
        bool none = false; // the connection breaks off
        std::string text;
        std::vector<std::pair<std::string, std::string>> then; // what, and its value
    };
    int line = 0;
    std::string script, fields; // percent-encoded
    std::vector<Answer> answers;
};

/// All requests to one script whose answers the game has to show something for.
inline std::vector<WebStory> WebStoriesOf(const std::string &script) {
    using namespace engine;
    const auto plain = [](const std::string &text) { // `name:value` is the value, `name` its name
        const std::vector<std::string> pieces = Split(text, '`');
        std::string joined;
        for (std::size_t i = 0; i < pieces.size(); ++i) {
            const std::size_t colon = i % 2 ? pieces[i].find(':') : std::string::npos;
            joined +=
                pieces[i] == "newline" && i % 2 ? "\n" : pieces[i].substr(colon == std::string::npos ? 0 : colon + 1);
        }
        return joined;
    };
    std::vector<WebStory> stories;
    bool ours = false;
    int number = 0;
    for (const std::string &line : game::ReadLines("web_examples.txt")) {
        ++number;
        const std::string rest = line.size() > 2 ? line.substr(2) : "";
        if (line.starts_with("> ")) {
            const std::string request = rest.substr(rest.find(' ') + 1);
            const std::size_t end = request.find_first_of("? ");
            ours = request.substr(0, end) == script;
            if (ours) stories.push_back({number, script, end == std::string::npos ? "" : request.substr(end + 1), {}});
        } else if (!ours || line.empty()) {
            continue;
        } else if (line[0] == '<' || line[0] == '~' || line[0] == 'x') {
            stories.back().answers.push_back({line[0] == 'x', plain(rest), {}});
        } else if (line[0] == '=') {
            const std::size_t blank = rest.find(' ');
            stories.back().answers.back().then.emplace_back(rest.substr(0, blank),
                blank == std::string::npos ? "" : Replace(plain(rest.substr(blank + 1)), "\\n", "\n"));
        }
    }
    return stories;
}
