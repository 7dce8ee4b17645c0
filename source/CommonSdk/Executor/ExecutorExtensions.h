#pragma once

#include "CommonSdk/Executor/Executor.h"
#include "CommonSdk/Executor/FutureCollector.h"

// Functions that combine futures.
namespace Kelvane::CommonSdk {

inline FuturePtr<> CompletedFuture(IExecutor &executor) {
    const SettableFuturePtr<> future = executor.CreateSettableFuture();
    future->SetValue(true);
    return future;
}
template <typename T>
FuturePtr<T> CompletedFuture(IExecutor &executor, T value) {
    const SettableFuturePtr<T> future = executor.CreateSettableFuture<T>();
    future->SetValue(std::move(value));
    return future;
}

template <typename T = bool>
FuturePtr<T> FailedFuture(IExecutor &executor, std::exception_ptr error) {
    const SettableFuturePtr<T> future = executor.CreateSettableFuture<T>();
    future->SetException(std::move(error));
    return future;
}

// Waits for all futures, even if some fail: see FutureCollector.
template <typename T>
FuturePtr<FutureCollectorValue<T>> AllOf(IExecutor &executor, const std::vector<FuturePtr<T>> &futures) {
    return FutureCollector<T>(executor).Add(futures).Build();
}

// Runs the action as a continuation, whatever the outcome of the future is. Returns a future with the same outcome, or
// a failed one if the action throws.
template <typename T, typename F>
FuturePtr<T> OnComplete(const FuturePtr<T> &future, F action) {
    return future->Added(IFuture<>::Make<T>({.executor = future->plan.executor, .after = IFuture<>::After::Both},
                                            [action = std::move(action)](const FuturePtr<> &source) mutable {
                                                action();
                                                return std::static_pointer_cast<IFuture<T>>(source);
                                            }));
}

// The result of the future, or the fallback if it fails or is null. The fallback is a value, a future, or a function
// that returns one of them.
template <typename T, typename Fallback>
FuturePtr<T> ChainCatch(IExecutor &executor, const FuturePtr<T> &future, Fallback fallback) {
    if constexpr (!std::invocable<Fallback &>)
        return ChainCatch(executor, future, [fallback = std::move(fallback)] { return fallback; });
    else if (future)
        return future->Recover(
            [fallback = std::move(fallback)](const std::exception_ptr &) mutable { return fallback(); });
    else if constexpr (Detail::ResultOf<std::decay_t<std::invoke_result_t<Fallback &>>>::isFuture)
        return fallback();
    else
        return CompletedFuture<T>(executor, fallback());
}

// Combines the results of two futures once both are completed.
template <typename T, typename F>
FuturePtr<T> Fold(const FuturePtr<T> &me, const FuturePtr<T> &other, F combine) {
    return me->Then([other, combine = std::move(combine)](const T &first) {
        return other->Then([first, combine](const T &second) -> T { return combine(first, second); });
    });
}

}
