#pragma once

#include "CommonSdk/Logging/LogInfo.h"

#include <optional>
#include <string>

namespace Norvex {

// The kind of a console's line, or of a notification.
enum class InfoType : int32_t { Normal, Warning, Error, Success, None };

// Where a notification is inserted among those that wait.
enum class NotifySequence : int32_t { None, First, Last };

// The relation of a console's line to the lines before it, as bits.
enum class LogParenting : int32_t {
    None = 0,
    AttachToParent = 1,
    OverwriteParent = 2,
    SetAsParent = 4,
    ClearActiveParent = 8
};
constexpr LogParenting operator|(LogParenting a, LogParenting b) { return LogParenting(int32_t(a) | int32_t(b)); }
constexpr bool operator&(LogParenting a, LogParenting b) { return (int32_t(a) & int32_t(b)) != 0; }

// Settings for how a tool's message is written to its console.
struct LogOptions {
    Kelvane::CommonSdk::LogLevel logLevel = Kelvane::CommonSdk::LogLevel::Error;
    LogParenting parentingBehavior = LogParenting::None;
    bool success = false;
    // The key of the line that is the message's parent. For a message with SetAsParent, the console sets this to the
    // key of the message's own line, so that later messages can name it as their parent.
    mutable std::optional<int32_t> parentOverride = std::nullopt;
    std::string timestampFormat = "HH:mm:ss";
};

}
