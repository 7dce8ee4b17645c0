/*
 * Stores the debug tools' settings as values in one persistent state, where group keys and the hot
 * keys share the same dictionary, and saves them before asking the client to commit.
 */
#include "Game/Debug/DebugPersistable.h"

#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "GameServices/Client.h"

namespace Tarrowby {

bool DebugPersistable::GetGroupExpanded(std::string_view groupKey) const {
    const Value *stored = state.Find(groupKey);
    // A missing value, or one that isn't a bool, counts as expanded.
    return !stored || !stored->Is<bool>() || stored->Get<bool>();
}

Dictionary DebugPersistable::HotKeys() {
    const Value *stored = state.Find(HOT_KEYS);
    if (!stored || !stored->IsDictionary())
        SetHotKeys(Dictionary());
    return state[HOT_KEYS].AsDictionary();
}

void DebugPersistable::Commit() {
    Save();
    Norvex::Services::Client()->Persistence().Commit();
}

void DebugPersistable::Describe(TypeDescription<DebugPersistable> type) {
    type.Base<PersistableStateHandler>().Interface<IDebugPersistable>();
}
DESCRIBED_TYPE(DebugPersistable, "Tarrowby.DebugPersistable")

}
