#pragma once

#include "Engine/State/FileStoreV3.h"
#include "GameServices/persist/Persistence.h"

#include <unordered_map>

namespace Norvex {

// Keeps persistables in the file store: each is one entry, its own dictionary with its version under "!v!". Stored data
// comes back while the persistable registers. Two of them under one key would overwrite each other.
class StorePersistenceV3 : public gs::persist::InternalPersistence, public Target {
public:
    using Persistable = gs::persist::Persistable;
    using PersistenceHandle = gs::persist::PersistenceHandle;

    static constexpr std::string_view VERSION_KEY = "!v!";

    explicit StorePersistenceV3(gs::store::Store &store) : store(dynamic_cast<FileStoreV3 *>(&store)) {}
    static void Describe(TypeDescription<StorePersistenceV3> type);

    // A stored value that is no dictionary is a CastError.
    std::shared_ptr<PersistenceHandle> Register(Persistable &source,
                                                const std::optional<std::string> &key = std::nullopt) override;
    // Always fails: only the persistable knows its data.
    void Flush(const std::string &key) override;
    // One that is not registered is a MissingKeyError.
    void Flush(Persistable &source) override;
    bool IsSupported() const override { return true; }

    // See FileStoreV3.
    void Commit() override { Require(store, "file store").Commit(); }
    void CommitAsync() { Require(store, "file store").CommitAsync(); }
    void Clear() { Require(store, "file store").Clear(); }
    // Dissolves an entry, if it is there. The callback puts what it needs into others; the entry goes only once those
    // are on the disk, so after a kill or a failed write the same happens again.
    void TakeOver(std::string_view key, const Delegate<void(const Dictionary &entry)> &takeOver);

    // Serve the client's own handles only, which this persistence does not use.
    void Unregister(gs::persist::Handle &handle) override;
    void Store(gs::persist::Handle &handle, const Dictionary &data,
               const PersistenceHandle::Callback &callback) override;

private:
    class HandleV3;

    FileStoreV3 *const store;
    std::unordered_map<const Persistable *, std::string> persistableToKey;
};

// What the game asks of whatever persistence the client has.
class PersistenceExt {
public:
    // Starts to write at once where the persistence can do that on a worker.
    static void CommitAsync(gs::persist::Persistence &persistence);
    // Forgets everything that is stored on this device, if this is the file store's persistence.
    static void Clear(gs::persist::Persistence *persistence);
};

}
