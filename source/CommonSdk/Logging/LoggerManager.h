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

// Decides which log records are written where. Every writer has an id; levels are set for all writers or for one id, in
// general and by the beginning of a category: of the levels for a.b.c, a.b and a, the first one counts for a.b.c, and
// one for a.b.c.Run before them in the method Run. A record that may go to all writers goes to all; else it goes to
// those whose own levels let it through. Everything may be called from any thread.
class LoggerManagerImpl {
public:
    using Writers = std::vector<std::shared_ptr<ILogWriter>>;
    using LevelsByPrefix = std::map<std::string, LogLevel, std::less<>>;
    // Answers with what to log in place of a record, or with none.
    using Filter = Delegate<std::optional<LogInfo>(const LogInfo &)>;

    // The id that stands for every writer.
    static constexpr std::string_view AllWriters = "";

    Logger &GetLogger(std::string_view category);
    // The logger of a class is named like the class, without the arguments of a template.
    template <typename T>
    Logger &GetLogger() {
        const std::string_view name = Type::Of<T>().FullName();
        return GetLogger(name.substr(0, name.find('<')));
    }

    LogLevel DefaultLogLevel() const;
    void SetDefaultLogLevel(LogLevel level, std::string_view writerId = AllWriters);
    // A copy of the levels that hold for all writers.
    LevelsByPrefix Categories() const;
    void AddCategory(std::string_view prefix, LogLevel level, std::string_view writerId = AllWriters);
    void RemoveCategory(std::string_view prefix, std::string_view writerId = AllWriters);
    // For every writer.
    void ClearCategories();

    // Takes the place of the writer that has this id. Without an id it is the writer's own, or the name of its class.
    void AddWriter(std::string_view id, std::shared_ptr<ILogWriter> writer);
    void AddWriter(std::shared_ptr<ILogWriter> writer);
    // The simpler kinds have no id of their own.
    void AddWriter(std::string_view id, std::shared_ptr<ILoggerWriter> writer);
    void AddWriter(std::string_view id, std::shared_ptr<ILoggerWriterAsync> writer);
    std::shared_ptr<ILogWriter> GetWriter(std::string_view id) const;
    void RemoveWriter(std::string_view id);
    void ClearWriters();
    // Copies, in the order in which the writers came.
    std::vector<std::pair<std::string, std::shared_ptr<ILogWriter>>> WritersById() const;

    // The writers that take such a record.
    std::shared_ptr<const Writers> ShouldLog(const Logger &logger, LogLevel level, std::string_view methodName);

    Filter LogFilter() const;
    void SetLogFilter(Filter filter);
    bool HasLogFilter() const { return hasLogFilter; }
    std::optional<LogInfo> DoLogFilter(LogInfo record) const;

    // Keeps out what the client libraries log about themselves, as long as there are more calls of the first than of
    // the second. While a thread writes a record, that holds for what it logs there.
    void DisableLogging() { ++disableLevel; }
    void EnableLogging();
    bool LoggingEnabled(const LogInfo &record) const;

    // Filters the record and hands it to the writers.
    void Dispatch(const Logger &logger, LogInfo record);
    // To the start, where records go nowhere. The loggers stay.
    void Reset();

private:
    struct Levels {
        std::optional<LogLevel> byDefault;
        LevelsByPrefix byPrefix;
    };
    using Selection = std::tuple<const Logger *, LogLevel, std::string>;

    // Whether the levels set for this id let the record through. Without any they let none through.
    bool Allows(std::string_view writerId, LogLevel level, std::string_view category,
                std::string_view methodName) const;
    // Changes the levels of a known writer id. Another one is reported.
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

// The log manager of this process. From the start everything from Info up goes to the console of the engine layer.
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
