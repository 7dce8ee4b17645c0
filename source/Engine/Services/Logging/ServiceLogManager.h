#pragma once

#include "CommonSdk/Logging/LogInfo.h"
#include "GameServices/log/TraceLogManager.h"

namespace Norvex {

// Writes the log of the game-services client into the common library's log service, with the configured levels and the
// app's context. While that service is off, nothing is logged.
class ServiceLogManager : public gs::log::TraceLogManager {
public:
    using GsLogLevel = gs::log::LogLevel;

    using TraceLogManager::TraceLogManager;
    static void Describe(TypeDescription<ServiceLogManager> type);

    bool IsLogEnabled(std::string_view name, GsLogLevel level) override;
    void Log(GsLogLevel level, std::string_view name, std::string_view format, gs::log::LogArguments args) override;

    // These two functions ignore the levels, and don't format the message.
    static void LogSkipEnabledCheck(GsLogLevel level, std::string_view name, std::string_view message, bool stackTrace,
                                    std::string_view methodName);
    static void LogException(std::string_view name, std::string_view message, const std::exception_ptr &exception);

    // Throws an OutOfRangeError for an unknown level.
    static Kelvane::CommonSdk::LogLevel ToCommonLogLevel(GsLogLevel level);
};

}
