#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace Norvex {

// Describes what the app is doing, for log records and crash reports. Not every program binds this service.
class ILogContextHandler {
public:
    virtual ~ILogContextHandler() = default;
    // Called with the method and line where a routine has started or waited last.
    virtual void SetLastRoutineInfo(std::string_view methodName, int32_t sourceLine) = 0;
    virtual std::string GetFullContext() = 0;
    // A short text, for crash reports.
    virtual std::string GetContext() const = 0;
};

}
