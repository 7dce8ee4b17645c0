#pragma once

#include "Foundation/Geometry.h"
#include "Hostside/Scene/Component.h"

#include <memory>
#include <string_view>
#include <vector>

namespace Hostside {

class Scene;

// Where a scene object stands: its parent and children, and its position, rotation and scale relative to the parent or
// in the world. Every object has one.
class Transform : public Component {
public:
    // Its placement is read when it is needed; no transform has anything to do every frame.
    Transform() { places.fill(unused); }
    ~Transform() override;

    // --- The hierarchy ---

    Transform *Parent() const { return parent; }
    // None makes it a root of its scene. Either the placement in the world stays, or the local one.
    void SetParent(Transform *newParent, bool worldPlacementStays = true);
    int ChildCount() const { return int(children.size()); }
    Transform *Child(int index) const;
    // Don't add or remove any while walking them.
    const std::vector<Transform *> &Children() const { return children; }

    int SiblingIndex() const;
    void SetSiblingIndex(int index);
    void SetAsFirstSibling() { SetSiblingIndex(0); }
    void SetAsLastSibling();

    // A child by its name, or a descendant by the path of names from here: "Header/Title".
    Transform *Find(std::string_view path) const;
    Transform *Root() const;
    // Also true for itself.
    bool IsChildOf(const Transform *other) const;

    // --- Relative to the parent ---

    const Vector3 &LocalPosition() const { return localPosition; }
    void SetLocalPosition(const Vector3 &position);
    const Quaternion &LocalRotation() const { return localRotation; }
    void SetLocalRotation(const Quaternion &rotation);
    // In degrees.
    Vector3 LocalEulerAngles() const { return localRotation.EulerAngles(); }
    void SetLocalEulerAngles(const Vector3 &degrees) { SetLocalRotation(Quaternion::Euler(degrees)); }
    const Vector3 &LocalScale() const { return localScale; }
    void SetLocalScale(const Vector3 &scale);

    // --- In the world ---

    Vector3 Position() const;
    void SetPosition(const Vector3 &position);
    Quaternion Rotation() const;
    void SetRotation(const Quaternion &rotation);
    Vector3 EulerAngles() const { return Rotation().EulerAngles(); }
    void SetEulerAngles(const Vector3 &degrees) { SetRotation(Quaternion::Euler(degrees)); }
    // Can only be approximate where a parent is turned and scaled unevenly.
    Vector3 LossyScale() const;

    Vector3 Forward() const { return Rotation() * Vector3::Forward; }
    Vector3 Up() const { return Rotation() * Vector3::Up; }
    Vector3 Right() const { return Rotation() * Vector3::Right; }
    void LookAt(const Vector3 &point, const Vector3 &up = Vector3::Up);
    void Translate(const Vector3 &distance) { SetLocalPosition(localPosition + localRotation * distance); }
    void Rotate(const Vector3 &degrees) { SetLocalRotation(localRotation * Quaternion::Euler(degrees)); }

    const Matrix4x4 &LocalToWorld() const;
    Matrix4x4 WorldToLocal() const { return LocalToWorld().Inverse(); }
    Vector3 TransformPoint(const Vector3 &local) const { return LocalToWorld().MultiplyPoint(local); }
    Vector3 InverseTransformPoint(const Vector3 &world) const { return WorldToLocal().MultiplyPoint(world); }

    // Another number than before whenever LocalToWorld() may have changed since: for those who keep what follows from
    // it.
    uint32_t Changes() const {
        // Moves are counted only from an up-to-date matrix on.
        LocalToWorld();
        return changes;
    }

    static void Describe(TypeDescription<Transform> type);

protected:
    // For rectangles of the interface, which derive their position from anchors.
    virtual void OnLocalPositionSet() {}
    // It has got another parent or scene, and has no place of its own in the world yet.
    virtual void OnParentChanged() {}
    virtual void OnChildrenChanged() {}
    // Calls the hook of every component on the object.
    void RaiseRectSizeChanged() const;

private:
    friend ComponentAccess;
    friend class ObjectTree;
    friend Scene;
    friend SceneObject;
    friend Stage;

    // The children of its parent, or the roots of its scene. None for the root of a template.
    std::vector<Transform *> *Siblings() const;
    void Enter(Transform *newParent, Scene *scene);
    void LeaveSiblings();
    void TakeOver(Transform &replaced);
    // Gives it a placement in the world, seen from the parent that it has or is about to get.
    void PlaceBelow(const Transform *newParent, const Matrix4x4 &world, const Quaternion &rotation);
    // Also for everything below.
    void MarkMoved();

    Vector3 localPosition;
    Quaternion localRotation;
    Vector3 localScale = Vector3::One;

    Transform *parent = nullptr;
    // Their objects belong to this.
    std::vector<Transform *> children;

    // While it is out of date, so are those of all descendants.
    mutable Matrix4x4 localToWorld;
    mutable bool isUpToDate = false;
    uint32_t changes = 0;
};

}

using namespace Hostside;
