/*
 * Keeps an index in memory of the files below a root directory: a list from oldest to newest, a
 * map from hashed key to list place, and the sum of the lengths. Reads, writes and removals go
 * through InitCache, which fills the index from the directory once. They run inside TryCacheWork,
 * so a failure ends in a logged warning and, for a read or write, in the removal of the entry.
 */
#include "CommonSdk/Caches/FileSystemCache.h"

#include "CommonSdk/Logging/LoggerManager.h"
#include "CommonSdk/Utils/StringUtils.h"

#include <algorithm>
#include <chrono>

namespace Kelvane::CommonSdk {

namespace fs = std::filesystem;

namespace {

// Change this when the layout of the files changes: CacheUpgrade then empties a cache written
// under another value.
constexpr std::string_view cacheLayoutVersion = "1";

Logger &FileCacheLog() {
    static Logger &log = LoggerManager::GetLogger("Kelvane.CommonSdk.Collections.FileSystemCache");
    return log;
}

// Does the work, and returns whether it succeeded. An exception is logged with the warning, in which {0} stands for the
// key and {1} for the reason.
template <typename F>
bool TryCacheWork(std::string_view warning, std::string_view key, F work) {
    try {
        work();
        return true;
    } catch (...) {
        FileCacheLog().Warn(std::current_exception(), warning, key, MessageOf(std::current_exception()));
        return false;
    }
}

// The version file lies beside the root, so that RemoveAllEntries spares it: /data/cache gives
// /data/.cache.version. The leading dot makes ListFiles skip it if the root lies within another
// cache.
fs::path VersionFileOf(const fs::path &root) {
    return root.parent_path() / ('.' + root.filename().string() + ".version");
}

DateTime WriteTimeOf(const fs::directory_entry &file) {
    using namespace std::chrono;
    const auto sinceEpoch = file_clock::to_sys(file.last_write_time()).time_since_epoch();
    return DateTime::FromUnixMilliseconds(duration_cast<milliseconds>(sinceEpoch).count());
}

}

CacheFiles::CacheFiles(const Path &root, std::shared_ptr<IExecutor> executor) : PruningCache(std::move(executor)) {
    try {
        fs::create_directories(root);
        // A path such as data/ has no file name, which VersionFileOf needs, so data is taken
        // instead. The absolute path stays right if the working directory changes.
        cacheRoot = fs::absolute(root.has_filename() ? root : root.parent_path());
    } catch (const fs::filesystem_error &error) {
        FileCacheLog().Error(
            std::current_exception(),
            "An error occurred creating the directory for the file system cache, caching will be disabled: {0}",
            error.what());
    }
}

bool CacheFiles::InitCache() {
    if (cacheRoot.empty())
        return false;
    // The flag is set before the work, because CacheUpgrade may call RemoveAllEntries, which calls
    // InitCache again; that inner call must return at once.
    if (std::exchange(cacheInitialized, true))
        return true;
    CacheUpgrade();
    std::vector<CacheEntry> found = ListFiles();
    std::ranges::stable_sort(found, {}, &CacheEntry::time);
    for (CacheEntry &entry : found)
        Index(std::move(entry));
    // The first pruning comes after a millisecond, not a whole interval, so that files from
    // earlier runs soon meet the limits.
    StartPruneJob(1);
    return true;
}

void CacheFiles::CacheUpgrade() {
    try {
        const Path versionFile = VersionFileOf(cacheRoot);
        if (fs::exists(versionFile) && ReadFile(versionFile) == cacheLayoutVersion)
            return;
        // A missing version file counts as another version, so the first use empties the root of
        // whatever it holds.
        RemoveAllEntries();
        WriteFile(versionFile, cacheLayoutVersion);
    } catch (const std::exception &) {
        // If the upgrade fails, the cache works with the entries that it finds.
    }
}

std::vector<CacheFiles::CacheEntry> CacheFiles::ListFiles() const {
    std::vector<CacheEntry> found;
    for (fs::recursive_directory_iterator file(cacheRoot), end; file != end; ++file) {
        const std::string name = file->path().filename().string();
        // Skips the files of another cache whose root lies within this one.
        if (file->is_directory() && fs::exists(VersionFileOf(file->path())))
            file.disable_recursion_pending();
        else if (file->is_regular_file() && !name.starts_with('.'))
            found.push_back({name, file->path(), WriteTimeOf(*file), file->file_size()});
    }
    return found;
}

std::string CacheFiles::HashKey(const Key &key) { return StringUtils::ToMd5(key.serialize()); }

// An older entry must go first, as emplace would leave the map's existing place unchanged. Its
// file isn't deleted.
void CacheFiles::Index(CacheEntry entry) {
    if (const auto known = cache.find(entry.hashKey); known != cache.end())
        Unindex(known->second);
    totalSize += entry.length;
    list.push_back(std::move(entry));
    cache.emplace(list.back().hashKey, std::prev(list.end()));
}

CacheFiles::CacheEntry CacheFiles::Unindex(Place place) {
    // The entry is moved out first, because its key and length are needed after the list node is
    // gone.
    CacheEntry entry = std::move(*place);
    list.erase(place);
    cache.erase(entry.hashKey);
    totalSize -= entry.length;
    return entry;
}

void CacheFiles::WriteEntry(const Key &key, const std::function<int64_t(const Path &file)> &write) {
    const auto put = [&] {
        if (!InitCache())
            return;
        const std::string hash = HashKey(key);
        // A hash that begins with 3f goes into the subdirectory 3f under its full name, which
        // ListFiles later takes as the hash key.
        const Path file = cacheRoot / hash.substr(0, 2) / hash;
        // Indexes the entry before its file is written, so that RemoveEntry finds and deletes a half-written file.
        Index({hash, file, DateTime::UtcNow()});
        fs::create_directories(file.parent_path());
        // Replaces the provisional entry of length 0. If 40 bytes overwrite an entry of 100 and
        // totalSize was 500, the first Index brings it to 400 and this one to 440.
        Index({hash, file, DateTime::UtcNow(), uint64_t(write(file))});
        FileCacheLog().Debug("Cache Put for key '{0}', file {1}", key.text, file.native());
    };
    if (!TryCacheWork("An error occurred writing a cache entry for key '{0}' to the file system: {1}", key.text, put))
        RemoveEntry(key);
}

void CacheFiles::ReadEntry(const Key &key, const std::function<void(const Path &file)> &read) {
    const auto get = [&] {
        if (!InitCache())
            return;
        const auto known = cache.find(HashKey(key));
        if (known == cache.end() || known->second->Expired(MaxAge()) || !fs::exists(known->second->name)) {
            // Does nothing for an unknown key; an entry that has expired or lost its file leaves
            // the index here.
            RemoveEntry(key);
            return FileCacheLog().Debug("Cache miss for key '{0}'", key.text);
        }
        const Place entry = known->second;
        FileCacheLog().Debug("Cache hit for key '{0}', file {1}", key.text, entry->name.native());
        read(entry->name);
        if (useLastAccessTime) {
            entry->time = DateTime::UtcNow();
            // The list must stay ordered by time, or Prune would remove entries in recent use.
            // Splicing keeps iterators valid, so the map needs no update.
            list.splice(list.end(), list, entry);
        }
    };
    if (!TryCacheWork("An error occurred reading a cache entry for key '{0}' to the file system: {1}", key.text, get))
        RemoveEntry(key);
}

bool CacheFiles::HasEntry(const Key &key) { return InitCache() && cache.contains(HashKey(key)); }

int32_t CacheFiles::CountEntries() { return InitCache() ? int32_t(list.size()) : 0; }

void CacheFiles::RemoveEntry(const Key &key) {
    TryCacheWork("An error occurred invalidating a cache entry with key {0} from the file system: {1}", key.text, [&] {
        if (!InitCache())
            return;
        if (const auto known = cache.find(HashKey(key)); known != cache.end()) {
            FileCacheLog().Debug("Cache invalidate for key '{0}', file {1}", key.text, known->second->name.native());
            InvalidateNode(known->second);
        }
    });
}

void CacheFiles::RemoveAllEntries() {
    TryCacheWork("An error occurred invalidating all cache entries from the file system: {1}", "", [&] {
        if (!InitCache())
            return;
        FileCacheLog().Debug("Cache Invalidate All");
        cache.clear();
        list.clear();
        totalSize = 0;
        // Deletes the whole tree without DeleteFile, so files that aren't indexed go too, as
        // CacheUpgrade needs before the index is filled.
        fs::remove_all(cacheRoot);
        fs::create_directories(cacheRoot);
    });
}

// Works from the front of the list, where the oldest entries are. With a MaxSize of 3 and 5
// entries, the two oldest go. A failed deletion ends the round, but its entry has left the index
// by then.
void CacheFiles::Prune() {
    Logger &log = FileCacheLog();
    const auto removeOldest = [&](std::string_view reason, const auto &...figures) {
        log.Debug(reason, figures..., list.front().name.native());
        InvalidateNode(list.begin());
    };
    TryCacheWork("An error occurred pruning cache entry values from the file system: {1}", "", [&] {
        log.Debug("Cache pruning starting on path {0} with {1} files.", cacheRoot.native(), list.size());
        while (IsOverMaxSize(list.size()))
            removeOldest("Cache over max entries ({0} > {1}), removing {2}", list.size(), MaxSize());
        while (IsOverMaxBytes(totalSize))
            removeOldest("Cache over max storage ({0} > {1}), removing {2}", totalSize, MaxUnsignedBytes());
        while (!list.empty() && list.front().Expired(MaxAge()))
            removeOldest("Entry older than maxage {0}, removing {1}", MaxAge());
        log.Debug("Cache pruning complete on path {0} with {1} files.", cacheRoot.native(), list.size());
    });
}

}
