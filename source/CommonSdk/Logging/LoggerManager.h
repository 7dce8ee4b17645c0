#pragma once

#include "CommonSdk/Logging/LogWriter.h"
#include "CommonSdk/Logging/Logger.h"
#include "Foundation/Types.h"

#include <atomic>
#include <map>
#include <mutex>
#include <optional>
#include <shared_mutex>
#include <tuple>
#include <vector>

namespace Kelvane::CommonSdk {

// Decides which writers get a log record. Levels can be set for all writers or for the id of one writer, each as a
// default or for a category. For a record of the category "a.b" from the method Run, the first of these levels that is
// set applies: "a.b.Run", "a.b", "a", the default. A record that passes the levels for all writers goes to every
// writer; any other goes to the writers whose own levels it passes. All functions may be called from any thread.
class LoggerManagerImpl {
public:
    using Writers = std::vector<std::shared_ptr<ILogWriter>>;
    using LevelsByPrefix = std::map<std::string, LogLevel, std::less<>>;
    // Returns the record to log instead of the given one, or nullopt to log nothing.
    using Filter = Delegate<std::optional<LogInfo>(const LogInfo &)>;

    // The writerId with which log levels are set for all writers.
    static constexpr std::string_view AllWriters = "";

    Logger &GetLogger(std::string_view category);
    // The logger of a class has the class's name, without template arguments.
    template <typename T>
    Logger &GetLogger() {
        const std::string_view name = Type::Of<T>().FullName();
        return GetLogger(name.substr(0, name.find('<')));
    }

    LogLevel DefaultLogLevel() const;
    void SetDefaultLogLevel(LogLevel level, std::string_view writerId = AllWriters);
    // A copy of the levels that apply to all writers.
    LevelsByPrefix Categories() const;
    void AddCategory(std::string_view prefix, LogLevel level, std::string_view writerId = AllWriters);
    void RemoveCategory(std::string_view prefix, std::string_view writerId = AllWriters);
    // Removes the levels of all categories, for all writers.
    void ClearCategories();

    // Adds the writer, or replaces the writer with the same id. If no id is given, the writer's own id is used, or the
    // name of its class.
    void AddWriter(std::string_view id, std::shared_ptr<ILogWriter> writer);
    void AddWriter(std::shared_ptr<ILogWriter> writer);
    // Writers of these kinds have no id of their own, so one must be given.
    void AddWriter(std::string_view id, std::shared_ptr<ILoggerWriter> writer);
    void AddWriter(std::string_view id, std::shared_ptr<ILoggerWriterAsync> writer);
    std::shared_ptr<ILogWriter> GetWriter(std::string_view id) const;
    void RemoveWriter(std::string_view id);
    void ClearWriters();
    // A copy, in the order in which the writers were added.
    std::vector<std::pair<std::string, std::shared_ptr<ILogWriter>>> WritersById() const;

    // The writers that take a record of this logger, level and method.
    std::shared_ptr<const Writers> ShouldLog(const Logger &logger, LogLevel level, std::string_view methodName);

    Filter LogFilter() const;
    void SetLogFilter(Filter filter);
    bool HasLogFilter() const { return hasLogFilter; }
    std::optional<LogInfo> DoLogFilter(LogInfo record) const;

    // Drops the messages that CommonSdk itself logs, until EnableLogging has been called as often. On a thread that is
    // writing a record, they are always dropped.
    void DisableLogging() { ++disableLevel; }
    void EnableLogging();
    bool LoggingEnabled(const LogInfo &record) const;

    // Filters the record and hands it to the writers.
    void Dispatch(const Logger &logger, LogInfo record);
    // Returns to the initial state without writers. The loggers stay.
    void Reset();

private:
    struct Levels {
        std::optional<LogLevel> byDefault;
        LevelsByPrefix byPrefix;
    };
    using Selection = std::tuple<const Logger *, LogLevel, std::string>;

    // Whether a record passes the levels set for this writer id. False if no levels are set.
    bool Allows(std::string_view writerId, LogLevel level, std::string_view category,
                std::string_view methodName) const;
    // Changes the levels of a writer id. An unknown id is logged as an error.
    template <typename F>
    void ChangeLevels(std::string_view writerId, F change);

    mutable std::shared_mutex mutex;
    std::map<std::string, std::unique_ptr<Logger>, std::less<>> loggers;
    std::map<std::string, Levels, std::less<>> levelsByWriter{{"", {LogLevel::Info, {}}}};
    std::vector<std::pair<std::string, std::shared_ptr<ILogWriter>>> loggerWriters;
    std::map<Selection, std::shared_ptr<const Writers>, std::less<>> shouldLogCache;
    Filter logFilter;
    std::atomic<bool> hasLogFilter = false;
    std::atomic<int> disableLevel = 0;
};

// The log manager of this process. At first, records of level Info and above go to the console of the engine layer.
class LoggerManager {
public:
    static LoggerManagerImpl &Instance();
    static Logger &GetLogger(std::string_view category) { return Instance().GetLogger(category); }
    template <typename T>
    static Logger &GetLogger() {
        return Instance().GetLogger<T>();
    }
};

}
