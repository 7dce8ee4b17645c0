#pragma once

#include "Engine/Utilities/DataId.h"
#include "Hostside/Drawing/Material.h"
#include "Hostside/Drawing/Mesh.h"
#include "Hostside/Drawing/Sprite.h"

// The pieces of clothing themselves. Each knows how it is put onto a point and taken off again.
namespace Tarrowby {

class AttachmentPoint;

class AttachmentInstance : public Norvex::DataId {
public:
    virtual void Attach(AttachmentPoint &point) = 0;
    virtual void Detach(AttachmentPoint &point) = 0;
    static void Describe(TypeDescription<AttachmentInstance> type);
};

class AttachmentSpriteRendererInstance final : public AttachmentInstance {
public:
    void Attach(AttachmentPoint &point) override;
    void Detach(AttachmentPoint &point) override;
    static void Describe(TypeDescription<AttachmentSpriteRendererInstance> type);

    Ref<Sprite> sprite;
};

// A piece of clothing that only gives another material to the mesh which its AttachmentPoint always shows.
class AttachmentMaterialSkinnedMeshInstance final : public AttachmentInstance {
public:
    void Attach(AttachmentPoint &point) override;
    void Detach(AttachmentPoint &point) override;
    static void Describe(TypeDescription<AttachmentMaterialSkinnedMeshInstance> type);

    Ref<Material> material;
};

// A piece with its own position, rotation and scale on the model.
class LegacyAttachmentInstance : public AttachmentInstance {
public:
    void Attach(AttachmentPoint &point) override;
    void Detach(AttachmentPoint &) override {}
    static void Describe(TypeDescription<LegacyAttachmentInstance> type);

    Vector3 position;
    // In degrees.
    Vector3 rotation;
    Vector3 scale = Vector3::One;
    int32_t renderOrder = 0;
};

// A piece of clothing that is shown as a mesh. `mesh` isn't saved, as it is built at run time.
class AttachmentMeshInstance : public LegacyAttachmentInstance {
public:
    void Attach(AttachmentPoint &point) override;
    void Detach(AttachmentPoint &point) override;
    static void Describe(TypeDescription<AttachmentMeshInstance> type);

    Ref<Mesh> mesh;
    Ref<Material> material;

protected:
    void Attach(AttachmentPoint &point, Mesh *shownMesh);
};

class AttachmentSkinnedMeshInstance final : public LegacyAttachmentInstance {
public:
    void Attach(AttachmentPoint &point) override;
    void Detach(AttachmentPoint &point) override;
    static void Describe(TypeDescription<AttachmentSkinnedMeshInstance> type);

    Ref<Mesh> mesh;
    Ref<Material> material;
};

// A piece that is a sprite. A mesh is made of the sprite each time the piece is put on.
class AttachmentSpriteMeshInstance final : public AttachmentMeshInstance {
public:
    void Attach(AttachmentPoint &point) override;
    static void Describe(TypeDescription<AttachmentSpriteMeshInstance> type);

    Ref<Sprite> sprite;
};

}
