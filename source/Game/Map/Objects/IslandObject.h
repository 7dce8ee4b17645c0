#pragma once

#include "Game/Map/Objects/IslandObjectData.h"

#include "Engine/Assets/PooledFactory.h"
#include "Hostside/Scene/Component.h"

#include <memory>

namespace Tarrowby {

class IslandCanvasLayoutConfig;

// Something that stands on a page of the map. It is made once, then reset and placed again for every page.
class IslandObject : public Component, public Norvex::IPooledObject {
public:
    using Data = std::shared_ptr<const IIslandObjectData>;

    // This object, unless designers name another.
    SceneObject *ContentRoot() const override { return templateRoot ? templateRoot.Get() : Host(); }
    SceneObject *AnimationRoot() const { return animationRoot.Get(); }
    // The id of its placeholder in the layout, or 0.
    int32_t ID() const { return id; }

    // Relative to the island.
    virtual Vector3 Position() const;
    virtual Vector3 Scale() const;
    // In degrees about the view axis.
    virtual float Rotation() const { return rotation; }

    bool IsSelfActive() const { return ContentRoot()->IsActiveSelf(); }
    void SetActive(bool isActive) { Host()->SetActive(isActive); }

    // Hides the object, and puts it back to the origin and its own size.
    virtual void Reset();
    virtual void SetIslandObjectData(int32_t identifier, const Vector3 &position, const Vector3 &scale, float angle);
    // False for null, or a record that the object can't use.
    virtual bool Setup(const Data &data);
    virtual void SetTransformData(const TransformDefinition &record);

    static void Describe(TypeDescription<IslandObject> type);

protected:
    static const IslandCanvasLayoutConfig &LayoutConfig();
    // These do nothing for a part that the template leaves out.
    static void Show(const Ref<SceneObject> &part, bool isShown);
    static void Enable(Component *part, bool isEnabled);

    Data objData;
    int32_t id = 0;
    float rotation = 0;

private:
    Ref<SceneObject> templateRoot;
    Ref<SceneObject> animationRoot;
};

}
