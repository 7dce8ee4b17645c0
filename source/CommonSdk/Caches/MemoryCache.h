#pragma once

#include "CommonSdk/Caches/Cache.h"
#include "CommonSdk/Caches/PruningCache.h"
#include "CommonSdk/Utils/TimeFunctions.h"

#include <limits>
#include <list>
#include <unordered_map>

namespace Kelvane::CommonSdk {

template <typename K, typename V>
struct CacheEntry {
    K key;
    V value;
    // In milliseconds since the Unix epoch.
    int64_t expiration = 0;
};

namespace Detail {
void LogMemoryCachePrune(std::string_view format, size_t entries);
}

// A cache in memory. If it grows too large, the entries written longest ago go first, even if they are read often. It
// is pruned regularly, and at the latest after pruneEvery calls of Put.
template <typename K, typename V>
class MemoryCache : public PruningCache, public ICache<K, V> {
public:
    using Entry = CacheEntry<K, V>;

    explicit MemoryCache(std::shared_ptr<IExecutor> executor = nullptr,
                         std::shared_ptr<const ITimeFunctions> timeFunctions = nullptr)
        : PruningCache(std::move(executor)),
          timeFunctions(timeFunctions ? std::move(timeFunctions) : TimeFunctions::Instance()) {
        StartPruneJob(int64_t(PruneFrequency().TotalMilliseconds()));
    }

    // Called by Get to make a missing value, which is then cached.
    std::function<V(const K &key)> ValueProvider;
    // Returns the size of a value in bytes. Without this function the limit on bytes has no effect; set it while the
    // cache is empty.
    std::function<int64_t(const V &value)> ValueSizer;
    // Raised when entries are removed, but not when a value is replaced.
    Signal<MemoryCache, const std::vector<K> &> OnKeysDeleted;

    int32_t PruneEvery() const { return pruneEvery; }
    void SetPruneEvery(int32_t operations) { pruneEvery = operations; }
    int64_t MaxMemoryBytes() const { return MaxBytes(); }
    void SetMaxMemoryBytes(int64_t bytes) { SetMaxBytes(bytes); }

    void Put(const K &key, V value) override {
        const int64_t expiration = MaxAge()
                                       ? timeFunctions->CurrentTimeMillis() + int64_t(MaxAge()->TotalMilliseconds())
                                       : std::numeric_limits<int64_t>::max();
        Entry entry{key, std::move(value), expiration};
        currentMemory += SizeOf(entry.value);
        if (const auto known = cache.find(key); known != cache.end())
            Remove(known->second);
        list.push_back(std::move(entry));
        cache.emplace(list.back().key, std::prev(list.end()));
        CountOperation();
    }
    V Get(const K &key) override {
        if (ContainsKey(key))
            return cache.at(key)->value;
        if (!ValueProvider)
            return V();
        V value = ValueProvider(key);
        Put(key, value);
        return value;
    }
    bool ContainsKey(const K &key) override {
        if (MaxAge())
            CountOperation();
        return cache.contains(key);
    }
    int32_t Count() override { return int32_t(Entries().size()); }

    // The oldest entries first.
    const std::list<Entry> &Entries() {
        CountOperation();
        return list;
    }
    std::vector<V> Values() {
        std::vector<V> values;
        for (const Entry &entry : Entries())
            values.push_back(entry.value);
        return values;
    }

    void Invalidate(const K &key) override {
        if (const auto known = cache.find(key); known != cache.end())
            OnKeysDeleted.Raise({Remove(known->second)});
    }
    void InvalidateAll() override {
        std::vector<K> keys;
        while (!list.empty())
            keys.push_back(Remove(list.begin()));
        currentMemory = 0;
        OnKeysDeleted.Raise(keys);
    }

    void Prune() override {
        pruneCnt = 0;
        Detail::LogMemoryCachePrune("Cache prune starting with {0} elements.", list.size());
        const int64_t now = timeFunctions->CurrentTimeMillis();
        std::vector<K> keys;
        while (!list.empty() && list.front().expiration < now)
            keys.push_back(Remove(list.begin()));
        while (!list.empty() && (IsOverMaxSize(list.size()) || IsOverMaxBytes(currentMemory)))
            keys.push_back(Remove(list.begin()));
        if (!keys.empty())
            OnKeysDeleted.Raise(keys);
        Detail::LogMemoryCachePrune("Cache prune completed with {0} elements.", list.size());
    }

private:
    using Place = typename std::list<Entry>::iterator;

    uint64_t SizeOf(const V &value) const { return ValueSizer ? uint64_t(ValueSizer(value)) : 0; }
    K Remove(Place entry) {
        currentMemory -= SizeOf(entry->value);
        cache.erase(entry->key);
        K key = std::move(entry->key);
        list.erase(entry);
        return key;
    }
    void CountOperation() {
        if (++pruneCnt < pruneEvery)
            return;
        ResetPruneJob();
        Prune();
    }

    const std::shared_ptr<const ITimeFunctions> timeFunctions;
    std::list<Entry> list;
    std::unordered_map<K, Place> cache;
    uint64_t currentMemory = 0;
    int32_t pruneCnt = 0;
    int32_t pruneEvery = 50;
};

}
