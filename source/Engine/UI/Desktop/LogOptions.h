#pragma once

#include "CommonSdk/Logging/LogInfo.h"

#include <optional>
#include <string>

namespace Norvex {

// What a line of a console or a notification tells of.
enum class InfoType : int32_t { Normal, Warning, Error, Success, None };

// Where a notification waits among the others.
enum class NotifySequence : int32_t { None, First, Last };

// How a console's line stands to the lines before it: bits.
enum class LogParenting : int32_t {
    None = 0,
    AttachToParent = 1,
    OverwriteParent = 2,
    SetAsParent = 4,
    ClearActiveParent = 8
};
constexpr LogParenting operator|(LogParenting a, LogParenting b) { return LogParenting(int32_t(a) | int32_t(b)); }
constexpr bool operator&(LogParenting a, LogParenting b) { return (int32_t(a) & int32_t(b)) != 0; }

// How a tool's message gets into its console.
struct LogOptions {
    Kelvane::CommonSdk::LogLevel logLevel = Kelvane::CommonSdk::LogLevel::Error;
    LogParenting parentingBehavior = LogParenting::None;
    bool success = false;
    // The key of a line that was registered as a parent. The console puts it here with SetAsParent, so that whoever
    // keeps the options can later attach to that line or overwrite it.
    mutable std::optional<int32_t> parentOverride = std::nullopt;
    std::string timestampFormat = "HH:mm:ss";
};

}
