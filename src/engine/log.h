#pragma once

#include "engine/event.h"

#include <fmt/core.h>
#include <string>
#include <string_view>

namespace engine {

enum class LogLevel { Info, Warning, Error, Exception };

struct LogLine {
    LogLevel level = LogLevel::Info;
    std::string text;
    std::string source; // component or place it came from, may be empty
};

/// The game's log. Never write keys, passwords or whole request addresses.
class Log {
public:
    static void Write(LogLevel level, std::string_view text, std::string_view source = {});

    template <class... Args> static void Info(fmt::format_string<Args...> text, Args &&...args) {
        Write(LogLevel::Info, fmt::format(text, std::forward<Args>(args)...));
    }
    template <class... Args> static void Warning(fmt::format_string<Args...> text, Args &&...args) {
        Write(LogLevel::Warning, fmt::format(text, std::forward<Args>(args)...));
    }
    template <class... Args> static void Error(fmt::format_string<Args...> text, Args &&...args) {
        Write(LogLevel::Error, fmt::format(text, std::forward<Args>(args)...));
    }

    static Event<const LogLine &> &Written(); // told in the game's thread
    static int Count(LogLevel level);         // lines of that level since the start
};

}
