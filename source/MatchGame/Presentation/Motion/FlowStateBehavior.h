#pragma once

#include "Engine/UI/Binding/OneShotAction.h"
#include "Engine/UI/Views/AnimatorViewParameter.h"

namespace MatchGame {

// On a state of an animator that a trigger leads to: lets code start the state by that trigger, and hear when it is
// over. Such a state is reached from any other, so that the trigger never waits:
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

    // That of the state to which the trigger leads; none where the animator has no such state.
    static FlowStateBehavior *Find(const Animator &animator, const Norvex::AnimatorViewParameter &trigger);

    bool IsActive() const { return isActive; }
    // Calls back once: when the state is left, and no later than when the animator is switched off or another callback
    // takes this one's place.
    void Start(Animator &animator, const Action &onExit);

    static void Describe(TypeDescription<FlowStateBehavior> type);

private:
    void OnStateEntered(Animator &animator, const AnimatorStateInfo &state) override { isActive = true; }
    void OnStateExited(Animator &animator, const AnimatorStateInfo &state) override;
    void OnDisabled(Animator &animator) override { exit.Invoke(); }

    bool isActive = false;
    Norvex::OneShotAction<> exit;
};

}
