#pragma once

#include "Game/Pets/IPetAvatarManager.h"
#include "Game/Pets/Wardrobe/Wearables.h"

#include <map>

// The player's wardrobe: what there is to wear, what of it he owns, and what each companion has on.
//
//     if (auto *wardrobe = WardrobeModule::Find(); wardrobe && !wardrobe->Has(*hat))
//         wardrobe->Unlock(*hat);
namespace Tarrowby {

class WardrobeModule final : public AvatarModule, public IWardrobeModule, public Target {
public:
    using Categories = std::vector<Ref<WearableCategoryDefinition>>;
    using Slots = std::vector<Ref<WearableSlotId>>;

    // Throws a DuplicateKeyError if two collections or two pieces have the same name.
    WardrobeModule(const Categories &categories, const Slots &allowedSlots);
    // The wardrobe of the pets, or null if there is none.
    static WardrobeModule *Find();

    void Attach() override;

    // --- All clothes ---

    const Categories &AllCategories() const { return categories; }
    // In the order in which they are shown.
    const Slots &AllowedSlots() const { return allowedSlots; }
    bool HasSlot(const Ref<WearableSlotId> &slot) const;

    // Null if nothing has this id.
    WearableDefinition *GetWearable(std::string_view id) const;
    WearableCollectionDefinition *GetCollection(std::string_view id) const;
    WearableCollectionDefinition *GetCollectionFromWearable(const WearableDefinition &wearable) const;
    WearableCategoryDefinition *GetCategory(std::string_view id) const;
    WearableCategoryDefinition *GetCategoryFromCollection(const WearableCollectionDefinition &collection) const;
    bool IsValidWearable(std::string_view id) const override { return GetWearable(id); }

    // --- What the player owns ---

    bool Has(const WearableDefinition &wearable) const { return Has(wearable.Name()); }
    bool Has(std::string_view wearableName) const;
    // Whether the player owns all pieces of the collection.
    bool Has(const WearableCollectionDefinition &collection) const;
    bool HasWholeCollection(std::string_view id) const override {
        const WearableCollectionDefinition *collection = GetCollection(id);
        return collection && Has(*collection);
    }
    // Gives the player the piece, or all pieces of the collection. Each is marked as new, even if he owned it.
    void Unlock(const WearableDefinition &wearable);
    void Unlock(const WearableCollectionDefinition &collection);
    // A random piece of the category that the player doesn't own yet, or null. The parameter "unowned" is ignored.
    WearableDefinition *SelectRandomWearable(const WearableCategoryDefinition *category, bool unowned) const;

    // --- What the player has not seen ---

    bool HasNewlyUnlockedWearable() const;
    void ClearNewlyUnlockedWearables();
    // Marks all collections as seen. Takes effect at the next start.
    void UpdateHighestCollectionVersionSeen();

    // --- What companions wear. Each change sends an OutfitChange. ---

    WearableDefinition *GetOutfitSlot(const AvatarDefinition &avatar, const WearableSlotId &slot) const;
    void EquipWearable(const AvatarDefinition &avatar, const WearableDefinition &wearable);
    void ClearOutfitSlot(const AvatarDefinition &avatar, const WearableSlotId &slot);

    static void Describe(TypeDescription<WardrobeModule> type);

private:
    void Unlock(const WearableDefinition &wearable, int64_t now);
    void DressAllAnew();

    // The pieces by name, and the collections in the order of their categories.
    std::map<std::string, Ref<WearableDefinition>, std::less<>> wearables;
    std::vector<Ref<WearableCollectionDefinition>> collections;

    // Both live as long as the player's state.
    AvatarWearablesStorage *wearablesStorage = nullptr;
    AvatarOutfitStorage *avatarOutfitStorage = nullptr;
    AvatarNewWearableStorage *newAvatarWearableStorage = nullptr;

    const Categories categories;
    const Slots allowedSlots;
    int64_t highestCollectionVersionLoaded = 1;
    bool hasNewCollectionVersion = false;
};

class WardrobeModuleDefinition final : public AvatarModuleDefinition {
public:
    std::shared_ptr<IAvatarModule> Create() override {
        return std::make_shared<WardrobeModule>(categories, allowedSlots);
    }
    static void Describe(TypeDescription<WardrobeModuleDefinition> type);

private:
    WardrobeModule::Categories categories;
    WardrobeModule::Slots allowedSlots;
};

}
