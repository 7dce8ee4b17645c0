/*
 * Tells code when the animator leaves a state. The plain observer raises its signal and stays
 * subscribed to, while Task also collects callbacks from Enter, starts its state if it isn't
 * active, and calls them all at the end.
 */
#include "MatchGame/Presentation/Motion/StateObservers.h"

#include "Foundation/Describe.h"

namespace MatchGame {

void StateObserver::InvokeEvent(bool clearAfterInvoke) {
    onExit.Raise();
    if (clearAfterInvoke)
        onExit.Clear();
}

void StateObserver::OnStateExited(Animator &animator, const AnimatorStateInfo &state) {
    InvokeEvent(false);
    isActive = false;
}

void Task::Bind(Action newStart, std::function<bool()> newValidate) {
    start = std::move(newStart);
    validate = std::move(newValidate);
}

bool Task::Enter(const Action &whenExited) {
    if (validate && !validate())
        return false;
    // Added before the start, so that the callback is already waiting if the state ends at once.
    waiting.push_back(whenExited);
    if (!isActive)
        start();
    return true;
}

void Task::OnStateExited(Animator &animator, const AnimatorStateInfo &state) {
    // Unlike in the base class, the flag is cleared before anyone is told, so that a callback can
    // start the state again through Enter.
    isActive = false;
    // The list is emptied first, so that a callback that calls Enter again waits for the next end of the state.
    const std::vector<Action> told = std::exchange(waiting, {});
    // Listeners of the signal are removed after this call and must subscribe again for the next
    // run.
    InvokeEvent(true);
    for (const Action &each : told)
        each();
}

void StateObserver::Describe(TypeDescription<StateObserver> type) { type.Base<AnimatorBehaviour>(); }
void HideStateObserver::Describe(TypeDescription<HideStateObserver> type) { type.Base<StateObserver>(); }
void StateBehavior::Describe(TypeDescription<StateBehavior> type) { type.Base<StateObserver>(); }
void ShowStateBehavior::Describe(TypeDescription<ShowStateBehavior> type) {
    type.Base<Norvex::ShowStateExitBehavior>();
}
void Task::Describe(TypeDescription<Task> type) { type.Base<StateObserver>(); }
DESCRIBED_TYPE(StateObserver, "MatchGame.StateObserver")
DESCRIBED_TYPE(HideStateObserver, "MatchGame.HideStateObserver")
DESCRIBED_TYPE(StateBehavior, "MatchGame.StateBehavior")
DESCRIBED_TYPE(ShowStateBehavior, "MatchGame.ShowStateBehavior")
DESCRIBED_TYPE(Task, "MatchGame.Task")

}
