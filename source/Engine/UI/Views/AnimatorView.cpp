/*
 * Shows and hides a view by setting triggers on its animator, and learns of the end from the
 * behaviours in the animator's states. OnShown and OnHidden return the action of such a behaviour
 * if there is one, so that leaving the state calls what was stored there. Otherwise they return
 * the actions of View, which DoShow and DoHide invoke at once.
 */
#include "Engine/UI/Views/AnimatorView.h"

#include "Engine/UI/Views/Views.h"
#include "Foundation/Describe.h"

namespace Norvex {

// Defined here because the header only declares TransientViewHider, and a unique_ptr can destroy
// its object only where the type is complete.
AnimatorView::AnimatorView() = default;
AnimatorView::~AnimatorView() = default;

void AnimatorView::SetParameter(const AnimatorViewParameter *parameter) {
    Hostside::Animator *animator = Animator();
    if (!animator)
        return;
    if (parameter)
        parameter->ApplyTo(*animator);
    else
        animator->Rebind();
}

void AnimatorView::OnCreated() {
    View::OnCreated();
    if (Hostside::Animator *animator = Animator())
        animator->SetKeepsState(true);
    if (eventBinding)
        subscription = eventBinding->Subscribe(Delegate(this, &AnimatorView::SetParameter));
}

void AnimatorView::OnDestroyed() {
    // The delegate given to Subscribe points to this view, so it has to be removed before the view
    // is gone.
    if (eventBinding)
        eventBinding->Unsubscribe(subscription);
    View::OnDestroyed();
}

OneShotAction<> &AnimatorView::OnShown() {
    Hostside::Animator *animator = Animator();
    // The choice is made at each call. A callback stored while there is no animator stays in
    // View's action and doesn't move to the behaviour later.
    auto *state = animator ? animator->GetBehaviour<ShowStateExitBehavior>() : nullptr;
    return state ? state->onExit : View::OnShown();
}

OneShotAction<> &AnimatorView::OnHidden() {
    Hostside::Animator *animator = Animator();
    auto *state = animator ? animator->GetBehaviour<HideStateExitBehavior>() : nullptr;
    return state ? state->onExit : View::OnHidden();
}

void AnimatorView::DoShow() {
    Hostside::Animator *animator = Animator();
    if (animator)
        animator->SetTrigger("Show");
    // Without a ShowStateExitBehavior, nothing else would report that the view is shown.
    if (!animator || !animator->GetBehaviour<ShowStateExitBehavior>())
        OnShown().Invoke();
}

void AnimatorView::DoHide() {
    // Appended, because Set would replace the callback that Hide may just have stored. It has to
    // happen before OnHidden is invoked below.
    OnHidden().Append(Delegate(this, &AnimatorView::HideTransientViews));
    Hostside::Animator *animator = Animator();
    if (animator)
        animator->SetTrigger("Hide");
    if (!animator || !animator->GetBehaviour<HideStateExitBehavior>())
        OnHidden().Invoke();
}

void AnimatorView::HideTransientViews() {
    // Created when first needed, then kept for later hides.
    if (!transientViewHider)
        transientViewHider = std::make_unique<TransientViewHider>(*Host());
    // Set before Hide is called, so that the callback is in place even if the hider finishes
    // immediately.
    transientViewHider->onHidden.Set(Action(this, [this] { OnHidden().Invoke(); }));
    transientViewHider->Hide();
}

void AnimatorView::Describe(TypeDescription<AnimatorView> type) {
    type.Base<View>().Fields<&AnimatorView::eventBinding>();
}

void StateExitBehavior::Describe(TypeDescription<StateExitBehavior> type) { type.Base<AnimatorBehaviour>(); }
void ShowStateExitBehavior::Describe(TypeDescription<ShowStateExitBehavior> type) { type.Base<StateExitBehavior>(); }
void HideStateExitBehavior::Describe(TypeDescription<HideStateExitBehavior> type) { type.Base<StateExitBehavior>(); }

DESCRIBED_TYPE(AnimatorView, "Norvex.AnimatorView")
DESCRIBED_TYPE(StateExitBehavior, "Norvex.StateExitBehavior")
DESCRIBED_TYPE(ShowStateExitBehavior, "Norvex.ShowStateExitBehavior")
DESCRIBED_TYPE(HideStateExitBehavior, "Norvex.HideStateExitBehavior")

}
