/*
 * Applies a trigger to an animator and calls back when the state that belongs to it is left. The
 * controller collects the animator's behaviors once, when it is constructed, and finds one by the
 * hash of its trigger. The behavior then holds the callback until its state exits or another start
 * displaces it.
 */
#include "MatchGame/Presentation/FlowStateController.h"

#include "Foundation/Describe.h"

namespace MatchGame {

void FlowStateBehavior::Start(Animator &animator, const Action &onExit) {
    // A callback still waiting from an earlier start is invoked before Set replaces it, so its
    // caller isn't left waiting.
    exit.Invoke();
    exit.Set(onExit);
    trigger->ApplyTo(animator);
}

void FlowStateBehavior::OnStateExited(Animator &animator, const AnimatorStateInfo &state) {
    // Cleared before the callback runs, so that the callback can trigger this same state again.
    isActive = false;
    exit.Invoke();
}

void FlowStateBehavior::Describe(TypeDescription<FlowStateBehavior> type) {
    type.Base<AnimatorBehaviour>().Field<&FlowStateBehavior::trigger>("trigger");
}
DESCRIBED_TYPE(FlowStateBehavior, "MatchGame.FlowStateBehavior")

FlowStateController::FlowStateController(Animator &animator) : animator(animator) {
    for (FlowStateBehavior *behavior : animator.GetBehaviours<FlowStateBehavior>())
        behaviors.push_back(behavior);
}

bool FlowStateController::IsStateActive(const Norvex::AnimatorViewParameter &trigger) const {
    const FlowStateBehavior *behavior = Find(trigger);
    return behavior && behavior->IsActive();
}

bool FlowStateController::TriggerAnimation(const Norvex::AnimatorViewParameter &trigger, const Action &onExit,
                                           float speed) const {
    // The speed changes even if false is returned; onExit is then neither kept nor called.
    animator.SetSpeed(speed);
    FlowStateBehavior *behavior = Find(trigger);
    if (!behavior || behavior->IsActive())
        return false;
    behavior->Start(animator, onExit);
    return true;
}

FlowStateBehavior *FlowStateController::Find(const Norvex::AnimatorViewParameter &trigger) const {
    for (auto behavior = behaviors.rbegin(); behavior != behaviors.rend(); ++behavior) {
        if ((*behavior)->trigger && (*behavior)->trigger->AnimatorHash() == trigger.AnimatorHash())
            return *behavior;
    }
    return nullptr;
}

}
