#include "Engine/Services/Logging/TypedLogger.h"

#include "CommonSdk/Logging/LoggerManager.h"
#include "Engine/Services/Logging/LogContext.h"

namespace Norvex {

using Kelvane::CommonSdk::StackTrace;

TypedLogger::TypedLogger(std::string_view name) : logger(Kelvane::CommonSdk::LoggerManager::GetLogger(name)) {
    for (size_t i = 0; i < writers.size(); ++i) {
        writers[i].logger = &logger;
        writers[i].level = LogLevel(i);
    }
}

void TypedLogger::Write(LogLevel level, const std::exception_ptr &exception, const LogFormat &format,
                        std::initializer_list<FormatArgument> arguments) {
    ILogProvider *log = IsLevelEnabled(level);
    if (!log)
        return;
    const std::string text = arguments.size() == 0 ? std::string(format.text) : FormatList(format.text, arguments);
    if (exception)
        log->LogException(text, exception, format.site);
    else
        log->Log(text, format.site);
}

void TypedLogger::Writer::Log(std::string_view message, CallSite site) {
    logger->LogWithContext(level, nullptr, message, CurrentLogContext(), StackTrace::Attach, site);
}

void TypedLogger::Writer::LogNoStack(std::string_view message, CallSite site) {
    logger->LogWithContext(level, nullptr, message, CurrentLogContext(), StackTrace::Omit, site);
}

void TypedLogger::Writer::LogException(std::string_view message, const std::exception_ptr &exception, CallSite site) {
    logger->LogWithContext(level, exception, message, CurrentLogContext(), StackTrace::Attach, site);
}

}
