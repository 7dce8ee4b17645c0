/*
 * Connects animators with the views and objects around them. AsyncMultiView counts the parts that
 * are still running and disposes of itself when the count reaches 0. The state behaviours act when
 * the animator enters or leaves their state, while SetAnimatorParameter and
 * ProgressToAnimatorParameter set parameters through an AnimatorReference. WayOn works the other
 * way round: it asks where its triggers would lead and adapts its object to the answer.
 */
#include "Engine/UI/Views/AnimatorComponents.h"

#include "Engine/UI/Views/Views.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/LeadsOn.h"
#include "Hostside/Canvas/CanvasGroup.h"
#include "Hostside/Canvas/Layout.h"
#include "Hostside/Frames/Console.h"

namespace Norvex {

void AsyncMultiView::DoShow() {
    Host()->SetActive(true);
    // Starts at 1, so that the view can't complete before all its parts are counted.
    activeViews = 1;
    // Waits for the first animator view found and for the particle views below. With one animator
    // view and two particle views, activeViews reaches 1 + 1 + 2 = 4; the call at the end of this
    // method takes it to 3, and the last of the three parts to report takes it to 0.
    if (auto *animatorView = GetComponentInChildren<AnimatorView>()) {
        ++activeViews;
        animatorView->OnHidden().Set(Delegate(this, &AsyncMultiView::OnAnimatorViewComplete));
    }
    // Forgets systems left over from an earlier show.
    loopingViews.clear();
    for (ParticleSystemView *view : GetComponentsInChildren<ParticleSystemView>()) {
        ParticleSystem *particles = view->Particles();
        // A view without a particle system isn't counted, so nothing waits for it.
        if (!particles)
            continue;
        ++activeViews;
        view->OnHidden().Set(Delegate(this, &AsyncMultiView::OnViewComplete));
        // Looping particles don't end by themselves, so OnAnimatorViewComplete has to know them to
        // stop them.
        if (particles->Main().loops)
            loopingViews.push_back(particles);
    }
    // Gives back the initial 1. If there are no parts to wait for, the view completes right here,
    // within DoShow.
    OnViewComplete();
}

void AsyncMultiView::OnAnimatorViewComplete() {
    // The list is moved out first, so that nothing that Stop sets off can change it during the
    // loop. The animator view's own count is given back only after the loop, so the view can't
    // complete halfway through it.
    for (const Ref<ParticleSystem> &particles : std::exchange(loopingViews, {})) {
        if (particles)
            particles->Stop();
    }
    OnViewComplete();
}

void AsyncMultiView::OnViewComplete() {
    // Only the call that takes the count to 0 goes on to the lines below.
    if (--activeViews > 0)
        return;
    onComplete.Invoke();
    Dispose();
}

void AsyncMultiView::Describe(TypeDescription<AsyncMultiView> type) { type.Base<View>(); }
DESCRIBED_TYPE(AsyncMultiView, "Norvex.AsyncMultiView")

void TriggeredStateExitBehavior::Describe(TypeDescription<TriggeredStateExitBehavior> type) {
    type.Base<AnimatorBehaviour>().Fields<&TriggeredStateExitBehavior::trigger>();
}
DESCRIBED_TYPE(TriggeredStateExitBehavior, "Norvex.TriggeredStateExitBehavior")

void RandomizerBehaviour::OnStateEntered(Animator &animator, const AnimatorStateInfo &) {
    // The seed is read only once, when the state is first entered. Later entries continue the same
    // sequence, even if the seed parameter has changed by then.
    if (!randomizer)
        randomizer.emplace(animator.GetInteger(NameHash(randomSeedParameter)));
    animator.SetInteger(NameHash(stateValueParameter), static_cast<int>(randomizer->RouletteSelect(stateWeights)));
}

void RandomizerBehaviour::Describe(TypeDescription<RandomizerBehaviour> type) {
    type.Base<AnimatorBehaviour>()
        .Fields<&RandomizerBehaviour::stateValueParameter, &RandomizerBehaviour::stateWeights,
                &RandomizerBehaviour::randomSeedParameter>();
}
DESCRIBED_TYPE(RandomizerBehaviour, "Norvex.RandomizerBehaviour")

void BroadcastEventBehaviour::SendEvent(const Animator &animator) const {
    // A missing event is reported with the animator's name, but an object without an event broker
    // is passed over silently.
    if (!eventName)
        Console::Warning(animator.Name() + ": Empty eventName on state RespondToViewBehaviour");
    else if (IEventBroker *broker = animator.GetComponent<IEventBroker>())
        broker->HandleEvent(*eventName);
}

void BroadcastEventBehaviour::Describe(TypeDescription<BroadcastEventBehaviour> type) {
    type.Base<AnimatorBehaviour>().Abstract().Fields<&BroadcastEventBehaviour::eventName>();
}
void BroadcastEventOnEnterBehaviour::Describe(TypeDescription<BroadcastEventOnEnterBehaviour> type) {
    type.Base<BroadcastEventBehaviour>();
}
void BroadcastEventOnExitBehaviour::Describe(TypeDescription<BroadcastEventOnExitBehaviour> type) {
    type.Base<BroadcastEventBehaviour>();
}
DESCRIBED_TYPE(BroadcastEventBehaviour, "Norvex.BroadcastEventBehaviour")
DESCRIBED_TYPE(BroadcastEventOnEnterBehaviour, "Norvex.BroadcastEventOnEnterBehaviour")
DESCRIBED_TYPE(BroadcastEventOnExitBehaviour, "Norvex.BroadcastEventOnExitBehaviour")

void SetAnimatorParameter::Describe(TypeDescription<SetAnimatorParameter> type) {
    type.Base<Component>()
        .Fields<&SetAnimatorParameter::animator, &SetAnimatorParameter::parameter>()
        .Methods<&SetAnimatorParameter::SetInteger, &SetAnimatorParameter::SetBool, &SetAnimatorParameter::SetFloat,
                 &SetAnimatorParameter::SetTrigger>();
}
DESCRIBED_TYPE(SetAnimatorParameter, "Norvex.SetAnimatorParameter")

std::optional<bool> WayOn::Leads(std::string_view trigger) const {
    // Without an animator the answer is unknown, which isn't the same as false: OnLateUpdate hides
    // the object if the answers are all false, but leaves it alone if one is unknown and none is
    // true.
    const Animator *present = animator.Animator();
    return present ? LeadsOn(*present, NameHash(trigger)) : std::nullopt;
}

void WayOn::SetTrigger(std::string trigger) {
    // An unknown answer counts as no, so the trigger isn't set.
    if (Leads(trigger).value_or(false))
        animator.SetTrigger(NameHash(trigger));
}

void WayOn::OnLateUpdate() {
    // One true answer is enough to show the object, even if others are unknown. Hiding it needs a
    // known answer for every trigger: false and false hide it, while false and unknown leave it as
    // it is. Without triggers, isKnown starts as false and the method returns before it touches
    // anything.
    bool isKnown = !triggers.empty(), leadsOn = false;
    for (const std::string &trigger : triggers) {
        const std::optional<bool> leads = Leads(trigger);
        isKnown &= leads.has_value();
        leadsOn |= leads.value_or(false);
    }
    if (!leadsOn && !isKnown)
        return;
    // Required only once there is something to decide, so a component without triggers needs no
    // canvas group.
    CanvasGroup &group = Require(GetComponent<CanvasGroup>(), "canvas group");
    // The group's raycast flag serves as the record of the current state. If it already matches,
    // alpha and layout aren't written again.
    if (group.BlocksRaycasts() == leadsOn)
        return;
    // The object is made invisible but not deactivated, and this component stays active with it,
    // so that a later update can show the object again.
    group.SetAlpha(leadsOn ? 1 : 0);
    group.SetInteractable(leadsOn);
    group.SetBlocksRaycasts(leadsOn);
    if (auto *place = GetComponent<LayoutElement>())
        place->SetIgnoresLayout(!leadsOn);
}

void WayOn::Describe(TypeDescription<WayOn> type) {
    type.Base<Component>().Fields<&WayOn::animator, &WayOn::triggers>().Methods<&WayOn::SetTrigger>();
}
DESCRIBED_TYPE(WayOn, "Norvex.WayOn")

void ProgressToAnimatorParameter::SetProgress(float value) {
    // Stored before the check, so that ResetLastProgress can apply the value even if it couldn't
    // be applied now.
    lastProgress = value;
    // Tests only whether a component is set. If that component has no animator yet, the setters do
    // nothing.
    if (!animatorReference)
        return Console::Warning("ProgressToAnimatorParameter on " + Name() + " has null animatorReference");
    // The first match ends the search, so limits have to be listed in ascending order. With limits
    // of 0.3, 0.7 and 1, a progress of 0.5 applies the second step only, and 1.2 applies none.
    for (const ProgressToParameter &step : progressToParameters) {
        if (value <= step.progress)
            return step.ApplyTo(animatorReference);
    }
}

void ProgressToAnimatorParameter::ProgressToParameter::ApplyTo(IAnimator &animator) const {
    const NameHash name(parameter);
    switch (type) {
    case AnimatorParameterType::Float:
        return animator.SetFloat(name, floatValue);
    case AnimatorParameterType::Int:
        return animator.SetInteger(name, intValue);
    case AnimatorParameterType::Bool:
        return animator.SetBool(name, boolValue);
    case AnimatorParameterType::Trigger:
        return animator.SetTrigger(name);
    }
    // Reached only if type holds none of the four values above.
    throw OutOfRangeError("The parameter " + parameter + " has no type that animators know");
}

void ProgressToAnimatorParameter::ProgressToParameter::Describe(TypeDescription<ProgressToParameter> type) {
    using Self = ProgressToParameter;
    type.Fields<&Self::progress, &Self::type, &Self::parameter, &Self::intValue, &Self::floatValue, &Self::boolValue>();
}
void ProgressToAnimatorParameter::Describe(TypeDescription<ProgressToAnimatorParameter> type) {
    type.Base<Component>()
        .Fields<&ProgressToAnimatorParameter::animatorReference, &ProgressToAnimatorParameter::progressToParameters>()
        .Methods<&ProgressToAnimatorParameter::SetProgress, &ProgressToAnimatorParameter::ResetLastProgress>();
}
DESCRIBED_TYPE(ProgressToAnimatorParameter, "Norvex.ProgressToAnimatorParameter")

}
