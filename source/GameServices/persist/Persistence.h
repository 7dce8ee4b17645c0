#pragma once

#include "Foundation/Signal.h"
#include "Foundation/Value.h"

#include <memory>
#include <optional>

namespace gs::persist {

class Handle;

// Something that outlives the process: it gives its data as one dictionary and takes it back at the next start.
class Persistable {
public:
    virtual ~Persistable() = default;

    // Must be raised when the format of the data changes. Recover gets the version with which the data was stored.
    virtual uint32_t PersistableVersion() const = 0;
    // Whether the stored data can be used. If not, it counts as damaged, like a file that cannot be read.
    virtual bool IsSound(const Dictionary &data) const { return true; }
    virtual void Recover(const std::string &key, uint32_t storedVersion, const Dictionary &data) = 0;
    // The data to store; may be null.
    virtual Dictionary Persist(const std::string &key) = 0;
};

// Returned by Persistence::Register, for saving the persistable's data and for unregistering it.
class PersistenceHandle {
public:
    // Called with whether the data has been saved.
    using Callback = Delegate<void(bool)>;

    virtual ~PersistenceHandle() = default;

    // Whether no saving or recovering has failed so far.
    virtual bool Ok() const = 0;
    virtual const std::string &Key() const = 0;
    virtual void Persist(const Callback &callback = {}) = 0;
    virtual void Unregister() = 0;
};

// Keeps the data of the persistables that register with it.
class Persistence {
public:
    virtual ~Persistence() = default;

    // The default key is the full name of the source's class. Stored data is passed to Recover before this returns, or
    // as soon as the store is ready.
    virtual std::shared_ptr<PersistenceHandle> Register(Persistable &source,
                                                        const std::optional<std::string> &key = std::nullopt) = 0;
    // Writes the current data to the store.
    virtual void Flush(const std::string &key) = 0;
    virtual void Flush(Persistable &source) = 0;
    // Asks the store to make its data durable.
    virtual void Commit() = 0;
    virtual bool IsSupported() const = 0;
};

// For data that belongs to this device alone.
class DeviceOnlyPersistence : public virtual Persistence {};
// For data that must be kept on every platform.
class MandatoryPersistence : public virtual Persistence {};

// Also lets a Handle store its data and unregister.
class InternalPersistence : public virtual DeviceOnlyPersistence, public virtual MandatoryPersistence {
public:
    virtual void Unregister(Handle &handle) = 0;
    virtual void Store(Handle &handle, const Dictionary &data, const PersistenceHandle::Callback &callback) = 0;
};

}
