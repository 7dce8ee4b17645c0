#pragma once

#include "CommonSdk/Logging/LogInfo.h"
#include "GameServices/log/TraceLogManager.h"

namespace Norvex {

// Routes what the game-services client logs the same way as the typed loggers do: by the levels that the live
// configuration gives their categories, with the context of the app, into the common library's logging. While that
// library's log service is off, nothing is logged.
class ServiceLogManager : public gs::log::TraceLogManager {
public:
    using GsLogLevel = gs::log::LogLevel;

    using TraceLogManager::TraceLogManager;
    static void Describe(TypeDescription<ServiceLogManager> type);

    bool IsLogEnabled(std::string_view name, GsLogLevel level) override;
    void Log(GsLogLevel level, std::string_view name, std::string_view format, gs::log::LogArguments args) override;

    // These two ask for no level, and take the message as it is.
    static void LogSkipEnabledCheck(GsLogLevel level, std::string_view name, std::string_view message, bool stackTrace,
                                    std::string_view methodName);
    static void LogException(std::string_view name, std::string_view message, const std::exception_ptr &exception);

    // What is no level is an OutOfRangeError.
    static Kelvane::CommonSdk::LogLevel ToCommonLogLevel(GsLogLevel level);
};

}
