#pragma once

namespace Norvex {

// An asset that resets its state when the game restarts within the same process. Main thread only.
class IRuntimeResettable {
public:
    IRuntimeResettable();
    IRuntimeResettable(const IRuntimeResettable &) : IRuntimeResettable() {}
    IRuntimeResettable &operator=(const IRuntimeResettable &) = default;
    virtual ~IRuntimeResettable();

    virtual void RuntimeReset() = 0;
    static void RuntimeResetAll();
};

}
