#pragma once

#include "Foundation/Signal.h"
#include "Foundation/Value.h"

namespace gs::debug {

namespace DebugFlags {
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
