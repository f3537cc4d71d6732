/*
 * Runs work on up to four detached threads and hands follow-up calls back to the thread that calls
 * RunPosted. A job waits in a queue until Work takes it and calls it without the lock; its
 * follow-up then joins a list that RunPosted sorts by number. One mutex guards queue, list and
 * counts, and one condition variable wakes both idle threads and those who wait for the end of the
 * work. Share and Preparation count their own progress in atomics, so each can wait for its own
 * part alone.
 */
#include "engine/jobs.h"

#include "engine/event.h"

#include <condition_variable>
#include <mutex>
#include <thread>

namespace engine {

namespace {

struct Job {
    std::uint64_t number;
    std::function<void()> work, then;
};

struct Result { // for the game's thread
    std::uint64_t number;
    std::function<void()> call;
};

struct Workers {
    std::mutex lock;
    std::condition_variable changed;
    std::deque<Job> jobs;
    std::vector<Result> posted;
    std::uint64_t numbers = 0;
    int busy = 0, threads = 0;

    // Zero, which stands for an unknown number of cores, still gives one thread. Four cores give
    // 3, sixteen give 4.
    static int Most() { return std::clamp(static_cast<int>(std::thread::hardware_concurrency()) - 1, 1, 4); }

    /// One more thread, if the others have enough to do. Called with the lock held.
    void Hire() {
        if (threads < Most() && busy + static_cast<int>(jobs.size()) > threads) {
            threads++;
            std::thread([this] { Work(); }).detach();
        }
        // Wakes all, since idle threads and WaitForWork sleep on the same condition: a single
        // wake-up could reach one that has no use for it.
        changed.notify_all();
    }

    void Work() {
        std::unique_lock held(lock);
        while (true) {
            changed.wait(held, [&] { return !jobs.empty(); });
            Job job = std::move(jobs.front());
            jobs.pop_front();
            // Counted before the lock is released, or WaitForWork could see an empty queue and
            // nobody busy while this job is still in hand.
            busy++;
            held.unlock();
            try {
                job.work();
            } catch (...) {
                ReportException(nullptr);
            }
            job.work = {}; // whatever it holds goes before "then" runs
            held.lock();
            // Posted under the same lock that lowers "busy", so WaitForAll cannot miss a follow-up
            // between the two.
            if (job.then) posted.push_back({job.number, std::move(job.then)});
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
    workers.jobs.push_back({++workers.numbers, std::move(work), std::move(then)});
    workers.Hire();
}

void Jobs::Share(int count, const std::function<void(int)> &work) {
    struct Shared {
        const std::function<void(int)> &work; // alive as long as there is a number left
        const int count;
        std::atomic<int> next = 0, done = 0;
        void Help() {
            // Each thread draws one number too many and stops there: with a count of 3, two
            // threads draw 0 to 2 and then 3 and 4.
            for (int i; (i = next++) < count;) {
                try {
                    work(i);
                } catch (...) {
                    ReportException(nullptr);
                }
                if (++done == count) done.notify_all();
            }
        }
    };
    // Shared, because a helper may leave the queue after Share has returned. It then finds no
    // number left, but still reads the counters.
    const auto shared = std::make_shared<Shared>(work, count);
    {
        Workers &workers = All();
        std::lock_guard held(workers.lock);
        // One less than the count, as the calling thread helps, too: 3 numbers ask for 2 helpers
        // at most.
        for (int helper = 0; helper < std::min(Workers::Most(), count - 1); helper++)
            workers.jobs.push_front({0, [shared] { shared->Help(); }, nullptr}); // before all others: somebody waits
        workers.Hire();
    }
    shared->Help();
    for (int done; (done = shared->done) < count;)
        shared->done.wait(done);
}

void Preparation::Run(std::function<void()> work) {
    if (!left) left = std::make_shared<std::atomic<int>>(0);
    ++*left;
    // The job holds the counter itself, so the Preparation may go before its work has ended. Ends
    // counts down even if the work throws.
    Jobs::Run([left = left, work = std::move(work)] {
        struct Ends {
            std::atomic<int> &left;
            ~Ends() {
                if (--left == 0) left.notify_all();
            }
        } ends{*left};
        work();
    });
}

bool Preparation::Done() const {
    if (!left) return true;
    if (Jobs::awaited)
        for (int now; (now = *left) > 0;)
            left->wait(now);
    return *left == 0;
}

void Jobs::Post(std::function<void()> call) {
    Workers &workers = All();
    std::lock_guard held(workers.lock);
    workers.posted.push_back({++workers.numbers, std::move(call)});
}

void Jobs::RunPosted() {
    Workers &workers = All();
    std::vector<Result> posted;
    {
        // Held for the swap only: a call may post again, which then waits for the next RunPosted.
        std::lock_guard held(workers.lock);
        posted.swap(workers.posted);
    }
    // In the order in which the work was given, whichever thread was faster.
    std::sort(posted.begin(), posted.end(), [](const Result &a, const Result &b) { return a.number < b.number; });
    for (Result &result : posted) {
        try {
            result.call();
        } catch (...) {
            ReportException(nullptr);
        }
    }
}

// Not to be called from within a job, which counts as busy itself and would wait for its own end.
void Jobs::WaitForWork() {
    Workers &workers = All();
    std::unique_lock held(workers.lock);
    workers.changed.wait(held, [&] { return workers.jobs.empty() && workers.busy == 0; });
}

void Jobs::WaitForAll() {
    Workers &workers = All();
    // Again and again, since a follow-up may give new work or post another call.
    while (true) {
        {
            std::unique_lock held(workers.lock);
            workers.changed.wait(held, [&] { return workers.jobs.empty() && workers.busy == 0; });
            if (workers.posted.empty()) return;
        }
        RunPosted();
    }
}

}
