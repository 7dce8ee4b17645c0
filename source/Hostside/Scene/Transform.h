#pragma once

#include "Foundation/Geometry.h"
#include "Hostside/Scene/Component.h"

#include <memory>
#include <string_view>
#include <vector>

namespace Hostside {

class Scene;

// The place of a scene object: its parent and children, and its position, rotation and scale relative to the parent or
// in the world. Every object has one.
class Transform : public Component {
public:
    // `unused` keeps the transform out of the stage's updates, as its matrix is calculated when it is needed.
    Transform() { places.fill(unused); }
    ~Transform() override;

    // --- The hierarchy ---

    Transform *Parent() const { return parent; }
    // Null makes the object a root of its scene. Either the placement in the world stays, or the local one.
    void SetParent(Transform *newParent, bool worldPlacementStays = true);
    int ChildCount() const { return int(children.size()); }
    Transform *Child(int index) const;
    // Don't add or remove children while walking them.
    const std::vector<Transform *> &Children() const { return children; }

    int SiblingIndex() const;
    void SetSiblingIndex(int index);
    void SetAsFirstSibling() { SetSiblingIndex(0); }
    void SetAsLastSibling();

    // Finds a child by its name, or a descendant by the path of names from here: "Header/Title".
    Transform *Find(std::string_view path) const;
    Transform *Root() const;
    // Also true for the transform itself.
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
    // Only approximate if a parent is rotated and scaled unevenly.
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

    // A number that changes whenever LocalToWorld() may have changed, for code that keeps results calculated from it.
    uint32_t Changes() const {
        // Updates the matrix, as the next move only raises `changes` if the matrix is up to date.
        LocalToWorld();
        return changes;
    }

    static void Describe(TypeDescription<Transform> type);

protected:
    // Called when the local position was set. Rectangles of the interface need this, since they derive their position
    // from anchors.
    virtual void OnLocalPositionSet() {}
    // Called when the transform has got another parent or scene, before it gets its placement there.
    virtual void OnParentChanged() {}
    virtual void OnChildrenChanged() {}
    // Calls OnRectSizeChanged of every component on the object.
    void RaiseRectSizeChanged() const;

private:
    friend ComponentAccess;
    friend class ObjectTree;
    friend Scene;
    friend SceneObject;
    friend Stage;

    // The children of the parent, or the roots of the scene. Null for the root of a template.
    std::vector<Transform *> *Siblings() const;
    void Enter(Transform *newParent, Scene *scene);
    void LeaveSiblings();
    void TakeOver(Transform &replaced);
    // Gives the transform this placement in the world. newParent must already be its parent.
    void PlaceBelow(const Transform *newParent, const Matrix4x4 &world, const Quaternion &rotation);
    // Marks this transform and everything below it as moved.
    void MarkMoved();

    Vector3 localPosition;
    Quaternion localRotation;
    Vector3 localScale = Vector3::One;

    Transform *parent = nullptr;
    // The transform owns the objects of its children.
    std::vector<Transform *> children;

    // The matrix from the object's space into the world. If it is out of date, so are the matrices of all descendants.
    mutable Matrix4x4 localToWorld;
    mutable bool isUpToDate = false;
    uint32_t changes = 0;
};

}

using namespace Hostside;
