#pragma once

#include "Foundation/Time.h"
#include "GameServices/di/Service.h"
#include "GameServices/log/LogLevelEvaluator.h"

namespace gs::debug {
class Debug;
}

namespace gs::log {

// Writes to the console of the engine layer. The debug flag "gsLogging" sets the minimum level: true for everything,
// the number of a level, or a dictionary of such numbers by logger name. Without it only errors are written.
class TraceLogManager : public LogManager, public di::Service {
public:
    explicit TraceLogManager(debug::Debug *debug);

    bool IsLogEnabled(std::string_view name, LogLevel level) override;
    void Log(LogLevel level, std::string_view name, std::string_view format, LogArguments args) override;

    static void Describe(TypeDescription<TraceLogManager> type);

protected:
    // The date is local time.
    static void Emit(const DateTime &date, LogLevel level, std::string_view name, std::string_view format,
                     LogArguments args, const std::exception_ptr &exception);
    // Entries that are not numbers are left out. The dictionary may be null.
    static LogLevelEvaluator::Levels ConvertConfiguration(const Dictionary &levels);

private:
    static LogLevelEvaluator::Levels TranslateConfiguration(const Value &flag);
    void UpdateConfiguration();

    debug::Debug *debug;
    LogLevelEvaluator logLevelEvaluator;
};

}
