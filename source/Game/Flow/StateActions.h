#pragma once

#include "Engine/Utilities/StateActions.h"
#include "Foundation/Describe.h"

#include <string_view>

// What designers can have the states of the game's flow do. Actions run when their state is entered, left, or both. The
// general ones are in StateActions.cpp, those of single steps in States/ and with their features.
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

// The base class of behaviours without settings that are more than a single action.
template <typename Self>
struct PlainStateBehaviour : AnimatorBehaviour {
    static void Describe(TypeDescription<Self> type) { type.template Base<AnimatorBehaviour>(); }
};

// Returns a callback that sets the trigger if the flow still exists.
Action AnswerWith(Animator &animator, std::string_view trigger);

// The name by which analytics know the state: "WaitforInput" for "Wait for Input".
std::string WithoutSpaces(std::string stateName);

}
