/*
 * Reads and writes the avatars' unlock data and outfits in the player's state. Each access builds
 * a path from the avatar's storageId, an optional key and the name of the value, and hands it to
 * StorageModule. An empty key drops its step from the path, so getter and setter must branch
 * alike, or one wouldn't find what the other wrote.
 */
#include "Game/Player/Avatars/AvatarStorages.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void AvatarDefinition::Describe(TypeDescription<AvatarDefinition> type) {
    type.Base<DataId>()
        .Fields<&AvatarDefinition::AvatarName, &AvatarDefinition::uiThumbNail, &AvatarDefinition::storageId>();
}
void LocalExperimentsStorage::Describe(TypeDescription<LocalExperimentsStorage>) {}
void PetStorage::Describe(TypeDescription<PetStorage>) {}
void UnlockedPetsStorage::Describe(TypeDescription<UnlockedPetsStorage>) {}
void PetWardrobe::Describe(TypeDescription<PetWardrobe>) {}
void AvatarUnlockStorage::Describe(TypeDescription<AvatarUnlockStorage>) {}
void AvatarOutfitStorage::Describe(TypeDescription<AvatarOutfitStorage>) {}
void AvatarWearablesStorage::Describe(TypeDescription<AvatarWearablesStorage>) {}
void AvatarNewWearableStorage::Describe(TypeDescription<AvatarNewWearableStorage>) {}
DESCRIBED_TYPE(AvatarDefinition, "Tarrowby.AvatarDefinition")

void AvatarUnlockStorage::UnlockAvatar(const AvatarDefinition &avatar, int64_t timestamp, int64_t level) {
    // HasAvatar looks for a timestamp above 0, so an avatar stored with 0 still counts as missing.
    if (!timestampId.empty())
        Write(avatar.storageId, timestampId, timestamp);
    Write(avatar.storageId, levelId, level);
}

// With storageId "fox", avatarStateKey "unlock" and valueId "level" the path is fox.unlock.level;
// with an empty avatarStateKey it is fox.level. A missing value gives 0, which HasAvatar takes as
// not owned.
int64_t AvatarUnlockStorage::Read(const std::string &storageId, const std::string &valueId) const {
    const auto value = avatarStateKey.empty() ? TryGetRelativeValue<int64_t>(storageId, valueId)
                                              : TryGetRelativeValue<int64_t>(storageId, avatarStateKey, valueId);
    return value.value_or(0);
}

void AvatarUnlockStorage::Write(const std::string &storageId, const std::string &valueId, int64_t value) {
    if (avatarStateKey.empty())
        SetRelativeValue(value, storageId, valueId);
    else
        SetRelativeValue(value, storageId, avatarStateKey, valueId);
}

// No value means that nothing is stored for the slot, while EMPTY means that it was emptied. EMPTY
// is returned as it is, so callers must tell it from a wearable's name.
std::optional<std::string> AvatarOutfitStorage::GetOutfitSlot(const AvatarDefinition &avatar,
                                                              const Norvex::DataId &slot) const {
    return avatarKey.empty() ? TryGetRelativeValue<std::string>(avatar.storageId, "slots", slot.Name())
                             : TryGetRelativeValue<std::string>(avatar.storageId, avatarKey, "slots", slot.Name());
}

void AvatarOutfitStorage::SetOutfitSlot(const AvatarDefinition &avatar, const Norvex::DataId &slot,
                                        const Norvex::DataId *wearable) {
    // Emptying a slot writes a value instead of removing one, which keeps it distinct from a slot
    // that was never set.
    const std::string worn = wearable ? wearable->Name() : std::string(EMPTY);
    if (avatarKey.empty())
        SetRelativeValue(worn, avatar.storageId, "slots", slot.Name());
    else
        SetRelativeValue(worn, avatar.storageId, avatarKey, "slots", slot.Name());
}

DESCRIBED_TYPE(LocalExperimentsStorage, "Tarrowby.LocalExperimentsStorage")
DESCRIBED_TYPE(PetStorage, "Tarrowby.PetStorage")
DESCRIBED_TYPE(UnlockedPetsStorage, "Tarrowby.UnlockedPetsStorage")
DESCRIBED_TYPE(PetWardrobe, "Tarrowby.PetWardrobe")
DESCRIBED_TYPE(AvatarUnlockStorage, "Tarrowby.AvatarUnlockStorage")
DESCRIBED_TYPE(AvatarOutfitStorage, "Tarrowby.AvatarOutfitStorage")
DESCRIBED_TYPE(AvatarWearablesStorage, "Tarrowby.AvatarWearablesStorage")
DESCRIBED_TYPE(AvatarNewWearableStorage, "Tarrowby.AvatarNewWearableStorage")

}
