#pragma once

#include "Foundation/Signal.h"
#include "Foundation/Value.h"

namespace gs::debug {

namespace DebugFlags {
// Sets which log records are written: see TraceLogManager.
inline constexpr std::string_view LOGGING = "gsLogging";
// Runs a backend operation on the device instead, if the client's start settings name a class for it.
inline constexpr std::string_view LOCAL_ASYNC_OPS = "gsLocalAsyncOps";
// Makes the next social connection reset the account's state.
inline constexpr std::string_view RESET_SOCIAL_STATE = "gsSSReset";
// Deletes what the client has stored on the device, at the next start.
inline constexpr std::string_view NVM_RESET = "gsNVMReset";
}

// Named flags for developers.
class Debug {
public:
    virtual ~Debug() = default;

    // Null when the flag is not set.
    virtual Value GetDebug(std::string_view flag) const = 0;
    // Sets the flag, or clears it if the value is null. Returns its former value.
    virtual Value SetDebug(std::string_view flag, const Value &value) = 0;

    Signal<Debug> OnChange;

protected:
    void RaiseChange() { OnChange.Raise(); }
};

}
