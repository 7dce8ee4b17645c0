#pragma once

#include "Game/Pets/Wardrobe/WardrobeModule.h"

namespace Tarrowby {

class PetAvatarViewOutfitComponent;

// What a pet or another companion wears, and what it tries on at the moment. A piece that it tries on hides the worn
// one in the same slot, and isn't saved.
class Outfit final : public Target {
public:
    using Loaded = Delegate<void(const AttachmentSet &attachmentSet)>;

    Outfit(const Ref<AvatarDefinition> &avatar, WardrobeModule &wardrobe, bool autoIncludeAvatarWearables,
           bool useNewAttachmentSystem);
    ~Outfit() override { EndLife(); }

    AvatarDefinition *Avatar() const { return avatar.Get(); }
    WardrobeModule &Wardrobe() const { return *wardrobe; }

    // --- What the companion wears. Each change sends an OutfitChange, which updates the view. ---

    bool CanEquip(const WearableDefinition &wearable) const { return wardrobe->HasSlot(wearable.slot); }
    void Equip(WearableDefinition &wearable);
    void Unequip(const Ref<WearableSlotId> &slot);
    bool IsEquipped(const WearableDefinition &wearable) const;

    // --- Clothes tried on ---

    void Preview(WearableDefinition &wearable);
    void PreviewCollection(const WearableCollectionDefinition &collection);
    void PreviewRemove(const WearableDefinition &wearable) { PreviewClear(wearable.slot); }
    void PreviewClear(const Ref<WearableSlotId> &slot);
    void PreviewClearAll();
    bool IsPreviewed(const WearableDefinition &wearable) const;

    // --- The view ---

    // Updates the clothes in the view.
    void SetDirty();
    // Calls back with the attachments of all clothes once they have been loaded, unless there is another request before
    // that.
    void GetUpdatedAttachmentSet(const Loaded &loaded);

    // Whether each update reads the worn clothes from the player's state.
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
    // Counts the requests, so that answers to earlier ones are ignored.
    uint32_t request = 0;
};

}
