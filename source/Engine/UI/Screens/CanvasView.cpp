/*
 * Takes a view through showing and hiding, and reports clicks on its buttons as events. With an
 * Animator, Display and Hide set triggers, and OnShowComplete and OnHideComplete finish the
 * transitions. Without one, Hide does all its work at once. The isShowing flag decides whether
 * components may be bound, and the CanvasGroup makes the view visible and open to input.
 */
#include "Engine/UI/Screens/CanvasView.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Canvas/CanvasGroup.h"
#include "Hostside/Canvas/Selectable.h"

namespace Norvex {

void CanvasViewConfig::Describe(TypeDescription<CanvasViewConfig> type) {
    type.Field<&CanvasViewConfig::type>("popupType")
        .Fields<&CanvasViewConfig::useOverlay, &CanvasViewConfig::useSnapshotBackground,
                &CanvasViewConfig::isFullScreen, &CanvasViewConfig::overlayColorOverride>();
}

CanvasView::~CanvasView() = default;

void CanvasView::OnAttached() { GetOrAddComponent<CanvasGroup>(); }

void CanvasView::OnCreated() {
    // The animator stays off until Display enables it, and OnHideComplete turns it off again.
    SetComponentsEnabledState(false);
    PrepareAnalyticsTracking();
}

bool CanvasView::HasAnimatedTransitions() const { return GetComponent<Animator>() != nullptr; }

void CanvasView::SetComponentsEnabledState(bool isEnabled) {
    if (const auto animator = GetComponent<Animator>())
        animator->SetEnabled(isEnabled);
}

void CanvasView::Display() {
    // Drops the callback of an unfinished hide, which must not run now that the view is shown
    // again.
    onTransitionComplete.Clear();
    const auto animator = GetComponent<Animator>();
    if (animator)
        animator->Rebind();
    SetComponentsEnabledState(true);
    if (!animator)
        return;
    transitionState = CanvasViewTransitionState::AnimatingIn;
    animator->SetTrigger(showTriggerHash);
    // Shows the animation's first frame at once.
    animator->Advance(0.001f);
}

void CanvasView::Hide(Action onHideComplete) {
    // With an Animator the callback waits for OnHideComplete. Without one it runs before Hide
    // returns.
    onTransitionComplete.Set(std::move(onHideComplete));
    if (const auto animator = GetComponent<Animator>()) {
        transitionState = CanvasViewTransitionState::AnimatingOut;
        animator->SetTrigger(hideTriggerHash);
    } else {
        HideView();
        onTransitionComplete.Invoke();
    }
}

void CanvasView::ShowView() {
    if (isShowing)
        return;
    // Must come before BindComponents, which does nothing while the flag is false.
    isShowing = true;
    transitionState = CanvasViewTransitionState::None;
    BindComponents();
    SetVisible(true);
    Services::Event()->Dispatch(CanvasViewShowComplete(this));
}

void CanvasView::HideView() {
    // Cleared first, so a call to BindComponents during unbinding cannot bind the components
    // again.
    isShowing = false;
    SetVisible(false);
    UnbindComponents();
    Services::Event()->Dispatch(CanvasViewHideComplete(this));
}

void CanvasView::SetVisible(bool isVisible) {
    const auto group = GetComponent<CanvasGroup>();
    group->SetAlpha(isVisible ? 1 : 0);
    group->SetBlocksRaycasts(isVisible);
    group->SetInteractable(isVisible);
}

void CanvasView::BindComponents() {
    if (isShowing)
        ForceBindComponents();
}

void CanvasView::RefreshView() {
    // On a hidden view only this step has an effect, because BindComponents then does nothing.
    UnbindComponents();
    BindComponents();
}

void CanvasView::OnShowComplete() {
    transitionState = CanvasViewTransitionState::None;
    TellComponents(&IBindableCanvasComponent::OnShowComplete);
    GetComponent<CanvasGroup>()->SetAlpha(1);
}

void CanvasView::OnHideComplete() {
    transitionState = CanvasViewTransitionState::None;
    // Components hear of the end before HideView unbinds them. The callback comes last and finds
    // the view hidden.
    TellComponents(&IBindableCanvasComponent::OnHideComplete);
    SetComponentsEnabledState(false);
    HideView();
    onTransitionComplete.Invoke();
}

void CanvasView::TellComponents(void (IBindableCanvasComponent::*what)()) {
    // Uses an index and reads the size on each pass, since a component may register others when it
    // is told, which could invalidate iterators.
    for (size_t i = 0; i < RegisteredComponents().size(); ++i) {
        if (const auto component = dynamic_cast<IBindableCanvasComponent *>(RegisteredComponents()[i]))
            (component->*what)();
    }
}

// --- Clicks ---

static std::unordered_map<const Button *, Ref<Button>> allCanvasButtons;

void CanvasView::AttachOnClickListenerToAllButtons() {
    // Removes the entries of destroyed buttons, so the map does not keep growing.
    std::erase_if(allCanvasButtons, [](const auto &tracked) { return !tracked.second; });
    for (Button *button : GetComponentsInChildren<Button>(true))
        ManualRegisterButtonForTracking(*button);
}

void CanvasView::ManualRegisterButtonForTracking(Button &button) {
    // An unknown button gets a new null entry, which the exchange returns, so the button is
    // tracked. A second call finds the entry set and adds no listener. All views share the map, so
    // a button inside two views reports to the one that registered it first. If a new button
    // reuses a destroyed one's address, the old entry is null and the button counts as unknown.
    if (!std::exchange(allCanvasButtons[&button], Ref(&button)))
        TrackClicksOf(button);
}

void CanvasView::TrackClicksOf(Button &button) {
    button.Clicked.Add({this, [this, &button] { OnButtonClickedForTracking(button); }});
}

void CanvasView::OnButtonClickedForTracking(Button &button) {
    // An overrider sends its own event in place of the usual one, so a click is not reported twice
    // from here.
    if (const auto overrider = button.GetComponent<IAppItemClickDispatchOverrider>())
        return overrider->DispatchCustomItemClickEvent();
    AppItemClickedEvent event;
    event.itemID = Name();
    event.Identifier = ClickIdentifierOf(button);
    // Without a provider, the category and state keep the event's defaults.
    if (const auto provider = button.GetComponent<ICategoryAndStateProvider>()) {
        event.category = provider->Category();
        event.state = provider->State();
    }
    Services::Event()->Dispatch(event);
}

void CanvasView::Describe(TypeDescription<CanvasView> type) {
    type.Base<AbstractComponentBinder>().Methods<&CanvasView::OnShowComplete, &CanvasView::OnHideComplete>();
}
DESCRIBED_TYPE(CanvasView, "Norvex.CanvasView")

}
