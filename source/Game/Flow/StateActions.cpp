#include "Game/Flow/StateActions.h"

#include "Game/Events/GameControllerEvents.h"
#include "Game/Flow/GameController.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/EventService.h"
#include "Engine/UI/Screens/IUserInterfaceService.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/Animator.h"

namespace Tarrowby {

using Norvex::Services;

void SetTriggers::PerformAction(Animator &animator) {
    for (const std::string &trigger : triggers)
        animator.SetTrigger(trigger);
    for (const std::string &name : bools)
        animator.SetBool(name, true);
}

void ResetTriggers::PerformAction(Animator &animator) {
    for (const std::string &trigger : triggers)
        animator.ResetTrigger(trigger);
    for (const std::string &name : bools)
        animator.SetBool(name, false);
}

void PlayEffectAction::PerformAction(Animator &animator) {
    if (delay > 0)
        Services::Async()->AfterDelay(delay, Action(&animator, [this, &animator] { Play(animator); }));
    else
        Play(animator);
}

void PlayEffectAction::Play(Animator &animator) const {
    const Action answer(&animator, [&animator] { animator.SetTrigger(GameControllerState::COMPLETED); });
    Norvex::ServiceRef<Norvex::IUserInterfaceService>()->PlayCanvasEffect(effectType,
                                                                          waitForCompletion ? answer : Action());
    if (!waitForCompletion)
        answer();
}

void CurrentStateBehaviour::OnStateEntered(Animator &, const AnimatorStateInfo &state) {
    EnterGameControllerState event;
    event.StateName = state.name;
    Services::Event()->Dispatch(event);
}

// Descriptions

void SetTriggers::Describe(TypeDescription<SetTriggers> type) {
    type.Base<AbstractStateAction>().Field<&SetTriggers::triggers>("triggers").Field<&SetTriggers::bools>("bools");
}
void ResetTriggers::Describe(TypeDescription<ResetTriggers> type) {
    type.Base<AbstractStateAction>().Field<&ResetTriggers::triggers>("triggers").Field<&ResetTriggers::bools>("bools");
}
void PlayEffectAction::Describe(TypeDescription<PlayEffectAction> type) {
    type.Base<AbstractStateAction>()
        .Field<&PlayEffectAction::effectType>("effectType")
        .Field<&PlayEffectAction::delay>("delay")
        .Field<&PlayEffectAction::waitForCompletion>("waitForCompletion");
}
void CurrentStateBehaviour::Describe(TypeDescription<CurrentStateBehaviour> type) { type.Base<AnimatorBehaviour>(); }
DESCRIBED_TYPE(SetTriggers, "Tarrowby.SetTriggers")
DESCRIBED_TYPE(ResetTriggers, "Tarrowby.ResetTriggers")
DESCRIBED_TYPE(PlayEffectAction, "Tarrowby.PlayEffectAction")
DESCRIBED_TYPE(CurrentStateBehaviour, "Tarrowby.CurrentStateBehaviour")

}
