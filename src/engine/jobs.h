#pragma once

#include <atomic>
#include <functional>
#include <future>
#include <memory>

namespace engine {

/// Work beside the game's thread. One thread runs the game; what others have ready arrives through a queue at the start
/// of a frame.
class Jobs {
public:
    static void Run(std::function<void()> work, std::function<void()> then = {}); // `then` runs in the game's thread
    /// Calls it for each number below `count`, in this thread and in others that are free, and returns when all is
    /// done.
    static void Share(int count, const std::function<void(int)> &work);
    static void Post(std::function<void()> call); // from any thread: called at the start of the next frame
    static void WaitForWork();                    // until no work is left; `then` still waits for the frame
    static void WaitForAll();                     // for tests and for the end of the program
    static void RunPosted();                      // by the frame

    /// Set while time passes by hand: who asks for a result waits for it, or what happens in that frame would depend on
    /// how busy the machine is.
    static inline bool awaited = false;
    template <class T> static bool IsReady(const std::future<T> &result) {
        if (awaited) result.wait();
        return result.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
    }
};

/// Jobs that somebody waits for without holding up the game.
class Preparation {
public:
    void Run(std::function<void()> work);
    bool Done() const;

private:
    std::shared_ptr<std::atomic<int>> left;
};

}
