#pragma once

#include "Hostside/Scene/Transform.h"

#include <array>
#include <optional>

namespace Hostside {

class Camera;

// The transform of everything on a canvas: a rectangle that is tied to the rectangle of its parent. Components that are
// shown on a canvas bring this transform with them.
//
// The anchors are two points of the parent, and the pivot is a point of the rectangle itself, all from 0 to 1. The size
// is the distance between the anchors plus the size delta:
//     anchors (0, 0) and (1, 1), size delta (-20, -20)    as large as the parent, less a margin of 10
//     anchors (0.5, 1) and (0.5, 1), size delta (80, 30)  80 by 30, whatever the parent's size
// The anchored position is the pivot's position relative to the anchors. If these differ, it is measured from a point
// between them: from the lower left anchor if the pivot is (0, 0), from their middle if it is (0.5, 0.5).
class RectTransform : public Transform {
public:
    enum class Axis { Horizontal, Vertical };

    const Vector2 &AnchorMin() const { return anchorMin; }
    void SetAnchorMin(const Vector2 &anchor);
    const Vector2 &AnchorMax() const { return anchorMax; }
    void SetAnchorMax(const Vector2 &anchor);
    const Vector2 &Pivot() const { return pivot; }
    void SetPivot(const Vector2 &newPivot);
    const Vector2 &AnchoredPosition() const { return anchoredPosition; }
    void SetAnchoredPosition(const Vector2 &position);
    const Vector2 &SizeDelta() const { return sizeDelta; }
    void SetSizeDelta(const Vector2 &delta);

    // The distances from the lower left anchor to the lower left corner, and from the upper right anchor to the upper
    // right corner.
    Vector2 OffsetMin() const { return anchoredPosition - sizeDelta * pivot; }
    void SetOffsetMin(const Vector2 &offset);
    Vector2 OffsetMax() const { return anchoredPosition + sizeDelta * (Vector2::One - pivot); }
    void SetOffsetMax(const Vector2 &offset);

    // Makes the rectangle fill the parent.
    void Stretch();
    // Sets the size, whatever the anchors are.
    void SetSize(const Vector2 &size);
    void SetSize(Axis axis, float length);

    // The rectangle relative to the pivot.
    const Foundation::Rect &Rect() const { return rect; }
    Vector2 Size() const { return rect.Size(); }
    float Width() const { return rect.width; }
    float Height() const { return rect.height; }
    // The corners in the world, from the lower left one clockwise.
    std::array<Vector3, 4> WorldCorners() const;

    // Converts a point of the screen to a position relative to the pivot. The camera is null for overlays. Returns
    // nullopt if the camera's view doesn't meet the rectangle's plane at this point.
    std::optional<Vector2> ScreenToLocal(const Vector2 &screen, const Camera *camera) const;
    bool ContainsScreenPoint(const Vector2 &screen, const Camera *camera) const;

    // Null if there is no parent, or if the parent is a plain transform.
    RectTransform *ParentRect() const { return dynamic_cast<RectTransform *>(Parent()); }

    static void Describe(TypeDescription<RectTransform> type);

    void OnFieldsChanged() override { Refresh(); }

protected:
    void OnCreated() override { Refresh(); }
    void OnEnabled() override;
    void OnDisabled() override;
    void OnLocalPositionSet() override;
    void OnParentChanged() override;
    void OnChildrenChanged() override;

private:
    // Where the pivot would be if the anchored position were zero, relative to the parent's pivot.
    Vector2 AnchorPoint() const;
    void Refresh();

    Vector2 anchorMin{0.5f, 0.5f};
    Vector2 anchorMax{0.5f, 0.5f};
    Vector2 pivot{0.5f, 0.5f};
    Vector2 anchoredPosition;
    Vector2 sizeDelta{100, 100};

    Foundation::Rect rect;
    bool isRefreshing = false;
};

inline float Along(const Vector2 &vector, RectTransform::Axis axis) {
    return axis == RectTransform::Axis::Horizontal ? vector.x : vector.y;
}
inline float &Along(Vector2 &vector, RectTransform::Axis axis) {
    return axis == RectTransform::Axis::Horizontal ? vector.x : vector.y;
}

// The base of components that need a rectangle: they bring a RectTransform with them.
class RectComponent : public Component {
public:
    RectTransform *GetRectTransform() const { return static_cast<RectTransform *>(GetTransform()); }

    static void Describe(TypeDescription<RectComponent> type);

protected:
    void OnAttached() override;
};

// Returns the object's RectTransform. If the object has a transform of another kind, that is replaced first.
RectTransform &RequireRect(SceneObject &object);

}

using namespace Hostside;
