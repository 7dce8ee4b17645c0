/*
 * Runs actions when an animator state is entered or left. The base class receives both callbacks
 * and passes them through one check of the configured trigger, so a derived action implements only
 * PerformAction. One action calls a named method on a component found through the animator, the
 * other dispatches an event. The descriptions at the end list the fields that configure each
 * action.
 */
#include "Engine/Utilities/StateActions.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/Animator.h"

namespace Norvex {

void AbstractStateAction::PerformOn(Trigger moment, Animator &animator) {
    // The triggers are bit flags: Both is 3, so it matches Enter (1) as well as Exit (2).
    if (IsTriggeredOn(moment))
        PerformAction(animator);
}

void SceneControllerDispatcher::PerformAction(Animator &animator) {
    SceneStateController &controller = Require(animator.GetComponent<SceneStateController>(), "SceneStateController");
    // The method is looked up by its name at run time, so renaming a controller method also means
    // changing the configured names.
    Instance::Of(controller).Call(methodName, argumentValues.Items());
}

void StateEventDispatcher::PerformAction(Animator &) {
    // Without a configured event the action does nothing.
    if (eventName)
        Services::Event()->Dispatch(*eventName);
}

DESCRIBED_ENUM(AbstractStateAction::Trigger, "Norvex.AbstractStateAction.Trigger",
               {"Enter", AbstractStateAction::Trigger::Enter}, {"Exit", AbstractStateAction::Trigger::Exit},
               {"Both", AbstractStateAction::Trigger::Both})

void AbstractStateAction::Describe(TypeDescription<AbstractStateAction> type) {
    type.Base<AnimatorBehaviour>().Fields<&AbstractStateAction::triggerOn>();
}
DESCRIBED_TYPE(AbstractStateAction, "Norvex.AbstractStateAction")

void SceneStateController::Describe(TypeDescription<SceneStateController> type) { type.Base<Component>(); }
DESCRIBED_TYPE(SceneStateController, "Norvex.SceneStateController")

void SceneControllerDispatcher::Describe(TypeDescription<SceneControllerDispatcher> type) {
    type.Base<AbstractStateAction>()
        .Fields<&SceneControllerDispatcher::methodName, &SceneControllerDispatcher::argumentValues>();
}
DESCRIBED_TYPE(SceneControllerDispatcher, "Norvex.SceneControllerDispatcher")

void StateEventDispatcher::Describe(TypeDescription<StateEventDispatcher> type) {
    type.Base<AbstractStateAction>().Fields<&StateEventDispatcher::eventName>();
}
DESCRIBED_TYPE(StateEventDispatcher, "Norvex.StateEventDispatcher")

}
