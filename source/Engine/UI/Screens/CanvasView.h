#pragma once

#include "Engine/Services/IGameEvent.h"
#include "Engine/UI/Binding/ComponentBinder.h"
#include "Engine/UI/Binding/OneShotAction.h"
#include "Foundation/Geometry.h"

#include <cstdint>
#include <memory>
#include <optional>

namespace Hostside {
class Animator;
class CanvasGroup;
}

namespace Norvex {

// How a view is to be shown. Whoever has it shown makes one.
struct CanvasViewConfig {
    virtual ~CanvasViewConfig() = default;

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

    static void Describe(TypeDescription<CanvasView> type);

protected:
    void OnAttached() override;
    void OnCreated() override;
    virtual void SetComponentsEnabledState(bool isEnabled);

private:
    void SetVisible(bool isVisible);
    void TellComponents(void (IBindableCanvasComponent::*what)());

    std::shared_ptr<CanvasViewConfig> viewConfig;
    CanvasViewTransitionState transitionState = CanvasViewTransitionState::None;
    bool isShowing = false;
    OneShotAction<> onTransitionComplete;
};

struct BaseCanvasViewEvent : IGameEvent {
    explicit BaseCanvasViewEvent(CanvasView *view = nullptr) : View(view) {}
    void Reset() override { View = nullptr; }

    CanvasView *View;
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
