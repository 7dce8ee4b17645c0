#pragma once

#include "Engine/Utilities/Observable.h"
#include "Hostside/Frames/Routine.h"

#include <memory>
#include <ranges>

namespace Norvex {

enum class FutureState : int32_t { InProgress, Complete, Cancelled };

// A value that will be available later, such as a loaded asset or a service; null if loading has failed. For the main
// thread only. Coroutines wait with `co_await future;`. Held by std::shared_ptr; stays alive until all callbacks have
// run, even if one of them releases the last reference.
template <typename T>
class Future : public Observable, public IWaitable, public std::enable_shared_from_this<Future<T>> {
public:
    using Callback = Delegate<void(const T &value)>;

    FutureState State() const { return state; }
    // True if the value is set, and also after a cancellation, which leaves the value empty.
    bool HasValue() const { return state != FutureState::InProgress; }
    bool Cancelled() const { return state == FutureState::Cancelled; }

    // Throws an InvalidOperationError while in progress.
    const T &Value() const {
        if (!HasValue())
            throw InvalidOperationError("Value has not yet been assigned");
        return value;
    }
    // Sets the value and calls all callbacks, once each. May be called again to replace the value, except after a
    // cancellation.
    void SetValue(T newValue) { Complete(std::move(newValue), false); }
    // Like SetValue, but the callbacks are kept and called again for the next value.
    void SetValueKeepListeners(T newValue) { Complete(std::move(newValue), true); }
    // Gives up on the value: it stays empty, even after a later SetValue. Waiting coroutines continue at once, but
    // waiting callbacks are only called by that SetValue.
    void Cancel() {
        if (HasValue())
            return;
        state = FutureState::Cancelled;
        EndWaits();
    }

    // Calls back with the value, now or as soon as it is set.
    void WithValue(Callback callback) {
        if (HasValue())
            CallNow(callback);
        else
            AddListener([this, callback = std::move(callback)](Observable &) { callback(value); });
    }
    // Like WithValue, but also passes the context to the callback. These callbacks run after all others.
    template <typename Context>
    void WithContextAndValue(Context context,
                             std::type_identity_t<Delegate<void(const T &value, const Context &context)>> callback) {
        auto call = [context = std::move(context), callback = std::move(callback)](const T &result) {
            callback(result, context);
        };
        if (HasValue())
            CallNow(std::move(call));
        else
            AddListener({}, [this, call = std::move(call)](Observable &, const Foundation::Value &) { call(value); });
    }

    bool IsOver() const override { return HasValue(); }
    bool CallWhenOver(const Action &callback) override {
        waits.push_back(callback);
        return true;
    }

private:
    void Complete(T &&newValue, bool keepsListeners) {
        const auto holder = this->weak_from_this().lock();
        // A callback may destroy this future, if it is a member of another object and no shared_ptr keeps it alive.
        const LifeMark life(*this);
        if (!Cancelled()) {
            value = std::move(newValue);
            state = FutureState::Complete;
            EndWaits();
        }
        if (life.IsAlive())
            NotifyListeners();
        if (life.IsAlive() && !keepsListeners)
            ClearListeners();
    }
    void CallNow(const Callback &callback) {
        const auto holder = this->weak_from_this().lock();
        callback(value);
    }
    void EndWaits() {
        for (const Action &wait : std::exchange(waits, {}))
            wait();
    }

    T value{};
    FutureState state = FutureState::InProgress;
    std::vector<Action> waits;
};

// Calls the action once all futures have a value.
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
