/*
 * Converts points between the world, the viewport and the screen, and provides the matrices and
 * the visibility test for drawing. The conversions to and from the world go through Place, which
 * caches the object's position and rotation, and through HalfSizeAt, which hides the difference
 * between orthographic and perspective views. While enabled, a camera is listed with the painter,
 * which also does the drawing.
 */
#include "Hostside/Drawing/Camera.h"

#include "Foundation/Describe.h"
#include "Hostside/Drawing/Painter.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Scene/Transform.h"
#include "Hostside/Window/Screen.h"

#include <algorithm>
#include <cmath>

namespace Hostside {

void Camera::Describe(TypeDescription<Camera> type) {
    type.Base<Component>()
        .Field<&Camera::isOrthographic>("orthographic")
        .Fields<&Camera::orthographicSize, &Camera::fieldOfView, &Camera::nearClip, &Camera::farClip,
                &Camera::cullingMask, &Camera::backgroundColor, &Camera::clears, &Camera::depth, &Camera::viewportRect,
                &Camera::targetTexture>();
}
DESCRIBED_TYPE(Camera, "Hostside.Camera")

std::span<Camera *const> Camera::All() { return Painter::Current().cameras; }

Camera *Camera::Main() {
    const std::span<Camera *const> all = All();
    const auto main = std::ranges::find_if(all, [](const Camera *c) { return c->Host()->Tag() == "MainCamera"; });
    return main == all.end() ? nullptr : *main;
}

void Camera::OnEnabled() { Painter::Current().cameras.push_back(this); }

// The painter's list holds plain pointers, so a disabled camera has to leave it.
void Camera::OnDisabled() { std::erase(Painter::Current().cameras, this); }

void Camera::Render() { Painter::Current().Draw(*this); }

Rect Camera::PixelRect() const {
    const Vector2 size = targetTexture ? targetTexture->Size() : Screen::Size();
    return {viewportRect.Position() * size, viewportRect.Size() * size};
}

float Camera::Aspect() const {
    if (aspect > 0)
        return aspect;
    const Rect pixels = PixelRect();
    return pixels.height > 0 ? pixels.width / pixels.height : 1;
}

// --- Conversions between spaces ---

const Camera::Placement &Camera::Place() const {
    const Transform &transform = *GetTransform();
    const uint32_t moves = transform.Changes();
    // Reads the transform again only if its count of changes differs from the remembered one. The
    // flag forces the first reading, when the count may equal the initial 0.
    if (!std::exchange(isPlaced, true) || moves != placementMoves) {
        placementMoves = moves;
        placement.position = transform.Position();
        placement.rotation = transform.Rotation();
        placement.inverse = placement.rotation.Inverse();
    }
    return placement;
}

Vector2 Camera::HalfSizeAt(float distance) const {
    // With a field of view of 60 degrees, the half height at distance 10 is 10 * tan(30°), about
    // 5.77. An orthographic camera has the same size at any distance.
    const float height =
        isOrthographic ? orthographicSize : distance * std::tan(fieldOfView / 2 * Math::RadiansPerDegree);
    return {height * Aspect(), height};
}

Vector3 Camera::WorldToViewportPoint(const Vector3 &world) const {
    const Placement &place = Place();
    const Vector3 seen = place.inverse * (world - place.position);
    const Vector2 half = HalfSizeAt(seen.z);
    // In the plane of a perspective camera itself the size is 0, so the centre is returned instead
    // of dividing by it.
    if (half.x == 0 || half.y == 0)
        return {0.5f, 0.5f, seen.z};
    // With a half width of 10, a point 5 units to the right gets 5 / 10 / 2 + 0.5 = 0.75.
    return {seen.x / half.x / 2 + 0.5f, seen.y / half.y / 2 + 0.5f, seen.z};
}

Vector3 Camera::ViewportToWorldPoint(const Vector3 &viewport) const {
    const Placement &place = Place();
    const Vector2 half = HalfSizeAt(viewport.z);
    const Vector3 seen((viewport.x * 2 - 1) * half.x, (viewport.y * 2 - 1) * half.y, viewport.z);
    return place.position + place.rotation * seen;
}

Vector3 Camera::ViewportToScreenPoint(const Vector3 &viewport) const {
    const Rect pixels = PixelRect();
    return {pixels.x + viewport.x * pixels.width, pixels.y + viewport.y * pixels.height, viewport.z};
}

Vector3 Camera::ScreenToViewportPoint(const Vector3 &screen) const {
    const Rect pixels = PixelRect();
    return {(screen.x - pixels.x) / pixels.width, (screen.y - pixels.y) / pixels.height, screen.z};
}

Ray Camera::ViewportPointToRay(const Vector2 &viewport) const {
    const Vector3 origin = ViewportToWorldPoint({viewport, nearClip});
    const Placement &place = Place();
    // Orthographic rays are parallel, while perspective ones spread from the camera's position.
    // The latter need a near plane away from that position, or the direction has no length.
    return {origin, isOrthographic ? place.rotation * Vector3::Forward : (origin - place.position).Normalized()};
}

Matrix4x4 Camera::WorldToCamera() const {
    const Placement &place = Place();
    return Matrix4x4::TRS(place.inverse * -place.position, place.inverse, Vector3::One);
}

Matrix4x4 Camera::Projection() const {
    if (!isOrthographic)
        return Matrix4x4::Perspective(fieldOfView, Aspect(), nearClip, farClip);
    const Vector2 half = HalfSizeAt(0);
    return Matrix4x4::Ortho(-half.x, half.x, -half.y, half.y, nearClip, farClip);
}

bool Camera::MaySee(const Bounds &bounds) const {
    const Placement &place = Place();
    const Vector3 seen = place.inverse * (bounds.center - place.position);
    const float radius = bounds.extents.Magnitude();
    const float furthest = seen.z + radius;
    if (furthest < nearClip || seen.z - radius > farClip)
        return false;
    // A sphere around the box is tested against the view's size at its furthest point, where a
    // perspective view is widest. So a box near the edge may pass although it is hidden, but not
    // the reverse. At 60 degrees and aspect 1, a sphere of radius 1 at x 8, z 10 fails: 8 - 1 = 7
    // exceeds 11 * tan(30°), about 6.35.
    const Vector2 half = HalfSizeAt(furthest);
    return std::abs(seen.x) - radius <= half.x && std::abs(seen.y) - radius <= half.y;
}

}
