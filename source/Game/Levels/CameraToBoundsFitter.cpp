/*
 * Works out how large the camera's view must be for the stored bounds to fit into the part of the
 * screen left by the safe area and the margins. It then sets the camera's size, field of view or
 * distance, and moves it so that the bounds sit in the middle of that part. New bounds and screen
 * resizes both lead to the same fit in ResetBounds.
 */
#include "Game/Levels/CameraToBoundsFitter.h"

#include "Game/Configuration/SmallFeatureConfig.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Layout/ScreenManager.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Frames/Console.h"

#include <cmath>

namespace Tarrowby {

void CameraToBoundsFitter::OnCreated() {
    // Comes first, so that any fit started by the base class already uses the changed margins.
    UpdateABTest();
    CanvasScalerByAspectRatio::OnCreated();
}

void CameraToBoundsFitter::UpdateABTest() {
    const auto *configuration = Norvex::Services::Container().ResolveOpt<Norvex::ConfigService>();
    const auto *features = configuration ? configuration->Get<SmallFeatureConfig>() : nullptr;
    if (!features || !(features->levelTopHudABTest || features->levelCanvasABTest))
        return;
    ltPadding.Top = 283.6f;
    ltPadding.Bottom = 150.5f;
}

void CameraToBoundsFitter::SetBounds(const Bounds &bounds) {
    cachedBounds = bounds;
    ResetBounds();
}

void CameraToBoundsFitter::ResetBounds() {
    UpdateCanvasScaler();
    Camera *targetCamera = canvas ? canvas->WorldCamera() : nullptr;
    // Depth may be 0, as in the default bounds, since only width and height enter the fit.
    const Vector3 size = cachedBounds.Size();
    if (!targetCamera)
        Console::Warning("Target camera is null.");
    else if (size.x == 0 || size.y == 0)
        Console::Error(Format("Zero bound size detected ({0}, {1}, {2}), cannot fit camera if X or Y size is zero.",
                              size.x, size.y, size.z));
    else
        FitToBounds(*targetCamera);
}

void CameraToBoundsFitter::FitToBounds(Camera &targetCamera) const {
    const Vector3 &center = cachedBounds.center;
    const Rect free = FreeArea(targetCamera);
    // Half the height of the whole view, in world units at the center of the bounds. Width is
    // turned into height through the aspect, and the tighter direction wins. Extents of 4.5 each,
    // a free area 0.9 wide and 0.75 high, and an aspect of 0.5 give max(6, 10) = 10 at scale 1.
    const float halfHeight = scale * std::max(cachedBounds.extents.y / free.height,
                                              cachedBounds.extents.x / free.width / targetCamera.Aspect());

    // Without rotation, this puts the camera at z = -FarClip / 2 wherever the bounds lie: a center
    // at 50 and a far clip of 1000 give a distance of 550 and z = -500. The last branch below
    // replaces it.
    float distance = center.z + targetCamera.FarClip() / 2;
    if (targetCamera.IsOrthographic())
        targetCamera.SetOrthographicSize(halfHeight);
    else if (fitPerspectiveWithFov)
        targetCamera.SetFieldOfView(2 * std::atan(halfHeight / distance) * Math::DegreesPerRadian);
    else
        distance = halfHeight / std::tan(targetCamera.FieldOfView() / 2 * Math::RadiansPerDegree);

    // Moves the camera so that the bounds appear in the middle of the free area.
    const Vector2 aside = (Vector2(0.5f, 0.5f) - free.Center()) * 2 * halfHeight;
    // If the free area is centered at y = 0.4 and halfHeight is 10, the camera moves up by 0.1 * 2
    // * 10 = 2, which makes the bounds appear lower.
    const Vector3 way(aside.x * targetCamera.Aspect(), aside.y, -distance);
    const Quaternion rotation = preserveRotation ? targetCamera.GetTransform()->Rotation() : Quaternion::Identity;
    targetCamera.GetTransform()->SetPosition(center + rotation * way);
    targetCamera.GetTransform()->SetRotation(rotation);
}

Rect CameraToBoundsFitter::FreeArea(const Camera &targetCamera) const {
    const Vector2 pixels = targetCamera.PixelRect().Size();
    // A camera that draws into a texture isn't limited by the screen's safe area.
    const Rect safe = targetCamera.TargetTexture() ? Rect(0, 0, pixels.x, pixels.y) : Norvex::ScreenManager::SafeArea();
    const padding &margins = IsBelowThreshold() ? ltPadding : geqPadding;
    const float unit = canvasScaler ? canvasScaler->ScaleFactorFor(pixels) : 1;
    const Vector2 lower = safe.Min() + Vector2(margins.Left, margins.Bottom) * unit;
    const Vector2 upper = safe.Max() - Vector2(margins.Right, margins.Top) * unit;
    // Turns pixels into shares of the view. On 1000 by 2000 pixels, all of them in the safe area,
    // a unit of 2 with margins of 150 below and 250 above gives y from 0.15 to 0.75.
    const Vector2 pixel(1 / pixels.x, 1 / pixels.y);
    return Rect::MinMax(lower * pixel, upper * pixel);
}

void CameraToBoundsFitter::padding::Describe(TypeDescription<padding> type) {
    type.Fields<&padding::Top, &padding::Bottom, &padding::Left, &padding::Right>();
}
void CameraToBoundsFitter::Describe(TypeDescription<CameraToBoundsFitter> type) {
    type.Base<CanvasScalerByAspectRatio>()
        .Fields<&CameraToBoundsFitter::ltPadding, &CameraToBoundsFitter::geqPadding, &CameraToBoundsFitter::scale,
                &CameraToBoundsFitter::fitPerspectiveWithFov, &CameraToBoundsFitter::preserveRotation>()
        .Field<&CameraToBoundsFitter::cachedBounds>("bounds");
}
DESCRIBED_TYPE(CameraToBoundsFitter, "Tarrowby.CameraToBoundsFitter")

}
