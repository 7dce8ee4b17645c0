#pragma once

#include "GameServices/log/LogFormatter.h"

#include <memory>

namespace gs::log {

// A record is written if its level is at least the minimum level.
enum class LogLevel : int32_t { Debug, Info, Warn, Error, Max };

// Decides which of the client's log records are written, and where. It may be called from any thread.
class LogManager {
public:
    virtual ~LogManager() = default;

    virtual bool IsLogEnabled(std::string_view name, LogLevel level) = 0;
    virtual void Log(LogLevel level, std::string_view name, std::string_view format, LogArguments args) = 0;

    // The log manager of the running client, or null.
    static std::shared_ptr<LogManager> Current();
    static void SetCurrent(std::shared_ptr<LogManager> manager);
};

class NullLogManager : public LogManager {
public:
    bool IsLogEnabled(std::string_view, LogLevel) override { return false; }
    void Log(LogLevel, std::string_view, std::string_view, LogArguments) override {}

    static void Describe(TypeDescription<NullLogManager> type);
};

}
