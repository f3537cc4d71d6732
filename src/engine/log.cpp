/*
 * Sends log lines to standard error and counts them by level, both under one lock, so Write may be
 * called from several threads. Listeners are told afterwards and only in the game's thread: lines
 * from other threads go there through Jobs::Post. ReportException turns the exception being
 * handled into such a line.
 */
#include "engine/log.h"

#include "engine/jobs.h"

#include <mutex>
#include <thread>

#include <climits>
#include <poll.h>
#include <unistd.h>

namespace engine {

// Set while statics are initialised, so the thread that does this counts as the game's.
static const std::thread::id gameThread = std::this_thread::get_id();
static std::mutex writing;
static std::array<int, 4> counts;

Event<const LogLine &> &Log::Written() {
    // Never freed, so it outlives other statics at exit.
    static auto &written = *new Event<const LogLine &>;
    return written;
}

int Log::Count(LogLevel level) {
    std::lock_guard lock(writing);
    return counts.at(static_cast<std::size_t>(level));
}

/// Whoever reads the log may have gone, or may have stopped reading: then lines are lost, and the game goes on.
static void Print(std::string_view line) {
    constexpr int Patience = 1000; // milliseconds, once
    static bool stuck = false;
    for (pollfd log{STDERR_FILENO, POLLOUT, 0}; !line.empty();) {
        stuck = poll(&log, 1, stuck ? 0 : Patience) == 0;
        // A pipe that polls as writable takes PIPE_BUF bytes without blocking; a larger write
        // could still hang.
        const ssize_t written =
            stuck ? 0 : write(STDERR_FILENO, line.data(), std::min<std::size_t>(line.size(), PIPE_BUF));
        if (written <= 0) return;
        line.remove_prefix(static_cast<std::size_t>(written));
    }
}

void Log::Write(LogLevel level, std::string_view text, std::string_view source) {
    static constexpr std::array names{"", "warning: ", "error: ", "exception: "};
    LogLine line{level, std::string(text), std::string(source)};
    {
        // Released before listeners are told, so a listener may call Count or Write.
        std::lock_guard lock(writing);
        counts.at(static_cast<std::size_t>(level))++;
        Print(fmt::format(
            "{}{}{}{}\n", names.at(static_cast<std::size_t>(level)), source, source.empty() ? "" : ": ", text));
    }
    if (std::this_thread::get_id() != gameThread) {
        Jobs::Post([line = std::move(line)] { Written()(line); });
        return;
    }
    static bool telling = false; // a listener that fails must not be told of it
    if (std::exchange(telling, true)) return;
    Written()(line);
    telling = false;
}

// Call it only within a catch block: the bare throw needs a current exception, or the program
// terminates.
void ReportException(Referable *source) {
    std::string name = source ? source->Describe() : "";
    try {
        throw;
    } catch (const std::exception &error) {
        Log::Write(LogLevel::Exception, error.what(), name);
    } catch (...) {
        Log::Write(LogLevel::Exception, "unknown", name);
    }
}

}
