#pragma once

#include "Foundation/Signal.h"

#include <concepts>
#include <coroutine>
#include <cstdint>
#include <exception>
#include <memory>
#include <type_traits>
#include <utility>

namespace Hostside {

class RoutineOwner;
class RoutineRun;
class RoutineScheduler;

// Something that is over at some moment, so that routines can wait for it: a condition, a future, an animation.
class IWaitable {
public:
    virtual ~IWaitable() = default;

    virtual bool IsOver() const = 0;
    // Promises to call back once when it is over. One that cannot tell answers false, and is asked every frame.
    virtual bool CallWhenOver(const Action &callback) { return false; }
};

enum class WaitKind : uint8_t { NextFrame, Seconds, RealSeconds, FixedStep, EndOfFrame, Waitable, Routine };

// What a routine waits for. It is plain data without a deadline of its own, so any number of routines may share one.
struct Wait {
    WaitKind kind = WaitKind::NextFrame;
    float seconds = 0;
    IWaitable *waitable = nullptr;

    bool operator==(const Wait &) const = default;
};

// In the next frame, after its updates.
constexpr Wait NextFrame() { return {}; }
// In the first frame in which so much game time has passed; 0 seconds cost a frame.
constexpr Wait WaitForSeconds(float seconds) { return {WaitKind::Seconds, seconds}; }
// The same by the time that passes outside the game, whatever the time scale.
constexpr Wait WaitForSecondsRealtime(float seconds) { return {WaitKind::RealSeconds, seconds}; }
constexpr Wait WaitForFixedStep() { return {WaitKind::FixedStep}; }
// After this frame has been drawn.
constexpr Wait WaitForEndOfFrame() { return {WaitKind::EndOfFrame}; }

// A question that is asked every frame until it is answered as wanted.
template <typename F>
class Condition final : public IWaitable {
public:
    Condition(F question, bool wanted) : question(std::move(question)), wanted(wanted) {}
    bool IsOver() const override { return bool(question()) == wanted; }

private:
    F question;
    bool wanted;
};

namespace Detail {
// The compiler frees what a lambda holds twice when the lambda is written into the statement that waits.
template <typename F>
constexpr bool canStandInAwait =
    std::is_lvalue_reference_v<F> || std::is_trivially_copyable_v<std::remove_cvref_t<F>> ||
    std::is_same_v<std::remove_cvref_t<F>, Delegate<bool()>>;
}

// A condition that already holds costs no frame.
template <typename F>
Condition<std::decay_t<F>> WaitUntil(F &&condition) {
    static_assert(Detail::canStandInAwait<F>, "Name the condition in a line before, or capture by reference");
    return {std::forward<F>(condition), true};
}
template <typename F>
Condition<std::decay_t<F>> WaitWhile(F &&condition) {
    static_assert(Detail::canStandInAwait<F>, "Name the condition in a line before, or capture by reference");
    return {std::forward<F>(condition), false};
}

// Code that runs over many frames, written as one function that waits with co_await:
//
//     Routine Popup::Open() {
//         co_await WaitForSeconds(0.5f);
//         co_await FadeIn();
//         co_await WaitUntil([this] { return isLoaded; });
//     }
//
// The call only makes the routine. It runs once a component starts it, or another routine awaits it, and its first step
// runs right there. A routine that awaits another calls it: it goes on in the step that ends the other, gets the error
// that ended it, and when it is stopped, so is the other. One that was started on its own can be awaited too; then
// it just ends the wait, whether it ran to its end or not.
//
// A member function of a Target, or a function whose first argument refers to one, ends with that object, whoever has
// started it. Other arguments are taken by value.
//
// GCC 12 frees temporaries twice that stand in a statement with co_await as one of these: ?:, braces that fill a record
// or list, a lambda that copies more than plain data. Name them in a line before.
//
// The object is a handle: copies mean the same run.
class [[nodiscard]] Routine {
public:
    class promise_type;

    Routine() = default;
    Routine(std::nullptr_t) {}
    Routine(const Routine &other) noexcept;
    Routine(Routine &&other) noexcept : run(std::exchange(other.run, nullptr)) {}
    Routine &operator=(Routine other) noexcept {
        std::swap(run, other.run);
        return *this;
    }
    ~Routine();

    explicit operator bool() const { return run != nullptr; }
    bool operator==(const Routine &) const = default;

    // It ran to its end, failed or was stopped; so has none.
    bool IsOver() const;
    // Ends it where it waits; what it holds is freed. One that stops itself still runs to its next wait. Nothing
    // happens when it is over.
    void Stop() const;

    // Stepping by hand, for code that has an order of its own: runs a routine that was not started to its next wait,
    // whatever it has been waiting for. False once it is over; its error comes to the caller.
    bool Step() const;
    const Wait &Waiting() const;

private:
    friend RoutineOwner;
    friend RoutineRun;
    friend RoutineScheduler;
    explicit Routine(RoutineRun *run) noexcept;

    RoutineRun *run = nullptr;
};

// Starts routines, and ends them with itself.
class RoutineOwner {
public:
    // Runs the first step before it returns. What it returns may be ignored, so it is the argument itself: keep a copy.
    const Routine &StartRoutine(const Routine &routine);
    void StopAllRoutines();

protected:
    RoutineOwner() = default;
    RoutineOwner(const RoutineOwner &) {}
    RoutineOwner &operator=(const RoutineOwner &) { return *this; }
    ~RoutineOwner() { StopAllRoutines(); }

    // A routine that may not start is over at once.
    virtual bool CanStartRoutines() const { return true; }

private:
    friend RoutineRun;

    RoutineRun *newest = nullptr;
};

namespace Detail {
bool BeginWait(RoutineRun &run, const Wait &wait);
void EndWait(RoutineRun &run);

struct Nothing {};
// Something that belongs to a scene object may go without a word before it is over.
class WhileAlive final : public IWaitable {
public:
    WhileAlive(const IWaitable &waitable, const Target &target) : waitable(&waitable, target) {}
    bool IsOver() const override { return !waitable || waitable->IsOver(); }

private:
    Ref<const IWaitable> waitable;
};

// Hands the wait to the run and, over the suspension, holds what is waited for.
template <typename Held>
class Awaiter {
public:
    Awaiter(RoutineRun &run, const Wait &wait, const Held &held) : run(run), wait(wait), held(held) {}

    bool await_ready() {
        if constexpr (std::is_same_v<Held, WhileAlive>)
            wait.waitable = &held;
        return BeginWait(run, wait);
    }
    void await_suspend(std::coroutine_handle<>) const noexcept {}
    void await_resume() const { EndWait(run); }

private:
    RoutineRun &run;
    Wait wait;
    [[no_unique_address]] Held held;
};
}

class Routine::promise_type {
public:
    promise_type() = default;
    // Gets the arguments of the function, the object of a member function first.
    template <typename Self, typename... Arguments>
    explicit promise_type(const Self &self, const Arguments &...) {
        // GCC 12 takes Self for a reference.
        if constexpr (std::is_base_of_v<Target, std::remove_cvref_t<Self>>)
            object = &self;
    }

    Routine get_return_object();
    std::suspend_always initial_suspend() const noexcept { return {}; }
    std::suspend_always final_suspend() const noexcept { return {}; }
    void return_void() const noexcept {}
    void unhandled_exception() const noexcept;

    Detail::Awaiter<Detail::Nothing> await_transform(const Wait &wait) const { return {*run, wait, {}}; }
    Detail::Awaiter<Detail::Nothing> await_transform(std::nullptr_t) const { return {*run, NextFrame(), {}}; }
    Detail::Awaiter<Routine> await_transform(const Routine &routine) const;
    template <std::derived_from<IWaitable> T>
    auto await_transform(const T &waitable) const {
        const Wait wait = WaitFor(const_cast<T *>(&waitable));
        if constexpr (std::is_base_of_v<Target, T>)
            return Detail::Awaiter<Detail::WhileAlive>(*run, wait, {waitable, waitable});
        else
            return Detail::Awaiter<Detail::Nothing>(*run, wait, {});
    }
    // None costs a frame.
    template <std::derived_from<IWaitable> T>
    Detail::Awaiter<std::shared_ptr<T>> await_transform(const std::shared_ptr<T> &waitable) const {
        return {*run, WaitFor(waitable.get()), waitable};
    }

private:
    static Wait WaitFor(IWaitable *waitable) { return waitable ? Wait{WaitKind::Waitable, 0, waitable} : NextFrame(); }

    RoutineRun *run = nullptr;
    const Target *object = nullptr;
};

}

using namespace Hostside;
