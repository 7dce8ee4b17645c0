#pragma once

#include "CommonSdk/Logging/LogInfo.h"
#include "CommonSdk/Utils/JsonConverters.h"

#include <filesystem>

namespace Kelvane::CommonSdk {

// A log record in the form in which it is sent to the log service and stored on the disk.
struct LogQueueEntry {
    using Text = std::optional<std::string>;

    static void Describe(TypeDescription<LogQueueEntry> type);
    static LogQueueEntry Of(const LogInfo &record);
    // Records with the same key are merged into one entry.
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
    // Empty if nothing is stored on the disk.
    std::filesystem::path directory;
    std::vector<LogQueueEntry> entries;
};

// Stores batches on the disk until the log service has accepted them: a directory for each batch, with a file for each
// entry. After the first failure nothing is stored any more.
class LogBatchStore {
public:
    using Path = std::filesystem::path;

    // The name of the file that marks a batch as being sent.
    static constexpr std::string_view InFlightFile = ".inflight";

    struct Found {
        std::vector<LogBatch> inFlight;
        // All entries that no upload had included yet, joined into one batch.
        LogBatch open;
    };

    // With an empty path nothing is stored.
    explicit LogBatchStore(Path cacheDir)
        : cacheDir(std::move(cacheDir)), persistenceEnabled(!this->cacheDir.empty()) {}

    // Reads the batches that earlier runs have left.
    Found Load();
    Path CreateBatch();
    void MarkInFlight(const Path &batch) const;
    void DeleteBatch(const Path &batch);

    // Does nothing if the entry is stored already.
    void PersistLogEntry(const Path &batch, const LogQueueEntry &entry);
    void DeleteLogEntry(const Path &batch, const std::string &id);

private:
    static std::vector<LogQueueEntry> ReadEntries(const Path &batch);
    void Take(LogBatch batch, Found &found);
    // Does the work if storing is enabled. In the failure message, {0} stands for the reason.
    void OnDisk(std::string_view failure, const std::function<void()> &work);

    const Path cacheDir;
    bool persistenceEnabled;
};

}
