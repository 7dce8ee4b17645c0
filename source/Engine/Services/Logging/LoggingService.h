#pragma once

#include "Engine/Services/Logging/TypedLogger.h"

namespace Norvex {

// Creates the typed loggers, one for each category, and sets the lowest level that each of them writes.
class LoggingService {
public:
    LoggingService() { SetUpLogLevels(); }
    ~LoggingService() { SetUpLogLevels(); }
    LoggingService(const LoggingService &) = delete;
    LoggingService &operator=(const LoggingService &) = delete;

    // Returns the logger of a category, which is the full name of a class, or any other text. Safe to call on any
    // thread.
    static TypedLogger &GetLogger(std::string_view category);

    // Sets every logger to write only errors.
    void SetUpLogLevels();
    // Sets the level of exactly this category, not of those below it.
    void SetLevel(std::string_view category, LogLevel level) { GetLogger(category).minimum = level; }
};

}
