#include "Engine/Services/Logging/LoggingService.h"

#include <map>
#include <memory>
#include <mutex>

namespace Norvex {

namespace {

struct Loggers {
    std::mutex mutex;
    std::map<std::string, std::unique_ptr<TypedLogger>, std::less<>> byCategory;
};

// Never destroyed, since objects that log may be destroyed after everything else.
Loggers &AllLoggers() {
    static Loggers &loggers = *new Loggers;
    return loggers;
}

}

TypedLogger &LoggingService::GetLogger(std::string_view category) {
    Loggers &loggers = AllLoggers();
    const std::lock_guard lock(loggers.mutex);
    const auto known = loggers.byCategory.find(category);
    if (known != loggers.byCategory.end())
        return *known->second;
    return *loggers.byCategory.emplace(category, std::make_unique<TypedLogger>(category)).first->second;
}

void LoggingService::SetUpLogLevels() {
    Loggers &loggers = AllLoggers();
    const std::lock_guard lock(loggers.mutex);
    for (const auto &[category, logger] : loggers.byCategory)
        logger->minimum = LogLevel::Error;
}

}
