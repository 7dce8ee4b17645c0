#pragma once

#include "GameServices/di/Service.h"
#include "GameServices/log/Logger.h"
#include "GameServices/persist/Handle.h"
#include "GameServices/system/Timer.h"

#include <map>
#include <vector>

namespace gs::store {
class Store;
}

namespace gs::persist {

// Keeps one versioned entry for each persistable in the store.
class StorePersistence : public di::Service, public InternalPersistence {
public:
    explicit StorePersistence(store::Store &store) : store(store) {}
    static void Describe(TypeDescription<StorePersistence> type);
    void OnConstructed() override;

    // Throws an APIError if the key is taken.
    std::shared_ptr<PersistenceHandle> Register(Persistable &source,
                                                const std::optional<std::string> &key = std::nullopt) override;
    // Saves the data of all registered persistables.
    virtual void Flush();
    // Throws an APIError if the key is not registered.
    void Flush(const std::string &key) override;
    // Throws an APIError unless the source is registered under the name of its class.
    void Flush(Persistable &source) override;
    void Commit() override;
    bool IsSupported() const override { return true; }

    void Unregister(Handle &handle) override;
    void Store(Handle &handle, const Dictionary &data, const PersistenceHandle::Callback &callback) override;

protected:
    std::shared_ptr<Handle> Find(const std::string &key) const;
    std::shared_ptr<Handle> Registered(const std::string &key) const;

    const log::DefaultLogger logger = LoggerFactory::GetLogger("gs.persist.StorePersistence");
    // In the order of registration.
    std::vector<std::shared_ptr<Handle>> registry;

private:
    void Recover(Handle &handle);

    store::Store &store;
};

// Delays each flush to the next tick, so that several flushes of the same data write it only once. A flush of
// everything replaces those of single keys.
class DelayedStorePersistence final : public StorePersistence {
public:
    DelayedStorePersistence(store::Store &store, system::SystemServices &sys)
        : StorePersistence(store), sys(sys), fullFlush(sys) {}
    static void Describe(TypeDescription<DelayedStorePersistence> type);

    using StorePersistence::Flush;
    void Flush() override;
    void Flush(const std::string &key) override;

private:
    system::SystemServices &sys;
    system::Timer fullFlush;
    std::map<std::string, system::Timer> keyFlushes;
};

}
