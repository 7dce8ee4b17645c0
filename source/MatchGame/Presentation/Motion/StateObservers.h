#pragma once

#include "Engine/UI/Views/AnimatorView.h"

#include <functional>

// What designers put on states of an animator so that code hears when they are over.
namespace MatchGame {

// Knows whether the animator is in its state, and tells each time that it leaves.
class StateObserver : public AnimatorBehaviour {
public:
    Signal<StateObserver> onExit;

    bool IsActive() const { return isActive; }
    void InvokeEvent(bool clearAfterInvoke);

    static void Describe(TypeDescription<StateObserver> type);

protected:
    void OnStateEntered(Animator &animator, const AnimatorStateInfo &state) override { isActive = true; }
    // Listeners still find it active.
    void OnStateExited(Animator &animator, const AnimatorStateInfo &state) override;

    bool isActive = false;
};

// The same under further names, by which code tells the states of one animator apart.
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

// A state that code asks for and waits for. Who asks while it runs waits for the same end; each is told once.
class Task final : public StateObserver {
public:
    // What makes the animator enter the state, and what says whether it may.
    void Bind(Action newStart, std::function<bool()> newValidate = {});
    // False when it may not.
    bool Enter(const Action &whenExited = {});

    static void Describe(TypeDescription<Task> type);

private:
    void OnStateExited(Animator &animator, const AnimatorStateInfo &state) override;

    Action start;
    std::function<bool()> validate;
    std::vector<Action> waiting;
};

}
