#pragma once

#include "Engine/State/FileStoreV3.h"
#include "GameServices/persist/Persistence.h"

#include <unordered_map>

namespace Norvex {

// Keeps each persistable as one entry of the file store, with its version under "!v!". A persistable gets its stored
// data back when it is registered. Two with the same key would overwrite each other.
class StorePersistenceV3 : public gs::persist::InternalPersistence, public Target {
public:
    using Persistable = gs::persist::Persistable;
    using PersistenceHandle = gs::persist::PersistenceHandle;

    static constexpr std::string_view VERSION_KEY = "!v!";

    explicit StorePersistenceV3(gs::store::Store &store) : store(dynamic_cast<FileStoreV3 *>(&store)) {}
    static void Describe(TypeDescription<StorePersistenceV3> type);

    // Throws a CastError if the stored value is no dictionary.
    std::shared_ptr<PersistenceHandle> Register(Persistable &source,
                                                const std::optional<std::string> &key = std::nullopt) override;
    // Always throws: only the persistable knows its data.
    void Flush(const std::string &key) override;
    // Throws a MissingKeyError if the persistable is not registered.
    void Flush(Persistable &source) override;
    bool IsSupported() const override { return true; }

    void Commit() override { Require(store, "file store").Commit(); }
    void CommitAsync() { Require(store, "file store").CommitAsync(); }
    void Clear() { Require(store, "file store").Clear(); }
    // Moves an entry's data into other entries, which the callback writes. The old entry is deleted only once those are
    // on the disk, so an interrupted move is repeated. Does nothing if there is no such entry.
    void TakeOver(std::string_view key, const Delegate<void(const Dictionary &entry)> &takeOver);

    // Both throw a NotImplementedError. Only a gs::persist::Handle would call them, and Register returns handles of
    // another class.
    void Unregister(gs::persist::Handle &handle) override;
    void Store(gs::persist::Handle &handle, const Dictionary &data,
               const PersistenceHandle::Callback &callback) override;

private:
    class HandleV3;

    FileStoreV3 *const store;
    std::unordered_map<const Persistable *, std::string> persistableToKey;
};

// Functions of StorePersistenceV3, for code that only has a gs::persist::Persistence.
class PersistenceExt {
public:
    // Starts to write at once, or calls Commit if the persistence is no StorePersistenceV3.
    static void CommitAsync(gs::persist::Persistence &persistence);
    // Deletes all data that is stored on this device. Does nothing if the persistence is no StorePersistenceV3.
    static void Clear(gs::persist::Persistence *persistence);
};

}
