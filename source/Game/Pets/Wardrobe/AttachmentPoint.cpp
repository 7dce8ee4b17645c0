/*
 * Changes the piece on a point in two stages. SetNextAttachment notes the wanted definition and
 * StartLoad fetches its piece, while the old piece stays on. SwitchAttachment then swaps the two.
 * loadingAsset names the asset still awaited, so a result that comes after a cancel or for another
 * asset is ignored.
 */
#include "Game/Pets/Wardrobe/AttachmentPoint.h"

#include "Game/Pets/Wardrobe/AttachmentInstances.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

bool AttachmentPoint::SetNextAttachment(const Ref<AttachmentDefinition> &definition,
                                        const Ref<AvatarViewSkinId> &skin) {
    const bool isNew = definition != activeAttachmentDefinition;
    nextAttachmentDefinition = definition;
    // SwitchAttachment takes off the active piece and puts on the next. Without carrying the piece
    // over, a switch to the same definition would leave the point empty.
    nextAttachment = isNew ? nullptr : activeAttachment;
    if (isNew)
        skinId = skin;
    return isNew;
}

// --- Loading ---

void AttachmentPoint::StartLoad() {
    LoadContext()->LoadStart(*this);
    // With nothing to load, success is reported at once, so that the batch doesn't wait for this
    // point.
    const bool isNew = nextAttachmentDefinition && nextAttachmentDefinition != activeAttachmentDefinition;
    if (!isNew || nextAttachmentDefinition->operation == AttachmentDefinition::DISABLE_POINT)
        return LoadContext()->LoadSuccess(*this);

    const WeakReference *reference = nextAttachmentDefinition->GetAsset(skinId.Get());
    if (!reference)
        return FailLoad(", unable to find entry for skin:  " + (skinId ? skinId->Name() : ""));
    // Set before the load starts, since a callback that came at once would otherwise be ignored.
    loadingAsset = *reference;
    // Holds its own copy of the reference. If A is asked for and then B, the result for A finds B
    // in loadingAsset and is dropped.
    const auto onLoaded = [this, asked = *reference](const Ref<AttachmentInstance> &instance) {
        InstanceLoaded(instance, asked);
    };
    Norvex::Services::Asset()->Load<AttachmentInstance>(*reference)->WithValue({this, onLoaded});
}

void AttachmentPoint::InstanceLoaded(const Ref<AttachmentInstance> &instance, const WeakReference &reference) {
    if (loadingAsset != reference)
        return;
    loadingAsset.reset();
    if (!instance)
        return FailLoad(", unable to load " + reference.Identifier());
    nextAttachment = instance;
    if (Norvex::BatchedLoadRequest *request = LoadContext())
        request->LoadSuccess(*this);
}

void AttachmentPoint::FailLoad(const std::string &problem) {
    const std::string name = nextAttachmentDefinition ? nextAttachmentDefinition->Name() : "";
    if (Norvex::BatchedLoadRequest *request = LoadContext())
        request->LoadFailure(*this, "Loading Attachment: " + name + problem);
}

void AttachmentPoint::CancelLoad() {
    loadingAsset.reset();
    LoadContext()->LoadCanceled(*this);
}

// --- Putting on and taking off ---

void AttachmentPoint::SwitchAttachment() {
    // Has to come before Attach: it frees the point's own mesh, which would otherwise be the one
    // the new piece has just made.
    TakeOff();
    // The exchange empties the next piece too, so a second switch without a new SetNextAttachment
    // takes the piece off.
    activeAttachment = std::exchange(nextAttachment, nullptr);
    activeAttachmentDefinition = std::exchange(nextAttachmentDefinition, nullptr);
    if (!activeAttachmentDefinition)
        return SetShown(!disabledByDefault);
    switch (activeAttachmentDefinition->operation) {
    case AttachmentDefinition::ATTACH:
        if (activeAttachment)
            activeAttachment->Attach(*this);
        return ShowPoint();
    case AttachmentDefinition::DISABLE_POINT:
        // For a skin to which the definition doesn't apply, this shows the point, even if an
        // earlier definition had hidden it.
        return SetShown(!activeAttachmentDefinition->ShouldApply(skinId.Get()));
    }
    throw OutOfRangeError("operation");
}

// Shows the point even if disabledByDefault is set, unlike a switch to no definition.
void AttachmentPoint::ClearAttachment() {
    TakeOff();
    activeAttachment = nullptr;
    activeAttachmentDefinition = nullptr;
    ShowPoint();
}

void AttachmentPoint::TakeOff() {
    if (activeAttachment)
        activeAttachment->Detach(*this);
    ownMesh.reset();
}

void AttachmentPoint::SetShown(bool isShown) {
    if (!isChildrenBased)
        return Host()->SetActive(isShown);
    // Only direct children are switched, and the point's own object stays active.
    for (int i = 0; i < GetTransform()->ChildCount(); ++i)
        GetTransform()->Child(i)->Host()->SetActive(isShown);
}

void AttachmentPoint::Describe(TypeDescription<AttachmentPoint> type) {
    type.Base<Component>()
        .Fields<&AttachmentPoint::id, &AttachmentPoint::skinnedMeshRenderer, &AttachmentPoint::staticMeshFilter,
                &AttachmentPoint::staticMeshRenderer, &AttachmentPoint::spriteRenderer,
                &AttachmentPoint::disabledByDefault, &AttachmentPoint::isChildrenBased>();
}
DESCRIBED_TYPE(AttachmentPoint, "Tarrowby.AttachmentPoint")

}
