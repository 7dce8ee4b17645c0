/*
 * Stores assets as files and keeps a table, meta, of their expiry, last reading and size, which
 * goes to the persistence together with the keys of unfinished writes and deletions. A file
 * operation first adds a Wait for its path and then calls the file system; BindForFileEvent brings
 * the outcome to the main thread, where OnFileEvent runs the matching step, and that step updates
 * the table and raises the event for the caller. Assets already in memory are served without a
 * read. Recover repairs what the last run left behind, and the water marks decide when new assets
 * are refused and old ones deleted.
 */
#include "GameServices/cache/LocalCacheManager.h"

#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"
#include "Foundation/Uri.h"
#include "GameServices/data/Data.h"
#include "GameServices/data/TextLists.h"

namespace gs::cache {

namespace {

// Escaping turns a key into a single file name: "a/b" becomes "assets/a%2Fb" and not a file in a
// folder "a".
std::string PathOf(const std::string &key) { return "assets/" + Uri::EscapeDataString(key); }

// A missing or unreadable number gives 0, so an entry without "expireAt" counts as expired, one
// without "readAt" as read longest ago, and one without "size" as taking no space.
int64_t NumberIn(const Value &entry, std::string_view key) {
    return Lenient<int64_t>(data::Data::As(entry), key).value_or(0);
}

CacheEventArgs Refusal(const std::string &key, const char *reason) {
    return {key, nullptr, std::make_exception_ptr(Error(reason))};
}

// Removes one occurrence only: two writes of the same key list it twice, and each takes its own
// mark away when it ends.
void RemoveOne(std::vector<std::string> &keys, const std::string &key) {
    if (const auto found = std::ranges::find(keys, key); found != keys.end())
        keys.erase(found);
}

}

// An asset that outlives its manager counts as expired.
class LocalCacheManager::LocalCacheAsset final : public CacheAsset {
public:
    // The dictionary is the very entry that stands in the manager's table, not a copy. MarkRead
    // therefore also changes what FindLeastRecentlyUsedKey sees and what Persist stores.
    LocalCacheAsset(LocalCacheManager &manager, std::string key, Dictionary meta, std::shared_ptr<const Bytes> obj)
        : manager(&manager), key(std::move(key)), meta(std::move(meta)), obj(std::move(obj)) {}

    const Bytes &Data() const override { return *obj; }
    int64_t TTL() const override {
        return manager ? NumberIn(meta, "expireAt") - manager->sys.EpochMilliseconds() : -1;
    }
    void Del() override {
        // Passes a copy of the key, because the deletion drops the manager's pointer to this
        // asset; if that was the last one, the member would vanish while still in use.
        if (manager)
            manager->DeleteAsset(std::string(key));
    }
    void MarkRead(int64_t now) { meta.Set("readAt", now); }

private:
    const Ref<LocalCacheManager> manager;
    const std::string key;
    const Dictionary meta;
    const std::shared_ptr<const Bytes> obj;
};

// The order matters. Registering can run Recover, which deletes files and so needs the event
// bindings and the settings in place.
void LocalCacheManager::OnConstructed() {
    BindForFileEvent(fileSys.FileDeleteSuccess, FileEvent::DeleteSuccess);
    BindForFileEvent(fileSys.FileDeleteFailure, FileEvent::DeleteFailure);
    BindForFileEvent(fileSys.FileReadSuccess, FileEvent::ReadSuccess);
    BindForFileEvent(fileSys.FileReadFailure, FileEvent::ReadFailure);
    BindForFileEvent(fileSys.FileWriteSuccess, FileEvent::WriteSuccess);
    BindForFileEvent(fileSys.FileWriteFailure, FileEvent::WriteFailure);
    CheckIfEnabled();
    config.ConfigChanged.Add({this, [this](const auto &) { CheckIfEnabled(); }});
    handle = persistence.Register(*this);
}

// Passes the file system's events on to the main thread: reads and writes end on another thread.
void LocalCacheManager::BindForFileEvent(file::FileSystem::Event &event, FileEvent kind) {
    const Delegate deliver(this, &LocalCacheManager::OnFileEvent);
    event.Add({this, [this, deliver, kind](const file::FileEventArgs &args) {
                   // The copying capture keeps the arguments, with the buffer that was read, until
                   // the main thread gets to them. An event already on the main thread is
                   // delivered within the call, which ClearSpace relies on for deletions.
                   if (sys.IsMainThread())
                       deliver(kind, args);
                   else
                       sys.DelayedExecution(0, [=] { deliver(kind, args); });
               }});
}

// One event settles all waits for its path and kind. If an asset is requested twice before its
// file is read, the first ReadSuccess answers both requests and the second finds nothing to do.
// The waits are taken out before the steps run, because a step can add new waits and so change the
// vector.
void LocalCacheManager::OnFileEvent(FileEvent kind, const file::FileEventArgs &args) {
    std::vector<FileStep> steps;
    std::erase_if(waits, [&](const Wait &wait) {
        if (wait.path != args.Path || (kind != wait.success && kind != wait.failure))
            return false;
        steps.push_back(kind == wait.success ? wait.onSuccess : wait.onFailure);
        return true;
    });
    for (const FileStep &step : steps)
        step(args);
}

void LocalCacheManager::CheckIfEnabled() {
    const Dictionary settings = DictionaryAt(config.Gs(), "cache");
    enabled = Lenient<bool>(settings, "enabled").value_or(false);
    timeout = Lenient<int64_t>(settings, "timeout").value_or(DEFAULT_TIMEOUT);
    maxUsage = Lenient<int64_t>(settings, "maxUsage").value_or(0);
    CalculateWaterMarks();
}

// An asset is still fresh in the very millisecond of its "expireAt", when its TTL is 0.
bool LocalCacheManager::IsFresh(const std::string &key) const {
    return DictionaryAt(meta, key) && NumberIn(meta[key], "expireAt") >= sys.EpochMilliseconds();
}

bool LocalCacheManager::HasAsset(const std::string &key) const {
    return fileSys.Enabled() && enabled && IsFresh(key) && fileSys.Exists(PathOf(key));
}

// Looks in memory first, then on the disk. An expired asset is reported as missing, but its entry
// and file stay until it is deleted or cached anew, or until the next Recover.
void LocalCacheManager::GetAsset(const std::string &key) {
    if (!enabled || !fileSys.Enabled())
        return Raise(AssetMissing, Refusal(key, enabled ? "FileSystem is disabled" : "Cache is disabled"));
    if (IsFresh(key)) {
        if (const auto loaded = assets.find(key); loaded != assets.end())
            return OnFound(key, loaded->second);
        if (fileSys.Exists(PathOf(key)))
            return ReadAsset(key);
        // The file has gone although the table lists it, so the entry is dropped and HasAsset and
        // Count no longer rest on it.
        meta.Remove(key);
    }
    Raise(AssetMissing, {key});
}

// Holds on to the entry as it is before the read, so that onRead can tell whether the table still
// has the same one. The caller gets the bytes in either case.
void LocalCacheManager::ReadAsset(const std::string &key) {
    const auto onRead = [this, key, entry = meta[key].AsDictionary()](const file::FileEventArgs &args) {
        const auto asset = std::make_shared<LocalCacheAsset>(*this, key, entry, args.Buffer);
        // The asset may have been deleted or replaced during the reading.
        if (DictionaryAt(meta, key) == entry)
            assets[key] = asset;
        OnFound(key, asset);
    };
    const auto onFailure = [this, key](const file::FileEventArgs &args) {
        // Drops the entry and the unreadable file, so that the next GetAsset doesn't try it again.
        // The deletion raises its own event as well.
        DeleteAsset(key);
        Raise(AssetMissing, {key, nullptr, args.Error});
    };
    // The wait must be in place before the call, or an event raised within it would find no step
    // to run. Write and Delete follow the same order.
    waits.push_back({PathOf(key), FileEvent::ReadSuccess, onRead, FileEvent::ReadFailure, onFailure});
    fileSys.Read(PathOf(key));
}

void LocalCacheManager::OnFound(const std::string &key, const std::shared_ptr<LocalCacheAsset> &asset) {
    asset->MarkRead(sys.EpochMilliseconds());
    Raise(AssetFound, {key, asset});
    Save();
}

void LocalCacheManager::Cache(const std::string &key, std::shared_ptr<const Bytes> bytes) {
    const char *reason = !enabled             ? "Cache is disabled"
                         : !bytes             ? "Object to be cached is null"
                         : !fileSys.Enabled() ? "FileSystem is disabled"
                                              : nullptr;
    if (reason)
        return Raise(AssetCacheFailure, Refusal(key, reason));
    // Reaching the mark is already too much: with a mark of 900 and 800 in use, 100 more bytes are
    // refused, and ClearSpace then deletes down to 720. The refused asset isn't tried again; the
    // caller has to cache it anew. With a maxUsage of 0 even an empty asset is refused. An older
    // version under the same key still counts as used space.
    if (currentUsage + int64_t(bytes->size()) >= highWaterMark) {
        Raise(AssetCacheFailure, Refusal(key, "FileSystem does not have enough space"));
        return ClearSpace();
    }
    // The step shares ownership of the bytes, so they live until the write ends and then serve the
    // asset from memory without a read.
    const auto onWritten = [=, this](const file::FileEventArgs &args) { OnWritten(key, bytes, args.Size); };
    const auto onFailure = [this, key](const file::FileEventArgs &args) {
        DeleteAsset(key);
        RemoveOne(currentWrites, key);
        Raise(AssetCacheFailure, {key, nullptr, args.Error});
    };
    // Saves the key before the write begins, so that the next start knows of a write that was cut short.
    currentWrites.push_back(key);
    Save();
    waits.push_back({PathOf(key), FileEvent::WriteSuccess, onWritten, FileEvent::WriteFailure, onFailure});
    fileSys.Write(PathOf(key), bytes);
}

void LocalCacheManager::OnWritten(const std::string &key, const std::shared_ptr<const Bytes> &bytes, int64_t size) {
    RemoveOne(currentWrites, key);
    const int64_t now = sys.EpochMilliseconds();
    // The size is the one the file system reports. This one dictionary goes into both the table
    // and the asset.
    const Dictionary entry{{"expireAt", now + timeout}, {"readAt", now}, {"size", size}};
    meta.Set(key, entry);
    Raise(AssetCacheSuccess, {key, assets[key] = std::make_shared<LocalCacheAsset>(*this, key, entry, bytes)});
    CalculateUsage();
    Save();
}

void LocalCacheManager::DeleteAsset(const std::string &key) {
    if (enabled)
        DeleteAssetInternal(key);
    else
        Raise(AssetDeleteFailure, Refusal(key, "Cache is disabled"));
}

// Works even while the cache is off, because switching it off deletes everything through here;
// DeleteAsset refuses callers in that case.
void LocalCacheManager::DeleteAssetInternal(const std::string &key) {
    if (!fileSys.Enabled())
        return Raise(AssetDeleteFailure, Refusal(key, "FileSystem is disabled"));
    // The table and the memory forget the asset before its file is gone, so it isn't served again
    // even if the deletion fails. The old mark in currentDeletes goes too, as the key is added
    // afresh below if there is a file to delete.
    meta.Remove(key);
    assets.erase(key);
    RemoveOne(currentDeletes, key);
    if (!fileSys.Exists(PathOf(key)))
        return Raise(AssetDeleteSuccess, {key});

    const auto onDeleted = [this, key](const file::FileEventArgs &) {
        RemoveOne(currentDeletes, key);
        Save();
        CalculateUsage();
        Raise(AssetDeleteSuccess, {key});
    };
    // The key stays in currentDeletes, so once that list is saved, the next Recover tries the
    // deletion again.
    const auto onFailure = [this, key](const file::FileEventArgs &args) {
        Raise(AssetDeleteFailure, {key, nullptr, args.Error});
    };
    currentDeletes.push_back(key);
    waits.push_back({PathOf(key), FileEvent::DeleteSuccess, onDeleted, FileEvent::DeleteFailure, onFailure});
    fileSys.Delete(PathOf(key));
}

// Takes the keys by value, because callers pass currentDeletes itself, which the deletions change
// during the loop.
void LocalCacheManager::DeleteAll(std::vector<std::string> keys) {
    for (const std::string &key : keys)
        DeleteAssetInternal(key);
}

void LocalCacheManager::CalculateUsage() {
    currentUsage = 0;
    for (const auto &[key, entry] : meta)
        currentUsage += NumberIn(entry, "size");
}

// Runs when the configuration changes and after Recover, not after each write, so the marks rest
// on the free space of that moment. The cache's own usage is added because it can reuse that
// space. With 1000 bytes free, 200 in use and a maxUsage of 5000, the high mark is 0.9 * 1200 =
// 1080 and the low one 0.8 * 1080 = 864.
void LocalCacheManager::CalculateWaterMarks() {
    if (!fileSys.Enabled())
        return;
    if (!enabled) {
        DeleteAll(currentWrites);
        DeleteAll(currentDeletes);
        DeleteAll(data::Data::GetKeys(meta));
    }
    CalculateUsage();
    const auto share = [](double factor, int64_t bytes) {
        return Wrap<int64_t>(RoundHalfEven(factor * double(bytes)));
    };
    highWaterMark = std::min(maxUsage, share(0.9, fileSys.SpaceAvailable() + currentUsage));
    lowWaterMark = share(0.8, highWaterMark);
}

// The loop always ends: the file system deletes within the call, and even a failed deletion removes the key from the
// table.
void LocalCacheManager::ClearSpace() {
    // Handlers of the delete events run inside the loop and can switch the cache off or end the
    // manager, so everything is tested again each round.
    while (IsAlive() && enabled && fileSys.Enabled() && currentUsage > lowWaterMark && !meta.IsEmpty())
        DeleteAsset(FindLeastRecentlyUsedKey());
}

// Between equal times the later entry in the table's order wins. An empty table gives an empty
// key, so ClearSpace checks for that first.
std::string LocalCacheManager::FindLeastRecentlyUsedKey() const {
    std::string_view oldest;
    int64_t earliest = INT64_MAX;
    for (const auto &[key, entry] : meta) {
        if (const int64_t readAt = NumberIn(entry, "readAt"); readAt <= earliest) {
            earliest = readAt;
            oldest = key;
        }
    }
    return std::string(oldest);
}

void LocalCacheManager::Recover(const std::string &, uint32_t storedVersion, const Dictionary &record) {
    if (storedVersion == 0)
        return;
    const Dictionary table = DictionaryAt(record, "meta");
    // Works on a clone, so that the deletions below don't change the stored record.
    meta = table ? data::Data::Clone(table) : Dictionary();
    currentDeletes = data::TextsOf(ValueAt(record, "cd"));
    currentWrites.clear();
    // A file whose write didn't finish may be incomplete, so it is deleted even if the table has
    // an entry from an earlier write.
    DeleteAll(data::TextsOf(ValueAt(record, "cw")));
    DeleteAll(currentDeletes);
    // Collects the keys first, since deleting within the loop would change the table it walks
    // through.
    std::vector<std::string> expired;
    for (const auto &[key, entry] : meta)
        if (NumberIn(entry, "expireAt") <= sys.EpochMilliseconds())
            expired.emplace_back(key);
    DeleteAll(expired);
    // Comes last, when the table holds what is left. If the cache is off, this deletes the rest.
    CalculateWaterMarks();
}

Dictionary LocalCacheManager::Persist(const std::string &) {
    return {{"meta", meta}, {"cw", data::ListOf(currentWrites)}, {"cd", data::ListOf(currentDeletes)}};
}

// The handle is null while Recover runs; its repairs needn't be saved, as the next start can repeat them.
void LocalCacheManager::Save() {
    if (IsAlive() && handle)
        handle->Persist();
}

void LocalCacheManager::Describe(TypeDescription<LocalCacheManager> type) {
    type.Constructor<configurationv2::ConfigurationV2 &, persist::Persistence &, system::SystemServices &,
                     file::FileSystem &>();
}
DESCRIBED_TYPE(LocalCacheManager, "gs.cache.LocalCacheManager")

}
