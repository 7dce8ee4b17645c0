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

// How a view is to be shown. Created by the code that opens the view.
struct CanvasViewConfig {
    virtual ~CanvasViewConfig() = default;
    // In files, the field "type" is called "popupType".
    static void Describe(TypeDescription<CanvasViewConfig> type);

    // The id of the view's template.
    int32_t type = 0;
    // Whether the screen below is dimmed.
    bool useOverlay = true;
    // Whether the screen below is replaced with a snapshot, and everything in it deactivated.
    bool useSnapshotBackground = false;
    // Whether this view hides all others.
    bool isFullScreen = false;
    std::optional<Color> overlayColorOverride;
};

enum class CanvasViewTransitionState : int32_t { None, AnimatingIn, AnimatingOut };

// A screen or popup: everything on and below its object is shown and hidden together. Its bindable components are bound
// only while the view is showing.
//
// If its object has an animator, the triggers "Show" and "Hide" animate the view in and out; the animation clips call
// OnShowComplete and OnHideComplete at their end. Without an animator it is shown and hidden at once.
class CanvasView : public AbstractComponentBinder, public IComponentBinderOf<IBindableCanvasComponent> {
public:
    ~CanvasView() override;

    static constexpr std::string_view SHOW_TRIGGER = "Show";
    static constexpr std::string_view HIDE_TRIGGER = "Hide";

    CanvasViewTransitionState TransitionState() const { return transitionState; }
    // True from ShowView to HideView.
    bool IsShowing() const { return isShowing; }
    bool HasAnimatedTransitions() const;
    const std::shared_ptr<CanvasViewConfig> &ViewConfig() const { return viewConfig; }
    void SetViewConfig(std::shared_ptr<CanvasViewConfig> config) { viewConfig = std::move(config); }

    // Starts the show animation, if there is an animator.
    virtual void Display();
    // Plays the hide animation, then hides the view. A later call replaces the callback of an unfinished one.
    virtual void Hide(Action onHideComplete = {});
    // Show and hide the view at once, without animation.
    virtual void ShowView();
    virtual void HideView();
    // Unbinds its components and binds them again.
    virtual void RefreshView();

    // Called at the end of the show and hide animations.
    virtual void OnShowComplete();
    virtual void OnHideComplete();

    // Binds only while the view is showing.
    void BindComponents() override;

    // Reports the clicks of a button that was added later; those from the start are registered automatically. Each
    // button reports to the first view that registers it.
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

    // Subclasses can set other triggers.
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
    std::string ItemID() const override { return itemID.empty() && CanvasView ? CanvasView->Name() : itemID; }
    CanvasViewConfig *ViewConfig() const { return CanvasView ? CanvasView->ViewConfig().get() : nullptr; }

    Norvex::CanvasView *CanvasView;
    std::string itemID;
};
struct CanvasViewShowComplete : BaseCanvasViewEvent {
    using BaseCanvasViewEvent::BaseCanvasViewEvent;
};
// Sent when a popup starts to close.
struct CanvasViewHideBegin : BaseCanvasViewEvent {
    using BaseCanvasViewEvent::BaseCanvasViewEvent;
};
struct CanvasViewHideComplete : BaseCanvasViewEvent {
    using BaseCanvasViewEvent::BaseCanvasViewEvent;
};

}
