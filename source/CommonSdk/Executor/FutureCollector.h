#pragma once

#include "CommonSdk/Executor/Executor.h"

namespace Kelvane::CommonSdk {

// The outcomes of many futures, in the order in which they were completed.
template <typename T = void>
struct FutureCollectorValue {
    std::vector<T> completed;
    std::vector<std::exception_ptr> exceptions;

    size_t Count() const { return completed.size() + exceptions.size(); }
};
template <>
struct FutureCollectorValue<void> {
    int completed = 0;
    std::vector<std::exception_ptr> exceptions;

    size_t Count() const { return completed + exceptions.size(); }
};

// Thrown if some futures have failed. The exception holds the results of those that have succeeded.
template <typename T = void>
class FutureCollectorException : public Error {
public:
    explicit FutureCollectorException(FutureCollectorValue<T> value)
        : Error("One or more futures threw exceptions"), value(std::move(value)) {}

    const FutureCollectorValue<T> &Value() const { return value; }

private:
    FutureCollectorValue<T> value;
};

// Waits for many futures. The built future is completed when all of them are, and fails with a FutureCollectorException
// if any of them has failed.
template <typename T = void>
class FutureCollector {
public:
    explicit FutureCollector(IExecutor &executor) : state(std::make_shared<State>()) {
        state->futuresFuture = executor.CreateSettableFuture<FutureCollectorValue<T>>();
    }

    FutureCollector &Add(const FuturePtr<T> &future) {
        {
            std::lock_guard lock(state->mutex);
            if (state->built)
                throw ArgumentError("Cannot call Add() after Build().");
            ++state->total;
        }
        const auto recordError = [state = state](const std::exception_ptr &error) {
            state->Change([&] { state->value.exceptions.push_back(error); });
        };
        if constexpr (std::is_void_v<T>)
            future->Then([state = state] { state->Change([&] { ++state->value.completed; }); })->Catch(recordError);
        else
            future
                ->Then([state = state](const T &value) {
                    state->Change([&] { state->value.completed.push_back(value); });
                })
                ->Catch(recordError);
        future->Finally([state = state] { state->Change([&] { ++state->ended; }); });
        return *this;
    }
    FutureCollector &Add(const std::vector<FuturePtr<T>> &futures) {
        for (const FuturePtr<T> &future : futures)
            Add(future);
        return *this;
    }

    FuturePtr<FutureCollectorValue<T>> Build() {
        state->Change([&] { state->built = true; });
        return state->futuresFuture;
    }

private:
    // Shared with the added futures, which may outlive the collector.
    struct State {
        std::mutex mutex;
        FutureCollectorValue<T> value;
        SettableFuturePtr<FutureCollectorValue<T>> futuresFuture;
        bool built = false;
        size_t total = 0;
        // The number of futures whose handlers and continuations have all run. A future may be counted here before its
        // outcome is recorded, if another thread completes it while it is being added.
        size_t ended = 0;

        template <typename F>
        void Change(F change) {
            {
                std::lock_guard lock(mutex);
                change();
                if (!built || ended < total || value.Count() < total)
                    return;
            }
            if (value.exceptions.empty())
                futuresFuture->SetValue(value);
            else
                futuresFuture->SetException(std::make_exception_ptr(FutureCollectorException<T>(value)));
        }
    };

    std::shared_ptr<State> state;
};

}
