#pragma once

#include "Foundation/Signal.h"
#include "Hostside/Frames/Routine.h"

#include <any>
#include <atomic>
#include <concepts>
#include <condition_variable>
#include <memory>
#include <mutex>
#include <optional>
#include <thread>
#include <type_traits>
#include <utility>
#include <vector>

namespace Kelvane::CommonSdk {

class IExecutor;
template <typename T = void>
class IFuture;
template <typename T = void>
using FuturePtr = std::shared_ptr<IFuture<T>>;

// What a cancelled future fails with.
class FutureCancelledException : public Error {
public:
    FutureCancelledException() : Error("The future was cancelled") {}
};

namespace Detail {

// What a continuation's future holds, by what its function answers: a future stands for its own result.
template <typename Answer>
struct ResultOf {
    using Type = Answer;
    static constexpr bool isFuture = false;
};
template <typename Future>
    requires std::derived_from<Future, IFuture<>>
struct ResultOf<std::shared_ptr<Future>> {
    using Type = typename Future::Result;
    static constexpr bool isFuture = true;
};

// Guards a few instructions at a time, and takes only a byte.
class ByteLock {
public:
    void lock() {
        while (isTaken.test_and_set(std::memory_order_acquire))
            std::this_thread::yield();
    }
    void unlock() { isTaken.clear(std::memory_order_release); }

private:
    std::atomic_flag isTaken;
};

}

// A result that comes later, seen without its type. A future is done once, with a value or with an exception, and then
// runs what was registered on it: error handlers, continuations, final actions, each in the order in which they came.
// What is registered on a done future runs at once. Safe to use from any thread.
//
// A pending future keeps its continuations, never the other way round; once done it keeps nothing but its outcome.
//
// A routine waits for one with `co_await future;`, and may then Get() what came of it.
template <>
class IFuture<void> : public IWaitable, public std::enable_shared_from_this<IFuture<>> {
public:
    using Result = void;
    using ErrorHandler = Delegate<void(const std::exception_ptr &error)>;

    ~IFuture() override;

    // Blocks the thread until this is done, for so many milliseconds at most (-1: without limit; then a TimeoutError),
    // and throws the exception of a failed future.
    void Get(int timeout = -1) const;

    bool IsDone() const { return state.load(std::memory_order_acquire) != State::Pending; }
    // None while pending and after a success.
    std::exception_ptr Exception() const;
    // Fails a pending future with a FutureCancelledException. What already runs goes on, but its outcome is ignored.
    void Cancel();

    // Goes on with the function once this has succeeded. The result is a future of what the function answers: nothing,
    // a value, or a further future, which is then followed. A failure skips the function and is passed on. The function
    // runs in the thread that completes this, or at once when that has happened; with `async` on the executor.
    template <std::invocable F>
    auto Then(F function, bool async = false) {
        return Continue([function = std::move(function)](const FuturePtr<> &) mutable { return function(); }, async);
    }

    // Looks on: the handler learns of a failure, and the returned future still fails with it, or with what the handler
    // threw. To go on with something else, see Recover.
    FuturePtr<> Catch(ErrorHandler handler);

    // Runs the action when this is done, whatever came of it, or at once when it already is.
    void Finally(Action action);

    bool IsOver() const override { return IsDone(); }
    // In the calling thread, or on the executor when another thread completes this.
    bool CallWhenOver(const Action &callback) override;

protected:
    // The outcomes of the source that a future's work is for. Any other is taken over as it is.
    enum class After : uint8_t { Success, Failure, Both };

    // How a future comes to its outcome.
    struct Plan {
        std::weak_ptr<IExecutor> executor;
        After after = After::Success;
        // Started on the executor instead of in the thread that completes the source.
        bool isAsync = false;
        // Completed from outside, by a timer or by a future that it follows: it releases its waiters before it calls
        // its handlers instead of after them.
        bool isSettable = false;
        // The work is done even if the future was cancelled before.
        bool ignoresCancel = false;
        // There is work, and nobody has begun it.
        bool hasWork = false;
    };

public:
    explicit IFuture(Plan plan) : plan(std::move(plan)) {}

protected:
    template <typename>
    friend class IFuture;
    friend class IExecutor;
    template <typename T, typename F>
    friend FuturePtr<T> OnComplete(const FuturePtr<T> &future, F action);

    enum class State : uint8_t { Pending, Succeeded, Failed };

    bool HasSucceeded() const { return state.load(std::memory_order_acquire) == State::Succeeded; }

    // A future of T whose work is to call the function with the done source.
    template <typename T, typename F>
    static FuturePtr<T> Make(Plan plan, F function);
    template <typename F>
    auto Continue(F function, bool async) {
        using Answer = std::decay_t<std::invoke_result_t<F &, const FuturePtr<> &>>;
        return Added(Make<typename Detail::ResultOf<Answer>::Type>({.executor = plan.executor, .isAsync = async},
                                                                   std::move(function)));
    }
    template <typename T>
    FuturePtr<T> Added(FuturePtr<T> continuation) {
        Add(continuation);
        return continuation;
    }
    void Add(const FuturePtr<> &continuation);
    void Observe(const ErrorHandler &handler, const FuturePtr<> &passedOn);

    using Lock = std::unique_lock<Detail::ByteLock>;
    // The lock on a future that is still pending, else none.
    Lock LockPending();
    // Ends the lock and hands the outcome on.
    void Complete(Lock lock, std::exception_ptr error);

private:
    struct Handlers {
        std::vector<ErrorHandler> catchers;
        std::vector<Action> finalActions;
    };

    virtual void CopyValue(const IFuture<> &other) {}
    // Gives this its value, or answers with another future whose outcome it takes over.
    virtual FuturePtr<> DoWork(const FuturePtr<> &source) { return source; }
    virtual void DropWork() {}

    Handlers &MakeHandlers();
    void Append(FuturePtr<> continuation);
    FuturePtr<> TakeNext();

    // These answer whether the future is done by that, so that its outcome must now be handed on.
    bool Start(const FuturePtr<> &source);
    bool Run(const FuturePtr<> &source);
    bool Follow(const FuturePtr<> &other);
    bool Settle(Lock lock, std::exception_ptr error);

    void RunAndHandOn(const FuturePtr<> &source);
    void HandOn();
    void CallCatchers();
    void Finish();
    void Release();
    void ReplaceException(std::exception_ptr error);

    // Chains may be long, so a future is small: most have one continuation and nothing else.
    Plan plan;
    mutable Detail::ByteLock mutex;
    std::atomic<State> state = State::Pending;
    bool isReleased = false;
    // Made by the first thread that has to wait.
    mutable std::unique_ptr<std::condition_variable_any> latch;
    std::thread::id completingThread;
    std::exception_ptr exception;

    // What waits for this belongs to the completing thread as soon as the future is done.
    std::unique_ptr<Handlers> handlers;
    FuturePtr<> firstNext;
    IFuture<> *lastNext = nullptr;
    // The continuation behind this one in the list of the future that both wait for.
    FuturePtr<> sibling;
};

// A result of type T that comes later.
template <typename T>
class IFuture : public IFuture<> {
public:
    using Result = T;
    using IFuture<>::IFuture;

    T Get(int timeout = -1) const {
        IFuture<>::Get(timeout);
        return *result;
    }
    // The empty value while pending and after a failure.
    T Value() const { return HasSucceeded() ? *result : T(); }

    // As above; the function may take the value.
    template <typename F>
        requires std::invocable<F &, const T &> || std::invocable<F &>
    auto Then(F function, bool async = false) {
        return Continue(
            [function = std::move(function)](const FuturePtr<> &source) mutable {
                if constexpr (std::invocable<F &, const T &>)
                    return function(*static_cast<const IFuture &>(*source).result);
                else
                    return function();
            },
            async);
    }

    // As above; the value is passed on too.
    FuturePtr<T> Catch(ErrorHandler handler) {
        auto passedOn = std::make_shared<IFuture>(Plan{.executor = plan.executor});
        Observe(handler, passedOn);
        return passedOn;
    }

    // Replaces a failure by what the function makes of the exception: a value, or a future that is then followed. This
    // future itself stays failed.
    template <std::invocable<const std::exception_ptr &> F>
    FuturePtr<T> Recover(F function) {
        return Added(
            Make<T>({.executor = plan.executor, .after = After::Failure, .isSettable = true, .ignoresCancel = true},
                    [function = std::move(function)](const FuturePtr<> &source) mutable {
                        return function(source->Exception());
                    }));
    }

protected:
    std::optional<T> result;

private:
    friend class IFuture<>;

    void CopyValue(const IFuture<> &other) override { result = static_cast<const IFuture &>(other).result; }
};

namespace Detail {

// A future with work of its own: to call the function with the done source.
template <typename T, typename F>
class WorkingFuture final : public IFuture<T> {
public:
    WorkingFuture(typename IFuture<T>::Plan plan, F function)
        : IFuture<T>(std::move(plan)), function(std::move(function)) {}

private:
    FuturePtr<> DoWork(const FuturePtr<> &source) override {
        F work = *std::exchange(function, std::nullopt);
        if constexpr (ResultOf<std::decay_t<decltype(work(source))>>::isFuture) {
            const FuturePtr<T> followed = work(source);
            Require(followed, "future");
            return followed;
        } else if constexpr (std::is_void_v<T>) {
            work(source);
        } else {
            this->result.emplace(work(source));
        }
        return nullptr;
    }
    void DropWork() override { function.reset(); }

    std::optional<F> function;
};

}

template <typename T = bool>
class ISettableFuture;

// A settable future seen without its type, for whoever keeps several kinds of them.
template <>
class ISettableFuture<void> {
public:
    virtual ~ISettableFuture() = default;

    virtual bool HasValue() const = 0;
    virtual void SetException(std::exception_ptr error) = 0;

    // A free place for whoever completes the future, such as the request that it waits for. It is not guarded.
    const std::any &Data() const { return data; }
    void SetData(std::any newData) { data = std::move(newData); }

private:
    std::any data;
};

// A future that is completed from outside; its first outcome counts, and later ones are ignored. Where there is no
// value to wait for, it is one of a flag.
template <typename T>
class ISettableFuture : public IFuture<T>, public ISettableFuture<void> {
public:
    explicit ISettableFuture(std::weak_ptr<IExecutor> executor)
        : IFuture<T>({.executor = std::move(executor), .isSettable = true}) {}

    void SetValue(T value) {
        if (std::unique_lock lock = this->LockPending()) {
            this->result.emplace(std::move(value));
            this->Complete(std::move(lock), nullptr);
        }
    }
    bool HasValue() const override { return this->HasSucceeded(); }
    void SetException(std::exception_ptr error) override {
        if (!error)
            throw ArgumentMissingError("error");
        if (std::unique_lock lock = this->LockPending())
            this->Complete(std::move(lock), std::move(error));
    }
};
template <typename T = bool>
using SettableFuturePtr = std::shared_ptr<ISettableFuture<T>>;

template <typename T, typename F>
FuturePtr<T> IFuture<>::Make(Plan plan, F function) {
    using Answer = std::decay_t<std::invoke_result_t<F &, const FuturePtr<> &>>;
    plan.hasWork = true;
    if (Detail::ResultOf<Answer>::isFuture)
        plan.isSettable = plan.ignoresCancel = true;
    return std::make_shared<Detail::WorkingFuture<T, F>>(std::move(plan), std::move(function));
}

}
