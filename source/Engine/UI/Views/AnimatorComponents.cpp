#include "Engine/UI/Views/AnimatorComponents.h"

#include "Engine/UI/Views/Views.h"
#include "Foundation/Describe.h"
#include "Hostside/Frames/Console.h"

namespace Norvex {

namespace {

void Broadcast(const Animator &animator, const Ref<EventDefinition> &event) {
    IEventBroker *broker = animator.GetComponent<IEventBroker>();
    if (!event)
        Console::Warning("A state of " + animator.Name() + " has no event to raise");
    else if (broker)
        broker->HandleEvent(*event);
}

}

// AsyncMultiView

void AsyncMultiView::DoShow() {
    Host()->SetActive(true);
    // One more than there are, so that those that end at once don't end the whole.
    activeViews = 1;
    if (auto *animatorView = GetComponentInChildren<AnimatorView>()) {
        ++activeViews;
        animatorView->OnHidden().Set(Delegate(this, &AsyncMultiView::OnAnimatorViewComplete));
    }
    loopingViews.clear();
    for (ParticleSystemView *view : GetComponentsInChildren<ParticleSystemView>()) {
        ParticleSystem *particles = view->Particles();
        if (!particles)
            continue;
        ++activeViews;
        view->OnHidden().Set(Delegate(this, &AsyncMultiView::OnViewComplete));
        if (particles->Main().loops)
            loopingViews.push_back(particles);
    }
    OnViewComplete();
}

void AsyncMultiView::OnAnimatorViewComplete() {
    for (const Ref<ParticleSystem> &particles : std::exchange(loopingViews, {})) {
        if (particles)
            particles->Stop();
    }
    OnViewComplete();
}

void AsyncMultiView::OnViewComplete() {
    if (--activeViews > 0)
        return;
    OnShown().Invoke();
    OnHidden().Invoke();
    Dispose();
}

void AsyncMultiView::Describe(TypeDescription<AsyncMultiView> type) { type.Base<View>(); }
DESCRIBED_TYPE(AsyncMultiView, "Norvex.AsyncMultiView")

// Behaviours

void TriggeredStateExitBehavior::Describe(TypeDescription<TriggeredStateExitBehavior> type) {
    type.Base<AnimatorBehaviour>().Field<&TriggeredStateExitBehavior::trigger>("trigger");
}
DESCRIBED_TYPE(TriggeredStateExitBehavior, "Norvex.TriggeredStateExitBehavior")

void RandomizerBehaviour::OnStateEntered(Animator &animator, const AnimatorStateInfo &) {
    if (!randomizer)
        randomizer.emplace(animator.GetInteger(NameHash(randomSeedParameter)));
    animator.SetInteger(NameHash(stateValueParameter), static_cast<int>(randomizer->RouletteSelect(stateWeights)));
}

void RandomizerBehaviour::Describe(TypeDescription<RandomizerBehaviour> type) {
    type.Base<AnimatorBehaviour>()
        .Field<&RandomizerBehaviour::stateValueParameter>("stateValueParameter")
        .Field<&RandomizerBehaviour::stateWeights>("stateWeights")
        .Field<&RandomizerBehaviour::randomSeedParameter>("randomSeedParameter");
}
DESCRIBED_TYPE(RandomizerBehaviour, "Norvex.RandomizerBehaviour")

void BroadcastEventOnEnterBehaviour::OnStateEntered(Animator &animator, const AnimatorStateInfo &) {
    Broadcast(animator, eventName);
}
void BroadcastEventOnEnterBehaviour::Describe(TypeDescription<BroadcastEventOnEnterBehaviour> type) {
    type.Base<AnimatorBehaviour>().Field<&BroadcastEventOnEnterBehaviour::eventName>("eventName");
}
DESCRIBED_TYPE(BroadcastEventOnEnterBehaviour, "Norvex.BroadcastEventOnEnterBehaviour")

void BroadcastEventOnExitBehaviour::OnStateExited(Animator &animator, const AnimatorStateInfo &) {
    Broadcast(animator, eventName);
}
void BroadcastEventOnExitBehaviour::Describe(TypeDescription<BroadcastEventOnExitBehaviour> type) {
    type.Base<AnimatorBehaviour>().Field<&BroadcastEventOnExitBehaviour::eventName>("eventName");
}
DESCRIBED_TYPE(BroadcastEventOnExitBehaviour, "Norvex.BroadcastEventOnExitBehaviour")

// SetAnimatorParameter

void SetAnimatorParameter::SetInteger(int32_t value) {
    if (animator)
        animator->SetInteger(NameHash(parameter), value);
}
void SetAnimatorParameter::SetBool(bool value) {
    if (animator)
        animator->SetBool(NameHash(parameter), value);
}
void SetAnimatorParameter::SetFloat(float value) {
    if (animator)
        animator->SetFloat(NameHash(parameter), value);
}
void SetAnimatorParameter::SetTrigger() {
    if (animator)
        animator->SetTrigger(NameHash(parameter));
}

void SetAnimatorParameter::Describe(TypeDescription<SetAnimatorParameter> type) {
    type.Base<Component>()
        .Field<&SetAnimatorParameter::animator>("animator")
        .Field<&SetAnimatorParameter::parameter>("parameter")
        .Method<&SetAnimatorParameter::SetInteger>("SetInteger")
        .Method<&SetAnimatorParameter::SetBool>("SetBool")
        .Method<&SetAnimatorParameter::SetFloat>("SetFloat")
        .Method<&SetAnimatorParameter::SetTrigger>("SetTrigger");
}
DESCRIBED_TYPE(SetAnimatorParameter, "Norvex.SetAnimatorParameter")

// ProgressToAnimatorParameter

void ProgressToAnimatorParameter::SetProgress(float value) {
    lastProgress = value;
    if (!animator)
        return Console::Warning("ProgressToAnimatorParameter on " + Name() + " has null animatorReference");
    for (const ProgressToParameter &step : progressToParameters) {
        if (value > step.progress)
            continue;
        if (step.parameter)
            step.parameter->ApplyTo(*animator);
        return;
    }
}

void ProgressToAnimatorParameter::ProgressToParameter::Describe(TypeDescription<ProgressToParameter> type) {
    type.Field<&ProgressToParameter::progress>("progress").Field<&ProgressToParameter::parameter>("parameter");
}
void ProgressToAnimatorParameter::Describe(TypeDescription<ProgressToAnimatorParameter> type) {
    type.Base<Component>()
        .Field<&ProgressToAnimatorParameter::animator>("animator")
        .Field<&ProgressToAnimatorParameter::progressToParameters>("progressToParameters")
        .Method<&ProgressToAnimatorParameter::SetProgress>("SetProgress")
        .Method<&ProgressToAnimatorParameter::ResetLastProgress>("ResetLastProgress");
}
DESCRIBED_TYPE(ProgressToAnimatorParameter, "Norvex.ProgressToAnimatorParameter")

}
