#pragma once

#include "Foundation/Signal.h"
#include "Foundation/Value.h"

namespace gs::debug {

namespace DebugFlags {
// The levels of the log: see TraceLogManager.
inline constexpr std::string_view LOGGING = "gsLogging";
// Runs the backend's operations on the device, where the descriptor names classes for them.
inline constexpr std::string_view LOCAL_ASYNC_OPS = "gsLocalAsyncOps";
// Has the next social connection reset the account's state.
inline constexpr std::string_view RESET_SOCIAL_STATE = "gsSSReset";
// Makes the store forget everything at the next start.
inline constexpr std::string_view NVM_RESET = "gsNVMReset";
}

// Named switches for developers.
class Debug {
public:
    virtual ~Debug() = default;

    // Null when the flag is not set.
    virtual Value GetDebug(std::string_view flag) const = 0;
    // Null clears the flag. Returns what it was.
    virtual Value SetDebug(std::string_view flag, const Value &value) = 0;

    Signal<Debug> OnChange;

protected:
    void RaiseChange() { OnChange.Raise(); }
};

}
