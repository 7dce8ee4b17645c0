#pragma once

#include "Foundation/Signal.h"

namespace Norvex {

// A callback that is called once at most, and is then forgotten. Copies start without one.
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
    // Also calls what was there before, first.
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
    // What the callback sets here waits for the next time.
    void Invoke(Args... args) {
        const Callback callback = std::exchange(action, {});
        if (callback)
            callback(args...);
    }

private:
    Callback action;
};

}
