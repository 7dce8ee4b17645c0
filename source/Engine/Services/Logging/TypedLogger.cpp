#include "Engine/Services/Logging/TypedLogger.h"

#include "CommonSdk/Logging/LoggerManager.h"
#include "Engine/Services/Logging/ILogContextHandler.h"
#include "Engine/Services/Services.h"

#include <unistd.h>

namespace Norvex {

using Kelvane::CommonSdk::StackTrace;

namespace {

// Services belong to the main thread.
std::string CurrentContext() {
    if (getpid() != gettid())
        return {};
    ILogContextHandler *handler = Services::Container().ResolveOpt<ILogContextHandler>();
    return handler ? handler->GetFullContext() : std::string();
}

}

TypedLogger::TypedLogger(std::string_view name) : logger(Kelvane::CommonSdk::LoggerManager::GetLogger(name)) {
    for (size_t i = 0; i < writers.size(); ++i) {
        writers[i].logger = &logger;
        writers[i].level = LogLevel(i);
    }
}

void TypedLogger::Writer::Log(std::string_view message, CallSite site) {
    logger->LogWithContext(level, nullptr, message, CurrentContext(), StackTrace::Attach, site);
}

void TypedLogger::Writer::LogNoStack(std::string_view message, CallSite site) {
    logger->LogWithContext(level, nullptr, message, CurrentContext(), StackTrace::Omit, site);
}

void TypedLogger::Writer::LogException(std::string_view message, const std::exception_ptr &exception, CallSite site) {
    logger->LogWithContext(level, exception, message, CurrentContext(), StackTrace::Attach, site);
}

}
