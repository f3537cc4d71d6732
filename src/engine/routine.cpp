/*
 * Runs coroutines in stretches, from one wait to the next. Start() runs the first stretch;
 * Advance() resumes those whose wait belongs to the given phase and is due, AdvanceAll() whatever
 * is waiting. The list and the handles share a RoutineState. Its empty coroutine handle marks the
 * end, after which DropEnded() takes it off the list.
 */
#include "engine/routine.h"

#include "engine/clock.h"
#include "engine/component.h"
#include "engine/event.h"

namespace engine {

Wait::Wait(enum Until until, float seconds, std::function<bool()> condition)
    : until(until), seconds(seconds), condition(std::move(condition)) {}

Wait NextFrame() { return Wait(Wait::Until::NextFrame); }
Wait EndOfFrame() { return Wait(Wait::Until::EndOfFrame); }
Wait NextStep() { return Wait(Wait::Until::NextStep); }
Wait Seconds(float seconds) { return Wait(Wait::Until::Time, seconds); }

struct RoutineState {
    std::coroutine_handle<Routine::promise_type> coroutine; // none once it has ended
    Ref<Component> owner;
    bool executing = false, stopped = false;
    int since = 0;  // number of the frame, step or end of frame in which the wait began
    double due = 0; // game time

    ~RoutineState() { End(); }

    // The handle is emptied before destroy(), so a call that comes back here from a destructor of
    // the routine's locals finds nothing left to destroy.
    void End() {
        if (auto ended = std::exchange(coroutine, {})) ended.destroy();
    }

    // Waits for time and conditions are counted in frames too.
    static int Number(Wait::Until phase) {
        if (phase == Wait::Until::NextStep) return Clock::step;
        return phase == Wait::Until::EndOfFrame ? Clock::endOfFrame : Clock::frame;
    }

    /// A stopped routine finishes its current stretch; it is never destroyed while it runs.
    void Resume() {
        executing = true;
        coroutine.resume();
        executing = false;
        Routine::promise_type &promise = coroutine.promise();
        if (promise.error) Report(promise.error);
        if (stopped || coroutine.done()) {
            End();
            return;
        }
        // Taken after the stretch, as the wait begins only now: at game time 10, Seconds(0.5) is
        // due at 10.5.
        since = Number(promise.wait.until);
        due = Clock::now + promise.wait.seconds;
    }

    /// One whose component is gone ends: it would go on with what is no longer there.
    bool Waiting() {
        if (!coroutine || executing) return false;
        const auto &self = coroutine.promise().self;
        // Without a Referable among its parameters a routine has no self and is not ended here.
        if (self && !*self) End();
        return bool(coroutine);
    }

    bool IsDue() {
        const Wait &wait = coroutine.promise().wait;
        // Begun in frame 7, a wait is not due in frame 7, however often the list is advanced.
        if (since == Number(wait.until)) return false;
        if (wait.until == Wait::Until::Time) return Clock::now >= due - 1e-5; // frame lengths don't add up exactly
        if (wait.until != Wait::Until::Condition) return true;
        bool met = false;
        // The condition lives in the promise. If it stops its own routine, this flag puts off the
        // destruction until the call has returned.
        executing = true;
        try {
            met = wait.condition();
        } catch (...) {
            Report(std::current_exception());
            stopped = true;
        }
        executing = false;
        if (stopped) End();
        return met && coroutine;
    }

    void Report(std::exception_ptr error) {
        try {
            std::rethrow_exception(error);
        } catch (...) {
            ReportException(owner.Get());
        }
    }
};

bool RoutineHandle::Running() const { return state && state->coroutine && !state->stopped; }

void RoutineHandle::Stop() {
    if (!state) return;
    std::shared_ptr<RoutineState> kept = state; // the handle may live in the routine itself
    kept->stopped = true;
    // While it executes, only the flag is set; Resume() or IsDue() ends it afterwards.
    if (!kept->executing) kept->End();
}

RoutineList::RoutineList() = default;
RoutineList::~RoutineList() = default;

void RoutineList::Start(RoutineHandle &handle, Routine routine, Component *owner) {
    auto state = std::make_shared<RoutineState>();
    state->coroutine = routine.Release();
    state->owner = owner;
    // Set before the first stretch, so that the routine can already be stopped through its handle.
    // A routine that the handle held before runs on.
    handle.state = state;
    routines.push_back(state);
    state->Resume();
}

void RoutineList::StopAll() {
    for (std::size_t i = 0; i < routines.size(); i++) {
        RoutineHandle handle;
        handle.state = routines[i];
        handle.Stop();
    }
}

void RoutineList::Advance(Wait::Until phase) {
    advancing++;
    // By number: what runs may start others.
    for (std::size_t i = 0; i < routines.size(); i++) {
        // A copy, because a routine started meanwhile may make the vector move its elements.
        std::shared_ptr<RoutineState> state = routines[i];
        if (!state->Waiting()) continue;
        if (state->coroutine.promise().wait.until == phase && state->IsDue()) state->Resume();
    }
    advancing--;
    DropEnded();
}

void RoutineList::AdvanceAll() {
    advancing++;
    // The count is fixed beforehand: routines started during this pass have had their first
    // stretch and are not resumed again.
    for (std::size_t i = 0, count = routines.size(); i < count; i++) {
        std::shared_ptr<RoutineState> state = routines[i];
        if (state->Waiting()) state->Resume();
    }
    advancing--;
    DropEnded();
}

void RoutineList::DropEnded() {
    // Passes can nest, and erasing would shift the numbers by which an outer one walks, so only
    // the outermost clears up.
    if (advancing == 0) std::erase_if(routines, [](const auto &state) { return !state->coroutine; });
}

bool RoutineList::Empty() const {
    // Ended routines may still be listed, so the size alone would not tell.
    return std::none_of(routines.begin(), routines.end(), [](const auto &state) { return bool(state->coroutine); });
}

}
