/*
 * Turns a save under "LocalClient" into the start state in the descriptor, as long as the store
 * has no online state that can be read. Once such a state exists, the old entry and its backup are
 * deleted instead.
 */
#include "Engine/State/DeviceOnlySave.h"

#include "Engine/State/FileStoreV3.h"
#include "Foundation/Lenient.h"
#include "GameServices/currency/StateWallet.h"
#include "GameServices/state/StateRecords.h"

namespace Norvex {

static bool HoldsDeviceOnlyState(const Dictionary &entry) {
    const Dictionary tree = DictionaryAt(entry, "state");
    return tree && !tree.IsEmpty();
}

static bool HasOnlineState(FileStoreV3 &store) {
    using gs::state::LocalState;
    // With this check, an online state that exists but is damaged doesn't count, so the old save
    // is still used.
    const auto isSound = [](const Dictionary &entry) { return LocalState().IsSound(entry); };
    return !store.GetValue(LocalState::KEY, isSound).IsNull();
}

void TakeOverDeviceOnlySave(FileStoreV3 &store, const Dictionary &descriptor) {
    constexpr std::string_view key = "LocalClient";
    if (!store.HasValue(key))
        return;
    if (HasOnlineState(store))
        return store.DelValueAndBackup(key);
    const Dictionary entry = store.GetValue(key, &HoldsDeviceOnlyState).AsDictionary();
    if (const Dictionary tree = DictionaryAt(entry, "state")) {
        // Must come before "state0" is replaced, because the wallet is read from there.
        gs::currency::StateWallet::AddMissingCurrencies(tree,
                                                        DictionaryAt(DictionaryAt(descriptor, "state0"), "wallet"));
        descriptor.Set("state0", tree);
    }
}

}
