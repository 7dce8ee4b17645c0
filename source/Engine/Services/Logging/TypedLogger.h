#pragma once

#include "CommonSdk/Logging/Logger.h"

#include <array>
#include <atomic>
#include <string>

namespace Norvex {

using Kelvane::CommonSdk::CallSite;
using Kelvane::CommonSdk::LogLevel;

// What writes at one level of one class.
class ILogProvider {
public:
    using Here = std::source_location;

    virtual ~ILogProvider() = default;
    // With the stack that led here.
    virtual void Log(std::string_view message, CallSite site = Here::current()) = 0;
    virtual void LogNoStack(std::string_view message, CallSite site = Here::current()) = 0;
    virtual void LogException(std::string_view message, const std::exception_ptr &exception,
                              CallSite site = Here::current()) = 0;
};

// The logger of one class. It answers with none for a level that is off, so that no text is built for nothing:
//
//     if (ILogProvider *log = logger.Warn())
//         log->Log("No price for " + offer.Name());
//
// Only errors are written unless the live configuration says otherwise for just this category. Loggers are never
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

    Kelvane::CommonSdk::Logger &logger;
    std::array<Writer, size_t(LogLevel::None)> writers;
    std::atomic<LogLevel> minimum = LogLevel::Error;
};

}
