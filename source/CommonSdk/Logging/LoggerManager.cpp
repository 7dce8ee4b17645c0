/*
 * Keeps the loggers, the writers and their levels, and routes records to the writers that take
 * them. Dispatch filters a record, asks ShouldLog for the writers and passes the record to each
 * through WriteTo, without holding the lock. ShouldLog caches its selections, so a change to
 * levels or writers has to clear that cache. One mutex guards the loggers, writers, levels, cache
 * and filter: look-ups share it, changes hold it alone.
 */
#include "CommonSdk/Logging/LoggerManager.h"

#include "CommonSdk/Logging/Hostside/HostsideLoggerWriter.h"
#include "Foundation/ProcessState.h"
#include "Foundation/Text.h"
#include "Hostside/Frames/Console.h"

#include <algorithm>

namespace Kelvane::CommonSdk {

namespace {

// At this size ShouldLog empties the whole cache before it adds the next selection, so 500 is also
// the most it holds.
constexpr size_t maxCachedSelections = 500;

// How many records this thread is writing: more than one if a writer logs, too.
thread_local int recordsInWriting = 0;

// The destructor lowers the count even if an exception leaves Dispatch. A count stuck above zero
// would silence the library's own categories on this thread.
struct WritingScope {
    WritingScope() { ++recordsInWriting; }
    ~WritingScope() { --recordsInWriting; }
};

// An exception from the writer or its action is caught here, so that the remaining writers still
// get the record.
void WriteTo(ILogWriter &writer, const LogInfo &record) {
    try {
        if (writer.WriteImmediate(record))
            return;
        if (const Action work = writer.Write(record))
            work();
    } catch (...) {
        Console::Error(MessageOf(std::current_exception()));
    }
}

// Adapters for the simpler kinds of writers.
struct LoggerWriterWrapper : ILogWriter {
    explicit LoggerWriterWrapper(std::shared_ptr<ILoggerWriter> writer) : writer(std::move(writer)) {}
    Action Write(const LogInfo &record) override {
        return writer->Write(record, record.MessageText(), record.exception);
    }
    std::shared_ptr<ILoggerWriter> writer;
};
struct LoggerWriterAsyncWrapper : ILogWriter {
    explicit LoggerWriterAsyncWrapper(std::shared_ptr<ILoggerWriterAsync> writer) : writer(std::move(writer)) {}
    Action Write(const LogInfo &record) override {
        // The function captures a copy of the record, so it doesn't depend on the caller's record
        // when it is called later.
        return writer->Write(
            record.level, record.category, [record] { return record.MessageText(); }, record.exception);
    }
    std::shared_ptr<ILoggerWriterAsync> writer;
};

}

// Look-up and insertion share one exclusive lock, so two threads can't make two loggers for the
// same category. The logger is never deleted, which keeps the returned reference valid.
Logger &LoggerManagerImpl::GetLogger(std::string_view category) {
    const std::unique_lock lock(mutex);
    auto found = loggers.find(category);
    if (found == loggers.end())
        found = loggers.emplace(category, new Logger(*this, category)).first;
    return *found->second;
}

LogLevel LoggerManagerImpl::DefaultLogLevel() const {
    const std::shared_lock lock(mutex);
    // Nothing is checked here: the entry for AllWriters must exist and have a default level. Reset
    // provides it, and the other methods only overwrite the level.
    return *levelsByWriter.find(AllWriters)->second.byDefault;
}

template <typename F>
void LoggerManagerImpl::ChangeLevels(std::string_view writerId, F change) {
    {
        // The inner block releases the lock before the error is logged, since GetLogger locks the
        // same mutex and would wait for this thread forever.
        const std::unique_lock lock(mutex);
        if (const auto found = levelsByWriter.find(writerId); found != levelsByWriter.end()) {
            change(found->second);
            shouldLogCache.clear();
            return;
        }
    }
    GetLogger("LoggerManager")
        .Error("No ILogWriter with id '" + std::string(writerId) + "' exists!", StackTrace::Attach);
}

void LoggerManagerImpl::SetDefaultLogLevel(LogLevel level, std::string_view writerId) {
    ChangeLevels(writerId, [&](Levels &levels) { levels.byDefault = level; });
}

LoggerManagerImpl::LevelsByPrefix LoggerManagerImpl::Categories() const {
    const std::shared_lock lock(mutex);
    return levelsByWriter.find(AllWriters)->second.byPrefix;
}

void LoggerManagerImpl::AddCategory(std::string_view prefix, LogLevel level, std::string_view writerId) {
    ChangeLevels(writerId, [&](Levels &levels) { levels.byPrefix.insert_or_assign(std::string(prefix), level); });
}

// An unknown writer id is ignored here, while ChangeLevels logs an error for it.
void LoggerManagerImpl::RemoveCategory(std::string_view prefix, std::string_view writerId) {
    const std::unique_lock lock(mutex);
    if (const auto found = levelsByWriter.find(writerId); found != levelsByWriter.end())
        found->second.byPrefix.erase(std::string(prefix));
    shouldLogCache.clear();
}

void LoggerManagerImpl::ClearCategories() {
    const std::unique_lock lock(mutex);
    for (auto &[id, levels] : levelsByWriter)
        levels.byPrefix.clear();
    shouldLogCache.clear();
}

void LoggerManagerImpl::AddWriter(std::string_view id, std::shared_ptr<ILogWriter> writer) {
    // Called before the lock is taken, so that the writer can use the manager, for instance to get
    // a logger.
    Require(writer, "writer").SetLoggerManager(*this);
    // Keeps replaced writers alive until the lock is released, since a writer's destructor may log.
    const auto former = WritersById();
    const std::unique_lock lock(mutex);
    // Levels already set for this id stay as they are. They also outlast RemoveWriter, so a writer
    // added again under the id finds them.
    levelsByWriter.try_emplace(std::string(id));
    const auto present = std::ranges::find(loggerWriters, id, [](const auto &entry) { return entry.first; });
    // Replacing in place keeps the writer's position, and with it the order in which Dispatch
    // calls the writers.
    if (present != loggerWriters.end())
        present->second = std::move(writer);
    else
        loggerWriters.emplace_back(id, std::move(writer));
    shouldLogCache.clear();
}

void LoggerManagerImpl::AddWriter(std::shared_ptr<ILogWriter> writer) {
    const std::string id(Require(writer, "writer").Id());
    AddWriter(id.empty() ? Type::OfObject(*writer).FullName() : id, std::move(writer));
}

void LoggerManagerImpl::AddWriter(std::string_view id, std::shared_ptr<ILoggerWriter> writer) {
    AddWriter(id, std::make_shared<LoggerWriterWrapper>(std::move(writer)));
}

void LoggerManagerImpl::AddWriter(std::string_view id, std::shared_ptr<ILoggerWriterAsync> writer) {
    AddWriter(id, std::make_shared<LoggerWriterAsyncWrapper>(std::move(writer)));
}

std::shared_ptr<ILogWriter> LoggerManagerImpl::GetWriter(std::string_view id) const {
    const std::shared_lock lock(mutex);
    const auto found = std::ranges::find(loggerWriters, id, [](const auto &entry) { return entry.first; });
    return found == loggerWriters.end() ? nullptr : found->second;
}

void LoggerManagerImpl::RemoveWriter(std::string_view id) {
    const auto former = WritersById();
    const std::unique_lock lock(mutex);
    std::erase_if(loggerWriters, [id](const auto &entry) { return entry.first == id; });
    shouldLogCache.clear();
}

void LoggerManagerImpl::ClearWriters() {
    const auto former = WritersById();
    const std::unique_lock lock(mutex);
    loggerWriters.clear();
    shouldLogCache.clear();
}

// Must not be called with the mutex held, so callers take this copy before their own lock.
std::vector<std::pair<std::string, std::shared_ptr<ILogWriter>>> LoggerManagerImpl::WritersById() const {
    const std::shared_lock lock(mutex);
    return loggerWriters;
}

// Two threads may both miss the cache and work out the same selection; the later one just
// overwrites the earlier. A selection isn't changed once it is returned, so callers can go through
// it without the lock.
std::shared_ptr<const LoggerManagerImpl::Writers> LoggerManagerImpl::ShouldLog(const Logger &logger, LogLevel level,
                                                                               std::string_view methodName) {
    {
        const std::shared_lock lock(mutex);
        if (const auto cached = shouldLogCache.find(std::tuple(&logger, level, methodName));
            cached != shouldLogCache.end())
            return cached->second;
    }
    const std::unique_lock lock(mutex);
    const auto allows = [&](std::string_view id) { return Allows(id, level, logger.Category(), methodName); };
    const bool allowsAll = allows(AllWriters);
    const auto chosen = std::make_shared<Writers>();
    for (const auto &[id, writer] : loggerWriters) {
        // Either set of levels is enough. With Info for all writers and Debug for one, a Debug
        // record reaches only that one; with Error for that one instead, it still gets Info
        // records.
        if (allowsAll || allows(writer->Id()))
            chosen->push_back(writer);
    }
    if (shouldLogCache.size() >= maxCachedSelections)
        shouldLogCache.clear();
    // Empty selections are cached too, which keeps refused messages cheap.
    shouldLogCache.insert_or_assign({&logger, level, std::string(methodName)}, chosen);
    return chosen;
}

// The most specific entry decides, even if it refuses. For the method "Buy" in "Game.Shop" the
// order is "Game.Shop.Buy", "Game.Shop", "Game", then the writer's default level, if it has one.
// The caller must hold the mutex.
bool LoggerManagerImpl::Allows(std::string_view writerId, LogLevel level, std::string_view category,
                               std::string_view methodName) const {
    const auto levels = levelsByWriter.find(writerId);
    // None needs its own test: as the highest level it would pass every comparison below.
    if (levels == levelsByWriter.end() || level == LogLevel::None)
        return false;
    const auto &[byDefault, byPrefix] = levels->second;
    if (!methodName.empty()) {
        if (const auto method = byPrefix.find(Join(".", {category, methodName})); method != byPrefix.end())
            return level >= method->second;
    }
    for (std::string_view prefix = category;;) {
        if (const auto entry = byPrefix.find(prefix); entry != byPrefix.end())
            return level >= entry->second;
        const size_t dot = prefix.rfind('.');
        if (dot == std::string_view::npos)
            return byDefault && level >= *byDefault;
        prefix = prefix.substr(0, dot);
    }
}

LoggerManagerImpl::Filter LoggerManagerImpl::LogFilter() const {
    const std::shared_lock lock(mutex);
    return logFilter;
}

void LoggerManagerImpl::SetLogFilter(Filter filter) {
    const std::unique_lock lock(mutex);
    // Read before the move, after which the parameter's state is unspecified.
    hasLogFilter = bool(filter);
    logFilter = std::move(filter);
}

std::optional<LogInfo> LoggerManagerImpl::DoLogFilter(LogInfo record) const {
    // Works on a copy, so the lock is free while the filter runs and the filter may call the
    // manager. An empty result drops the record; if the filter throws, the record goes on.
    const Filter filter = LogFilter();
    if (!filter)
        return record;
    try {
        return filter(record);
    } catch (...) {
        Console::Exception(std::current_exception());
        return record;
    }
}

void LoggerManagerImpl::EnableLogging() {
    int level = disableLevel;
    // A failed exchange reloads the level and tries again. From 2, two calls reach 0, and a third
    // changes nothing.
    while (level > 0 && !disableLevel.compare_exchange_weak(level, level - 1)) {
    }
}

bool LoggerManagerImpl::LoggingEnabled(const LogInfo &record) const {
    // Only the library's own categories can be silenced. Without the check of recordsInWriting, a
    // library writer that logs while writing could call itself endlessly.
    return (disableLevel == 0 && recordsInWriting == 0) || !record.category.starts_with("Kelvane.CommonSdk.");
}

void LoggerManagerImpl::Dispatch(const Logger &logger, LogInfo record) {
    const std::optional<LogInfo> filtered = DoLogFilter(std::move(record));
    if (!filtered || !LoggingEnabled(*filtered))
        return;
    // Must come after LoggingEnabled, which would otherwise count this record as a nested one and
    // refuse the library's own records.
    const WritingScope scope;
    // Level and method come from the filtered record, but the category is the logger's. The shared
    // pointer keeps the writers alive if another thread removes them during the loop.
    const std::shared_ptr<const Writers> writers = ShouldLog(logger, filtered->level, filtered->methodName);
    for (const std::shared_ptr<ILogWriter> &writer : *writers)
        WriteTo(*writer, *filtered);
}

// The loggers stay, since references to them are held elsewhere.
void LoggerManagerImpl::Reset() {
    const auto former = WritersById();
    const std::unique_lock lock(mutex);
    levelsByWriter = {{"", {LogLevel::Info, {}}}};
    loggerWriters.clear();
    shouldLogCache.clear();
    logFilter = nullptr;
    hasLogFilter = false;
    disableLevel = 0;
}

namespace {

// Gives the manager its initial configuration, at its first use and on ResetProcessState. The manager itself is never
// destroyed, since its loggers are kept everywhere.
struct ManagerSetup {
    ManagerSetup() { Restore(); }
    ~ManagerSetup() { Restore(); }

    static LoggerManagerImpl &Manager() {
        static auto &manager = *new LoggerManagerImpl;
        return manager;
    }
    static void Restore() {
        // Reset removes the writers, so it has to come first.
        Manager().Reset();
        Manager().AddWriter(HostsideLoggerWriter::Instance());
    }
};

constinit ProcessWide<ManagerSetup> setup;

}

LoggerManagerImpl &LoggerManager::Instance() {
    // Called only so that the setup has run before the manager is handed out. Restore uses
    // Manager() directly, since going through Instance would enter the setup again.
    setup.Get();
    return ManagerSetup::Manager();
}

}
