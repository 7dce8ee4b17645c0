#pragma once

#include "CommonSdk/Logging/LogWriter.h"
#include "GameServices/log/TraceLogManager.h"

// Connects the client's logging with that of the common library.
namespace gs::log {

// For games that use the common log service. Writes only to the console, from which that service takes the records.
class CommonServiceLogManager : public TraceLogManager {
public:
    explicit CommonServiceLogManager(debug::Debug *debug);
    static void Describe(TypeDescription<CommonServiceLogManager> type);

    bool IsLogEnabled(std::string_view name, LogLevel level) override;
};

// For games that have started the common library without its log service: passes that library's records on to the
// client's loggers.
class CommonLogWriter : public Kelvane::CommonSdk::FormattingLogWriter {
public:
    void WriteFormatted(Kelvane::CommonSdk::LogLevel level, const std::string &category, const std::string &line,
                        const std::exception_ptr &exception) override;
};

struct CommonLoggerBridge {
    // Adds a CommonLogWriter to the common library's log manager.
    static void Connect();
};

}
