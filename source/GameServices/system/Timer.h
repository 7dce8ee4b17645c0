#pragma once

#include "GameServices/system/SystemServices.h"

namespace gs::system {

// Runs one delayed action at a time. The action is cancelled if this object is destroyed.
class Timer : public Target {
public:
    explicit Timer(SystemServices &sys) : sys(sys) {}

    // Replaces a pending action. The delay is in milliseconds.
    void Start(int64_t delay, Action action) {
        Cancel();
        cancel = sys.DelayedExecution(delay, {this, [this, action = std::move(action)] {
                                                  cancel = nullptr;
                                                  action();
                                              }});
    }
    void Cancel() { std::exchange(cancel, nullptr)(); }
    // Already false while the action runs.
    bool IsPending() const { return bool(cancel); }

private:
    SystemServices &sys;
    Action cancel;
};

}
