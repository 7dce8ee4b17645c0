/*
 * Keeps one view per screen orientation and passes the popup's show, hide and bind calls on to the
 * active one. SetActiveCanvas picks that view on creation, on opening and when the screen turns,
 * and Choose records the pair and changes the animator's controller. OnCreated has to run first,
 * as later methods use activeCanvas without checking it. The popup listens for turns from ShowView
 * until OnHideComplete, and SwapView then brings the views in line with the choice.
 */
#include "Game/UI/AutoRotatingPopup.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Layout/ScreenManager.h"
#include "Engine/Utilities/SceneExtensions.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/Animator.h"

namespace Tarrowby {

using namespace Norvex;

static ScreenOrientation PresentOrientation() { return ServiceRef<IScreenManager>()->CurrentScreenOrientation(); }

TwoLayoutPopup::~TwoLayoutPopup() = default;

void TwoLayoutPopup::OnCreated() {
    GamePopup::OnCreated();
    for (const Ref<CanvasView> &view : {portraitCanvasView, landscapeCanvasView}) {
        view->Host()->SetActive(true);
        view->HideView();
    }
    SetActiveCanvas(PresentOrientation());
}

// Chooses the view again, since the screen may have been turned while the popup was kept for reuse.
void TwoLayoutPopup::OnOpening() {
    GamePopup::OnOpening();
    SetActiveCanvas(PresentOrientation());
}

void TwoLayoutPopup::SetActiveCanvas(ScreenOrientation orientation) {
    // While nothing is chosen yet, an orientation that is neither kind falls back to portrait, so
    // activeCanvas is set once OnCreated is done.
    if (SceneExtensions::IsLandscape(orientation))
        Choose(*landscapeCanvasView, *portraitCanvasView, landscapeOverrideController.Get());
    else if (orientation == ScreenOrientation::Portrait || !activeCanvas)
        Choose(*portraitCanvasView, *landscapeCanvasView, portraitOverrideController.Get());
}

void TwoLayoutPopup::Choose(CanvasView &active, CanvasView &inactive, AnimatorController *controller) {
    // Opening again in the same orientation ends here, so the animator's controller isn't set a
    // second time.
    if (activeCanvas == &active)
        return;
    if (const auto animator = GetComponent<Animator>(); animator && controller)
        animator->SetController(controller);
    activeCanvas = &active;
    inactiveCanvas = &inactive;
}

void TwoLayoutPopup::OnScreenOrientationChange(ScreenOrientationChangeEvent &) {
    SetActiveCanvas(PresentOrientation());
    // Swaps nothing while the popup is hidden under another one, or if one view serves both orientations.
    if (IsShowing() && activeCanvas != inactiveCanvas)
        SwapView();
}

// Calls the completion methods right away instead of waiting for a transition. After a turn from
// portrait to landscape, the portrait view is the inactive one and still showing, so it is hidden
// before the landscape view appears.
void TwoLayoutPopup::SwapView() {
    if (inactiveCanvas->IsShowing()) {
        inactiveCanvas->HideView();
        inactiveCanvas->OnHideComplete();
    }
    if (!activeCanvas->IsShowing()) {
        activeCanvas->ShowView();
        activeCanvas->OnShowComplete();
    }
}

void TwoLayoutPopup::ShowView() {
    GamePopup::ShowView();
    activeCanvas->ShowView();
    handlers.Add<ScreenOrientationChangeEvent>(this, &TwoLayoutPopup::OnScreenOrientationChange);
}

void TwoLayoutPopup::HideView() {
    GamePopup::HideView();
    activeCanvas->HideView();
}

void TwoLayoutPopup::OnShowComplete() {
    GamePopup::OnShowComplete();
    activeCanvas->OnShowComplete();
}

// The base class's function comes last: it closes the popup, which may be opened again within that call.
void TwoLayoutPopup::OnHideComplete() {
    // If the base call opens the popup again, ShowView may subscribe anew, and a Remove after that
    // call would drop the new subscription.
    handlers.Remove();
    activeCanvas->OnHideComplete();
    GamePopup::OnHideComplete();
}

void TwoLayoutPopup::BindComponents() {
    GamePopup::BindComponents();
    if (activeCanvas->IsShowing())
        activeCanvas->BindComponents();
}

void TwoLayoutPopup::UnbindComponents() {
    GamePopup::UnbindComponents();
    activeCanvas->UnbindComponents();
}

void TwoLayoutPopup::Describe(TypeDescription<TwoLayoutPopup> type) {
    type.Base<GamePopup>()
        .Fields<&TwoLayoutPopup::portraitCanvasView, &TwoLayoutPopup::landscapeCanvasView,
                &TwoLayoutPopup::portraitOverrideController, &TwoLayoutPopup::landscapeOverrideController>();
}
DESCRIBED_TYPE(AutoRotatingPopup<>, "Tarrowby.AutoRotatingPopup")

}
