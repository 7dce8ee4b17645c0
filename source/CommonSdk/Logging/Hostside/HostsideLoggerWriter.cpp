#include "CommonSdk/Logging/Hostside/HostsideLoggerWriter.h"

#include "Hostside/Frames/Console.h"

namespace Kelvane::CommonSdk {

const std::shared_ptr<ILogWriter> &HostsideLoggerWriter::Instance() {
    static const std::shared_ptr<ILogWriter> instance = std::make_shared<HostsideLoggerWriter>();
    return instance;
}

void HostsideLoggerWriter::WriteFormatted(LogLevel level, const std::string &, const std::string &line,
                                          const std::exception_ptr &exception) {
    if (level == LogLevel::None)
        return;
    const ConsoleKind kind = level == LogLevel::Error  ? ConsoleKind::Error
                             : level == LogLevel::Warn ? ConsoleKind::Warning
                                                       : ConsoleKind::Log;
    Console::Write(kind, LogTag, WithException(line, exception));
}

}
