/*
 * Offers two stores that write no files. MemoryStore works directly on its own dictionary, while
 * PersistentMemoryStore builds on AbstractStore and shares dictionaries through a process-wide map
 * under the store's identifier.
 */
#include "GameServices/store/MemoryStores.h"

#include "Foundation/Describe.h"
#include "Foundation/ProcessState.h"
#include "GameServices/data/Data.h"
#include "GameServices/debug/Debug.h"
#include "GameServices/environment/Environment.h"
#include "GameServices/system/SystemServices.h"

#include <map>

namespace gs::store {

using data::Data;

bool MemoryStore::HasValue(std::string_view name) { return Data::Has(store, name); }
// A missing name reads as null, which the typed GetValue turns into a default value.
Value MemoryStore::GetValue(std::string_view name) { return Data::Opt<Value>(store, name, nullptr); }

void MemoryStore::SetValue(std::string_view name, Value value, const Callback &callback) {
    Data::Set(store, name, value);
    callback(true);
}

void MemoryStore::DelValue(std::string_view name, const Callback &callback) {
    Data::Del(store, name);
    callback(true);
}

void MemoryStore::Describe(TypeDescription<MemoryStore> type) { type.Interface<Store>(); }
DESCRIBED_TYPE(MemoryStore, "gs.store.MemoryStore")

static constinit ProcessWide<std::map<OptionalText, Dictionary>> memoryStores;

void PersistentMemoryStore::OnConstructed() {
    const auto found = memoryStores.Get().find(StoreId());
    // InitStore may reset the store; it then calls the Clear below, which also replaces the entry
    // in the map.
    InitStore(found == memoryStores.Get().end() ? Dictionary() : found->second);
}

void PersistentMemoryStore::Clear() {
    // The base class puts a new dictionary in place, so this must come first; otherwise the map
    // would keep the old one, with the values that were just cleared.
    AbstractStore::Clear();
    memoryStores.Get().insert_or_assign(StoreId(), Values());
}

void PersistentMemoryStore::Describe(TypeDescription<PersistentMemoryStore> type) {
    type.Constructor<system::SystemServices &, const environment::Environment &, debug::Debug *>();
}
DESCRIBED_TYPE(PersistentMemoryStore, "gs.store.PersistentMemoryStore")

}
