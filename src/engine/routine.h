#pragma once

#include "engine/ref.h"

#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <optional>
#include <type_traits>
#include <vector>

namespace engine {

class Component;
struct RoutineState;

/// What a routine waits for. Waits give nothing back: read the result from the object waited for.
class Wait {
public:
    enum class Until { NextFrame, EndOfFrame, NextStep, Time, Condition };

    explicit Wait(Until until, float seconds = 0, std::function<bool()> condition = {});

    Until until;
    float seconds;
    std::function<bool()> condition;
};

Wait NextFrame();            // never the frame in which the wait began
Wait EndOfFrame();           // after animation and drawing
Wait NextStep();             // the next physics step
Wait Seconds(float seconds); // of game time

/// Tested once a frame, first in the next frame. Capture `this`, references to the routine's locals, numbers and `Ref`s
/// only.
template <class Condition> Wait Until(Condition condition) {
    static_assert(std::is_trivially_copyable_v<Condition>, "capture by reference, or only numbers, pointers and Refs");
    return Wait(Wait::Until::Condition, 0, condition);
}

/// A function that can wait: a member of a component that returns `Routine` and uses `co_await`.
/// Parameters are taken by value, nothing is captured, and objects are kept in `Ref`s across a wait.
class [[nodiscard]] Routine {
public:
    struct promise_type {
        template <class... Parameters> explicit promise_type(Parameters &&...parameters) {
            // g++ 12 hands the types over as references to references, so both are taken off.
            static_assert((!std::is_const_v<std::remove_reference_t<std::remove_reference_t<Parameters>>> && ...),
                "a routine takes its parameters by value");
            static_assert((!HasCaptures<std::remove_reference_t<std::remove_reference_t<Parameters>>>() && ...),
                "a lambda routine captures nothing");
            (Remember(parameters), ...);
        }

        Routine get_return_object() { return Routine(std::coroutine_handle<promise_type>::from_promise(*this)); }
        std::suspend_always initial_suspend() noexcept { return {}; }
        std::suspend_always final_suspend() noexcept { return {}; }
        void return_void() {}
        void unhandled_exception() { error = std::current_exception(); }

        struct Suspend {
            bool await_ready() const noexcept { return false; }
            void await_suspend(std::coroutine_handle<>) const noexcept {}
            void await_resume() const noexcept {
            } // returns nothing: a condition on an awaited value is miscompiled by g++ 12
        };
        Suspend await_transform(Wait next) {
            wait = std::move(next);
            return {};
        }

        Wait wait = Wait(Wait::Until::NextFrame);
        std::exception_ptr error;
        std::optional<Ref<Referable>> self; // whose function it is; it may run on another component

    private:
        /// The first parameter of a member function is its object.
        template <class T> void Remember(T &parameter) {
            if constexpr (std::is_base_of_v<Referable, std::remove_cvref_t<T>>)
                if (!self) self = static_cast<Referable *>(&parameter);
        }
        template <class T> static constexpr bool HasCaptures() {
            if constexpr (requires { &T::operator(); })
                return !std::is_empty_v<T>;
            else
                return false;
        }
    };

    Routine(Routine &&other) noexcept : coroutine(std::exchange(other.coroutine, {})) {}
    Routine &operator=(Routine &&) = delete;
    ~Routine() {
        if (coroutine) coroutine.destroy();
    }

    std::coroutine_handle<promise_type> Release() { return std::exchange(coroutine, {}); }

private:
    explicit Routine(std::coroutine_handle<promise_type> coroutine) : coroutine(coroutine) {}

    std::coroutine_handle<promise_type> coroutine;
};

/// Tells whether a started routine still runs. A finished one reads as not running; stopping it twice is harmless.
class RoutineHandle {
public:
    bool Running() const;
    void Stop(); // from inside: the routine finishes its current stretch
    explicit operator bool() const { return Running(); }

private:
    friend class RoutineList;
    std::shared_ptr<RoutineState> state;
};

/// Routines that are stepped by hand, in the order in which they were started. Every component's own ones are stepped
/// by the game loop.
class RoutineList {
public:
    RoutineList();
    ~RoutineList();

    /// Runs the routine at once, up to its first wait.
    void Start(RoutineHandle &handle, Routine routine, Component *owner = nullptr);
    void StopAll();
    /// Goes on with each that waits for this and is due. A routine that is executing is not advanced again.
    void Advance(Wait::Until phase);
    /// Goes on with each, whatever it waits for: time does not pass.
    void AdvanceAll();
    bool Empty() const;

private:
    void DropEnded();

    std::vector<std::shared_ptr<RoutineState>> routines;
    int advancing = 0;
};

}
