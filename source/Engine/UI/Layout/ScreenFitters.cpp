/*
 * Connects canvases to the state of the screen and the cameras. CanvasScalerByAspectRatio polls
 * the size in each late update, whereas ScreenSpaceCamera and SafeAreaAnchor apply their state
 * once and then wait for events. Sizes and safe areas are read through ScreenManager, so values
 * simulated there take effect here, too.
 */
#include "Engine/UI/Layout/ScreenFitters.h"

#include "Engine/Services/EngineEvents.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Layout/CameraService.h"
#include "Engine/UI/Layout/ScreenManager.h"
#include "Foundation/Describe.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Scene/SceneObject.h"

namespace Norvex {

void CanvasScalerByAspectRatio::OnLateUpdate() {
    if (std::exchange(lastScreenSize, ScreenManager::Size()) != ScreenManager::Size())
        OnScreenResized();
}

bool CanvasScalerByAspectRatio::IsBelowThreshold() const {
    // The conversion to float matters: 1080 / 1920 is 0.5625, but would be 0 in integers. A ratio
    // equal to the threshold isn't below it and selects geqThreshold.
    return float(ScreenManager::Width()) / float(ScreenManager::Height()) < aspectRatioThreshold;
}

void CanvasScalerByAspectRatio::UpdateCanvasScaler() {
    if (!canvasScaler)
        return Console::Warning("CanvasScalerByAspectRatio: CanvasScaler component is missing.");
    const std::optional<scalerValue> &value = IsBelowThreshold() ? ltThreshold : geqThreshold;
    if (!value)
        return;
    canvasScaler->SetReferenceResolution(value->referenceResolution);
    canvasScaler->SetMatchMode(value->matchMode);
    canvasScaler->SetMatch(value->widthOrHeight);
}

void ScreenSpaceCamera::OnCreated() {
    // The canvas is required here because SetWorldCamera uses it without a check.
    Require(GetComponent<Canvas>(), "canvas").SetMode(CanvasMode::Camera);
    Services::Event()->AddEventHandler<MainCameraChangedEvent>(this, &ScreenSpaceCamera::SetWorldCamera);
    // The event only reports later changes, so a camera that exists already has to be set
    // directly.
    SetWorldCamera();
}

void ScreenSpaceCamera::SetWorldCamera() {
    const SceneObject *tagged = useWorldCamera ? SceneObject::FindWithTag("WorldCamera") : nullptr;
    Camera *camera = tagged ? tagged->GetComponent<Camera>() : nullptr;
    // With useWorldCamera, a missing tagged object or camera component results in null, not in the
    // main camera.
    GetComponent<Canvas>()->SetWorldCamera(useWorldCamera ? camera : ICameraService::Main());
}

void SafeAreaAnchor::OnEnabled() {
    ApplySafeArea();
    handlers.Add<ScreenChangeEvent>(this, &SafeAreaAnchor::ApplySafeArea);
}

void SafeAreaAnchor::OnDisabled() {
    handlers.Remove();
    // Forgetting the area makes the next OnEnabled write the anchors again, even if the screen is
    // unchanged.
    LastSafeArea = {};
}

void SafeAreaAnchor::ApplySafeArea() {
    const Rect safeArea = ScreenManager::SafeArea();
    if (!rootTransform || safeArea == LastSafeArea)
        return;
    // Stored only once a root is known, so an area that couldn't be applied isn't taken for done.
    LastSafeArea = safeArea;
    const auto anchor = [](const Vector2 &corner) {
        return Vector2(corner.x / ScreenManager::Width(), corner.y / ScreenManager::Height());
    };
    // Anchors are fractions of the screen. On a 1080 x 2400 screen, a safe area from (0, 60) to
    // (1080, 2340) gives the anchors (0, 0.025) and (1, 0.975).
    rootTransform->SetAnchorMin(anchor(safeArea.Min()));
    rootTransform->SetAnchorMax(anchor(safeArea.Max()));
}

// --- Descriptions ---

void CanvasScalerByAspectRatio::scalerValue::Describe(TypeDescription<scalerValue> type) {
    type.Fields<&scalerValue::referenceResolution, &scalerValue::matchMode, &scalerValue::widthOrHeight>();
}
void CanvasScalerByAspectRatio::Describe(TypeDescription<CanvasScalerByAspectRatio> type) {
    type.Base<Component>()
        .Fields<&CanvasScalerByAspectRatio::canvas, &CanvasScalerByAspectRatio::canvasScaler,
                &CanvasScalerByAspectRatio::aspectRatioThreshold, &CanvasScalerByAspectRatio::ltThreshold,
                &CanvasScalerByAspectRatio::geqThreshold>();
}
void ScreenSpaceCamera::Describe(TypeDescription<ScreenSpaceCamera> type) {
    type.Base<Component>().Fields<&ScreenSpaceCamera::useWorldCamera>();
}
void SafeAreaAnchor::Describe(TypeDescription<SafeAreaAnchor> type) {
    type.Base<Component>().Fields<&SafeAreaAnchor::rootTransform>();
}
DESCRIBED_TYPE(CanvasScalerByAspectRatio, "Norvex.CanvasScalerByAspectRatio")
DESCRIBED_TYPE(ScreenSpaceCamera, "Norvex.ScreenSpaceCamera")
DESCRIBED_TYPE(SafeAreaAnchor, "Norvex.SafeAreaAnchor")

}
