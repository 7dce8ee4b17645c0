#include "Engine/State/DeviceOnlySave.h"

#include "Engine/State/FileStoreV3.h"
#include "GameServices/data/Lenient.h"
#include "GameServices/state/StateRecords.h"

namespace Norvex {

using gs::data::DictionaryAt;

static bool HoldsDeviceOnlyState(const Dictionary &entry) {
    const Dictionary tree = DictionaryAt(entry, "state");
    return tree && !tree.IsEmpty();
}

static bool HasOnlineState(FileStoreV3 &store) {
    using gs::state::LocalState;
    const auto isSound = [](const Dictionary &entry) { return LocalState().IsSound(entry); };
    return !store.GetValue(LocalState::KEY, isSound).IsNull();
}

static void AddCurrenciesOf(const Dictionary &newPlayer, const Dictionary &tree) {
    const Dictionary currencies = DictionaryAt(newPlayer, "wallet");
    if (!DictionaryAt(tree, "wallet"))
        tree.Set("wallet", Dictionary());
    const Dictionary wallet = DictionaryAt(tree, "wallet");
    for (const auto &[currency, record] : currencies ? currencies : Dictionary()) {
        if (!wallet.Has(currency))
            wallet.Set(currency, record);
    }
}

void TakeOverDeviceOnlySave(FileStoreV3 &store, const Dictionary &descriptor) {
    constexpr std::string_view key = "LocalClient";
    if (!store.HasValue(key))
        return;
    if (HasOnlineState(store))
        return store.DelValueAndBackup(key);
    const Dictionary entry = store.GetValue(key, &HoldsDeviceOnlyState).AsDictionary();
    if (const Dictionary tree = DictionaryAt(entry, "state")) {
        AddCurrenciesOf(DictionaryAt(descriptor, "state0"), tree);
        descriptor.Set("state0", tree);
    }
}

}
