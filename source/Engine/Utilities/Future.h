#pragma once

#include "Engine/Utilities/Observable.h"
#include "Hostside/Frames/Routine.h"

#include <memory>
#include <ranges>

namespace Norvex {

enum class FutureState : int32_t { InProgress, Complete, Cancelled };

// A value that comes later, for the main thread: loaded assets, services that are not ready yet. It knows no errors: a
// producer that fails sets none. Routines wait for one with `co_await future;`. It is held by std::shared_ptr.
template <typename T>
class Future : public Observable, public IWaitable {
public:
    using Callback = Delegate<void(const T &value)>;

    FutureState State() const { return state; }
    // Also true once it is cancelled; the value is none then.
    bool HasValue() const { return state != FutureState::InProgress; }
    bool Cancelled() const { return state == FutureState::Cancelled; }

    // An InvalidOperationError while in progress.
    const T &Value() const {
        if (!HasValue())
            throw InvalidOperationError("Value has not yet been assigned");
        return value;
    }
    // Calls those who wait, once. A later value takes the place of the first, except after a cancellation.
    void SetValue(T newValue) {
        Store(std::move(newValue));
        NotifyListeners();
        ClearListeners();
    }
    // The same, and they will be called again by the next value.
    void SetValueKeepListeners(T newValue) {
        Store(std::move(newValue));
        NotifyListeners();
    }
    // Ends the waiting of routines. Callbacks wait on, and get none if a value is set after all.
    void Cancel() {
        if (HasValue())
            return;
        state = FutureState::Cancelled;
        EndWaits();
    }

    // Calls back with the value, now or when it comes.
    void WithValue(Callback callback) {
        if (HasValue())
            callback(value);
        else
            AddListener([this, callback = std::move(callback)](Observable &) { callback(value); });
    }

    bool IsOver() const override { return HasValue(); }
    bool CallWhenOver(const Action &callback) override {
        waits.push_back(callback);
        return true;
    }

private:
    void Store(T &&newValue) {
        if (Cancelled())
            return;
        value = std::move(newValue);
        state = FutureState::Complete;
        EndWaits();
    }
    void EndWaits() {
        for (const Action &wait : std::exchange(waits, {}))
            wait();
    }

    T value{};
    FutureState state = FutureState::InProgress;
    std::vector<Action> waits;
};

// Runs the action once each of these futures has called back.
template <std::ranges::input_range Futures>
void WhenAllComplete(const Futures &futures, const Action &action) {
    const auto outstanding = std::make_shared<size_t>(std::ranges::size(futures));
    if (*outstanding == 0)
        action();
    for (const auto &future : futures)
        future->WithValue([outstanding, action](const auto &) {
            if (--*outstanding == 0)
                action();
        });
}

}
