#include "CommonSdk/Logging/LogBatchStore.h"

#include "CommonSdk/Logging/LoggerManager.h"
#include "CommonSdk/Utils/JsonExtensions.h"
#include "Foundation/FileStream.h"
#include "Foundation/Files.h"
#include "Foundation/Text.h"

#include <algorithm>

namespace Kelvane::CommonSdk {

namespace fs = std::filesystem;

static Logger &BatchLog() { return LoggerManager::GetLogger("Kelvane.CommonSdk.Logging.ServiceLoggerWriter"); }

static LogQueueEntry::Text NoneIfEmpty(std::string text) {
    return text.empty() ? std::nullopt : std::optional(std::move(text));
}

void LogQueueEntry::Describe(TypeDescription<LogQueueEntry> type) {
    type.Field<&LogQueueEntry::id>("guid")
        .Field<&LogQueueEntry::count>("visits")
        .Field<&LogQueueEntry::level>("level")
        .Field<&LogQueueEntry::category>("category")
        .Field<&LogQueueEntry::message>("message")
        .Field<&LogQueueEntry::logContext>("logContext")
        .Field<&LogQueueEntry::exception>("exception", OmitNull())
        .Field<&LogQueueEntry::stackTrack>("stackTrace", OmitNull())
        .Field<&LogQueueEntry::timestamp>("epochMs")
        .Field<&LogQueueEntry::method>("method")
        .Field<&LogQueueEntry::path>("path")
        .Field<&LogQueueEntry::lineNumber>("line");
}

LogQueueEntry LogQueueEntry::Of(const LogInfo &record) {
    LogQueueEntry entry{.id = ToText(record.id),
                        .level = record.level,
                        .category = NoneIfEmpty(record.category),
                        .message = NoneIfEmpty(record.MessageText()),
                        .logContext = NoneIfEmpty(record.logContext),
                        .timestamp = record.timestamp,
                        .method = NoneIfEmpty(record.methodName),
                        .path = NoneIfEmpty(record.path),
                        .lineNumber = record.lineNumber};
    if (!record.exception)
        return entry;
    entry.exception = MessageOf(record.exception);
    try {
        std::rethrow_exception(record.exception);
    } catch (const Error &error) {
        entry.stackTrack = error.StackText();
    } catch (...) {
    }
    return entry;
}

LogBatchStore::Found LogBatchStore::Load() {
    Found found;
    OnDisk("Failed loading log entry from storage: {0}", [&] {
        if (!fs::is_directory(cacheDir))
            return;
        for (const fs::directory_entry &batch : std::vector(fs::directory_iterator(cacheDir), {})) {
            if (batch.is_directory())
                Take({batch.path(), ReadEntries(batch.path())}, found);
        }
    });
    return found;
}

void LogBatchStore::Take(LogBatch batch, Found &found) {
    if (batch.entries.empty())
        return DeleteBatch(batch.directory);
    if (fs::exists(batch.directory / InFlightFile))
        return found.inFlight.push_back(std::move(batch));
    if (found.open.directory.empty())
        found.open.directory = batch.directory;
    for (const LogQueueEntry &entry : batch.entries) {
        PersistLogEntry(found.open.directory, entry);
        found.open.entries.push_back(entry);
    }
    if (batch.directory != found.open.directory)
        DeleteBatch(batch.directory);
}

std::vector<LogQueueEntry> LogBatchStore::ReadEntries(const Path &batch) {
    std::vector<LogQueueEntry> entries;
    for (const fs::directory_entry &file : fs::directory_iterator(batch)) {
        if (file.path().filename() == InFlightFile)
            continue;
        try {
            LogQueueEntry entry = FromJson<LogQueueEntry>(ReadFile(file.path()));
            // The id must be valid since it also serves as a file name.
            if (!Uuid::TryParse(entry.id.value_or("")))
                throw FormatError("The entry has no id");
            entries.push_back(std::move(entry));
        } catch (const Error &error) {
            BatchLog().Error(std::current_exception(), "Failed loading log entry from storage: " + error.Message());
        }
    }
    std::ranges::stable_sort(entries, {}, &LogQueueEntry::timestamp);
    return entries;
}

fs::path LogBatchStore::CreateBatch() {
    if (!persistenceEnabled)
        return {};
    const Path batch = cacheDir / ToText(Uuid::Random());
    try {
        fs::create_directories(batch);
    } catch (const fs::filesystem_error &) {
        persistenceEnabled = false;
        BatchLog().Error(std::current_exception(),
                         "Could not create cache directory " + batch.string() + ", logging persistence disabled!");
    }
    return batch;
}

void LogBatchStore::MarkInFlight(const Path &batch) const {
    if (persistenceEnabled)
        TouchFile(batch / InFlightFile);
}

void LogBatchStore::DeleteBatch(const Path &batch) {
    OnDisk("Could not delete cache directory {0}", [&] { fs::remove_all(batch); });
}

void LogBatchStore::PersistLogEntry(const Path &batch, const LogQueueEntry &entry) {
    OnDisk("Could not write cache entry {0}", [&] {
        if (fs::exists(batch / *entry.id))
            return;
        // Written without waiting for the disk, as a hundred entries may be stored while the app pauses.
        FileStream file(batch / *entry.id, FileMode::Write);
        file.Write(ToJson(entry));
        file.Close();
    });
}

void LogBatchStore::DeleteLogEntry(const Path &batch, const std::string &id) {
    OnDisk("Could not delete cache entry {0}", [&] { fs::remove(batch / id); });
}

void LogBatchStore::OnDisk(std::string_view failure, const std::function<void()> &work) {
    if (!persistenceEnabled)
        return;
    try {
        work();
    } catch (const std::exception &error) {
        persistenceEnabled = false;
        BatchLog().Error(std::current_exception(), failure, error.what());
    }
}

}
