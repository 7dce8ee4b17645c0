/*
 * Switches a screen between a portrait and a landscape child view, and fits a canvas in the world
 * to the main camera. The rotating view shows itself and then the child for the current
 * orientation; orientation events swap the children while it is showing, and hiding it hides them
 * too. Binding is passed on to both children, while registering a component with the parent only
 * logs an error. The world view computes its size at start and again on orientation, resolution
 * and camera events.
 */
#include "Engine/UI/Screens/CanvasViews.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Layout/CameraService.h"
#include "Engine/UI/Layout/ScreenManager.h"
#include "Engine/Utilities/SceneExtensions.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Canvas/Canvas.h"

namespace Norvex {

void AutoRotatableCanvasView::OnCreated() {
    CanvasView::OnCreated();
    Services::Event()->AddEventHandler<ScreenOrientationChangeEvent>(this,
                                                                     &AutoRotatableCanvasView::OnOrientationChanged);
}

void AutoRotatableCanvasView::OnOrientationChanged(ScreenOrientationChangeEvent &event) {
    // Changes are ignored while the view is hidden, because ShowView reads the current orientation
    // itself.
    if (IsShowing())
        ChangeOrientation(event.NewScreenOrientation);
}

// An orientation that is neither Portrait nor accepted by IsLandscape leaves the children as they
// are.
void AutoRotatableCanvasView::ChangeOrientation(ScreenOrientation orientation) {
    if (orientation == ScreenOrientation::Portrait)
        ShowPortraitCanvas();
    else if (SceneExtensions::IsLandscape(orientation))
        ShowLandscapeCanvas();
}

// Returns early if the wanted child is already showing, so a repeated orientation event does not
// restart it. Otherwise the old layout is hidden before the new one appears.
static void Exchange(CanvasView &hidden, CanvasView &shown) {
    if (shown.IsShowing())
        return;
    hidden.HideView();
    shown.ShowView();
}

void AutoRotatableCanvasView::ShowPortraitCanvas() { Exchange(*landscapeCanvasView, *portraitCanvasView); }
void AutoRotatableCanvasView::ShowLandscapeCanvas() { Exchange(*portraitCanvasView, *landscapeCanvasView); }

void AutoRotatableCanvasView::ShowView() {
    CanvasView::ShowView();
    // Unlike in ChangeOrientation, every value but Portrait means landscape here, so one child is
    // always chosen.
    if (ServiceRef<IScreenManager>()->CurrentScreenOrientation() == ScreenOrientation::Portrait)
        ShowPortraitCanvas();
    else
        ShowLandscapeCanvas();
}

void AutoRotatableCanvasView::HideView() {
    CanvasView::HideView();
    // A child left showing would make Exchange return early at the next ShowView.
    for (const Ref<CanvasView> &child : {portraitCanvasView, landscapeCanvasView}) {
        if (child->IsShowing())
            child->HideView();
    }
}

// A child that isn't showing ignores the call.
void AutoRotatableCanvasView::BindComponents() {
    portraitCanvasView->BindComponents();
    landscapeCanvasView->BindComponents();
}

void AutoRotatableCanvasView::UnbindComponents() {
    portraitCanvasView->UnbindComponents();
    landscapeCanvasView->UnbindComponents();
}

static void ReportMisuse(std::string_view action) {
    Services::GetLogger<AutoRotatableCanvasView>().Error(
        "AutoRotatableCanvasViews should not {0} components directly, you should be registering to their children, you "
        "may be missing a canvas view.",
        action);
}

void AutoRotatableCanvasView::RegisterComponentToBind(IBindableComponent &) { ReportMisuse("register"); }
void AutoRotatableCanvasView::UnregisterComponentToBind(IBindableComponent &) { ReportMisuse("unregister"); }

void AutoRotatableCanvasView::Describe(TypeDescription<AutoRotatableCanvasView> type) {
    type.Base<CanvasView>()
        .Fields<&AutoRotatableCanvasView::portraitCanvasView, &AutoRotatableCanvasView::landscapeCanvasView>();
}
DESCRIBED_TYPE(AutoRotatableCanvasView, "Norvex.AutoRotatableCanvasView")

// The size for which designers lay out WorldSpaceCanvasViews.
static constexpr Vector2 reference{750, 1334};

void WorldSpaceCanvasView::OnStart() {
    const auto events = Services::Event();
    events->AddEventHandler<ScreenOrientationChangeEvent>(this, &WorldSpaceCanvasView::SizeForWorldSpaceCanvas);
    events->AddEventHandler<ScreenResolutionChangeEvent>(this, &WorldSpaceCanvasView::SizeForWorldSpaceCanvas);
    events->AddEventHandler<MainCameraChangedEvent>(this, &WorldSpaceCanvasView::SizeForWorldSpaceCanvas);
    SizeForWorldSpaceCanvas();
}

void WorldSpaceCanvasView::SizeForWorldSpaceCanvas() {
    const Camera *camera = ICameraService::Main();
    const auto canvas = GetComponent<Canvas>();
    // Leaves the old size in place; a later camera event tries again.
    if (!camera || !camera->IsOrthographic() || !canvas || canvas->Mode() != CanvasMode::World)
        return;
    const float aspect = float(ScreenManager::Height()) / float(ScreenManager::Width());
    // Below 1 on screens taller in shape than the reference (1334 / 750 = 1.779), above 1 on wider
    // ones. In each branch below, the final height times scale comes to 1334.
    const float ratio = reference.y / reference.x / aspect;
    float scale = 1;
    float width = reference.x;
    if (aspect <= 1) {
        // The aspect cancels out, so scale is about 1.672 on all landscape screens and only the
        // width varies: 1334 x 750 pixels give a canvas of about 1419 x 798.
        scale = ratio * aspect * 0.94f;
        width *= ratio / scale;
    } else if (ratio < 1)
        scale = ratio;
    else
        width *= ratio;
    // 1334 * 0.0015 is about 2, so the scaled height is twice OrthographicSize. A 1000 x 2000
    // screen has scale 0.889 and size 750 x 1500, and 1500 * 0.889 is again 1334.
    canvas->GetRectTransform()->SetLocalScale(Vector3::One * (scale * camera->OrthographicSize() * 0.0015f));
    canvas->GetRectTransform()->SetSize({width, aspect * width});
}

void WorldSpaceCanvasView::Describe(TypeDescription<WorldSpaceCanvasView> type) { type.Base<CanvasView>(); }
DESCRIBED_TYPE(WorldSpaceCanvasView, "Norvex.UI.Components.WorldSpaceCanvasView")

}
