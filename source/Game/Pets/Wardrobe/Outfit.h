#pragma once

#include "Game/Pets/Wardrobe/WardrobeModule.h"

namespace Tarrowby {

class PetAvatarViewOutfitComponent;

// What one companion has on, and what the player has it try on at the moment: that hides what it wears in the same
// slot, and is kept nowhere.
class Outfit final : public Target {
public:
    using Loaded = Delegate<void(const AttachmentSet &attachmentSet)>;

    Outfit(const Ref<AvatarDefinition> &avatar, WardrobeModule &wardrobe, bool autoIncludeAvatarWearables,
           bool useNewAttachmentSystem);
    ~Outfit() override { EndLife(); }

    AvatarDefinition *Avatar() const { return avatar.Get(); }
    WardrobeModule &Wardrobe() const { return *wardrobe; }

    // --- What it wears. The change that this tells of has the view dressed anew. ---

    bool CanEquip(const WearableDefinition &wearable) const { return wardrobe->HasSlot(wearable.slot); }
    void Equip(WearableDefinition &wearable);
    void Unequip(const Ref<WearableSlotId> &slot);
    bool IsEquipped(const WearableDefinition &wearable) const;

    // --- What it tries on ---

    void Preview(WearableDefinition &wearable);
    void PreviewCollection(const WearableCollectionDefinition &collection);
    void PreviewRemove(const WearableDefinition &wearable) { PreviewClear(wearable.slot); }
    void PreviewClear(const Ref<WearableSlotId> &slot);
    void PreviewClearAll();
    bool IsPreviewed(const WearableDefinition &wearable) const;

    // --- What is seen of it ---

    // Has the view dressed anew.
    void SetDirty();
    // Called back when everything has been loaded, unless somebody asks again before.
    void GetUpdatedAttachmentSet(const Loaded &loaded);

    // What it wears is read anew from the player's state each time.
    bool AutoIncludeAvatarWearables;
    Ref<PetAvatarViewOutfitComponent> viewComponent;

private:
    using Pieces = std::unordered_map<Ref<WearableSlotId>, Ref<WearableDefinition>, Ref<WearableSlotId>::Identity,
                                      Ref<WearableSlotId>::Identity>;

    static WearableDefinition *In(const Pieces &pieces, const Ref<WearableSlotId> &slot);
    void ReadWorn();
    static void CheckCompleted(size_t expected, size_t processed, const Action &completed);
    void UpdateAttachmentSet(const Action &completed);

    const Ref<AvatarDefinition> avatar;
    const Ref<WardrobeModule> wardrobe;
    const bool useNewAttachmentSystem;
    Pieces wearables;
    Pieces previewWearables;
    AttachmentSet attachmentSet;
    // Answers to an earlier request no longer count.
    uint32_t request = 0;
};

}
