#pragma once

#include "Engine/UI/Binding/OneShotAction.h"
#include "Engine/UI/Views/AnimatorViewParameter.h"

#include <optional>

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

// Starts the states of one animator by their triggers. It is made for a look at the animator, not kept.
class FlowStateController {
public:
    explicit FlowStateController(Animator &animator) : animator(animator) {}

    bool IsStateActive(const Norvex::AnimatorViewParameter &trigger) const;
    // False, without a callback, when the animator has no state for the trigger or is in it already. A speed holds for
    // the whole animator, also then.
    bool TriggerAnimation(const Norvex::AnimatorViewParameter &trigger, const Action &onExit,
                          std::optional<float> speed = {}) const;

private:
    FlowStateBehavior *Find(const Norvex::AnimatorViewParameter &trigger) const;

    Animator &animator;
};

}
