#pragma once

#include "CommonSdk/Logging/LogInfo.h"
#include "Foundation/Signal.h"

#include <memory>

namespace Kelvane::CommonSdk {

class LoggerManagerImpl;

// The ids of the common library's own writers.
namespace LogWriter {
inline constexpr std::string_view ServiceLogWriter = "Service";
inline constexpr std::string_view ConsoleLogWriter = "Console";
inline constexpr std::string_view HostsideLogWriter = "Hostside";
}

// Writes log records somewhere, on the thread that logs. A record's message may refer to objects that live only during
// the call, so a writer that keeps the record must take the text at once.
class ILogWriter {
public:
    virtual ~ILogWriter() = default;

    // The id under which log levels can be set for this kind of writer. If it is empty, the levels for all writers
    // apply.
    virtual std::string_view Id() const { return {}; }
    // Called when the writer is added to a manager.
    virtual void SetLoggerManager(LoggerManagerImpl &manager) {}

    // Writes the record at once. Returns false if the record should go through Write instead.
    virtual bool WriteImmediate(const LogInfo &record) { return false; }
    // Returns the action that writes the record, or an empty action if there is nothing to write.
    virtual Action Write(const LogInfo &record) = 0;
};

// A simpler writer, which gets the message as text.
class ILoggerWriter {
public:
    virtual ~ILoggerWriter() = default;
    virtual Action Write(const LogInfo &record, const std::string &text, const std::exception_ptr &exception) = 0;
};

// A simpler writer, which gets a function that makes the message's text.
class ILoggerWriterAsync {
public:
    virtual ~ILoggerWriterAsync() = default;
    virtual Action Write(LogLevel level, const std::string &category, const LogMessage::Function &message,
                         const std::exception_ptr &exception) = 0;
};

// Formats a record as one line of text, and appends its exception.
class FormattingLogWriter : public ILogWriter {
public:
    // The placeholders are time, level, category, message, method and line.
    static constexpr std::string_view DefaultLogFormat = "{0:yyyy-MM-dd'T'HH:mm:ss'Z'} {1,6} {2}.{4}:{5} {3}";

    const std::string &Format() const { return format; }
    void SetFormat(std::string newFormat) { format = std::move(newFormat); }

    bool WriteImmediate(const LogInfo &record) override;
    Action Write(const LogInfo &record) override;
    virtual void WriteFormatted(LogLevel level, const std::string &category, const std::string &line,
                                const std::exception_ptr &exception) = 0;

protected:
    static std::string WithException(const std::string &line, const std::exception_ptr &exception);

private:
    std::string format{DefaultLogFormat};
};

// Writes to the standard output, and warnings and errors to the standard error output.
class ConsoleLoggerWriter : public FormattingLogWriter {
public:
    static const std::shared_ptr<ILogWriter> &Instance();

    std::string_view Id() const override { return LogWriter::ConsoleLogWriter; }
    void WriteFormatted(LogLevel level, const std::string &category, const std::string &line,
                        const std::exception_ptr &exception) override;
};

}
