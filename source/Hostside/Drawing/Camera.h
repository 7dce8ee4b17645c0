#pragma once

#include "Foundation/Geometry.h"
#include "Hostside/Drawing/Texture.h"
#include "Hostside/Scene/Component.h"

#include <span>

namespace Hostside {

// Shows the world, as seen from its object along z, on the screen or in a texture. Cameras draw in the order of their
// depth, those with a texture first.
//
// Three spaces are converted here: the world, the viewport (0 to 1 from the lower left) and the screen (pixels). The z
// of a viewport or screen point is the distance along the camera's view.
class Camera final : public Component {
public:
    // The first active camera whose object has the tag "MainCamera", or null.
    static Camera *Main();
    // The active cameras.
    static std::span<Camera *const> All();

    bool IsOrthographic() const { return isOrthographic; }
    void SetOrthographic(bool is) { isOrthographic = is; }
    // Half the height of what an orthographic camera sees, in units.
    float OrthographicSize() const { return orthographicSize; }
    void SetOrthographicSize(float size) { orthographicSize = size; }
    // The angle from the lower to the upper edge, in degrees.
    float FieldOfView() const { return fieldOfView; }
    void SetFieldOfView(float degrees) { fieldOfView = degrees; }
    float NearClip() const { return nearClip; }
    void SetNearClip(float distance) { nearClip = distance; }
    float FarClip() const { return farClip; }
    void SetFarClip(float distance) { farClip = distance; }

    // The width divided by the height. Unless it has been set, it is that of the camera's pixels.
    float Aspect() const;
    void SetAspect(float newAspect) { aspect = newAspect; }
    void ResetAspect() { aspect = 0; }

    // One bit for each layer of objects that the camera shows.
    uint32_t CullingMask() const { return cullingMask; }
    void SetCullingMask(uint32_t mask) { cullingMask = mask; }
    bool Sees(int layer) const { return cullingMask >> layer & 1; }

    // The colour that the picture begins with. A camera that does not clear draws over what is there.
    const Color &BackgroundColor() const { return backgroundColor; }
    void SetBackgroundColor(const Color &color) { backgroundColor = color; }
    bool Clears() const { return clears; }
    void SetClears(bool does) { clears = does; }

    float Depth() const { return depth; }
    void SetDepth(float order) { depth = order; }
    // The part of the target that the camera fills, from 0 to 1.
    const Rect &ViewportRect() const { return viewportRect; }
    void SetViewportRect(const Rect &rect) { viewportRect = rect; }
    // Null draws on the screen.
    RenderTexture *TargetTexture() const { return targetTexture.Get(); }
    void SetTargetTexture(RenderTexture *texture) { targetTexture = texture; }
    // The camera's part of the target, in pixels.
    Rect PixelRect() const;

    // Draws now, whether it is enabled or not.
    void Render();

    Vector3 WorldToViewportPoint(const Vector3 &world) const;
    Vector3 ViewportToWorldPoint(const Vector3 &viewport) const;
    Vector3 WorldToScreenPoint(const Vector3 &world) const {
        return ViewportToScreenPoint(WorldToViewportPoint(world));
    }
    Vector3 ScreenToWorldPoint(const Vector3 &screen) const {
        return ViewportToWorldPoint(ScreenToViewportPoint(screen));
    }
    Vector3 ViewportToScreenPoint(const Vector3 &viewport) const;
    Vector3 ScreenToViewportPoint(const Vector3 &screen) const;
    // A ray from the near plane into the world.
    Ray ViewportPointToRay(const Vector2 &viewport) const;
    Ray ScreenPointToRay(const Vector2 &screen) const { return ViewportPointToRay(ScreenToViewportPoint(screen).XY()); }

    // WorldToCamera converts to a space whose z is the distance along the view, and Projection from there to the
    // picture.
    Matrix4x4 WorldToCamera() const;
    Matrix4x4 Projection() const;
    // Returns false only if the box is surely out of sight.
    bool MaySee(const Bounds &bounds) const;

    static void Describe(TypeDescription<Camera> type);

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    struct Placement {
        Vector3 position;
        Quaternion rotation;
        Quaternion inverse;
    };
    const Placement &Place() const;
    // Half the size of what is seen at this distance.
    Vector2 HalfSizeAt(float distance) const;

    bool isOrthographic = true;
    float orthographicSize = 5;
    float fieldOfView = 60;
    float nearClip = 0.3f;
    float farClip = 1000;
    float aspect = 0;
    uint32_t cullingMask = ~0u;
    Color backgroundColor = Color::Black;
    bool clears = true;
    float depth = 0;
    Rect viewportRect{0, 0, 1, 1};
    Ref<RenderTexture> targetTexture;

    mutable Placement placement;
    mutable uint32_t placementMoves = 0;
    mutable bool isPlaced = false;
};

}

using namespace Hostside;
