#include "CommonSdk/Logging/Logger.h"

#include "CommonSdk/Logging/LoggerManager.h"

namespace Kelvane::CommonSdk {

bool Logger::IsLevelEnabled(LogLevel level, std::string_view methodName) const {
    return !loggerManager.ShouldLog(*this, level, methodName)->empty();
}

void Logger::LogWithContext(LogLevel level, const std::exception_ptr &e, const LogMessage &message,
                            std::string_view context, StackTrace stackTrace, CallSite site) {
    // With a log filter, the level is only checked after filtering, since the filter may raise it.
    if (!loggerManager.HasLogFilter() && !IsLevelEnabled(level, site.method))
        return;
    const bool needsStack = !e && stackTrace == StackTrace::Attach;
    LogInfo record(level, category, message, needsStack ? std::make_exception_ptr(StackTraceException()) : e, site);
    record.logContext = context;
    loggerManager.Dispatch(*this, std::move(record));
}

}
