#pragma once

#include "Engine/Services/Logging/TypedLogger.h"

namespace Norvex {

// Makes the typed loggers, one for each category, and decides from which level on each of them writes.
class LoggingService {
public:
    LoggingService() { SetUpLogLevels(); }
    ~LoggingService() { SetUpLogLevels(); }
    LoggingService(const LoggingService &) = delete;
    LoggingService &operator=(const LoggingService &) = delete;

    // From any thread. A class that is not a service may ask by text.
    static TypedLogger &GetLogger(std::string_view category);

    // Every logger writes errors only.
    void SetUpLogLevels();
    // For exactly this category, not for those below it.
    void SetLevel(std::string_view category, LogLevel level) { GetLogger(category).minimum = level; }
};

}
