#include "GameServices/persist/StorePersistence.h"

#include "Foundation/Describe.h"
#include "GameServices/APIError.h"
#include "GameServices/store/Store.h"

#include <algorithm>

namespace gs::persist {

void StorePersistence::OnConstructed() {
    if (store.Initialized())
        return;
    store.OnStorageInitialized.Add({this, [this](store::Store &) {
                                        for (const std::shared_ptr<Handle> &handle : std::vector(registry))
                                            Recover(*handle);
                                    }});
}

std::shared_ptr<PersistenceHandle> StorePersistence::Register(Persistable &source,
                                                              const std::optional<std::string> &key) {
    const std::string &typeName = Type::OfObject(source).FullName();
    logger.Debug("register() k={0} s={1}", key, typeName);
    const auto handle = std::make_shared<Handle>(*this, key.value_or(typeName), source);
    if (Find(handle->Key()))
        throw APIError("key {0} is already registered", handle->Key());
    registry.push_back(handle);
    if (store.Initialized())
        Recover(*handle);
    return handle;
}

void StorePersistence::Recover(Handle &handle) {
    Value entry;
    try {
        entry = store.GetValue(handle.Key());
    } catch (const CastError &) {
        logger.Warn("The entry {0} is no dictionary", handle.Key());
    }
    handle.Recover(entry);
}

std::shared_ptr<Handle> StorePersistence::Find(const std::string &key) const {
    const auto found = std::ranges::find(registry, key, &Handle::Key);
    return found == registry.end() ? nullptr : *found;
}

std::shared_ptr<Handle> StorePersistence::Registered(const std::string &key) const {
    if (const std::shared_ptr<Handle> handle = Find(key))
        return handle;
    throw APIError("key {0} is not registered", key);
}

void StorePersistence::Flush() {
    logger.Debug("flush() c={0}", registry.size());
    for (const std::shared_ptr<Handle> &handle : std::vector(registry))
        handle->Persist();
}

void StorePersistence::Flush(const std::string &key) {
    logger.Debug("flush({0})", key);
    Registered(key)->Persist();
}

void StorePersistence::Flush(Persistable &source) { Flush(Type::OfObject(source).FullName()); }

void StorePersistence::Commit() { store.Commit(); }

void StorePersistence::Unregister(Handle &handle) {
    logger.Debug("Unregister({0})", handle.Key());
    std::erase(registry, Find(handle.Key()));
}

void StorePersistence::Store(Handle &handle, const Dictionary &data, const PersistenceHandle::Callback &callback) {
    logger.Debug("Store({0})", handle.Key());
    store.SetValue(handle.Key(), data, callback);
}

void StorePersistence::Describe(TypeDescription<StorePersistence> type) { type.Constructor<store::Store &>(); }
DESCRIBED_TYPE(StorePersistence, "gs.persist.StorePersistence")

void DelayedStorePersistence::Flush() {
    if (fullFlush.IsPending())
        return;
    logger.Debug("schedule flush() c={0}", registry.size());
    for (auto &[key, timer] : keyFlushes)
        timer.Cancel();
    fullFlush.Start(0, {this, [this] { StorePersistence::Flush(); }});
}

void DelayedStorePersistence::Flush(const std::string &key) {
    Registered(key);
    system::Timer &timer = keyFlushes.try_emplace(key, sys).first->second;
    if (fullFlush.IsPending() || timer.IsPending())
        return;
    logger.Debug("schedule flush({0})", key);
    timer.Start(0, {this, [this, key] {
                        if (Find(key))
                            StorePersistence::Flush(key);
                    }});
}

void DelayedStorePersistence::Describe(TypeDescription<DelayedStorePersistence> type) {
    type.Constructor<store::Store &, system::SystemServices &>();
}
DESCRIBED_TYPE(DelayedStorePersistence, "gs.persist.DelayedStorePersistence")

}
