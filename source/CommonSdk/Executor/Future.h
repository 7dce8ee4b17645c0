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

class FutureCancelledException : public Error {
public:
    FutureCancelledException() : Error("The future was cancelled") {}
};

namespace Detail {

// The result type of a continuation whose function returns an Answer. If Answer is a future, this is the type of that
// future's result.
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

// A lock for a few instructions at a time, which takes only a byte.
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

// The part of a future that doesn't depend on the type of its result. A future is completed once, with a value or with
// an exception, and then runs what was registered on it: error handlers, continuations, final actions, each in the
// order in which they came. What is registered on a completed future runs at once. Safe to use from any thread.
//
// A pending future holds its continuations, never the other way round; a completed one holds nothing but its outcome.
//
// A routine waits for a future with `co_await future;`, and then calls Get() for the outcome.
template <>
class IFuture<void> : public IWaitable, public std::enable_shared_from_this<IFuture<>> {
public:
    using Result = void;
    using ErrorHandler = Delegate<void(const std::exception_ptr &error)>;

    ~IFuture() override;

    // Blocks the thread until the future is completed, and throws the exception of a failed one. The limit is in
    // milliseconds, -1 for none; after that it throws a TimeoutError.
    void Get(int timeout = -1) const;

    bool IsDone() const { return state.load(std::memory_order_acquire) != State::Pending; }
    // Null while the future is pending, and after a success.
    std::exception_ptr Exception() const;
    // Fails a pending future with a FutureCancelledException. Work that is already running continues, but its outcome
    // is ignored.
    void Cancel();

    // Calls the function once this future has succeeded. The returned future gets the function's result or, if that is
    // a future itself, its outcome. A failure skips the function and is passed on. The function runs in the thread that
    // completes this future, or at once if it is completed already; with `async`, on the executor.
    template <std::invocable F>
    auto Then(F function, bool async = false) {
        return Continue([function = std::move(function)](const FuturePtr<> &) mutable { return function(); }, async);
    }

    // The handler only observes a failure: the returned future still fails with it, or with what the handler has
    // thrown. To go on with something else, see Recover.
    FuturePtr<> Catch(ErrorHandler handler);

    // Runs the action when this future is completed, whatever its outcome is, or at once if it is completed already.
    void Finally(Action action);

    bool IsOver() const override { return IsDone(); }
    // Calls the callback once the future is completed: on the executor if another thread completes it, otherwise in the
    // calling thread.
    bool CallWhenOver(const Action &callback) override;

protected:
    // The outcome that the source (the future before this one) must have for this future to do its work. Any other
    // outcome is taken over as it is.
    enum class After : uint8_t { Success, Failure, Both };

    // How a future gets its outcome.
    struct Plan {
        std::weak_ptr<IExecutor> executor;
        After after = After::Success;
        // Whether the work starts on the executor, instead of in the thread that completes the source.
        bool isAsync = false;
        // Whether the future is completed from outside, by a timer or by a future that it follows. Such a future
        // releases waiting threads before it calls its handlers; others do so afterwards.
        bool isSettable = false;
        // Whether the work runs even if the future has been cancelled.
        bool ignoresCancel = false;
        // Whether the future has work that has not begun yet.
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

    // Makes a future that gets its outcome from the function. The function is called with the future that the new one
    // continues, or with null if there is none.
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
    // Locks the future if it is still pending; otherwise returns an empty lock.
    Lock LockPending();
    // Completes the future and passes its outcome on. Does nothing if the lock is empty.
    void Complete(Lock lock, std::exception_ptr error);

private:
    struct Handlers {
        std::vector<ErrorHandler> catchers;
        std::vector<Action> finalActions;
    };

    virtual void CopyValue(const IFuture<> &other) {}
    // Sets this future's value, or returns another future whose outcome it takes over.
    virtual FuturePtr<> DoWork(const FuturePtr<> &source) { return source; }
    virtual void DropWork() {}

    Handlers &MakeHandlers();
    void Append(FuturePtr<> continuation);
    FuturePtr<> TakeNext();

    // The steps to the future's outcome. Each returns true if it has completed the future. Then the caller must pass
    // the outcome on to handlers and continuations.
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

    // These members take little memory, since chains may be long. Most futures have one continuation and no handlers.
    Plan plan;
    mutable Detail::ByteLock mutex;
    std::atomic<State> state = State::Pending;
    bool isReleased = false;
    // Made by the first thread that has to wait.
    mutable std::unique_ptr<std::condition_variable_any> latch;
    std::thread::id completingThread;
    std::exception_ptr exception;

    // Once the future is completed, only the completing thread uses these members.
    std::unique_ptr<Handlers> handlers;
    FuturePtr<> firstNext;
    IFuture<> *lastNext = nullptr;
    // The next future that waits for the same future as this one.
    FuturePtr<> sibling;
};

template <typename T>
class IFuture : public IFuture<> {
public:
    using Result = T;
    using IFuture<>::IFuture;

    T Get(int timeout = -1) const {
        IFuture<>::Get(timeout);
        return *result;
    }
    // Unlike Get, neither waits nor throws.
    T Value() const { return HasSucceeded() ? *result : T(); }

    // Like IFuture<>::Then, but the function may take the value.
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

    // Like IFuture<>::Catch, but the value is passed on, too.
    FuturePtr<T> Catch(ErrorHandler handler) {
        auto passedOn = std::make_shared<IFuture>(Plan{.executor = plan.executor});
        Observe(handler, passedOn);
        return passedOn;
    }

    // Replaces a failure by what the function makes of the exception: a value, or a future whose outcome is then taken
    // over. This future itself stays failed.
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

// A future that calls a function with the completed source, and takes the function's result as its own.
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

// The part of a settable future that doesn't depend on the type of its value, for code that keeps settable futures of
// several types.
template <>
class ISettableFuture<void> {
public:
    virtual ~ISettableFuture() = default;

    virtual bool HasValue() const = 0;
    virtual void SetException(std::exception_ptr error) = 0;

    // Any data of the code that completes the future, such as the request that will bring the value. No lock protects
    // it.
    const std::any &Data() const { return data; }
    void SetData(std::any newData) { data = std::move(newData); }

private:
    std::any data;
};

// A future that is completed from outside. Only its first outcome counts. If there is no value to wait for, T is bool:
// ISettableFuture<void> is the common base class.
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
