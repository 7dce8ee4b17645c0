#pragma once

#include "Game/Pets/Wardrobe/Attachments.h"

#include "Engine/Assets/BatchedLoadRequest.h"
#include "Hostside/Drawing/Mesh.h"
#include "Hostside/Drawing/SpriteRenderer.h"

namespace Tarrowby {

class AttachmentInstance;

// A place on a companion's model that takes one piece at a time. The next one is loaded as an item of a batch, and put
// on when all of that have come:
//
//     if (point.SetNextAttachment(definition, skin))
//         request.Add(point);
class AttachmentPoint final : public Component, public Norvex::ILoadable {
public:
    // False where that one is on already; then one that is on its way is forgotten. None takes off what is on.
    bool SetNextAttachment(const Ref<AttachmentDefinition> &definition, const Ref<AvatarViewSkinId> &skin);
    void SwitchAttachment();
    void ClearAttachment();
    void HidePoint() { SetShown(false); }
    void ShowPoint() { SetShown(true); }

    void StartLoad() override;
    void CancelLoad() override;
    std::string AnalyticsInfo() const override { return id ? id->Name() : "attachment-id-null"; }

    const Ref<AttachmentPointId> &Id() const { return id; }
    // Lives until the next switch, for what is made anew each time that it is put on.
    Mesh &KeepMesh(Owned<Mesh> mesh) { return *(ownMesh = std::move(mesh)); }

    static void Describe(TypeDescription<AttachmentPoint> type);

    // What the pieces show themselves with. A point has those that its pieces need.
    Ref<SkinnedMeshRenderer> skinnedMeshRenderer;
    Ref<MeshFilter> staticMeshFilter;
    Ref<MeshRenderer> staticMeshRenderer;
    Ref<SpriteRenderer> spriteRenderer;

protected:
    void OnDestroyed() override { ownMesh.reset(); }

private:
    void SetShown(bool isShown);
    void TakeOff();
    void InstanceLoaded(const Ref<AttachmentInstance> &instance, const WeakReference &reference);
    void FailLoad(const std::string &problem);

    Ref<AttachmentPointId> id;
    // While nothing is on.
    bool disabledByDefault = false;
    // The object's children are hidden and shown instead of the object.
    bool isChildrenBased = true;

    Ref<AttachmentDefinition> nextAttachmentDefinition;
    Ref<AttachmentInstance> nextAttachment;
    Ref<AttachmentDefinition> activeAttachmentDefinition;
    Ref<AttachmentInstance> activeAttachment;
    Owned<Mesh> ownMesh;
    // What is on its way.
    std::optional<WeakReference> loadingAsset;
    Ref<AvatarViewSkinId> skinId;
};

}
