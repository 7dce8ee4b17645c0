#pragma once

#include "Foundation/Target.h"
#include "SecondEngine/Core/Fix64.h"

#include <coroutine>
#include <exception>
#include <utility>

namespace PuzzleGame {

class Scheduler;

// What a task waits for: simulated seconds, or just the next tick.
struct TaskWait {
    Fix64 seconds;
    bool isNextTick = false;
};
constexpr TaskWait NextTick() { return {.isNextTick = true}; }
// Waits for simulated seconds, and then for one more tick. The time is first checked in the next tick, so a wait of 0
// seconds takes two ticks.
constexpr TaskWait WaitFor(Fix64 seconds) { return {.seconds = seconds}; }

// Work on a board that takes several ticks, written as one function that waits with co_await:
//
//     SteppedTask SwapMechanic::RunSwap(Block::Pair pair) {
//         onSwapApply.Invoke(viewDuration, pair);
//         co_await WaitFor(viewDuration);
//         ...
//     }
//     Simulator().Scheduler().StartImmediate(RunSwap(pair));
//
// It does one step in a tick. It may await another task, which begins in the next tick; one tick after that task has
// ended, this one goes on. A member function of a Target ends with that object. Pass parameters by value.
//
// GCC 12 frees some temporaries in a statement with co_await twice: those in ?:, in braces that fill a record or list,
// and lambdas that copy more than plain data. Store them in variables before the statement.
class [[nodiscard]] SteppedTask {
public:
    class promise_type;
    using Frame = std::coroutine_handle<promise_type>;

    SteppedTask() = default;
    explicit SteppedTask(Frame frame) : frame(frame) {}
    SteppedTask(SteppedTask &&other) noexcept : frame(std::exchange(other.frame, {})) {}
    SteppedTask &operator=(SteppedTask &&other) noexcept {
        std::swap(frame, other.frame);
        return *this;
    }
    ~SteppedTask() {
        if (frame)
            frame.destroy();
    }

    explicit operator bool() const { return bool(frame); }
    // Does one step; `elapsedTime` is the board's total time. False once the task is over; throws the task's errors.
    bool Step(Fix64 elapsedTime);

private:
    Frame frame;
};

class SteppedTask::promise_type {
public:
    promise_type() = default;
    // Gets the arguments of the coroutine; for a member function, its object comes first.
    template <typename Self, typename... Arguments>
    explicit promise_type(const Self &self, const Arguments &...) {
        // GCC 12 makes Self a reference type, so the reference is removed first.
        if constexpr (std::is_base_of_v<Target, std::remove_cvref_t<Self>>) {
            owner = LifeMark(self);
            hasOwner = true;
        }
    }

    static void *operator new(size_t size);
    static void operator delete(void *memory, size_t size);

    SteppedTask get_return_object() { return SteppedTask(Frame::from_promise(*this)); }
    std::suspend_always initial_suspend() const noexcept { return {}; }
    std::suspend_always final_suspend() const noexcept { return {}; }
    void return_void() const noexcept {}
    void unhandled_exception() noexcept { error = std::current_exception(); }

    std::suspend_always await_transform(const TaskWait &wait) {
        if (!wait.isNextTick) {
            endTime = elapsedTime + wait.seconds;
            isWaiting = true;
        }
        return {};
    }
    std::suspend_always await_transform(SteppedTask &&task) {
        awaited = std::move(task);
        return {};
    }

private:
    friend SteppedTask;

    LifeMark owner;
    bool hasOwner = false;
    bool isWaiting = false;
    Fix64 endTime;
    // The simulated time at which the current step runs.
    Fix64 elapsedTime;
    SteppedTask awaited;
    std::exception_ptr error;
};

}
