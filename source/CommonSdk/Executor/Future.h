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
    // Gives the future its value, or answers with another future whose outcome it takes over.
    using Work = Delegate<FuturePtr<>(IFuture<> &self, const FuturePtr<> &source)>;
    // The outcomes of the source that the work is for. Any other is taken over as it is.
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
        Work work = nullptr;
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

    // The lock on a future that is still pending, else none.
    std::unique_lock<std::mutex> LockPending();
    // Ends the lock and hands the outcome on.
    void Complete(std::unique_lock<std::mutex> lock, std::exception_ptr error);

private:
    struct Waiting {
        std::vector<ErrorHandler> catchers;
        std::vector<FuturePtr<>> nextFutures;
        std::vector<Action> finalActions;
    };

    virtual void CopyValue(const IFuture<> &other) {}

    // These answer whether the future is done by that, so that its outcome must now be handed on.
    bool Start(const FuturePtr<> &source);
    bool Run(const FuturePtr<> &source);
    bool Follow(const FuturePtr<> &other);
    bool Settle(std::unique_lock<std::mutex> lock, std::exception_ptr error);

    void RunAndHandOn(const FuturePtr<> &source);
    void HandOn();
    void CallCatchers();
    void Finish();
    void Release();
    void ReplaceException(std::exception_ptr error);

    mutable std::mutex mutex;
    std::atomic<State> state = State::Pending;
    bool isReleased = false;
    // Made by the first thread that has to wait.
    mutable std::unique_ptr<std::condition_variable> latch;
    std::thread::id completingThread;
    std::exception_ptr exception;
    // Belongs to the completing thread as soon as the future is done.
    Waiting waiting;
    Plan plan;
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

// A future that is completed from outside; its first outcome counts, and later ones are ignored. Where there is no
// value to wait for, it is one of a flag.
template <typename T = bool>
class ISettableFuture : public IFuture<T> {
public:
    explicit ISettableFuture(std::weak_ptr<IExecutor> executor)
        : IFuture<T>({.executor = std::move(executor), .isSettable = true}) {}

    void SetValue(T value) {
        if (std::unique_lock lock = this->LockPending()) {
            this->result.emplace(std::move(value));
            this->Complete(std::move(lock), nullptr);
        }
    }
    void SetException(std::exception_ptr error) {
        if (!error)
            throw ArgumentMissingError("error");
        if (std::unique_lock lock = this->LockPending())
            this->Complete(std::move(lock), std::move(error));
    }

    // A free place for whoever completes the future, such as the request that it waits for. It is not guarded.
    const std::any &Data() const { return data; }
    void SetData(std::any newData) { data = std::move(newData); }

private:
    std::any data;
};
template <typename T = bool>
using SettableFuturePtr = std::shared_ptr<ISettableFuture<T>>;

template <typename T, typename F>
FuturePtr<T> IFuture<>::Make(Plan plan, F function) {
    using Answer = std::decay_t<std::invoke_result_t<F &, const FuturePtr<> &>>;
    constexpr bool answersFuture = Detail::ResultOf<Answer>::isFuture;
    if (answersFuture)
        plan.isSettable = plan.ignoresCancel = true;
    plan.work = [function = std::move(function)](IFuture<> &self, const FuturePtr<> &source) mutable -> FuturePtr<> {
        if constexpr (answersFuture) {
            FuturePtr<T> followed = function(source);
            Require(followed, "future");
            return followed;
        } else if constexpr (std::is_void_v<T>) {
            function(source);
        } else {
            static_cast<IFuture<T> &>(self).result.emplace(function(source));
        }
        return nullptr;
    };
    return std::make_shared<IFuture<T>>(std::move(plan));
}

}
