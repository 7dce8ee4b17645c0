#pragma once

#include "Game/Pets/Wardrobe/Attachments.h"
#include "Game/Pets/Wardrobe/WearableSource.h"

#include "Hostside/Drawing/Sprite.h"

namespace Norvex {
template <typename T>
class BatchedAssetLoader;
}

// What companions can wear, as designers describe it: content/wardrobe/README.md. The player's state and rewards refer
// to these assets by name.
namespace Tarrowby {

// A companion wears one piece in each slot.
class WearableSlotId final : public Norvex::DataId {
public:
    static void Describe(TypeDescription<WearableSlotId> type);
};

class WearableDefinition final : public Norvex::DataId {
public:
    struct AttachmentDefinitionReference {
        static void Describe(TypeDescription<AttachmentDefinitionReference> type);

        WeakReference attachmentDefinitionAsset;
    };
    using AttachmentsCallback = Delegate<void(const AttachmentSet::Definitions &attachments)>;

    // Passes the attachments to the callback. Those of the new system are loaded first; if that fails, the error is
    // reported and the callback isn't called.
    void GetAttachments(bool useNewAttachmentSystem, const AttachmentsCallback &callback);

    static void Describe(TypeDescription<WearableDefinition> type);

    Ref<WearableSlotId> slot;
    WeakReference uiSprite;
    bool available = true;
    std::vector<Ref<AttachmentDefinition>> attachments;
    std::vector<AttachmentDefinitionReference> newModelAttachmentAssetReferences;
    WearableSource source;
    int32_t version = 0;

private:
    std::shared_ptr<Norvex::BatchedAssetLoader<AttachmentDefinition>> batchedAssetLoader;
};

// Clothes that are sold or won together.
class WearableCollectionDefinition final : public Norvex::DataId {
public:
    static void Describe(TypeDescription<WearableCollectionDefinition> type);

    std::string nameKey;
    WearableSource source;
    std::vector<Ref<WearableDefinition>> wearables;
    // The wardrobe is marked as new for a player who has only seen lower versions.
    int64_t version = 1;
    WeakReference uiFullCollectionSprite;
};

class WearableCategoryDefinition final : public Norvex::DataId {
public:
    static void Describe(TypeDescription<WearableCategoryDefinition> type);

    std::string nameKey;
    std::vector<Ref<WearableCollectionDefinition>> collections;
    // Whether the category's collections come from events.
    bool eventCategory = false;
};

}
