#pragma once

namespace Norvex {

// An asset that forgets what it has gathered when the app is restarted from within. Main thread only.
class IRuntimeResettable {
public:
    IRuntimeResettable();
    IRuntimeResettable(const IRuntimeResettable &) : IRuntimeResettable() {}
    IRuntimeResettable &operator=(const IRuntimeResettable &) = default;
    virtual ~IRuntimeResettable();

    virtual void RuntimeReset() = 0;
    // Of every one that exists.
    static void RuntimeResetAll();
};

}
