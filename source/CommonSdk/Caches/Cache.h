#pragma once

#include "Foundation/Bytes.h"
#include "Foundation/Time.h"

#include <filesystem>

namespace Kelvane::CommonSdk {

// How much a cache keeps, and for how long.
class ICacheLimits {
public:
    virtual ~ICacheLimits() = default;

    // The largest number of entries; 0 or less for any number.
    virtual int32_t MaxSize() const = 0;
    virtual void SetMaxSize(int32_t entries) = 0;
    // 0 for any number of bytes.
    virtual int64_t MaxBytes() const = 0;
    virtual void SetMaxBytes(int64_t bytes) = 0;
    // nullopt if entries never expire.
    virtual std::optional<TimeSpan> MaxAge() const = 0;
    virtual void SetMaxAge(std::optional<TimeSpan> age) = 0;
};

// The limit on bytes as an unsigned number, for limits that an int64_t can't hold.
class IUnsignedCache {
public:
    virtual ~IUnsignedCache() = default;

    virtual uint64_t MaxUnsignedBytes() const = 0;
    virtual void SetMaxUnsignedBytes(uint64_t bytes) = 0;
};

// Keeps values by key, and may drop any of them at any time. A cache belongs to one thread.
template <typename K, typename V>
class ICache : public virtual ICacheLimits {
public:
    virtual void Put(const K &key, V value) = 0;
    // Returns V() if there is no entry.
    virtual V Get(const K &key) = 0;
    V operator[](const K &key) { return Get(key); }
    virtual bool ContainsKey(const K &key) = 0;
    std::optional<V> TryGetValue(const K &key) { return ContainsKey(key) ? std::optional<V>(Get(key)) : std::nullopt; }
    virtual int32_t Count() = 0;
    virtual void Invalidate(const K &key) = 0;
    virtual void InvalidateAll() = 0;
};

// Turns keys or values into bytes and back.
template <typename T>
class ICacheSerializer {
public:
    virtual ~ICacheSerializer() = default;

    virtual Bytes Serialize(const T &value) const = 0;
    virtual T Deserialize(ByteView bytes) const = 0;
};

// Stores the entries of a FileSystemCache on the disk. It may keep further files next to an entry's own, under names
// that begin with a dot. All failures are thrown.
template <typename K, typename V>
class ICachePersister {
public:
    virtual ~ICachePersister() = default;

    virtual Bytes SerializeKey(const K &key) const = 0;
    // Returns the number of bytes written.
    virtual int64_t Write(const std::filesystem::path &file, const V &value) const = 0;
    // With useLastAccessTime, the file's modification time is set to the current time.
    virtual V Read(const std::filesystem::path &file, bool useLastAccessTime) const = 0;
    // Deleting a missing file is no error.
    virtual void Delete(const std::filesystem::path &file) const = 0;
};

}
