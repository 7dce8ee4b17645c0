#include "Game/UI/BasePopup.h"

#include "Game/Events/PopupEvents.h"
#include "Game/UI/BackButton.h"

#include "Engine/Services/EventService.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Canvas/ShieldedRaycaster.h"

namespace Tarrowby {

using namespace Norvex;

// The raycaster of a popup's canvas. A touch while the popup moves in was meant for what was there before, and one
// while it moves out would press a second button. So the raycaster swallows both.
class PopupRaycaster final : public ShieldedRaycaster {
public:
    static void Describe(TypeDescription<PopupRaycaster> type) { type.Base<ShieldedRaycaster>(); }

private:
    bool IsShieldUp(const Vector2 &screen) const override {
        const auto popup = GetComponent<AbstractPopup>();
        return popup &&
               (popup->TransitionState() != CanvasViewTransitionState::None || ShieldedRaycaster::IsShieldUp(screen));
    }
};
DESCRIBED_TYPE(PopupRaycaster, "Tarrowby.PopupRaycaster")

GamePopup::~GamePopup() = default;

void GamePopup::OnCreated() {
    AbstractPopup::OnCreated();
    androidBackButtonListener = GetOrAddComponent<AndroidBackButtonListenerTB1>();
    androidBackButtonListener->OnHandle.Add(Delegate(this, &GamePopup::OnAndroidBackButton));
}

void GamePopup::OnOpening() {
    if (const auto animator = GetComponent<Animator>())
        animator->SetKeepsState(true);
    hasMovedIn = !HasAnimatedTransitions();
    if (const auto raycaster = GetComponent<PopupRaycaster>())
        raycaster->RaiseShield();
    handlers.Add<PopupDisplayedEvent>(this, &GamePopup::OnPopupDisplayedEvent);
    handlers.Add<PopupClosedEvent>(this, &GamePopup::OnPopupClosedEvent);
    handlers.Add<CanvasViewShowComplete>(this, &GamePopup::OnCanvasViewShowComplete);
    handlers.Add<CanvasViewHideComplete>(this, &GamePopup::OnCanvasViewHideComplete);
    handlers.Add<ShowPopupComplete>(this, &GamePopup::KeepBackKey);
}

void GamePopup::OnShowComplete() {
    AbstractPopup::OnShowComplete();
    hasMovedIn = true;
    ListenToBackKey();
    ShowPopupComplete event;
    event.CanvasView = this;
    Services::Event()->Dispatch(event);
}

void GamePopup::OnPopupDisplayedEvent(PopupDisplayedEvent &event) {
    if (event.Popup == this)
        Services::Event()->RemoveEventHandler<PopupDisplayedEvent>(this, &GamePopup::OnPopupDisplayedEvent);
}

void GamePopup::OnPopupClosedEvent(PopupClosedEvent &event) {
    // The popup service has got this event first, and may have opened this popup again.
    if (event.Popup == this && !IsOpen())
        handlers.Remove();
    // If the closed popup lay above this one, this one can claim the back button only now.
    else
        KeepBackKey();
}

void GamePopup::OnCanvasViewShowComplete(CanvasViewShowComplete &event) {
    if (event.CanvasView == this)
        ListenToBackKey();
    else
        KeepBackKey();
}

void GamePopup::OnCanvasViewHideComplete(CanvasViewHideComplete &event) {
    if (event.CanvasView == this && androidBackButtonListener)
        androidBackButtonListener->Disable();
}

// --- The back button ---

bool GamePopup::IsCurrent() const { return Services::Popup()->CurrentPopup() == this; }

void GamePopup::ListenToBackKey() {
    if (hasMovedIn && IsShowing())
        androidBackButtonListener->Enable();
}

// Enables this popup's listener again. The back button goes to the listener that was enabled last, which may belong to
// something below this popup.
void GamePopup::KeepBackKey() {
    if (!IsCurrent())
        return;
    androidBackButtonListener->Disable();
    ListenToBackKey();
}

void GamePopup::OnAndroidBackButton() {
    if (!IsCurrent() || Hiding())
        return;
    // A new popup ignores taps for a moment. That must end now, since the back key taps the popup's close button.
    if (const auto raycaster = GetComponent<PopupRaycaster>())
        raycaster->LowerShield();
    // Taps the popup's cross, if there is one, since a cross may do more than close.
    if (const std::vector<CloseCross *> crosses = GetComponentsInChildren<CloseCross>(); !crosses.empty())
        return void(CloseCross::TapFreeOne(crosses));
    Close();
    DispatchAndroidBackButtonEvent();
}

// --- Reports of clicks ---

void GamePopup::DispatchAndroidBackButtonEvent() {
    PopupClickEvent event(*this, AndroidBackButtonPopupHandler::ANDROID_BACK_BUTTON_CLOSE);
    event.Data = GetAnalyticsData();
    Services::Event()->Dispatch(event);
}

void GamePopup::AttachOnClickListenerToAllButtons() {
    for (Button *button : GetComponentsInChildren<Button>(true)) {
        if (std::ranges::count(doNotTrackTheseButtons, button, &Ref<Button>::Get) == 0)
            TrackClicksOf(*button);
    }
}

void GamePopup::OnButtonClickedForTracking(Button &button) {
    if (!Config())
        return;
    PopupClickEvent event(*this, ClickIdentifierOf(button));
    event.itemID = Config()->AnalyticsName;
    event.Data = GetAnalyticsData();
    Services::Event()->Dispatch(event);
}

void GamePopup::Describe(TypeDescription<GamePopup> type) {
    type.Base<AbstractPopup>().Fields<&GamePopup::doNotTrackTheseButtons>();
}

void BasicPopup::Describe(TypeDescription<BasicPopup> type) { type.Base<BasePopup>(); }
DESCRIBED_TYPE(BasicPopup, "Tarrowby.BasicPopup")

}
