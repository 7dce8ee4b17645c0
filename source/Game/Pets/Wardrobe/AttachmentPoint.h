#pragma once

#include "Game/Pets/Wardrobe/Attachments.h"

#include "Engine/Assets/BatchedLoadRequest.h"
#include "Hostside/Drawing/Mesh.h"
#include "Hostside/Drawing/SpriteRenderer.h"

namespace Tarrowby {

class AttachmentInstance;

// A place on a companion's model that takes one piece at a time. The next piece is loaded as part of a batch, and put
// on when the whole batch has been loaded:
//
//     if (point.SetNextAttachment(definition, skin))
//         request.Add(point);
class AttachmentPoint final : public Component, public Norvex::ILoadable {
public:
    // Sets the piece that SwitchAttachment will put on; null takes off the piece. Returns false if this piece is on
    // already, so that nothing has to be loaded.
    bool SetNextAttachment(const Ref<AttachmentDefinition> &definition, const Ref<AvatarViewSkinId> &skin);
    void SwitchAttachment();
    void ClearAttachment();
    void HidePoint() { SetShown(false); }
    void ShowPoint() { SetShown(true); }

    void StartLoad() override;
    void CancelLoad() override;
    std::string AnalyticsInfo() const override { return id ? id->Name() : "attachment-id-null"; }

    const Ref<AttachmentPointId> &Id() const { return id; }
    // Keeps a mesh that was made for a piece until that piece is taken off.
    Mesh &KeepMesh(Owned<Mesh> mesh) { return *(ownMesh = std::move(mesh)); }

    static void Describe(TypeDescription<AttachmentPoint> type);

    // The renderers for the pieces. A point has only those that its pieces need.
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
    // Whether the object is hidden while it has no piece.
    bool disabledByDefault = false;
    // Whether hiding the point hides the object's children, not the object itself.
    bool isChildrenBased = true;

    Ref<AttachmentDefinition> nextAttachmentDefinition;
    Ref<AttachmentInstance> nextAttachment;
    Ref<AttachmentDefinition> activeAttachmentDefinition;
    Ref<AttachmentInstance> activeAttachment;
    Owned<Mesh> ownMesh;
    std::optional<WeakReference> loadingAsset;
    Ref<AvatarViewSkinId> skinId;
};

}
