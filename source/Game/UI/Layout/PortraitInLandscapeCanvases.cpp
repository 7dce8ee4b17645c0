/*
 * Refits portrait screens when the device is turned. OnStart subscribes to the orientation event
 * and applies the current orientation once; both ways lead through ChangeOrientation to one of the
 * two switch functions. These set the side bars and the canvas scaler at once, then start a
 * routine that sets the canvases' margins at the end of the frame, because the margins depend on
 * the size that the scaler gives the canvas.
 */
#include "Game/UI/Layout/PortraitInLandscapeCanvases.h"

#include "Engine/Services/EngineEvents.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Layout/ScreenManager.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/CanvasGroup.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

void PortraitInLandscapeCanvases::OnStart() {
    Norvex::Services::Event()->AddEventHandler<Norvex::ScreenOrientationChangeEvent>(
        this, &PortraitInLandscapeCanvases::OnScreenOrientationChange);
    // Without this call the layout would stay as it was set up until the first event arrives.
    ChangeOrientation(Norvex::ServiceRef<Norvex::IScreenManager>()->CurrentScreenOrientation());
}

void PortraitInLandscapeCanvases::OnScreenOrientationChange(Norvex::ScreenOrientationChangeEvent &event) {
    ChangeOrientation(event.NewScreenOrientation);
}

void PortraitInLandscapeCanvases::ChangeOrientation(ScreenOrientation orientation) {
    if (orientation == ScreenOrientation::LandscapeLeft || orientation == ScreenOrientation::LandscapeRight)
        SwitchToLandscape();
    else if (orientation == ScreenOrientation::Portrait)
        SwitchToPortrait();
}

void PortraitInLandscapeCanvases::SwitchToLandscape() {
    if (!canvasScaler)
        return;
    // The bars are shown only if there are canvases to put between them.
    if (!canvases.empty())
        ShowSideBars(true);
    Scale(landscapeRefResolution, landscapeMatchMode, landscapeWidthOrHeight);
    // LandscapeLeft stands for both landscape orientations here; the routine tests for this value
    // alone.
    StartSwitchRoutine(ScreenOrientation::LandscapeLeft);
}

void PortraitInLandscapeCanvases::SwitchToPortrait() {
    if (!canvasScaler)
        return;
    ShowSideBars(false);
    Scale(portraitRefResolution, portraitMatchMode, portraitWidthOrHeight);
    StartSwitchRoutine(ScreenOrientation::Portrait);
}

void PortraitInLandscapeCanvases::ShowSideBars(bool show) const {
    if (!sideBarsCanvasgroup)
        return;
    sideBarsCanvasgroup->SetAlpha(show ? 1 : 0);
    sideBarsCanvasgroup->SetInteractable(show);
    sideBarsCanvasgroup->SetBlocksRaycasts(show);
}

void PortraitInLandscapeCanvases::Scale(const Vector2 &resolution, ScreenMatchMode mode, float match) const {
    canvasScaler->SetReferenceResolution(resolution);
    canvasScaler->SetMatchMode(mode);
    canvasScaler->SetMatch(match);
}

// The scaler and the side bars are already set when this returns early for an inactive object;
// only the margins stay as they are. Stopping the earlier routine keeps an older orientation from
// being applied when the screen turns twice within a frame.
void PortraitInLandscapeCanvases::StartSwitchRoutine(ScreenOrientation orientation) {
    if (!Host()->IsActiveInHierarchy())
        return;
    StopSwitchRoutine();
    switchRoutine = StartRoutine(SwitchCanvasesToOrientation(orientation));
}

Routine PortraitInLandscapeCanvases::SwitchCanvasesToOrientation(ScreenOrientation orientation) {
    // The scaler gives the canvas its new size only by the end of the frame.
    co_await WaitForEndOfFrame();
    const auto own = GetComponent<RectTransform>();
    const bool isWide = own && orientation == ScreenOrientation::LandscapeLeft;
    // With a column of 1080 and an own width of 3413, the inset is (3413 - 1080) / 2, or about
    // 1166 on each side. In portrait it is 0, which undoes an earlier inset.
    const float inset = isWide ? (own->Width() - landscapeRefResolution.x) / 2 : 0;
    for (const Ref<RectTransform> &canvas : canvases) {
        if (!canvas)
            continue;
        canvas->SetOffsetMin({inset, 0});
        canvas->SetOffsetMax({-inset, 0});
    }
}

void PortraitInLandscapeCanvases::Describe(TypeDescription<PortraitInLandscapeCanvases> type) {
    using Self = PortraitInLandscapeCanvases;
    type.Base<Component>()
        .Fields<&Self::canvasScaler, &Self::sideBarsCanvasgroup, &Self::canvases, &Self::portraitRefResolution,
                &Self::portraitMatchMode, &Self::portraitWidthOrHeight, &Self::landscapeRefResolution,
                &Self::landscapeMatchMode, &Self::landscapeWidthOrHeight>();
}
DESCRIBED_TYPE(PortraitInLandscapeCanvases, "Tarrowby.PortraitInLandscapeCanvases")

}
