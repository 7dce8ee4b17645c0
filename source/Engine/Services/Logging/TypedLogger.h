#pragma once

#include "CommonSdk/Logging/Logger.h"

#include <array>
#include <atomic>
#include <initializer_list>
#include <string>

namespace Norvex {

using Kelvane::CommonSdk::CallSite;
using Kelvane::CommonSdk::LogLevel;

// Writes log records of one class at one level.
class ILogProvider {
public:
    using Here = std::source_location;

    virtual ~ILogProvider() = default;
    // Adds the stack trace of the caller.
    virtual void Log(std::string_view message, CallSite site = Here::current()) = 0;
    virtual void LogNoStack(std::string_view message, CallSite site = Here::current()) = 0;
    virtual void LogException(std::string_view message, const std::exception_ptr &exception,
                              CallSite site = Here::current()) = 0;
};

// The text of a log call, and the place of the call in the code. They share one parameter, since no default argument
// can follow the list of arguments. A function that logs for its caller gives both: `logger.Error({message, site})`.
struct LogFormat {
    template <std::convertible_to<std::string_view> Text>
    LogFormat(const Text &text, CallSite site = std::source_location::current()) : text(text), site(site) {}

    std::string_view text;
    CallSite site;
};

// The logger of one class:
//
//     logger.Warn("No price for {0}", offer.Name());
//     logger.Error(std::current_exception(), "No price for {0}", offer.Name());
//
// The text is formatted only if the level is on, and not at all without arguments. The arguments are always evaluated,
// so for costly ones ask for the level first, which is null if it is off:
//
//     if (ILogProvider *log = logger.Debug())
//         log->Log(Json::Stringify(offers));
//
// Only errors are written unless the live configuration sets another level for this category. Loggers are never
// destroyed; get one from Services::GetLogger<T>() or as a constructor's parameter.
class TypedLogger {
public:
    explicit TypedLogger(std::string_view name);
    TypedLogger(const TypedLogger &) = delete;
    TypedLogger &operator=(const TypedLogger &) = delete;

    const std::string &Name() const { return logger.Category(); }

    ILogProvider *Debug() { return IsLevelEnabled(LogLevel::Debug); }
    ILogProvider *Info() { return IsLevelEnabled(LogLevel::Info); }
    ILogProvider *Warn() { return IsLevelEnabled(LogLevel::Warn); }
    ILogProvider *Error() { return IsLevelEnabled(LogLevel::Error); }
    ILogProvider *IsLevelEnabled(LogLevel level) {
        const bool isOn = level >= minimum.load(std::memory_order_relaxed) && level < LogLevel::None;
        return isOn ? &writers[size_t(level)] : nullptr;
    }

    template <typename... Arguments>
    void Debug(LogFormat format, const Arguments &...arguments) {
        Log(LogLevel::Debug, format, arguments...);
    }
    template <typename... Arguments>
    void Info(LogFormat format, const Arguments &...arguments) {
        Log(LogLevel::Info, format, arguments...);
    }
    template <typename... Arguments>
    void Warn(LogFormat format, const Arguments &...arguments) {
        Log(LogLevel::Warn, format, arguments...);
    }
    template <typename... Arguments>
    void Error(LogFormat format, const Arguments &...arguments) {
        Log(LogLevel::Error, format, arguments...);
    }
    template <typename... Arguments>
    void Error(const std::exception_ptr &exception, LogFormat format, const Arguments &...arguments) {
        Write(LogLevel::Error, exception, format, {arguments...});
    }
    template <typename... Arguments>
    void Log(LogLevel level, LogFormat format, const Arguments &...arguments) {
        Write(level, nullptr, format, {arguments...});
    }

    bool DebugEnabled() { return Debug() != nullptr; }
    bool InfoEnabled() { return Info() != nullptr; }
    bool WarnEnabled() { return Warn() != nullptr; }

private:
    friend class LoggingService;

    class Writer final : public ILogProvider {
    public:
        void Log(std::string_view message, CallSite site) override;
        void LogNoStack(std::string_view message, CallSite site) override;
        void LogException(std::string_view message, const std::exception_ptr &exception, CallSite site) override;

        Kelvane::CommonSdk::Logger *logger = nullptr;
        LogLevel level = LogLevel::None;
    };

    void Write(LogLevel level, const std::exception_ptr &exception, const LogFormat &format,
               std::initializer_list<FormatArgument> arguments);

    Kelvane::CommonSdk::Logger &logger;
    std::array<Writer, size_t(LogLevel::None)> writers;
    std::atomic<LogLevel> minimum = LogLevel::Error;
};

}
