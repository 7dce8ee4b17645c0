#pragma once

#include "Hostside/Scene/Component.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Hostside {

class Scene;

// A node of the scene: a name, a place in the hierarchy (see Transform) and components. It lives in a scene, or in a
// template from which copies are made. The components of a template get no callbacks.
class SceneObject final : public Object, public ComponentAccess {
public:
    // Makes an object at the root of the active scene, or last below the parent.
    static SceneObject *New(std::string_view name, Transform *parent = nullptr);
    // Like New, with a transform of class T, such as a rectangle of the interface.
    template <typename T>
    static SceneObject *New(std::string_view name, Transform *parent = nullptr) {
        return New(name, parent, std::make_unique<T>());
    }
    ~SceneObject() override;

    // The object's own switch, and whether the object and all its ancestors are switched on.
    bool IsActiveSelf() const { return isActiveSelf; }
    bool IsActiveInHierarchy() const { return isActiveInHierarchy; }
    // Also calls OnCreated, OnEnabled or OnDisabled on all components that this activates or deactivates.
    void SetActive(bool active);
    // Whether the object or one of its ancestors is being destroyed. OnDisabled can tell this from a mere deactivation.
    bool IsEnding() const;

    // A number from 0 to 31; Layers knows their names.
    int Layer() const { return layer; }
    void SetLayer(int newLayer);
    const std::string &Tag() const { return tag; }
    void SetTag(std::string_view newTag) { tag = newTag; }

    // Null for the objects of a template.
    Scene *GetScene() const;
    // Keeps the whole tree that the object belongs to when another scene is loaded.
    void SurviveSceneLoads();

    const std::vector<std::unique_ptr<Component>> &Components() const { return components; }

    // The first active object of this name, or at this path of names from a root: "Canvas/Header".
    static SceneObject *Find(std::string_view nameOrPath);
    static SceneObject *FindWithTag(std::string_view tag);

    static void Describe(TypeDescription<SceneObject> type);

private:
    friend class ObjectTree;
    friend ComponentAccess;
    friend Component;
    friend Scene;
    friend Stage;
    friend Transform;

    SceneObject(std::string_view name, std::unique_ptr<Transform> transform);
    static SceneObject *New(std::string_view name, Transform *parent, std::unique_ptr<Transform> transform);

    // Throws for the root of a template: the template owns it, so nobody else can move or end it.
    void RequireOwnLife() const;
    Component *Attach(std::unique_ptr<Component> component);
    void ReplaceTransform(std::unique_ptr<Transform> replacement);

    // The transform comes first.
    std::vector<std::unique_ptr<Component>> components;
    Transform *transform = nullptr;
    // Only set for root objects.
    Scene *scene = nullptr;
    std::string tag;
    int layer = 0;
    bool isActiveSelf = true;
    bool isActiveInHierarchy = false;
    // Set once everything in the object is about to end: nothing in it becomes active any more.
    bool isFinishing = false;
};

// The 32 layers by name. A name that is used for the first time takes the next free number.
class Layers {
public:
    static int Named(std::string_view name);
    static std::string NameOf(int layer);
    // Masks have one bit for each layer.
    static uint32_t Mask(std::initializer_list<std::string_view> names);
};

}

using namespace Hostside;
