#pragma once

#include "Engine/Analytics/ClickEvents.h"
#include "Engine/UI/Binding/ComponentBinder.h"
#include "Engine/UI/Binding/OneShotAction.h"
#include "Foundation/Geometry.h"
#include "Hostside/Animation/NameHash.h"

#include <cstdint>
#include <memory>
#include <optional>

namespace Hostside {
class Animator;
class Button;
class CanvasGroup;
}

namespace Norvex {

// How a view is to be shown. Whoever has it shown makes one.
struct CanvasViewConfig {
    virtual ~CanvasViewConfig() = default;
    // In files the type is "popupType".
    static void Describe(TypeDescription<CanvasViewConfig> type);

    // The id that the view's template is found by.
    int32_t type = 0;
    // The screen below is dimmed.
    bool useOverlay = true;
    // The screen below is replaced by a picture of itself, and everything in it is switched off.
    bool useSnapshotBackground = false;
    // Nothing else is seen beside it.
    bool isFullScreen = false;
    // In place of the overlay's own colour.
    std::optional<Color> overlayColorOverride;
};

enum class CanvasViewTransitionState : int32_t { None, AnimatingIn, AnimatingOut };

// One screen or popup: everything on and below its object is shown and hidden together, and its bindable components are
// bound only as long as they can be seen.
//
// With an animator beside it, a view comes and goes by the triggers "Show" and "Hide", and the clips that these start
// end with calls of OnShowComplete and OnHideComplete. Without one it does so at once.
class CanvasView : public AbstractComponentBinder, public IComponentBinderOf<IBindableCanvasComponent> {
public:
    ~CanvasView() override;

    static constexpr std::string_view SHOW_TRIGGER = "Show";
    static constexpr std::string_view HIDE_TRIGGER = "Hide";

    CanvasViewTransitionState TransitionState() const { return transitionState; }
    // From ShowView to HideView.
    bool IsShowing() const { return isShowing; }
    bool HasAnimatedTransitions() const;
    const std::shared_ptr<CanvasViewConfig> &ViewConfig() const { return viewConfig; }
    void SetViewConfig(std::shared_ptr<CanvasViewConfig> config) { viewConfig = std::move(config); }

    // Starts to move in, if it has an animator.
    virtual void Display();
    // Moves out, then hides. A later call takes the place of one that has not come to its end.
    virtual void Hide(Action onHideComplete = {});
    // At once: it can be seen and used, or not.
    virtual void ShowView();
    virtual void HideView();
    // Binds its components anew.
    virtual void RefreshView();

    // Its animations have come to their end.
    virtual void OnShowComplete();
    virtual void OnHideComplete();

    // Only while it is showing.
    void BindComponents() override;

    // The buttons that are there from the start report their clicks anyway. Each does so to the first view that asks.
    void ManualRegisterButtonForTracking(Button &button);

    static void Describe(TypeDescription<CanvasView> type);

protected:
    void OnAttached() override;
    void OnCreated() override;
    virtual void SetComponentsEnabledState(bool isEnabled);

    virtual void PrepareAnalyticsTracking() { AttachOnClickListenerToAllButtons(); }
    virtual void AttachOnClickListenerToAllButtons();
    virtual void OnButtonClickedForTracking(Button &button);
    void TrackClicksOf(Button &button);

    // For views that come and go by other triggers.
    NameHash showTriggerHash = SHOW_TRIGGER;
    NameHash hideTriggerHash = HIDE_TRIGGER;

private:
    void SetVisible(bool isVisible);
    void TellComponents(void (IBindableCanvasComponent::*what)());

    std::shared_ptr<CanvasViewConfig> viewConfig;
    CanvasViewTransitionState transitionState = CanvasViewTransitionState::None;
    bool isShowing = false;
    OneShotAction<> onTransitionComplete;
};

struct BaseCanvasViewEvent : IGameEvent, IItemIDEvent {
    explicit BaseCanvasViewEvent(Norvex::CanvasView *view = nullptr) : CanvasView(view) {}
    void Reset() override { CanvasView = nullptr; }
    // The name of the view's object, unless another was given.
    std::string ItemID() const override { return itemID.empty() && CanvasView ? CanvasView->Name() : itemID; }
    CanvasViewConfig *ViewConfig() const { return CanvasView ? CanvasView->ViewConfig().get() : nullptr; }

    Norvex::CanvasView *CanvasView;
    std::string itemID;
};
struct CanvasViewShowComplete : BaseCanvasViewEvent {
    using BaseCanvasViewEvent::BaseCanvasViewEvent;
};
// A popup has started to move out.
struct CanvasViewHideBegin : BaseCanvasViewEvent {
    using BaseCanvasViewEvent::BaseCanvasViewEvent;
};
struct CanvasViewHideComplete : BaseCanvasViewEvent {
    using BaseCanvasViewEvent::BaseCanvasViewEvent;
};

}
