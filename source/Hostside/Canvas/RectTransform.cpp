/*
 * Derives a rectangle and a local position from anchors, pivot, anchored position and size delta,
 * relative to the parent's rectangle. The setters end in Refresh, which passes a changed rectangle
 * on to the children. In the other direction, OnLocalPositionSet turns a directly set position
 * back into an anchored one, and isRefreshing keeps the two from answering each other. Changes of
 * the hierarchy are reported to CanvasLoop and Layout. The last methods convert between the
 * rectangle and points of the world or the screen.
 */
#include "Hostside/Canvas/RectTransform.h"

#include "Foundation/Describe.h"
#include "Hostside/Canvas/CanvasLoop.h"
#include "Hostside/Canvas/Layout.h"
#include "Hostside/Drawing/Camera.h"
#include "Hostside/Scene/SceneObject.h"

namespace Hostside {

DESCRIBED_ENUM(RectTransform::Axis, "Hostside.RectTransform.Axis", {"Horizontal", RectTransform::Axis::Horizontal},
               {"Vertical", RectTransform::Axis::Vertical})

void RectTransform::Describe(TypeDescription<RectTransform> type) {
    type.Base<Transform>()
        .Fields<&RectTransform::anchorMin, &RectTransform::anchorMax, &RectTransform::pivot,
                &RectTransform::anchoredPosition, &RectTransform::sizeDelta>();
}
DESCRIBED_TYPE(RectTransform, "Hostside.RectTransform")

void RectComponent::Describe(TypeDescription<RectComponent> type) { type.Base<Component>().Abstract(); }
DESCRIBED_TYPE(RectComponent, "Hostside.RectComponent")

void RectComponent::OnAttached() { RequireRect(*Host()); }

RectTransform &RequireRect(SceneObject &object) {
    const auto existing = dynamic_cast<RectTransform *>(object.GetTransform());
    return existing ? *existing : *object.AddComponent<RectTransform>();
}

// --- Settings ---

void RectTransform::SetAnchorMin(const Vector2 &anchor) {
    anchorMin = anchor;
    Refresh();
}

void RectTransform::SetAnchorMax(const Vector2 &anchor) {
    anchorMax = anchor;
    Refresh();
}

void RectTransform::SetPivot(const Vector2 &newPivot) {
    pivot = newPivot;
    Refresh();
}

void RectTransform::SetAnchoredPosition(const Vector2 &position) {
    anchoredPosition = position;
    Refresh();
}

void RectTransform::SetSizeDelta(const Vector2 &delta) {
    sizeDelta = delta;
    Refresh();
}

void RectTransform::SetOffsetMin(const Vector2 &offset) {
    // Moves the lower left corner while the upper right one stays. With a pivot of 0.5, an offset
    // raised by 10 shrinks the size by 10 and moves the pivot by 5. The growth has to be taken
    // before the fields change.
    const Vector2 growth = OffsetMin() - offset;
    sizeDelta += growth;
    anchoredPosition -= growth * (Vector2::One - pivot);
    Refresh();
}

void RectTransform::SetOffsetMax(const Vector2 &offset) {
    const Vector2 growth = offset - OffsetMax();
    sizeDelta += growth;
    anchoredPosition += growth * pivot;
    Refresh();
}

void RectTransform::Stretch() {
    // All fields are set before the single Refresh, so nobody sees a state in between. The pivot
    // stays, as any pivot fits a full stretch.
    anchorMin = {};
    anchorMax = Vector2::One;
    anchoredPosition = {};
    sizeDelta = {};
    Refresh();
}

// Only the difference goes into the delta, because the anchors may supply part of the size. If
// they give 100 and the delta is 20, a wanted 150 makes the delta 50.
void RectTransform::SetSize(const Vector2 &size) { SetSizeDelta(sizeDelta + (size - Size())); }

void RectTransform::SetSize(Axis axis, float length) {
    Vector2 size = Size();
    Along(size, axis) = length;
    SetSize(size);
}

// --- The resulting rectangle ---

Vector2 RectTransform::AnchorPoint() const {
    const RectTransform *parent = ParentRect();
    if (!parent)
        return {};
    // The point between the anchors at the pivot's fraction. With a parent from -100 to 100,
    // anchors 0 and 1 and a pivot of 0.25, it is -50.
    return parent->rect.Min() + parent->Size() * (anchorMin + (anchorMax - anchorMin) * pivot);
}

void RectTransform::Refresh() {
    if (isRefreshing)
        return;
    const RectTransform *parent = ParentRect();
    const Vector2 size = (parent ? parent->Size() * (anchorMax - anchorMin) : Vector2()) + sizeDelta;
    // The rectangle is relative to its own pivot, which is the local origin.
    const Foundation::Rect before = std::exchange(rect, {-(size * pivot), size});
    const Vector2 position = AnchorPoint() + anchoredPosition;
    if (position.x != LocalPosition().x || position.y != LocalPosition().y) {
        // Without this flag, OnLocalPositionSet would recalculate the anchored position that was
        // just applied.
        isRefreshing = true;
        SetLocalPosition({position, LocalPosition().z});
        isRefreshing = false;
    }
    // Children depend on the rectangle alone, so a mere move ends here.
    if (rect == before)
        return;
    // By index, since code that reacts to the new size may add and remove children.
    for (size_t i = 0; i < Children().size(); ++i) {
        if (const auto child = dynamic_cast<RectTransform *>(Children()[i]))
            child->Refresh();
    }
    // Comes last, so that listeners find the children's rectangles up to date.
    RaiseRectSizeChanged();
}

void RectTransform::OnLocalPositionSet() {
    if (!isRefreshing)
        anchoredPosition = LocalPosition().XY() - AnchorPoint();
}

void RectTransform::OnParentChanged() {
    CanvasLoop::Current().MarkHierarchy(Host()->IsActiveInHierarchy());
    Refresh();
}

void RectTransform::OnEnabled() {
    CanvasLoop::Current().MarkHierarchy();
    Layout::MarkChildrenChanged(ParentRect());
}

// Either way the parent's layout gains or loses a child, so both report the same.
void RectTransform::OnDisabled() { OnEnabled(); }

void RectTransform::OnChildrenChanged() {
    CanvasLoop::Current().MarkHierarchy(Host()->IsActiveInHierarchy());
    Layout::MarkChildrenChanged(this);
}

// --- Points ---

std::array<Vector3, 4> RectTransform::WorldCorners() const {
    const Matrix4x4 &world = LocalToWorld();
    // Lower left, upper left, upper right, lower right. PriceTag relies on corners 0 and 2 being
    // opposite.
    return {world.MultiplyPoint(rect.Min()), world.MultiplyPoint(Vector3(rect.x, rect.YMax())),
            world.MultiplyPoint(rect.Max()), world.MultiplyPoint(Vector3(rect.XMax(), rect.y))};
}

std::optional<Vector2> RectTransform::ScreenToLocal(const Vector2 &screen, const Camera *camera) const {
    // Finds the point where the ray through this pixel meets the rectangle's plane. This is done in every frame for
    // everything that can be touched, so it does without an inverse matrix.
    const Matrix4x4 &toWorld = LocalToWorld();
    const Vector3 right(toWorld(0, 0), toWorld(1, 0), toWorld(2, 0)), up(toWorld(0, 1), toWorld(1, 1), toWorld(2, 1));
    const Vector3 normal = Math::Cross(right, up);
    const Ray look = camera ? camera->ScreenPointToRay(screen) : Ray{Vector3(screen, -1e4f)};
    const Vector3 start = look.origin - toWorld.Position();
    const float speed = Math::Dot(normal, look.direction);
    // A ray parallel to the plane counts as a miss, like a plane behind its origin. A rectangle
    // scaled to nothing ends here too, as its normal is zero, so the division below is by more
    // than 0.
    const float distance = speed == 0 ? -1 : -Math::Dot(normal, start) / speed;
    if (distance < 0)
        return std::nullopt;
    const Vector3 hit = start + look.direction * distance;
    // Splits the hit into multiples of right and up, which needn't have length 1. With right (2,
    // 0, 0), up (0, 1, 0) and a hit at (6, 3, 0), x is 12 / 4 = 3.
    return Vector2(Math::Dot(Math::Cross(hit, up), normal), Math::Dot(Math::Cross(right, hit), normal)) /
           Math::Dot(normal, normal);
}

bool RectTransform::ContainsScreenPoint(const Vector2 &screen, const Camera *camera) const {
    const std::optional<Vector2> point = ScreenToLocal(screen, camera);
    return point && rect.Contains(*point);
}

}
