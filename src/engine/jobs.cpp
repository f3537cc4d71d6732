#include "engine/jobs.h"

#include "engine/event.h"

#include <condition_variable>
#include <mutex>
#include <thread>

namespace engine {

namespace {

struct Workers {
    std::mutex lock;
    std::condition_variable changed;
    std::deque<std::pair<std::function<void()>, std::function<void()>>> work;
    std::vector<std::function<void()>> posted; // for the game's thread
    int busy = 0, threads = 0;

    void Work() {
        std::unique_lock held(lock);
        while (true) {
            changed.wait(held, [&] { return !work.empty(); });
            auto [call, then] = std::move(work.front());
            work.pop_front();
            busy++;
            held.unlock();
            try {
                call();
            } catch (...) {
                ReportException(nullptr);
            }
            call = {}; // whatever it holds goes before "then" runs
            held.lock();
            if (then) posted.push_back(std::move(then));
            busy--;
            changed.notify_all();
        }
    }
};

/// Never destroyed: the threads sleep in it until the program has ended.
Workers &All() {
    static Workers &workers = *new Workers;
    return workers;
}

}

void Jobs::Run(std::function<void()> work, std::function<void()> then) {
    Workers &workers = All();
    std::lock_guard held(workers.lock);
    workers.work.emplace_back(std::move(work), std::move(then));
    int most = std::clamp(static_cast<int>(std::thread::hardware_concurrency()) - 1, 1, 4);
    if (workers.threads < most && workers.busy + static_cast<int>(workers.work.size()) > workers.threads) {
        workers.threads++;
        std::thread([&workers] { workers.Work(); }).detach();
    }
    workers.changed.notify_all();
}

void Jobs::Post(std::function<void()> call) {
    Workers &workers = All();
    std::lock_guard held(workers.lock);
    workers.posted.push_back(std::move(call));
}

void Jobs::RunPosted() {
    Workers &workers = All();
    std::vector<std::function<void()>> posted;
    {
        std::lock_guard held(workers.lock);
        posted.swap(workers.posted);
    }
    for (auto &call : posted) {
        try {
            call();
        } catch (...) {
            ReportException(nullptr);
        }
    }
}

void Jobs::WaitForWork() {
    Workers &workers = All();
    std::unique_lock held(workers.lock);
    workers.changed.wait(held, [&] { return workers.work.empty() && workers.busy == 0; });
}

void Jobs::WaitForAll() {
    Workers &workers = All();
    while (true) {
        {
            std::unique_lock held(workers.lock);
            workers.changed.wait(held, [&] { return workers.work.empty() && workers.busy == 0; });
            if (workers.posted.empty()) return;
        }
        RunPosted();
    }
}

}
