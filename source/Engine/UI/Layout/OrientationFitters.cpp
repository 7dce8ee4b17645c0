/*
 * Adapts canvases, an orthographic camera and animated poses to the shape of the screen. The
 * components work independently of one another: two measure once, when created or started, while
 * the others respond to a turn of the screen, to being enabled or disabled, or to a change found
 * by polling in each update. CanvasScalerOrienter builds on OrientationDetector and changes its
 * scaler before it hands the turn on to that base class.
 */
#include "Engine/UI/Layout/OrientationFitters.h"

#include "Engine/UI/Layout/ScreenManager.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Canvas/Canvas.h"
#include "Hostside/Drawing/Camera.h"
#include "Hostside/Drawing/Renderer.h"

namespace Norvex {

static Vector2 TurnedResolution(const Vector2 &resolution) { return {resolution.y, resolution.x}; }

void CanvasScalerOrienter::OnCreated() {
    OrientationDetector::OnCreated();
    if (Screen::Width() < Screen::Height() && CurrentOrientation() == Orientation::Landscape)
        canvasScaler->SetReferenceResolution(TurnedResolution(canvasScaler->ReferenceResolution()));
    startResolution = canvasScaler->ReferenceResolution();
}

void CanvasScalerOrienter::OnScreenTurned() {
    const bool isUpright = CurrentOrientation() == Orientation::Portrait && startOrientation == Orientation::Portrait;
    // Computed from startResolution rather than from the scaler's present value, so that repeated
    // turns don't build on each other.
    canvasScaler->SetReferenceResolution(isUpright ? startResolution : TurnedResolution(startResolution));
    OrientationDetector::OnScreenTurned();
}

void WorldSpaceCanvasSizer::OnStart() {
    const Vector2 screen = ScreenManager::Size();
    // Only the width is set, and the height is left alone. With the reference of 750 x 1334, a
    // screen of 1000 x 2000 gives a width of 1334 * 1000 / 2000 = 667. A screen height of 0 is
    // ruled out first because it is the divisor.
    if (screen.y > 0 && !Math::Approximately(screen.y / screen.x, float(referenceHeight) / float(referenceWidth)))
        GetRectTransform()->SetSize(RectTransform::Axis::Horizontal, float(referenceHeight) * screen.x / screen.y);
}

void OrthographicCameraFitter::OnCreated() {
    std::optional<Bounds> all;
    for (const Ref<SceneObject> &view : views) {
        if (!view)
            continue;
        for (const Renderer *renderer : view->GetComponentsInChildren<Renderer>(true)) {
            // The first renderer's own bounds start the box. Starting from a default box would
            // draw the world's origin into the view.
            all = all.value_or(renderer->Bounds());
            all->Encapsulate(renderer->Bounds());
        }
    }
    if (!all || !cameraComponent)
        return;
    Transform &eye = *cameraComponent->GetTransform();
    eye.SetPosition({all->center.XY(), eye.Position().z});
    // The orthographic size is half the height of the view, and extents are half sizes, too.
    // Extents of 4 x 3 at an aspect ratio of 0.5 give max(3, 4 / 0.5) = 8, so the width fits as
    // well.
    cameraComponent->SetOrthographicSize(std::max(all->extents.y, all->extents.x / cameraComponent->Aspect()));
}

void ResettingAspectRatioFitter::OnEnabled() {
    // Read before the base class is enabled, since the fitter may then resize the rectangle.
    // OnDisabled uses the reverse order, so that the restored size is the last one written.
    sizeBefore = GetRectTransform()->SizeDelta();
    AspectRatioFitter::OnEnabled();
}

void ResettingAspectRatioFitter::OnDisabled() {
    AspectRatioFitter::OnDisabled();
    GetRectTransform()->SetSizeDelta(sizeBefore);
}

void OrientationAnimation::OnCreated() {
    if (!animationComponent)
        animationComponent = GetOrAddComponent<ClipPlayer>();
    animationComponent->SetPlaysAutomatically(false);
    animationComponent->Stop();
}

void OrientationAnimation::OnUpdate() {
    isPortrait = ScreenManager::Width() < ScreenManager::Height();
    // OnEnabled empties wasPortrait, and an empty optional differs from both true and false. The
    // first update after enabling therefore sets the pose even if the screen wasn't turned.
    if (std::exchange(wasPortrait, isPortrait) == isPortrait || !animationComponent->Play())
        return;
    ClipState &state = *animationComponent->State(animationComponent->DefaultClip()->Name());
    // Speed 0 holds the clip at the normalized time set next, where 0 is its start and 1 its end.
    state.SetSpeed(0);
    state.SetNormalizedTime(*isPortrait ? 0 : 1);
    animationComponent->Sample();
}

void CanvasScalerOrienter::Describe(TypeDescription<CanvasScalerOrienter> type) {
    type.Base<OrientationDetector>()
        .Fields<&CanvasScalerOrienter::canvasScaler, &CanvasScalerOrienter::startOrientation>();
}
void WorldSpaceCanvasSizer::Describe(TypeDescription<WorldSpaceCanvasSizer> type) {
    type.Base<RectComponent>()
        .Fields<&WorldSpaceCanvasSizer::referenceWidth, &WorldSpaceCanvasSizer::referenceHeight>();
}
void OrthographicCameraFitter::Describe(TypeDescription<OrthographicCameraFitter> type) {
    type.Base<Component>().Fields<&OrthographicCameraFitter::cameraComponent, &OrthographicCameraFitter::views>();
}
void ResettingAspectRatioFitter::Describe(TypeDescription<ResettingAspectRatioFitter> type) {
    type.Base<AspectRatioFitter>();
}
void OrientationAnimation::Describe(TypeDescription<OrientationAnimation> type) {
    type.Base<Component>().Fields<&OrientationAnimation::animationComponent>();
}

DESCRIBED_TYPE(CanvasScalerOrienter, "Norvex.CanvasScalerOrienter")
DESCRIBED_TYPE(WorldSpaceCanvasSizer, "Norvex.WorldSpaceCanvasSizer")
DESCRIBED_TYPE(OrthographicCameraFitter, "Norvex.OrthographicCameraFitter")
DESCRIBED_TYPE(ResettingAspectRatioFitter, "Norvex.ResettingAspectRatioFitter")
DESCRIBED_TYPE(OrientationAnimation, "Norvex.OrientationAnimation")

}
