/*
 * Puts clothing onto an AttachmentPoint by filling in the point's renderers, and takes it off by
 * emptying them again. Sprite and material pieces change one property of a renderer, while mesh
 * pieces also place the point's transform and switch the renderer on. The point must have the
 * renderers that its piece uses. Nothing is remembered of an earlier piece, so that one has to be
 * detached before the next is attached, as AttachmentPoint::SwitchAttachment does.
 */
#include "Game/Pets/Wardrobe/AttachmentInstances.h"

#include "Game/Pets/Wardrobe/AttachmentPoint.h"

#include "Foundation/Describe.h"
#include "Hostside/Scene/Transform.h"

namespace Tarrowby {

// Only the sprite changes. The transform and the renderer's enabled state stay as they are.
void AttachmentSpriteRendererInstance::Attach(AttachmentPoint &point) { point.spriteRenderer->SetSprite(sprite.Get()); }
void AttachmentSpriteRendererInstance::Detach(AttachmentPoint &point) { point.spriteRenderer->SetSprite(nullptr); }

void AttachmentMaterialSkinnedMeshInstance::Attach(AttachmentPoint &point) {
    point.skinnedMeshRenderer->SetSharedMaterial(material.Get());
}
// Leaves the mesh and the enabled state alone, so the next material piece only has to set its
// material.
void AttachmentMaterialSkinnedMeshInstance::Detach(AttachmentPoint &point) {
    point.skinnedMeshRenderer->SetSharedMaterial(nullptr);
}

// The values are relative to the point's parent. All three are written each time, because Detach
// doesn't put the earlier ones back.
void LegacyAttachmentInstance::Attach(AttachmentPoint &point) {
    Transform *place = point.GetTransform();
    place->SetLocalPosition(position);
    place->SetLocalEulerAngles(rotation);
    place->SetLocalScale(scale);
}

void AttachmentMeshInstance::Attach(AttachmentPoint &point) { Attach(point, mesh.Get()); }
// Takes the mesh as an argument, so that AttachmentSpriteMeshInstance can pass one it has just
// built and share the rest.
void AttachmentMeshInstance::Attach(AttachmentPoint &point, Mesh *shownMesh) {
    LegacyAttachmentInstance::Attach(point);
    point.staticMeshFilter->SetSharedMesh(shownMesh);
    point.staticMeshRenderer->SetSharedMaterial(material.Get());
    // Detach disables the renderer, so without this a point that had a mesh piece before would
    // stay invisible.
    point.staticMeshRenderer->SetEnabled(true);
}
// AttachmentPoint calls this before it frees its own mesh, so the filter no longer refers to that
// mesh when it goes.
void AttachmentMeshInstance::Detach(AttachmentPoint &point) {
    point.staticMeshFilter->SetSharedMesh(nullptr);
    point.staticMeshRenderer->SetSharedMaterial(nullptr);
    point.staticMeshRenderer->SetEnabled(false);
}

void AttachmentSkinnedMeshInstance::Attach(AttachmentPoint &point) {
    LegacyAttachmentInstance::Attach(point);
    point.skinnedMeshRenderer->SetSharedMaterial(material.Get());
    // A skinned renderer takes the mesh itself, so no mesh filter is involved here.
    point.skinnedMeshRenderer->SetSharedMesh(mesh.Get());
    point.skinnedMeshRenderer->SetEnabled(true);
}
void AttachmentSkinnedMeshInstance::Detach(AttachmentPoint &point) {
    point.skinnedMeshRenderer->SetSharedMaterial(nullptr);
    point.skinnedMeshRenderer->SetSharedMesh(nullptr);
    point.skinnedMeshRenderer->SetEnabled(false);
}

void AttachmentSpriteMeshInstance::Attach(AttachmentPoint &point) {
    // The new mesh belongs to the point, which keeps it until its TakeOff. KeepMesh returns the
    // stored mesh, so the pointer passed on stays valid after this call. The sprite must be set,
    // as it is dereferenced, and the inherited mesh field isn't used.
    AttachmentMeshInstance::Attach(point, &point.KeepMesh(Mesh::Create(*sprite)));
}

void AttachmentInstance::Describe(TypeDescription<AttachmentInstance> type) { type.Base<DataId>(); }
void AttachmentSpriteRendererInstance::Describe(TypeDescription<AttachmentSpriteRendererInstance> type) {
    type.Base<AttachmentInstance>().Fields<&AttachmentSpriteRendererInstance::sprite>();
}
void AttachmentMaterialSkinnedMeshInstance::Describe(TypeDescription<AttachmentMaterialSkinnedMeshInstance> type) {
    type.Base<AttachmentInstance>().Fields<&AttachmentMaterialSkinnedMeshInstance::material>();
}
void LegacyAttachmentInstance::Describe(TypeDescription<LegacyAttachmentInstance> type) {
    using Self = LegacyAttachmentInstance;
    type.Base<AttachmentInstance>().Fields<&Self::position, &Self::rotation, &Self::scale, &Self::renderOrder>();
}
void AttachmentMeshInstance::Describe(TypeDescription<AttachmentMeshInstance> type) {
    using Self = AttachmentMeshInstance;
    type.Base<LegacyAttachmentInstance>().State<&Self::mesh>("mesh").Fields<&Self::material>();
}
void AttachmentSkinnedMeshInstance::Describe(TypeDescription<AttachmentSkinnedMeshInstance> type) {
    using Self = AttachmentSkinnedMeshInstance;
    type.Base<LegacyAttachmentInstance>().State<&Self::mesh>("mesh").Fields<&Self::material>();
}
void AttachmentSpriteMeshInstance::Describe(TypeDescription<AttachmentSpriteMeshInstance> type) {
    // The sprite is the source that gets described; the mesh made from it exists only on the
    // point.
    type.Base<AttachmentMeshInstance>().Fields<&AttachmentSpriteMeshInstance::sprite>();
}
DESCRIBED_TYPE(AttachmentInstance, "Tarrowby.AttachmentInstance")
DESCRIBED_TYPE(AttachmentSpriteRendererInstance, "Tarrowby.AttachmentSpriteRendererInstance")
DESCRIBED_TYPE(AttachmentMaterialSkinnedMeshInstance, "Tarrowby.AttachmentMaterialSkinnedMeshInstance")
DESCRIBED_TYPE(LegacyAttachmentInstance, "Tarrowby.LegacyAttachmentInstance")
DESCRIBED_TYPE(AttachmentMeshInstance, "Tarrowby.AttachmentMeshInstance")
DESCRIBED_TYPE(AttachmentSkinnedMeshInstance, "Tarrowby.AttachmentSkinnedMeshInstance")
DESCRIBED_TYPE(AttachmentSpriteMeshInstance, "Tarrowby.AttachmentSpriteMeshInstance")

}
