#include "Engine/Services/Logging/ServiceLogManager.h"

#include "CommonSdk/Injection/HostCommonService.h"
#include "CommonSdk/Logging/LoggerManager.h"
#include "Engine/Services/Logging/LogContext.h"
#include "Engine/Services/Logging/LoggingService.h"
#include "GameServices/debug/Debug.h"

namespace Norvex {

using Kelvane::CommonSdk::LoggerManager;
using Kelvane::CommonSdk::StackTrace;

bool ServiceLogManager::IsLogEnabled(std::string_view name, GsLogLevel level) {
    return Kelvane::CommonSdk::HostCommonService::LogServiceEnabled() == true &&
           LoggingService::GetLogger(name).IsLevelEnabled(ToCommonLogLevel(level));
}

void ServiceLogManager::Log(GsLogLevel level, std::string_view name, std::string_view format,
                            gs::log::LogArguments args) {
    if (!IsLogEnabled(name, level))
        return;
    const std::exception_ptr error = level >= GsLogLevel::Error ? FindError(args) : nullptr;
    LoggerManager::GetLogger(name).LogWithContext(ToCommonLogLevel(level), error, SafeFormat(format, args),
                                                  CurrentLogContext(), StackTrace::Attach);
}

void ServiceLogManager::LogSkipEnabledCheck(GsLogLevel level, std::string_view name, std::string_view message,
                                            bool stackTrace, std::string_view methodName) {
    if (level < GsLogLevel::Debug || level > GsLogLevel::Max)
        return;
    LoggerManager::GetLogger(name).LogWithContext(ToCommonLogLevel(level), nullptr, message, CurrentLogContext(),
                                                  StackTrace(stackTrace),
                                                  {methodName, std::source_location::current()});
}

void ServiceLogManager::LogException(std::string_view name, std::string_view message,
                                     const std::exception_ptr &exception) {
    LoggerManager::GetLogger(name).LogWithContext(LogLevel::Error, exception, message, CurrentLogContext(),
                                                  StackTrace::Attach);
}

LogLevel ServiceLogManager::ToCommonLogLevel(GsLogLevel level) {
    constexpr std::array levels{LogLevel::Debug, LogLevel::Info, LogLevel::Warn, LogLevel::Error, LogLevel::Error};
    if (size_t(level) >= levels.size())
        throw OutOfRangeError("Unknown log level " + NameOf(level));
    return levels[size_t(level)];
}

void ServiceLogManager::Describe(TypeDescription<ServiceLogManager> type) {
    type.Base<TraceLogManager>().Constructor<gs::debug::Debug *>();
}
DESCRIBED_TYPE(ServiceLogManager, "Norvex.ServiceLogManager")

}
