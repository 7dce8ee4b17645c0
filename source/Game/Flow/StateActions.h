#pragma once

#include "Engine/Utilities/StateActions.h"
#include "Foundation/Describe.h"

#include <string_view>

// Actions that designers attach to the states of the game's flow. Each runs when its state is entered, left, or both.
// The general ones are in StateActions.cpp, those for single steps of the flow in States/ and with their features.
namespace Tarrowby {

// Defines an action without settings. The second argument names the flow's animator, if that is needed:
//
//     STATE_ACTION(PauseAction, animator) { animator.SetBool(GameControllerState::PAUSED, true); }
#define STATE_ACTION(Name, animatorName)                                                                               \
    struct Name final : Norvex::AbstractStateAction {                                                                  \
        void PerformAction(Animator &) override;                                                                       \
        static void Describe(TypeDescription<Name> type) { type.Base<AbstractStateAction>(); }                         \
    };                                                                                                                 \
    DESCRIBED_TYPE(Name, "Tarrowby." #Name)                                                                            \
    void Name::PerformAction(Animator &animatorName)

// The base class of behaviours that have no settings, but need more than the single function of a STATE_ACTION.
template <typename Self>
struct PlainStateBehaviour : AnimatorBehaviour {
    static void Describe(TypeDescription<Self> type) { type.template Base<AnimatorBehaviour>(); }
};

// Returns a callback that sets the animator's trigger, or does nothing if the animator is gone by then.
Action AnswerWith(Animator &animator, std::string_view trigger);

// The name by which analytics know the state: "WaitforInput" for "Wait for Input".
std::string WithoutSpaces(std::string stateName);

}
