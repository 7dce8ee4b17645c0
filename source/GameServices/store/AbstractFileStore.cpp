/*
 * Gathers changes of a store into few file writes. Each change starts a timer whose end calls
 * Flush, which has the derived class write its files. In the background there is no waiting, and
 * every change is written at once. The rest are helpers for derived classes: paths, reading,
 * writing and a warning about low disk space.
 */
#include "GameServices/store/AbstractFileStore.h"

#include "Foundation/ByteOrderMark.h"
#include "Foundation/Files.h"
#include "Foundation/Json.h"
#include "GameServices/file/FileSystem.h"

#include <fstream>

namespace gs::store {

void AbstractFileStore::OnConstructed() {
    Sys().OnForeground.Add(Delegate(this, &AbstractFileStore::OnForeground));
    Sys().OnBackground.Add(Delegate(this, &AbstractFileStore::OnBackground));
}

void AbstractFileStore::OnDispose() {
    // Calls WriteStore itself, because Flush does nothing once the client is no longer alive. A
    // pending timer means that there are unwritten changes.
    if (flushTimer.IsPending())
        WriteStore();
}

void AbstractFileStore::DidUpdateStore(const OptionalText &) {
    if (inBackground)
        return Flush();
    const int64_t now = Sys().EpochMilliseconds();
    // Counts from the first unwritten change. If that was at 0 ms, a change at 4900 still restarts
    // the timer, while one at 5000 leaves the timer as it is, to run out at its earlier time.
    if (flushDelayInitTimestamp && now - *flushDelayInitTimestamp >= FLUSH_DELAY_MAX)
        return logger.Warn("Flush() has been called multiple times and flush delay has been exceed its max time");
    flushTimer.Start(flushDelay, Delegate(this, &AbstractFileStore::Flush));
    flushDelayInitTimestamp = flushDelayInitTimestamp.value_or(now);
}

void AbstractFileStore::Flush() {
    // Writes nothing after this client's end, since the files may already belong to the next one.
    if (!IsAlive())
        return;
    flushDelayInitTimestamp.reset();
    flushTimer.Cancel();
    WriteStore();
}

void AbstractFileStore::OnBackground() {
    // The flag is set before the write and makes a repeated notice do nothing.
    if (!std::exchange(inBackground, true))
        Flush();
}

void AbstractFileStore::OnForeground() {
    // Tries again only on a real return from the background, and only if a write has failed.
    if (std::exchange(inBackground, false) && storageFailureFlag)
        RetryAfterFailure();
}

// Example: for a file of 10 MB, 20 MB are needed. With 15 MB free it announces once and remembers
// 15. At 18 it stays silent; at 25 it forgets the value, so that the next shortage is announced
// again. The file must exist, as file_size throws otherwise.
void AbstractFileStore::CheckDiskSpace(const Path &file) {
    const int64_t available = fileSystem.SpaceAvailable();
    const int64_t needed = int64_t(file_size(file)) * LOW_STORAGE_THRESHOLD_MULTIPLIER;
    if (lastCheckedStorageSpaceAvailable) {
        if (available > std::max(needed, *lastCheckedStorageSpaceAvailable))
            lastCheckedStorageSpaceAvailable.reset();
    } else if (available <= needed) {
        lastCheckedStorageSpaceAvailable = available;
        Announce(OnStorageLow);
    }
}

std::filesystem::path AbstractFileStore::WholeStoreFile(std::string_view extension) const {
    // Without a store id, the extension "json" gives "gsFileStore.json"; the id "7" gives
    // "gsFileStore7.json".
    return Sys().PersistentDataPath() / Format("gsFileStore{0}.{1}", StoreId().value_or(""), extension);
}

bool AbstractFileStore::Exists(const Path &file) {
    std::error_code ignored;
    return exists(file, ignored);
}

Value AbstractFileStore::ReadJson(const Path &file) { return Json::Parse(WithoutByteOrderMark(ReadFile(file))); }

void AbstractFileStore::WriteText(const Path &file, std::string_view text) {
    create_directories(file.parent_path());
    std::ofstream stream(file, std::ios::binary);
    // Flushes before the check, since a full disk may show only when the buffer is written. A file
    // that couldn't be opened ends here too.
    if (!(stream << text).flush())
        throw FileError("Cannot write " + file.string());
}

}
