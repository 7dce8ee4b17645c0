#pragma once

#include "Foundation/Signal.h"

namespace Norvex {

// A callback that is called at most once, and then removed. A copy starts without a callback.
template <typename... Args>
class OneShotAction {
public:
    using Callback = Delegate<void(Args...)>;

    OneShotAction() = default;
    explicit OneShotAction(Callback callback) : action(std::move(callback)) {}
    OneShotAction(const OneShotAction &) {}
    OneShotAction &operator=(const OneShotAction &) {
        action = {};
        return *this;
    }

    void Set(Callback callback) { action = std::move(callback); }
    // Adds a callback, which is called after those that were set before.
    void Append(Callback callback) {
        if (!action)
            return Set(std::move(callback));
        action = [first = std::move(action), second = std::move(callback)](Args... args) {
            first(args...);
            second(args...);
        };
    }
    void Clear() { action = {}; }
    bool HasAction() const { return static_cast<bool>(action); }
    // A callback that is set during this call waits for the next Invoke.
    void Invoke(Args... args) {
        const Callback callback = std::exchange(action, {});
        if (callback)
            callback(args...);
    }

private:
    Callback action;
};

}
