/*
 * Fits canvases to cameras. The world canvas works out its size and scale at the start and again
 * whenever the orientation, the resolution or the main camera changes; the screen canvas only
 * exchanges its camera. Both react through the event service, and both look the camera up on each
 * call instead of keeping it.
 */
#include "Game/UI/CameraCanvasViews.h"

#include "Engine/Services/EngineEvents.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Layout/CameraService.h"
#include "Engine/UI/Layout/ScreenManager.h"
#include "Engine/UI/Screens/IUserInterfaceService.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/Canvas.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

using Norvex::Services;

void WorldSpaceCanvasView::OnStart() {
    const auto events = Services::Event();
    events->AddEventHandler<Norvex::ScreenOrientationChangeEvent>(this, &WorldSpaceCanvasView::SizeForMainCamera);
    events->AddEventHandler<Norvex::ScreenResolutionChangeEvent>(this, &WorldSpaceCanvasView::SizeForMainCamera);
    events->AddEventHandler<Norvex::MainCameraChangedEvent>(this, &WorldSpaceCanvasView::SizeForMainCamera);
    SizeForMainCamera();
}

void WorldSpaceCanvasView::SizeForMainCamera() { SizeForWorldSpaceCanvas(Norvex::ICameraService::Main()); }

void WorldSpaceCanvasView::SizeForWorldSpaceCanvas(const Camera *cam) {
    const auto *canvas = GetComponent<Canvas>();
    if (!cam || !cam->IsOrthographic() || !canvas || canvas->Mode() != CanvasMode::World)
        return;
    const Norvex::ServiceRef<Norvex::IUserInterfaceService> screens;
    const float referenceAspect = float(screens->ReferenceHeight()) / float(screens->ReferenceWidth());
    const float aspect = float(Norvex::ScreenManager::Height()) / float(Norvex::ScreenManager::Width());
    // With a reference of 1000 by 1500 and a screen of 1000 by 2000, aspect is 2, fit is 0.55 *
    // 1.5 = 0.825, and the canvas becomes about 1212 wide and 2424 high. A larger fit gives fewer
    // units and so larger elements.
    const float fit = (aspect > 1 ? 0.55f : 0.87f) * std::min(aspect, referenceAspect);
    const float width = float(screens->ReferenceWidth()) / fit;
    RectTransform &rect = *canvas->GetRectTransform();
    // fit and aspect cancel out in the scaled height, which comes to ReferenceHeight *
    // OrthographicSize * 0.0015. They change only the number of units across it and the width.
    rect.SetLocalScale(Vector3::One * (fit * cam->OrthographicSize() * 0.0015f * referenceAspect / aspect));
    rect.SetSize({width, width * aspect});
}

void ScreenSpaceCameraView::OnCreated() {
    // Adds the canvas if there is none, since SetWorldCamera() uses it unchecked.
    GetOrAddComponent<Canvas>()->SetMode(CanvasMode::Camera);
    SetWorldCamera();
    Services::Event()->AddEventHandler<Norvex::MainCameraChangedEvent>(this, &ScreenSpaceCameraView::SetWorldCamera);
    CanvasView::OnCreated();
}

void ScreenSpaceCameraView::SetWorldCamera() {
    Camera *camera = Norvex::ICameraService::Main();
    if (useWorldCamera) {
        const SceneObject *tagged = SceneObject::FindWithTag("WorldCamera");
        // Without a tagged object the canvas gets no camera, not the main one.
        camera = tagged ? tagged->GetComponent<Camera>() : nullptr;
    }
    GetComponent<Canvas>()->SetWorldCamera(camera);
}

void WorldSpaceCanvasView::Describe(TypeDescription<WorldSpaceCanvasView> type) { type.Base<CanvasView>(); }
void ScreenSpaceCameraView::Describe(TypeDescription<ScreenSpaceCameraView> type) {
    type.Base<CanvasView>().Field<&ScreenSpaceCameraView::useWorldCamera>("_useWorldCamera");
}
DESCRIBED_TYPE(WorldSpaceCanvasView, "Tarrowby.WorldSpaceCanvasView")
DESCRIBED_TYPE(ScreenSpaceCameraView, "Tarrowby.ScreenSpaceCameraView")

}
