/*
 * Starts animator states by trigger and calls back when they end. The controller finds the
 * behaviour for a trigger, which keeps the callback and applies the trigger to the animator. A
 * state counts as active from the moment the animator enters it, not from the call to Start.
 */
#include "MatchGame/Presentation/Motion/FlowStateBehavior.h"

#include "Foundation/Describe.h"

namespace MatchGame {

void FlowStateBehavior::Start(Animator &animator, const Action &onExit) {
    // A callback still pending from an earlier start is called before the new one replaces it.
    exit.Invoke();
    exit.Set(onExit);
    trigger->ApplyTo(animator);
}

void FlowStateBehavior::OnStateExited(Animator &animator, const AnimatorStateInfo &state) {
    // Cleared first, so that the callback can trigger the same state again without being refused
    // as active.
    isActive = false;
    exit.Invoke();
}

void FlowStateBehavior::Describe(TypeDescription<FlowStateBehavior> type) {
    type.Base<AnimatorBehaviour>().Fields<&FlowStateBehavior::trigger>();
}
DESCRIBED_TYPE(FlowStateBehavior, "MatchGame.FlowStateBehavior")

bool FlowStateController::IsStateActive(const Norvex::AnimatorViewParameter &trigger) const {
    const FlowStateBehavior *behavior = Find(trigger);
    return behavior && behavior->IsActive();
}

bool FlowStateController::TriggerAnimation(const Norvex::AnimatorViewParameter &trigger, const Action &onExit,
                                           std::optional<float> speed) const {
    if (speed)
        animator.SetSpeed(*speed);
    FlowStateBehavior *behavior = Find(trigger);
    if (!behavior || behavior->IsActive())
        return false;
    behavior->Start(animator, onExit);
    return true;
}

FlowStateBehavior *FlowStateController::Find(const Norvex::AnimatorViewParameter &trigger) const {
    FlowStateBehavior *found = nullptr;
    // If several states have this trigger, the last one is returned.
    for (FlowStateBehavior *behavior : animator.GetBehaviours<FlowStateBehavior>()) {
        // Compares hashes, so two different assets for the same animator parameter match.
        if (behavior->trigger && behavior->trigger->AnimatorHash() == trigger.AnimatorHash())
            found = behavior;
    }
    return found;
}

}
