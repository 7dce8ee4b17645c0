/*
 * Tracks what an avatar wears and tries on, and turns both into one AttachmentSet. Equip and
 * Unequip write through to the wardrobe, while previews stay in this object. UpdateAttachmentSet
 * clears the set, picks one piece for each allowed slot and merges their attachments as they
 * arrive. SetDirty is more than a flag: it starts this work at once and hands the result to the
 * view.
 */
#include "Game/Pets/Wardrobe/Outfit.h"

#include "Game/Pets/Wardrobe/PetAvatarViewOutfitComponent.h"

namespace Tarrowby {

Outfit::Outfit(const Ref<AvatarDefinition> &avatar, WardrobeModule &wardrobe, bool autoIncludeAvatarWearables,
               bool useNewAttachmentSystem)
    : AutoIncludeAvatarWearables(autoIncludeAvatarWearables), avatar(avatar), wardrobe(&wardrobe),
      useNewAttachmentSystem(useNewAttachmentSystem) {
    SetDirty();
}

WearableDefinition *Outfit::In(const Pieces &pieces, const Ref<WearableSlotId> &slot) {
    const auto found = pieces.find(slot);
    return found == pieces.end() ? nullptr : found->second.Get();
}

// --- Worn clothes ---

void Outfit::Equip(WearableDefinition &wearable) {
    if (!CanEquip(wearable))
        return;
    wearables.insert_or_assign(wearable.slot, &wearable);
    wardrobe->EquipWearable(*avatar, wearable);
}

void Outfit::Unequip(const Ref<WearableSlotId> &slot) {
    if (!wardrobe->HasSlot(slot))
        return;
    wearables.erase(slot);
    wardrobe->ClearOutfitSlot(*avatar, *slot);
}

bool Outfit::IsEquipped(const WearableDefinition &wearable) const {
    // The wardrobe is asked as well, since its slot may have changed after this outfit recorded
    // the piece. Without an avatar nothing counts as equipped.
    return In(wearables, wearable.slot) == &wearable && avatar &&
           wardrobe->GetOutfitSlot(*avatar, *wearable.slot) == &wearable;
}

void Outfit::ReadWorn() {
    // Starting empty drops pieces that have left the wardrobe's slots in the meantime. The avatar
    // must be set.
    wearables.clear();
    for (const Ref<WearableSlotId> &slot : wardrobe->AllowedSlots()) {
        if (WearableDefinition *worn = wardrobe->GetOutfitSlot(*avatar, *slot))
            wearables.insert_or_assign(slot, worn);
    }
}

// --- Clothes tried on ---

void Outfit::Preview(WearableDefinition &wearable) {
    previewWearables.insert_or_assign(wearable.slot, &wearable);
    SetDirty();
}

void Outfit::PreviewCollection(const WearableCollectionDefinition &collection) {
    for (const Ref<WearableDefinition> &wearable : collection.wearables) {
        if (wearable)
            previewWearables.insert_or_assign(wearable->slot, wearable);
    }
    // Called once after the loop, so a collection of five pieces starts one update, not five.
    SetDirty();
}

void Outfit::PreviewClear(const Ref<WearableSlotId> &slot) {
    // A slot without a preview changes nothing, so it causes no reload.
    if (previewWearables.erase(slot) > 0)
        SetDirty();
}

void Outfit::PreviewClearAll() {
    if (previewWearables.empty())
        return;
    previewWearables.clear();
    SetDirty();
}

bool Outfit::IsPreviewed(const WearableDefinition &wearable) const {
    return In(previewWearables, wearable.slot) == &wearable;
}

// --- The view ---

void Outfit::SetDirty() {
    UpdateAttachmentSet({this, [this] {
                             if (viewComponent)
                                 viewComponent->LoadAttachmentPointAssets(&attachmentSet);
                         }});
}

// Shares the counter with SetDirty. If another update starts while attachments are still awaited,
// this one is dropped and its callback isn't called.
void Outfit::GetUpdatedAttachmentSet(const Loaded &loaded) {
    UpdateAttachmentSet({this, [this, loaded] { loaded(attachmentSet); }});
}

void Outfit::CheckCompleted(size_t expected, size_t processed, const Action &completed) {
    if (processed >= expected)
        completed();
}

void Outfit::UpdateAttachmentSet(const Action &completed) {
    // Raised before the set is cleared, so that answers to an earlier update no longer reach it.
    const uint32_t current = ++request;
    attachmentSet.Clear();
    if (AutoIncludeAvatarWearables && avatar)
        ReadWorn();

    std::vector<Ref<WearableDefinition>> shown;
    for (const Ref<WearableSlotId> &slot : wardrobe->AllowedSlots()) {
        // A preview hides the worn piece without replacing it: with hat A worn and hat B tried on,
        // B is shown, and A returns once the preview is cleared.
        WearableDefinition *tried = In(previewWearables, slot);
        if (WearableDefinition *piece = tried ? tried : In(wearables, slot))
            shown.push_back(piece);
    }
    // No piece means no answer that could trigger completed later, so it is called here.
    if (shown.empty())
        return completed();

    // Shared with the callbacks, as they may run after this method has returned. Each update has a
    // counter of its own.
    const auto processed = std::make_shared<size_t>(0);
    // The expected number is fixed before the first request. With three pieces, completed runs on
    // the third answer, even if answers come at once.
    const auto merge = [this, current, processed, expected = shown.size(),
                        completed](const AttachmentSet::Definitions &attachments) {
        if (current != request)
            return;
        attachmentSet.Merge(attachments);
        CheckCompleted(expected, ++*processed, completed);
    };
    const WearableDefinition::AttachmentsCallback callback(this, merge);
    const bool usesNewSystem = useNewAttachmentSystem;
    for (const Ref<WearableDefinition> &piece : shown)
        piece->GetAttachments(usesNewSystem, callback);
}

}
