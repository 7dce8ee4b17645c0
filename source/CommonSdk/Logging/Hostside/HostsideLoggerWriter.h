#pragma once

#include "CommonSdk/Logging/LogWriter.h"

namespace Kelvane::CommonSdk {

// Writes to the console of the engine layer.
class HostsideLoggerWriter : public FormattingLogWriter {
public:
    // The prefix of this writer's console entries.
    static constexpr std::string_view LogTag = "ServiceLoggerWriter";

    static const std::shared_ptr<ILogWriter> &Instance();

    std::string_view Id() const override { return LogWriter::HostsideLogWriter; }
    void WriteFormatted(LogLevel level, const std::string &category, const std::string &line,
                        const std::exception_ptr &exception) override;
};

}
