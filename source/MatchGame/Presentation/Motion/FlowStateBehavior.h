#pragma once

#include "Engine/UI/Binding/OneShotAction.h"
#include "Engine/UI/Views/AnimatorViewParameter.h"

#include <optional>

namespace MatchGame {

// Lets code start its animator state by a trigger, and calls back when the state is left. The state must be reachable
// from any other, so that the trigger never waits:
//
//     "states": [
//         { "name": "Idle" },
//         { "name": "Break", "clip": "board/blocks/Break", "to": { "Idle": "end" },
//           "behaviours": [{ "type": "MatchGame.FlowStateBehavior", "trigger": "board/blocks/triggers/Break" }] }
//     ],
//     "any": { "Break": "Break" }
class FlowStateBehavior final : public AnimatorBehaviour {
public:
    Ref<Norvex::AnimatorViewParameter> trigger;

    bool IsActive() const { return isActive; }
    // Starts the state. The callback is called once: when the state is left, when the animator is disabled, or when
    // Start is called again.
    void Start(Animator &animator, const Action &onExit);

    static void Describe(TypeDescription<FlowStateBehavior> type);

private:
    void OnStateEntered(Animator &animator, const AnimatorStateInfo &state) override { isActive = true; }
    void OnStateExited(Animator &animator, const AnimatorStateInfo &state) override;
    void OnDisabled(Animator &animator) override { exit.Invoke(); }

    bool isActive = false;
    Norvex::OneShotAction<> exit;
};

// Starts the states of one animator by their triggers. Create one when it is needed, and don't keep it.
class FlowStateController {
public:
    explicit FlowStateController(Animator &animator) : animator(animator) {}

    bool IsStateActive(const Norvex::AnimatorViewParameter &trigger) const;
    // Returns false, and never calls back, if the animator has no state for the trigger or is in it already. Even then
    // the speed is set for the whole animator.
    bool TriggerAnimation(const Norvex::AnimatorViewParameter &trigger, const Action &onExit,
                          std::optional<float> speed = {}) const;

private:
    FlowStateBehavior *Find(const Norvex::AnimatorViewParameter &trigger) const;

    Animator &animator;
};

}
