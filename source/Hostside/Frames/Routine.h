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
    // Arranges that the callback is called once this is over, and returns true. Returns false if that isn't possible:
    // then IsOver is called in every frame.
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

// Waits until the next frame, after its updates.
constexpr Wait NextFrame() { return {}; }
// Waits until the first frame in which so much game time has passed; 0 seconds cost a frame.
constexpr Wait WaitForSeconds(float seconds) { return {WaitKind::Seconds, seconds}; }
// Like WaitForSeconds, but by the time that passes outside the game, whatever the time scale.
constexpr Wait WaitForSecondsRealtime(float seconds) { return {WaitKind::RealSeconds, seconds}; }
constexpr Wait WaitForFixedStep() { return {WaitKind::FixedStep}; }
// Waits until this frame has been drawn.
constexpr Wait WaitForEndOfFrame() { return {WaitKind::EndOfFrame}; }

// A function that is called every frame until it returns the wanted answer.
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
// Whether a condition of this type may be written directly in a statement with co_await. There, GCC 12 frees twice what
// a lambda has copied, unless that is plain data.
template <typename F>
constexpr bool canStandInAwait =
    std::is_lvalue_reference_v<F> || std::is_trivially_copyable_v<std::remove_cvref_t<F>> ||
    std::is_same_v<std::remove_cvref_t<F>, Delegate<bool()>>;
}

// Waits until the condition returns true. If it does so at once, this costs no frame.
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
// Calling such a function only creates the routine. It begins when a component starts it or another routine awaits it,
// and its first step runs at once.
//
// Awaiting a new routine works like a call: the caller gets its errors, and goes on in the same step in which it ends.
// Stopping the caller stops it, too. Awaiting one that was already started only waits until that has ended, failed or
// been stopped.
//
// If the routine is a member function of a Target, or its first argument refers to a Target, it ends with that object,
// whoever has started it. Take other arguments by value.
//
// GCC 12 frees some temporaries in a statement with co_await twice: those in ?:, in braces that fill a record or list,
// and lambdas that copy more than plain data. Give them a name in a line before.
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

    // Whether the routine has run to its end, has failed or was stopped. An empty handle counts as over.
    bool IsOver() const;
    // Ends the routine where it waits, and frees what it holds. A routine that stops itself still runs to its next
    // wait. Nothing happens if it is over.
    void Stop() const;

    // Runs the routine up to its next wait, even if the current one isn't over. For code that steps a routine itself
    // instead of starting it. Returns false once the routine is over. Throws the error that ends it, if any.
    bool Step() const;
    const Wait &Waiting() const;

private:
    friend RoutineOwner;
    friend RoutineRun;
    friend RoutineScheduler;
    explicit Routine(RoutineRun *run) noexcept;

    RoutineRun *run = nullptr;
};

// Starts routines, and stops them when it is destroyed.
class RoutineOwner {
public:
    // Runs the routine's first step before it returns. The result is only a reference to the argument: copy it to keep
    // the routine.
    const Routine &StartRoutine(const Routine &routine);
    void StopAllRoutines();

protected:
    RoutineOwner() = default;
    RoutineOwner(const RoutineOwner &) {}
    RoutineOwner &operator=(const RoutineOwner &) { return *this; }
    ~RoutineOwner() { StopAllRoutines(); }

    // Whether routines can start. Otherwise a new routine is over at once.
    virtual bool CanStartRoutines() const { return true; }

private:
    friend RoutineRun;

    RoutineRun *newest = nullptr;
};

namespace Detail {
bool BeginWait(RoutineRun &run, const Wait &wait);
void EndWait(RoutineRun &run);

struct Nothing {};
// Waits for something that belongs to a scene object. If the object is destroyed first, the wait is over.
class WhileAlive final : public IWaitable {
public:
    WhileAlive(const IWaitable &waitable, const Target &target) : waitable(&waitable, target) {}
    bool IsOver() const override { return !waitable || waitable->IsOver(); }

private:
    Ref<const IWaitable> waitable;
};

// Begins the routine's wait, and keeps the awaited object alive until the wait is over.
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
        // GCC 12 makes Self a reference type, so the reference is removed.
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
    // Awaiting a null pointer costs a frame.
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
