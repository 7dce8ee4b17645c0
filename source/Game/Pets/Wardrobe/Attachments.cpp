/*
 * Decides which piece belongs on which point. A definition tells for a skin which asset to load or
 * whether its point is hidden, and an AttachmentSet gathers definitions by point. Its constructor
 * treats a second definition for a point as an error, while Merge lets the later one win. Points
 * and skins are compared as objects, not by name.
 */
#include "Game/Pets/Wardrobe/Attachments.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

#include <algorithm>

namespace Tarrowby {

// --- Definitions ---

const WeakReference *LegacyAttachmentDefinition::GetAsset(const AvatarViewSkinId *skin) const {
    const auto found = std::ranges::find_if(skins, [&](const auto &reference) { return reference.skin == skin; });
    // Points into the vector, so the result is valid only until skins changes. The first match
    // wins.
    return found == skins.end() ? nullptr : &found->attachmentAsset;
}

void LegacyAttachmentDefinition::AddAttachment(AttachmentReference reference) {
    // An entry counts as taken even if its asset reference is empty, because GetAsset returns the
    // entry's address, not its content.
    if (!GetAsset(reference.skin.Get())) {
        skins.push_back(std::move(reference));
        return;
    }
    // The reference is still intact here, as it is moved only on the path that returns above.
    Norvex::Services::GetLogger<LegacyAttachmentDefinition>().Error("Skipping duplicate attachment for skin: {0}",
                                                                    reference.skin ? reference.skin->Name() : "");
}

bool NewConditionalAttachmentDefinition::ShouldApply(const AvatarViewSkinId *skin) const {
    // With A and B in the list, the result is true for B and false for C. An empty list gives
    // false for every skin.
    return std::ranges::any_of(applicableSkinIds, [&](const auto &applicable) { return applicable == skin; });
}

// --- Sets ---

AttachmentSet::AttachmentSet(const Definitions &definitions) {
    for (const Ref<AttachmentDefinition> &definition : definitions) {
        // A failed emplace keeps the first definition and reports false. The throw leaves the
        // constructor, so no half-filled set remains. Unlike in Merge, the definitions must not be
        // null.
        if (!attachments.emplace(definition->point, definition).second)
            throw DuplicateKeyError("Two attachments for one point: " + definition->Name());
    }
}

// The set keeps its own reference, and the caller gets a plain pointer that owns nothing.
AttachmentDefinition *AttachmentSet::Get(const Ref<AttachmentPointId> &point) const {
    const auto found = attachments.find(point);
    return found == attachments.end() ? nullptr : found->second.Get();
}

void AttachmentSet::Merge(const AttachmentSet &other) {
    // Order matters: if this set has A and the other has B for one point, B remains. Points that
    // only this set has are kept.
    for (const auto &[point, definition] : other)
        attachments.insert_or_assign(point, definition);
}

void AttachmentSet::Merge(const Definitions &definitions) {
    // A definition that could not be loaded is null.
    for (const Ref<AttachmentDefinition> &definition : definitions) {
        // Within one list the later definition wins too: A and then B for one point leaves B.
        if (definition)
            attachments.insert_or_assign(definition->point, definition);
    }
}

void AttachmentPointId::Describe(TypeDescription<AttachmentPointId> type) { type.Base<DataId>(); }
void AvatarViewSkinId::Describe(TypeDescription<AvatarViewSkinId> type) { type.Base<DataId>(); }
void AttachmentDefinition::Describe(TypeDescription<AttachmentDefinition> type) {
    type.Base<DataId>().Fields<&AttachmentDefinition::operation, &AttachmentDefinition::point>();
}
void LegacyAttachmentDefinition::AttachmentReference::Describe(TypeDescription<AttachmentReference> type) {
    type.Fields<&AttachmentReference::skin, &AttachmentReference::attachmentAsset>();
}
void LegacyAttachmentDefinition::Describe(TypeDescription<LegacyAttachmentDefinition> type) {
    type.Base<AttachmentDefinition>().Fields<&LegacyAttachmentDefinition::skins>();
}
void NewAttachmentDefinition::Describe(TypeDescription<NewAttachmentDefinition> type) {
    type.Base<AttachmentDefinition>().Fields<&NewAttachmentDefinition::attachmentAsset>();
}
void NewConditionalAttachmentDefinition::Describe(TypeDescription<NewConditionalAttachmentDefinition> type) {
    type.Base<AttachmentDefinition>().Fields<&NewConditionalAttachmentDefinition::applicableSkinIds>();
}
// A new operation needs an entry here and a case in AttachmentPoint::SwitchAttachment, which
// throws for a value it doesn't know.
DESCRIBED_ENUM(AttachmentDefinition::AttachmentOperation, "Tarrowby.AttachmentDefinition.AttachmentOperation",
               {"ATTACH", AttachmentDefinition::ATTACH}, {"DISABLE_POINT", AttachmentDefinition::DISABLE_POINT})
DESCRIBED_TYPE(AttachmentPointId, "Tarrowby.AttachmentPointId")
DESCRIBED_TYPE(AvatarViewSkinId, "Tarrowby.AvatarViewSkinId")
DESCRIBED_TYPE(AttachmentDefinition, "Tarrowby.AttachmentDefinition")
DESCRIBED_TYPE(LegacyAttachmentDefinition, "Tarrowby.LegacyAttachmentDefinition")
DESCRIBED_TYPE(NewAttachmentDefinition, "Tarrowby.NewAttachmentDefinition")
DESCRIBED_TYPE(NewConditionalAttachmentDefinition, "Tarrowby.NewConditionalAttachmentDefinition")

}
