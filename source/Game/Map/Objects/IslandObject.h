#pragma once

#include "Game/Map/Objects/IslandObjectData.h"

#include "Engine/Assets/PooledFactory.h"
#include "Hostside/Scene/Component.h"

#include <memory>

namespace Tarrowby {

class IslandCanvasLayoutConfig;

// Something that stands on a page of the map. It is made once, and reset and placed anew for every page.
class IslandObject : public Component, public Norvex::IPooledObject {
public:
    using Data = std::shared_ptr<const IIslandObjectData>;

    // Its own object, unless designers name another.
    SceneObject *ContentRoot() const override { return templateRoot ? templateRoot.Get() : Host(); }
    SceneObject *AnimationRoot() const { return animationRoot.Get(); }
    // That of its place in the layout, or 0.
    int32_t ID() const { return id; }

    // Of the content root, on the island.
    virtual Vector3 Position() const;
    virtual Vector3 Scale() const;
    // In degrees about the view axis.
    virtual float Rotation() const { return rotation; }

    bool IsSelfActive() const { return ContentRoot()->IsActiveSelf(); }
    void SetActive(bool isActive) { Host()->SetActive(isActive); }

    // Hidden, at the origin and in its own size.
    virtual void Reset();
    virtual void SetIslandObjectData(int32_t identifier, const Vector3 &position, const Vector3 &scale, float angle);
    // False for no record, or one that it can't use.
    virtual bool Setup(const Data &data);
    virtual void SetTransformData(const TransformDefinition &record);

    static void Describe(TypeDescription<IslandObject> type);

protected:
    static const IslandCanvasLayoutConfig &LayoutConfig();
    // For the parts that a template may leave out.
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
