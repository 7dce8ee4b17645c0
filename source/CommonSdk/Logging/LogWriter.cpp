/*
 * Turns records into lines of text and prints them to the console. WriteImmediate formats a record
 * and hands the line to WriteFormatted of the derived class, while Write puts the same work into
 * an action.
 */
#include "CommonSdk/Logging/LogWriter.h"

#include "Foundation/Format.h"
#include "Foundation/Text.h"
#include "Foundation/Time.h"
#include "Foundation/Types.h"

#include <iostream>

namespace Kelvane::CommonSdk {

bool FormattingLogWriter::WriteImmediate(const LogInfo &record) {
    const std::string line =
        Foundation::Format(format, DateTime::FromUnixMilliseconds(record.timestamp), ToUpper(NameOf(record.level)),
                           record.category, record.MessageText(), record.methodName, record.lineNumber);
    WriteFormatted(record.level, record.category, line, record.exception);
    return true;
}

Action FormattingLogWriter::Write(const LogInfo &record) {
    // The action has its own copy of the record but only a pointer to the writer, which must still
    // exist when the action runs.
    return [this, record] { WriteImmediate(record); };
}

std::string FormattingLogWriter::WithException(const std::string &line, const std::exception_ptr &exception) {
    return exception ? line + "\n" + Describe(exception) : line;
}

const std::shared_ptr<ILogWriter> &ConsoleLoggerWriter::Instance() {
    static const std::shared_ptr<ILogWriter> instance = std::make_shared<ConsoleLoggerWriter>();
    return instance;
}

void ConsoleLoggerWriter::WriteFormatted(LogLevel level, const std::string &, const std::string &line,
                                         const std::exception_ptr &exception) {
    // None is the highest level, so this test drops it.
    if (level < LogLevel::None)
        (level < LogLevel::Warn ? std::cout : std::cerr) << WithException(line, exception) + "\n" << std::flush;
}

}
