/*
 * Runs an action from activation to its end. Activate stores the power and callback, then Start
 * runs at once or after a delay, and Complete or Deactivate calls Stop. Only Complete invokes the
 * callback.
 */
#include "BoardPowers/Actions/PowerAction.h"

#include "BoardPowers/Communicators/IPowersBoardCommunicator.h"
#include "BoardPowers/ManagerModules.h"

#include "Foundation/Describe.h"

namespace BoardPowers {

void PowerActionDefinition::Describe(TypeDescription<PowerActionDefinition> type) {
    type.Base<DataId>().Fields<&PowerActionDefinition::startDelay>();
}

PowerAction::PowerAction(const PowerActionDefinition &definition)
    : name(definition.Name()), startDelay(std::max(0.f, definition.startDelay)) {}

void PowerAction::Activate(IActionablePower &newPower, const CompletionCallback &callback) {
    power = &newPower;
    onComplete.Set(callback);
    isActive = true;
    ++activation;
    if (!TryDelay())
        Start();
}

bool PowerAction::TryDelay() {
    const IPowersBoardCommunicator *board = BoardCommunicator();
    const bool isBlind = board && board->PowerCommunicationMode() == PowerCommunicationMode::BLIND;
    UpdateModule *updates = startDelay > 0 && !isBlind ? TryGetManagerModule<UpdateModule>() : nullptr;
    if (updates)
        updates->StartRoutine(StartDelayWait(this, activation, startDelay));
    return updates;
}

Routine PowerAction::StartDelayWait(Ref<PowerAction> action, uint32_t activation, float seconds) {
    co_await WaitForSeconds(seconds);
    // If the action was stopped and activated again during the wait, isActive is true once more;
    // only the number shows that this wait is outdated.
    if (action && action->isActive && action->activation == activation)
        action->Start();
}

void PowerAction::Complete() {
    if (isActive) {
        Stop();
        isActive = false;
    }
    // Comes after isActive is cleared, because the callback may activate this action again and
    // that state must survive.
    onComplete.Invoke(*this);
}

void PowerAction::Deactivate() {
    if (!isActive)
        return;
    Stop();
    onComplete.Clear();
    isActive = false;
}

}
