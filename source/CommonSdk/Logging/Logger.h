#pragma once

#include "CommonSdk/Logging/LogInfo.h"
#include "Foundation/Format.h"

namespace Kelvane::CommonSdk {

class LoggerManagerImpl;

// Whether a record without an exception gets a stack trace.
enum class StackTrace : bool { Omit, Attach };

// Logs the messages of one category, a dotted name such as that of a class. A logger is never destroyed, so keep it in
// a static reference:
//
//     static Logger &log = LoggerManager::GetLogger("Game.Shop");
//     log.Info("open");
//     log.Debug([&] { return "offers: " + ListOffers(); });
//     log.Warn(std::current_exception(), "no price");
//     log.Error("no price for {0}", offer);
//
// A message that no writer takes costs one look-up: its text is never made. Calls with a format don't record their
// place in the code.
class Logger {
public:
    // Attached to a record if a stack trace is requested and there is no exception.
    class StackTraceException : public Foundation::Error {
    public:
        StackTraceException() : Foundation::Error("stack trace") {}
    };

    const std::string &Category() const { return category; }
    // Whether any writer takes a record of that level. Single methods may have levels of their own.
    bool IsLevelEnabled(LogLevel level, std::string_view methodName = {}) const;
    bool IsTraceEnabled(std::string_view methodName = {}) const { return IsLevelEnabled(LogLevel::Trace, methodName); }
    bool IsDebugEnabled(std::string_view methodName = {}) const { return IsLevelEnabled(LogLevel::Debug, methodName); }
    bool IsInfoEnabled(std::string_view methodName = {}) const { return IsLevelEnabled(LogLevel::Info, methodName); }
    bool IsWarnEnabled(std::string_view methodName = {}) const { return IsLevelEnabled(LogLevel::Warn, methodName); }
    bool IsErrorEnabled(std::string_view methodName = {}) const { return IsLevelEnabled(LogLevel::Error, methodName); }

    using Here = std::source_location;
    void Trace(const LogMessage &message, StackTrace stackTrace = StackTrace::Omit, CallSite site = Here::current()) {
        Log(LogLevel::Trace, nullptr, message, stackTrace, site);
    }
    void Debug(const LogMessage &message, StackTrace stackTrace = StackTrace::Omit, CallSite site = Here::current()) {
        Log(LogLevel::Debug, nullptr, message, stackTrace, site);
    }
    void Info(const LogMessage &message, StackTrace stackTrace = StackTrace::Omit, CallSite site = Here::current()) {
        Log(LogLevel::Info, nullptr, message, stackTrace, site);
    }
    void Warn(const LogMessage &message, StackTrace stackTrace = StackTrace::Omit, CallSite site = Here::current()) {
        Log(LogLevel::Warn, nullptr, message, stackTrace, site);
    }
    void Error(const LogMessage &message, StackTrace stackTrace = StackTrace::Omit, CallSite site = Here::current()) {
        Log(LogLevel::Error, nullptr, message, stackTrace, site);
    }

    void Warn(const std::exception_ptr &e, const LogMessage &message, CallSite site = Here::current()) {
        Log(LogLevel::Warn, e, message, StackTrace::Omit, site);
    }
    void Error(const std::exception_ptr &e, const LogMessage &message, CallSite site = Here::current()) {
        Log(LogLevel::Error, e, message, StackTrace::Omit, site);
    }

    void Log(LogLevel level, const std::exception_ptr &e, const LogMessage &message,
             StackTrace stackTrace = StackTrace::Omit, CallSite site = Here::current()) {
        LogWithContext(level, e, message, {}, stackTrace, site);
    }
    // The context describes the situation, such as the player's state.
    void LogWithContext(LogLevel level, const std::exception_ptr &e, const LogMessage &message,
                        std::string_view context, StackTrace stackTrace = StackTrace::Omit,
                        CallSite site = Here::current());

    template <typename First, typename... Others>
    void Trace(std::string_view format, const First &first, const Others &...others) {
        Log(LogLevel::Trace, nullptr, format, first, others...);
    }
    template <typename First, typename... Others>
    void Debug(std::string_view format, const First &first, const Others &...others) {
        Log(LogLevel::Debug, nullptr, format, first, others...);
    }
    template <typename First, typename... Others>
    void Info(std::string_view format, const First &first, const Others &...others) {
        Log(LogLevel::Info, nullptr, format, first, others...);
    }
    template <typename First, typename... Others>
    void Warn(std::string_view format, const First &first, const Others &...others) {
        Log(LogLevel::Warn, nullptr, format, first, others...);
    }
    template <typename First, typename... Others>
    void Error(std::string_view format, const First &first, const Others &...others) {
        Log(LogLevel::Error, nullptr, format, first, others...);
    }
    template <typename First, typename... Others>
    void Warn(const std::exception_ptr &e, std::string_view format, const First &first, const Others &...others) {
        Log(LogLevel::Warn, e, format, first, others...);
    }
    template <typename First, typename... Others>
    void Error(const std::exception_ptr &e, std::string_view format, const First &first, const Others &...others) {
        Log(LogLevel::Error, e, format, first, others...);
    }
    template <typename First, typename... Others>
    void Log(LogLevel level, const std::exception_ptr &e, std::string_view format, const First &first,
             const Others &...others) {
        Log(level, e, [&] { return Format(format, first, others...); }, StackTrace::Omit, CallSite());
    }

private:
    friend LoggerManagerImpl;

    Logger(LoggerManagerImpl &manager, std::string_view category) : loggerManager(manager), category(category) {}

    LoggerManagerImpl &loggerManager;
    const std::string category;
};

}
