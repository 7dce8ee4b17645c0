/*
 * Converts between world units, screen pixels and the local size of a RectTransform, so that an
 * object or a camera can be fitted to another area. The follower is changed once per call and
 * doesn't track its leader afterwards.
 */
#include "Engine/UI/Layout/UIExtensions.h"

#include "Hostside/Canvas/Canvas.h"
#include "Hostside/Drawing/Camera.h"
#include "Hostside/Scene/SceneObject.h"

namespace Norvex::UIExtensions {

Bounds GetCompositeBounds(std::span<const Ref<Renderer>> renderers, bool includeInactive) {
    std::optional<Bounds> bounds;
    for (const Ref<Renderer> &renderer : renderers) {
        if (!renderer)
            continue;
        // The first renderer found is the start value, because starting from empty bounds would
        // pull the origin into the result.
        if (!bounds)
            bounds = renderer->Bounds();
        else if (includeInactive || renderer->Host()->IsActiveInHierarchy())
            bounds->Encapsulate(renderer->Bounds());
    }
    return bounds.value_or(Bounds());
}

Bounds GetCompositeActiveBounds(std::span<const Ref<Renderer>> renderers) {
    return GetCompositeBounds(renderers, false);
}

Rect GetScreenRect(const Bounds &bounds, const Camera &camera) {
    return Rect::MinMax(camera.WorldToScreenPoint(bounds.Min().XY()).XY(),
                        camera.WorldToScreenPoint(bounds.Max().XY()).XY());
}

void Constrain(RectTransform &follower, const RectTransform &leader, float enlargement) {
    // The position is that of the pivot, so both objects need the same pivot before it is copied.
    follower.SetPivot(leader.Pivot());
    follower.SetPosition(leader.Position());
    const float scale = follower.LossyScale().Magnitude();
    if (scale <= 0)
        return;
    const std::array<Vector3, 4> corners = leader.WorldCorners();
    const Vector2 size{Math::Distance(corners[2], corners[1]), Math::Distance(corners[1], corners[0])};
    // At a scale of 2 on all axes, the vector's length is 3.464: a leader 100 wide gives 100 /
    // 3.464 * 1.75 = 50.5, which appears 101 wide.
    follower.SetSize(size / scale * EnlargementFactor * enlargement);
}

void Constrain(RectTransform &follower, const Rect &leader, const Camera &camera) {
    const Canvas *canvas = Canvas::Of(follower);
    follower.SetSize(leader.Size() / (canvas ? canvas->ScaleFactor() : 1));
    const Vector3 pivot = camera.ScreenToWorldPoint(leader.Min() + leader.Size() * follower.Pivot());
    follower.SetPosition({pivot.x, pivot.y, follower.Parent() ? follower.Parent()->Position().z : 0});
}

void Constrain(Camera &follower, const Bounds &bounds) {
    Transform &place = *follower.GetTransform();
    place.SetPosition({bounds.center.x, bounds.center.y, place.Position().z});
    // The camera is already centred, so the corner's larger viewport coordinate tells which side
    // fills the view first. The orthographic size is half the visible height: an area of 20 x 10
    // at an aspect of 1.6 needs 20 / 1.6 / 2 = 6.25.
    const Vector3 corner = follower.WorldToViewportPoint(bounds.Max().XY());
    const Vector3 size = bounds.Size();
    follower.SetOrthographicSize((corner.x >= corner.y ? std::abs(size.x) / follower.Aspect() : std::abs(size.y)) / 2);
}

void Constrain(Camera &follower, std::span<const Ref<Renderer>> leader) {
    Constrain(follower, GetCompositeBounds(leader, true));
}

}
