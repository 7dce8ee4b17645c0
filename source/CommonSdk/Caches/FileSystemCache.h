#pragma once

#include "CommonSdk/Caches/Cache.h"
#include "CommonSdk/Caches/PruningCache.h"
#include "Foundation/Files.h"
#include "Foundation/Format.h"

#include <list>
#include <unordered_map>

namespace Kelvane::CommonSdk {

// Keeps account of the cache's files, with their ages and sizes. This base class of FileSystemCache doesn't depend on
// the types of keys and values.
class CacheFiles : public PruningCache {
public:
    using Path = std::filesystem::path;

    // Empty if the directory could not be made: then nothing is cached.
    const Path &CacheRoot() const { return cacheRoot; }
    int64_t MaxStorageBytes() const { return MaxBytes(); }
    void SetMaxStorageBytes(int64_t bytes) { SetMaxBytes(bytes); }
    // Whether the age of an entry counts from its last use, not from when it was written.
    bool UseLastAccessTime() const { return useLastAccessTime; }
    void SetUseLastAccessTime(bool uses) { useLastAccessTime = uses; }
    // Has no effect, and is only kept for older callers.
    bool Compress() const { return compress; }
    void SetCompress(bool compresses) { compress = compresses; }

    void Prune() override;

protected:
    // A key as text for logs, and the function that turns it into bytes.
    struct Key {
        std::string text;
        std::function<Bytes()> serialize;
    };

    CacheFiles(const Path &root, std::shared_ptr<IExecutor> executor);

    void WriteEntry(const Key &key, const std::function<int64_t(const Path &file)> &write);
    // Calls `read` with the entry's file, unless the entry is missing or has expired.
    void ReadEntry(const Key &key, const std::function<void(const Path &file)> &read);
    bool HasEntry(const Key &key);
    int32_t CountEntries();
    void RemoveEntry(const Key &key);
    void RemoveAllEntries();

private:
    struct CacheEntry {
        std::string hashKey;
        Path name;
        DateTime time;
        uint64_t length = 0;

        bool Expired(std::optional<TimeSpan> maxAge) const { return maxAge && DateTime::UtcNow() - time > *maxAge; }
    };
    using Place = std::list<CacheEntry>::iterator;

    virtual void DeleteFile(const Path &file) = 0;
    void OnLimitChanged() override { ResetPruneJob(); }

    // Reads the cache's directory at the first call. Returns false if the cache has no directory.
    bool InitCache();
    void CacheUpgrade();
    std::vector<CacheEntry> ListFiles() const;
    static std::string HashKey(const Key &key);
    // Adds the entry as the newest one, and replaces an older one with the same key.
    void Index(CacheEntry entry);
    CacheEntry Unindex(Place entry);
    void InvalidateNode(Place entry) { DeleteFile(Unindex(entry).name); }

    Path cacheRoot;
    bool cacheInitialized = false;
    bool useLastAccessTime = false;
    bool compress = false;
    // The oldest entries first.
    std::list<CacheEntry> list;
    std::unordered_map<std::string, Place> cache;
    uint64_t totalSize = 0;
};

// Writes the serialised value, and nothing else, into the entry's file.
template <typename K, typename V>
class DefaultCachePersister : public ICachePersister<K, V> {
public:
    DefaultCachePersister(std::shared_ptr<const ICacheSerializer<K>> keySerializer,
                          std::shared_ptr<const ICacheSerializer<V>> valueSerializer)
        : keySerializer(std::move(keySerializer)), valueSerializer(std::move(valueSerializer)) {}

    Bytes SerializeKey(const K &key) const override { return keySerializer->Serialize(key); }
    int64_t Write(const std::filesystem::path &file, const V &value) const override {
        const Bytes bytes = valueSerializer->Serialize(value);
        WriteFile(file, bytes);
        return int64_t(bytes.size());
    }
    V Read(const std::filesystem::path &file, bool useLastAccessTime) const override {
        V value = valueSerializer->Deserialize(ReadFile(file));
        if (useLastAccessTime)
            TouchFile(file);
        return value;
    }
    void Delete(const std::filesystem::path &file) const override { std::filesystem::remove(file); }

private:
    std::shared_ptr<const ICacheSerializer<K>> keySerializer;
    std::shared_ptr<const ICacheSerializer<V>> valueSerializer;
};

// A cache that outlives the process: a file for each entry, named by the MD5 of its key. The first use reads the
// directory and starts the job that prunes the cache; nothing else prunes it. An entry that can't be written or read is
// dropped with a warning.
template <typename K, typename V>
class FileSystemCache : public CacheFiles, public ICache<K, V> {
public:
    FileSystemCache(const Path &root, std::shared_ptr<const ICachePersister<K, V>> persister,
                    std::shared_ptr<IExecutor> executor)
        : CacheFiles(root, std::move(executor)), persister(std::move(persister)) {}
    FileSystemCache(const Path &root, std::shared_ptr<const ICacheSerializer<K>> keySerializer,
                    std::shared_ptr<const ICacheSerializer<V>> valueSerializer, std::shared_ptr<IExecutor> executor)
        : FileSystemCache(root, std::make_shared<DefaultCachePersister<K, V>>(keySerializer, valueSerializer),
                          std::move(executor)) {}

    void Put(const K &key, V value) override {
        WriteEntry(KeyOf(key), [&](const Path &file) { return persister->Write(file, value); });
    }
    V Get(const K &key) override {
        V value{};
        ReadEntry(KeyOf(key), [&](const Path &file) { value = persister->Read(file, UseLastAccessTime()); });
        return value;
    }
    // ContainsKey and Count don't notice that an entry has expired, or that its file is missing.
    bool ContainsKey(const K &key) override { return HasEntry(KeyOf(key)); }
    int32_t Count() override { return CountEntries(); }
    void Invalidate(const K &key) override { RemoveEntry(KeyOf(key)); }
    void InvalidateAll() override { RemoveAllEntries(); }

private:
    Key KeyOf(const K &key) const {
        return {Format("{0}", key), [this, &key] { return persister->SerializeKey(key); }};
    }
    void DeleteFile(const Path &file) override { persister->Delete(file); }

    const std::shared_ptr<const ICachePersister<K, V>> persister;
};

}
