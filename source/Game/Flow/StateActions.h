#pragma once

#include "Engine/Utilities/StateActions.h"
#include "Foundation/Describe.h"

#include <string_view>

// What designers have the states of the game's flow do. Actions happen when their state is entered, left, or both. The
// general ones are in this file's source, those of the single steps in States/ and with their features.
namespace Tarrowby {

// An action without settings is one function. The second argument names the flow's animator, if that is needed:
//
//     STATE_ACTION(PauseAction, animator) { animator.SetBool(GameControllerState::PAUSED, true); }
#define STATE_ACTION(Name, animatorName)                                                                               \
    struct Name final : Norvex::AbstractStateAction {                                                                  \
        void PerformAction(Animator &) override;                                                                       \
        static void Describe(TypeDescription<Name> type) { type.Base<AbstractStateAction>(); }                         \
    };                                                                                                                 \
    DESCRIBED_TYPE(Name, "Tarrowby." #Name)                                                                            \
    void Name::PerformAction(Animator &animatorName)

// The base of other behaviours without settings.
template <typename Self>
struct PlainStateBehaviour : AnimatorBehaviour {
    static void Describe(TypeDescription<Self> type) { type.template Base<AnimatorBehaviour>(); }
};

// Sets the trigger when it is called, if the flow still exists.
Action AnswerWith(Animator &animator, std::string_view trigger);

// "Wait for Input" is "WaitforInput" to analytics.
std::string WithoutSpaces(std::string stateName);

}
