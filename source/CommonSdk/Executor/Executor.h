#pragma once

#include "CommonSdk/Executor/Future.h"

namespace Kelvane::CommonSdk {

// Runs work later, on a thread that the executor chooses. The client libraries start no threads for their logic, but
// use an executor. An executor is always held by a std::shared_ptr; its futures refer to it weakly.
class IExecutor : public std::enable_shared_from_this<IExecutor> {
public:
    virtual ~IExecutor() = default;

    // Runs the function soon, but never inside this call. Returns a future of the function's result, which is nothing,
    // a value, or another future whose outcome is then taken over.
    template <std::invocable F>
    auto Execute(F function) {
        const auto future = MakeFuture(std::move(function), false);
        Post([future] { future->RunAndHandOn(nullptr); });
        return future;
    }
    // Runs the function after a delay in milliseconds. Cancelling the returned future prevents this, unless the
    // function is one that returns a future.
    template <std::invocable F>
    auto Execute(int64_t delayMs, F function) {
        const auto future = MakeFuture(std::move(function), true);
        const Action stop = PostDelayed(delayMs, [future] { future->RunAndHandOn(nullptr); });
        if constexpr (!Detail::ResultOf<std::decay_t<std::invoke_result_t<F &>>>::isFuture)
            future->Finally(stop);
        return future;
    }

    template <typename T = bool>
    SettableFuturePtr<T> CreateSettableFuture() {
        return std::make_shared<ISettableFuture<T>>(weak_from_this());
    }

protected:
    friend class IFuture<>;

    virtual void Post(Action action) = 0;
    // Returns an action that cancels the posted one.
    virtual Action PostDelayed(int64_t delayMs, Action action) = 0;

private:
    template <typename F>
    auto MakeFuture(F function, bool isSettable) {
        using Answer = std::decay_t<std::invoke_result_t<F &>>;
        return IFuture<>::Make<typename Detail::ResultOf<Answer>::Type>(
            {.executor = weak_from_this(), .isSettable = isSettable},
            [function = std::move(function)](const FuturePtr<> &) mutable { return function(); });
    }
};

}
