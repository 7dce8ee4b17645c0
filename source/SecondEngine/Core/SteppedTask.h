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
// The task goes on one tick after the time is over, so a wait of 0 seconds costs two ticks.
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
// It does one step in a tick. It may await another task, which begins in the next tick and gives back one tick after
// its end. A member function of a Target ends with that object; other arguments are taken by value. Its memory is used
// again, so it allocates nothing once warm.
//
// GCC 12 frees temporaries twice that stand in a statement with co_await as one of these: ?:, braces that fill a record
// or list, a lambda that copies more than plain data. Name them in a line before.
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
    // Does one step at this time. False once the task is over; throws the task's errors.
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
    // The time of the current step.
    Fix64 elapsedTime;
    SteppedTask awaited;
    std::exception_ptr error;
};

}
