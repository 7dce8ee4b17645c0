#include "MatchGame/Presentation/Motion/FlowStateBehavior.h"

#include "Foundation/Describe.h"

namespace MatchGame {

FlowStateBehavior *FlowStateBehavior::Find(const Animator &animator, const Norvex::AnimatorViewParameter &trigger) {
    FlowStateBehavior *found = nullptr;
    // The last one counts.
    for (FlowStateBehavior *behavior : animator.GetBehaviours<FlowStateBehavior>()) {
        if (behavior->trigger && behavior->trigger->AnimatorHash() == trigger.AnimatorHash())
            found = behavior;
    }
    return found;
}

void FlowStateBehavior::Start(Animator &animator, const Action &onExit) {
    exit.Invoke();
    exit.Set(onExit);
    trigger->ApplyTo(animator);
}

void FlowStateBehavior::OnStateExited(Animator &animator, const AnimatorStateInfo &state) {
    isActive = false;
    exit.Invoke();
}

void FlowStateBehavior::Describe(TypeDescription<FlowStateBehavior> type) {
    type.Base<AnimatorBehaviour>().Field<&FlowStateBehavior::trigger>("trigger");
}
DESCRIBED_TYPE(FlowStateBehavior, "MatchGame.FlowStateBehavior")

}
