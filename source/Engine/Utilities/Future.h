#pragma once

#include "Engine/Utilities/Observable.h"
#include "Hostside/Frames/Routine.h"

#include <memory>
#include <ranges>

namespace Norvex {

enum class FutureState : int32_t { InProgress, Complete, Cancelled };

// A value that comes later, for the main thread: loaded assets, services that are not ready yet. It knows no errors: a
// producer that fails sets none. Routines wait for one with `co_await future;`. It is held by std::shared_ptr,
// and lives on until all callbacks have run, even if one of them drops its last holder.
template <typename T>
class Future : public Observable, public IWaitable, public std::enable_shared_from_this<Future<T>> {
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
    void SetValue(T newValue) { Complete(std::move(newValue), false); }
    // The same, and they will be called again by the next value.
    void SetValueKeepListeners(T newValue) { Complete(std::move(newValue), true); }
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
            CallNow(callback);
        else
            AddListener([this, callback = std::move(callback)](Observable &) { callback(value); });
    }
    // The same with something that is handed back. These callbacks come after all others.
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
        // One that is a member of something else cannot be held.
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
