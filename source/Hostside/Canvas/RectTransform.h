#pragma once

#include "Hostside/Scene/Transform.h"

#include <array>
#include <optional>

namespace Hostside {

class Camera;

// The transform of everything on a canvas: a rectangle that is tied to the rectangle of its parent.
//
// Its two anchors are points of the parent, from 0 to 1. Its size is the distance between them plus the size delta; so
// equal anchors give a size of its own, and anchors apart let it stretch with the parent. Its pivot, a point of its own
// rectangle, lies at the anchored position, seen from the same point between the anchors. Components that are shown on
// a canvas bring this transform with them.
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

    // From the lower left anchor to the lower left corner, and the same at the upper right.
    Vector2 OffsetMin() const { return anchoredPosition - sizeDelta * pivot; }
    void SetOffsetMin(const Vector2 &offset);
    Vector2 OffsetMax() const { return anchoredPosition + sizeDelta * (Vector2::One - pivot); }
    void SetOffsetMax(const Vector2 &offset);

    // Fills the parent.
    void Stretch();
    // Whatever the anchors are.
    void SetSize(const Vector2 &size);
    void SetSize(Axis axis, float length);

    // As seen from the pivot.
    const Foundation::Rect &Rect() const { return rect; }
    Vector2 Size() const { return rect.Size(); }
    float Width() const { return rect.width; }
    float Height() const { return rect.height; }
    // In the world, from the lower left one clockwise.
    std::array<Vector3, 4> WorldCorners() const;

    // The place under a point of the screen, as seen from the pivot. Canvases over everything have no camera. None
    // where the camera looks past it.
    std::optional<Vector2> ScreenToLocal(const Vector2 &screen, const Camera *camera) const;
    bool ContainsScreenPoint(const Vector2 &screen, const Camera *camera) const;

    // None for a root, and below a transform of another kind.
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
    // Where the pivot is while the anchored position is zero, as seen from the parent's pivot.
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

// One of the two components.
inline float Along(const Vector2 &vector, RectTransform::Axis axis) {
    return axis == RectTransform::Axis::Horizontal ? vector.x : vector.y;
}
inline float &Along(Vector2 &vector, RectTransform::Axis axis) {
    return axis == RectTransform::Axis::Horizontal ? vector.x : vector.y;
}

// The base of components that cannot be without a rectangle: they bring it with them.
class RectComponent : public Component {
public:
    RectTransform *GetRectTransform() const { return static_cast<RectTransform *>(GetTransform()); }

    static void Describe(TypeDescription<RectComponent> type);

protected:
    void OnAttached() override;
};

// The one of the object, which is given one if it has another kind of transform.
RectTransform &RequireRect(SceneObject &object);

}

using namespace Hostside;
