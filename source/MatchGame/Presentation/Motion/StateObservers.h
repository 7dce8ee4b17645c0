#pragma once

#include "Engine/UI/Views/AnimatorView.h"

#include <functional>

// Behaviours for animator states, which call code when the state is left.
namespace MatchGame {

// Knows whether the animator is in the state, and raises a signal when it leaves.
class StateObserver : public AnimatorBehaviour {
public:
    Signal<StateObserver> onExit;

    bool IsActive() const { return isActive; }
    void InvokeEvent(bool clearAfterInvoke);

    static void Describe(TypeDescription<StateObserver> type);

protected:
    void OnStateEntered(Animator &animator, const AnimatorStateInfo &state) override { isActive = true; }
    // IsActive() is still true while listeners are called.
    void OnStateExited(Animator &animator, const AnimatorStateInfo &state) override;

    bool isActive = false;
};

// These subclasses add nothing. Code uses their types to tell the states of one animator apart.
class HideStateObserver final : public StateObserver {
public:
    static void Describe(TypeDescription<HideStateObserver> type);
};
class StateBehavior : public StateObserver {
public:
    static void Describe(TypeDescription<StateBehavior> type);
};
class ShowStateBehavior final : public Norvex::ShowStateExitBehavior {
public:
    static void Describe(TypeDescription<ShowStateBehavior> type);
};

// A state that code starts and waits for. If it is started again while it runs, all callbacks wait for the same end,
// and are called once.
class Task final : public StateObserver {
public:
    // `newStart` must make the animator enter the state. `newValidate` returns whether the state may be entered.
    void Bind(Action newStart, std::function<bool()> newValidate = {});
    // Returns false if the state may not be entered.
    bool Enter(const Action &whenExited = {});

    static void Describe(TypeDescription<Task> type);

private:
    void OnStateExited(Animator &animator, const AnimatorStateInfo &state) override;

    Action start;
    std::function<bool()> validate;
    std::vector<Action> waiting;
};

}
