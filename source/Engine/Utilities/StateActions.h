#pragma once

#include "Hostside/Animation/AnimatorBehaviour.h"
#include "Hostside/Scene/Component.h"

#include <string>

namespace Norvex {

// An action that runs when a state of the game's flow is entered, left, or both.
class AbstractStateAction : public AnimatorBehaviour {
public:
    enum class Trigger : int32_t { Enter = 1, Exit = 2, Both = 3 };

    static void Describe(TypeDescription<AbstractStateAction> type);

protected:
    // Errors are reported, and the flow continues.
    virtual void PerformAction(Animator &animator) = 0;
    bool IsTriggeredOn(Trigger moment) const { return (int32_t(triggerOn) & int32_t(moment)) != 0; }
    void OnStateExited(Animator &animator, const AnimatorStateInfo &state) override {
        PerformOn(Trigger::Exit, animator);
    }

private:
    void OnStateEntered(Animator &animator, const AnimatorStateInfo &state) final {
        PerformOn(Trigger::Enter, animator);
    }
    void PerformOn(Trigger moment, Animator &animator);

    Trigger triggerOn = Trigger::Enter;
};

// A component with methods that the states of the animator on the same object can call.
class SceneStateController : public Component {
public:
    static void Describe(TypeDescription<SceneStateController> type);
};

// Calls a method of the SceneStateController by name. The arguments are converted to the method's parameter types;
// enumeration members are given by name.
class SceneControllerDispatcher final : public AbstractStateAction {
public:
    static void Describe(TypeDescription<SceneControllerDispatcher> type);

protected:
    void PerformAction(Animator &animator) override;

private:
    std::string methodName;
    List argumentValues;
};

// Sends an event of the given class.
class StateEventDispatcher final : public AbstractStateAction {
public:
    static void Describe(TypeDescription<StateEventDispatcher> type);

protected:
    void PerformAction(Animator &animator) override;

private:
    const Type *eventName = nullptr;
};

// Triggers that code sets on the flow's animator.
struct GameControllerTriggers {
    static constexpr std::string_view CRM_POPUP_CLOSED = "CRMPopupClosed";
};

}
