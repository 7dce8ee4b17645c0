#pragma once

#include "CommonSdk/Logging/LogInfo.h"
#include "CommonSdk/Utils/JsonConverters.h"

#include <filesystem>

namespace Kelvane::CommonSdk {

// A log record as the log service gets it, and as it lies on the disk.
struct LogQueueEntry {
    using Text = std::optional<std::string>;

    static void Describe(TypeDescription<LogQueueEntry> type);
    static LogQueueEntry Of(const LogInfo &record);
    // Records that have the same one are merged into one entry.
    std::string MergeKey() const { return category.value_or("") + '$' + message.value_or(""); }

    Text id;
    int32_t count = 1;
    Converted<StringEnumConverter<LogLevel>> level;
    Text category;
    Text message;
    Text logContext;
    Text exception;
    Text stackTrack;
    int64_t timestamp = 0;
    Text method;
    Text path;
    int32_t lineNumber = 0;
};

// The log entries of one upload.
struct LogBatch {
    // Empty where nothing is kept on the disk.
    std::filesystem::path directory;
    std::vector<LogQueueEntry> entries;
};

// Keeps batches on the disk until the log service has them: a directory for each, with a file for each entry. After the
// first failure it keeps nothing any more.
class LogBatchStore {
public:
    using Path = std::filesystem::path;

    // Marks a batch that has been sent.
    static constexpr std::string_view InFlightFile = ".inflight";

    struct Found {
        std::vector<LogBatch> inFlight;
        // All that was still being collected, as one batch.
        LogBatch open;
    };

    // With an empty path it keeps nothing.
    explicit LogBatchStore(Path cacheDir)
        : cacheDir(std::move(cacheDir)), persistenceEnabled(!this->cacheDir.empty()) {}

    // What earlier runs have left.
    Found Load();
    Path CreateBatch();
    void MarkInFlight(const Path &batch) const;
    void DeleteBatch(const Path &batch);

    // Unless it is there already.
    void PersistLogEntry(const Path &batch, const LogQueueEntry &entry);
    void DeleteLogEntry(const Path &batch, const std::string &id);

private:
    static std::vector<LogQueueEntry> ReadEntries(const Path &batch);
    void Take(LogBatch batch, Found &found);
    // Does the work unless nothing is kept. The message has {0} for the reason.
    void OnDisk(std::string_view failure, const std::function<void()> &work);

    const Path cacheDir;
    bool persistenceEnabled;
};

}
