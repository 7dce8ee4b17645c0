#pragma once

#include "Foundation/Conversion.h"
#include "GameServices/store/AbstractStore.h"

namespace gs::store {

// A plain dictionary, in which a name with dots is a path. Unlike an AbstractStore, it raises no events, and never
// resets itself.
class MemoryStore : public Store {
public:
    static void Describe(TypeDescription<MemoryStore> type);

    bool Initialized() const override { return true; }
    bool HasValue(std::string_view name) override;
    Value GetValue(std::string_view name) override;
    template <typename T>
    T GetValue(std::string_view name) {
        const Value value = GetValue(name);
        return value.IsNull() ? T() : Convert<T>(value);
    }
    void SetValue(std::string_view name, Value value, const Callback &callback = {}) override;
    void DelValue(std::string_view name, const Callback &callback = {}) override;
    void Commit() override {}
    void Clear() override { store.Clear(); }

    const Dictionary &Values() const { return store; }
    void SetValues(Dictionary values) { store = std::move(values); }

    Event OnStorageFailure{*this};

private:
    Dictionary store;
};

// Keeps values in memory, and hands them on to the next store with the same StoreId. Trap: it only does so once Clear()
// has been called.
class PersistentMemoryStore : public AbstractStore {
public:
    PersistentMemoryStore(system::SystemServices &sys, const environment::Environment &env, debug::Debug *debug)
        : AbstractStore(sys, env, debug) {}
    static void Describe(TypeDescription<PersistentMemoryStore> type);
    void OnConstructed() override;

    void Clear() override;
};

}
