#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace Norvex {

// Knows the situation that the app is in, as text for log records. Bound only while somebody gathers it.
class ILogContextHandler {
public:
    virtual ~ILogContextHandler() = default;
    // The method and line where a routine started or waited last.
    virtual void SetLastRoutineInfo(std::string_view methodName, int32_t sourceLine) = 0;
    virtual std::string GetFullContext() = 0;
    // In short, for reports of crashes.
    virtual std::string GetContext() const = 0;
};

}
