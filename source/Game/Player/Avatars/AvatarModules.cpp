/*
 * Implements the abilities that a manager of companions offers as modules. Unlocking goes through
 * to the player's state: Attach finds the storage through the owner's AvatarStorageModule, and
 * UnlockAvatar then writes to it. The selection lives only in memory, as a list in order of
 * selection.
 */
#include "Game/Player/Avatars/AvatarModules.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using Norvex::Services;

void AvatarModuleDefinition::Describe(TypeDescription<AvatarModuleDefinition> type) { type.Base<DataId>(); }

// --- Unlocking ---

void UnlockModule::Attach() {
    // Without a storage module or an unlock storage this stays null. HasAvatar then returns false
    // and UnlockAvatar only logs.
    const auto *state = Owner()->GetModule<AvatarStorageModule>();
    storage = state ? state->Find<AvatarUnlockStorage>() : nullptr;
}

void UnlockModule::UnlockAvatar(const AvatarDefinition &avatar, int32_t level) {
    const int64_t now = Norvex::DateTimeUtil::GetUnixTime();
    Services::GetLogger<UnlockModule>().Debug("Unlocking avatar: {0} at: {1}", avatar.Name(), now);
    if (storage)
        storage->UnlockAvatar(avatar, now, level);
}

// --- Selection ---

bool SelectionModule::HasSelected(const AvatarDefinition &avatar) const {
    return std::ranges::any_of(selected, [&](const auto &one) { return one && one->Name() == avatar.Name(); });
}

// Compares the references, not the names as HasSelected does. Selecting a companion again leaves
// the order as it is. With a limit of 2 and a fox and a cat selected, a dog removes the fox.
void SelectionModule::SelectAvatar(const Ref<AvatarDefinition> &avatar) {
    if (std::ranges::count(selected, avatar) > 0)
        return;
    // A limit of 0 is reached even by an empty list, which has no element to erase.
    if (!selected.empty() && selected.size() >= MaxSelectionCount)
        selected.erase(selected.begin());
    selected.push_back(avatar);
}

void SelectionModule::DeselectAvatar(const Ref<AvatarDefinition> &avatar) {
    const auto found = std::ranges::find(selected, avatar);
    if (found != selected.end())
        selected.erase(found);
}

void IAvatarManager::Describe(TypeDescription<IAvatarManager>) {}
void AvatarStorageModule::Describe(TypeDescription<AvatarStorageModule>) {}
void UnlockModule::Describe(TypeDescription<UnlockModule>) {}
void AvailabilityModule::Describe(TypeDescription<AvailabilityModule>) {}
void SelectionModule::Describe(TypeDescription<SelectionModule>) {}
DESCRIBED_TYPE(IAvatarManager, "Tarrowby.IAvatarManager")
DESCRIBED_TYPE(AvatarModuleDefinition, "Tarrowby.AvatarModuleDefinition")
DESCRIBED_TYPE(AvatarStorageModule, "Tarrowby.AvatarStorageModule")
DESCRIBED_TYPE(UnlockModule, "Tarrowby.UnlockModule")
DESCRIBED_TYPE(AvailabilityModule, "Tarrowby.AvailabilityModule")
DESCRIBED_TYPE(SelectionModule, "Tarrowby.SelectionModule")

}
