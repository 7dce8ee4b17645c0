#pragma once

#include "Engine/State/StorageModule.h"
#include "Game/Player/Avatars/AvatarDefinition.h"

// How the player's state stores his companions, the avatars, and their clothes:
//
//     pets: {
//         unlocked: { fox: { unlock: { timestamp, level }, outfit: { slots: { Head: "PartyHat" } } } },
//         wardrobe: {
//             wearables: { PartyHat: { purchaseTime }, wearableVersion },
//             newWearables: { PartyHat: { timestamp } }
//         }
//     }
//
// Every write is applied at once. What is missing or of another kind reads as 0 or nothing.
namespace Tarrowby {

// The first four classes are dictionaries that only hold other storages.
class LocalExperimentsStorage final : public Norvex::StorageModule {
public:
    using StorageModule::StorageModule;
    static void Describe(TypeDescription<LocalExperimentsStorage> type);
};
class PetStorage final : public Norvex::StorageModule {
public:
    using StorageModule::StorageModule;
    static void Describe(TypeDescription<PetStorage> type);
};
class UnlockedPetsStorage final : public Norvex::StorageModule {
public:
    using StorageModule::StorageModule;
    static void Describe(TypeDescription<UnlockedPetsStorage> type);
};
class PetWardrobe final : public Norvex::StorageModule {
public:
    using StorageModule::StorageModule;
    static void Describe(TypeDescription<PetWardrobe> type);
};

// Which avatars the player has, since when and from which level on. With an empty avatarStateKey the values lie
// directly in the avatar's dictionary.
class AvatarUnlockStorage final : public Norvex::StorageModule {
public:
    AvatarUnlockStorage(std::string avatarStateKey, std::string timestampId, std::string levelId, StorageModule *parent)
        : StorageModule(std::nullopt, parent), avatarStateKey(std::move(avatarStateKey)),
          timestampId(std::move(timestampId)), levelId(std::move(levelId)) {}

    bool HasAvatar(const AvatarDefinition *avatar) const { return avatar && HasAvatar(avatar->storageId); }
    bool HasAvatar(const std::string &storageId) const { return Read(storageId, timestampId) > 0; }
    // Stores when the player got the avatar, in Unix seconds, and at which level. With an empty timestampId only the
    // level is stored.
    void UnlockAvatar(const AvatarDefinition &avatar, int64_t timestamp, int64_t level);
    int64_t GetAvatarUnlockLevel(const AvatarDefinition &avatar) const { return Read(avatar.storageId, levelId); }

    static void Describe(TypeDescription<AvatarUnlockStorage> type);

private:
    int64_t Read(const std::string &storageId, const std::string &valueId) const;
    void Write(const std::string &storageId, const std::string &valueId, int64_t value);

    const std::string avatarStateKey;
    const std::string timestampId;
    const std::string levelId;
};

// What each avatar wears in each slot: names of assets, at paths such as fox.outfit.slots.Head. There "outfit" is the
// avatarKey, which is left out if it is empty.
class AvatarOutfitStorage final : public Norvex::StorageModule {
public:
    // The value of a slot that the player has emptied.
    static constexpr std::string_view EMPTY = "__empty__";

    AvatarOutfitStorage(std::string avatarKey, StorageModule *parent)
        : StorageModule(std::nullopt, parent), avatarKey(std::move(avatarKey)) {}

    std::optional<std::string> GetOutfitSlot(const AvatarDefinition &avatar, const Norvex::DataId &slot) const;
    // Dresses the avatar in the wearable. Null empties the slot.
    void SetOutfitSlot(const AvatarDefinition &avatar, const Norvex::DataId &slot, const Norvex::DataId *wearable);

    static void Describe(TypeDescription<AvatarOutfitStorage> type);

private:
    const std::string avatarKey;
};

// Which clothes the player owns, and the version of the newest collection that he has seen.
class AvatarWearablesStorage final : public Norvex::StorageModule {
public:
    struct WearableSchema {
        static constexpr const char *timestamp = "purchaseTime";
        static constexpr const char *wearableVersion = "wearableVersion";
    };

    using StorageModule::StorageModule;

    bool IsUnlocked(const Norvex::DataId &wearable) const { return UnlockTimestamp(wearable) > 0; }
    void Unlock(const Norvex::DataId &wearable, int64_t timestamp) {
        SetRelativeValue(timestamp, wearable.Name(), WearableSchema::timestamp);
    }
    int64_t UnlockTimestamp(const Norvex::DataId &wearable) const {
        return TryGetRelativeValue<int64_t>(wearable.Name(), WearableSchema::timestamp).value_or(0);
    }
    int64_t GetLatestWearableVersionSeen() const {
        return TryGetRelativeValue<int64_t>(WearableSchema::wearableVersion).value_or(0);
    }
    void SetLatestWearableVersionSeen(int64_t version) { SetRelativeValue(version, WearableSchema::wearableVersion); }

    static void Describe(TypeDescription<AvatarWearablesStorage> type);
};

// The clothes that the player has not looked at yet.
class AvatarNewWearableStorage final : public Norvex::StorageModule {
public:
    using StorageModule::StorageModule;

    bool Contains(const Norvex::DataId &wearable) const {
        return TryGetRelativeValue<int64_t>(wearable.Name(), "timestamp").value_or(0) > 0;
    }
    void AddUnlock(const Norvex::DataId &wearable, int64_t timestamp) {
        SetRelativeValue(timestamp, wearable.Name(), "timestamp");
    }

    static void Describe(TypeDescription<AvatarNewWearableStorage> type);
};

}
