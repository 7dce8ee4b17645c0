#pragma once

#include "GameServices/system/SystemServices.h"

namespace gs::system {

// One delayed execution at a time, which ends with this object.
class Timer : public Target {
public:
    explicit Timer(SystemServices &sys) : sys(sys) {}

    // Takes the place of one that is pending. In milliseconds.
    void Start(int64_t delay, Action action) {
        Cancel();
        cancel = sys.DelayedExecution(delay, {this, [this, action = std::move(action)] {
                                                  cancel = nullptr;
                                                  action();
                                              }});
    }
    void Cancel() { std::exchange(cancel, nullptr)(); }
    // No longer while its action runs.
    bool IsPending() const { return bool(cancel); }

private:
    SystemServices &sys;
    Action cancel;
};

}
