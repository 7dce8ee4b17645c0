/*
 * Carries the actions of powers into a turn of the board. AddAction appends to the input's value,
 * and Apply takes the whole list and applies it in order. Actions added during Apply wait in the
 * state until OnResolveEnd returns them to the input for the next turn.
 */
#include "BoardPowers/PowersMechanic.h"

#include "MatchGame/Commands/FlowCommands.h"
#include "MatchGame/Simulator/Simulator.h"

#include "Foundation/Describe.h"

namespace BoardPowers {

// Joins the names with spaces: an action named Hit and a missing one give "Hit None".
std::string InputText(const PowerActionApplications &applications) {
    std::string text;
    for (const PowerActionApplication &application : applications)
        text += (text.empty() ? "" : " ") + (application.action ? application.action->Name() : std::string("None"));
    return text;
}

void PowerInput::AddAction(const PowerActionApplication &application) {
    PowerActionApplications applications = HasValue() ? Value() : PowerActionApplications();
    applications.push_back(application);
    // The context is saved and put back, so that setting the longer list doesn't change it.
    std::string setBy = context;
    SetValue(std::move(applications));
    context = std::move(setBy);
    triggerAction(application);
}

bool PowersMechanic::Apply(MatchGame::Queue &queue) {
    if (!InputValue())
        return false;
    // The list is copied and the input cleared before the loop. Anything found in the input
    // afterwards must therefore have been added by the actions themselves.
    const PowerActionApplications applications = *InputValue();
    input->Clear();
    bool hasChanged = false;
    for (const PowerActionApplication &application : applications) {
        MatchGame::Queue &shown = simulator->NewQueue(MatchGame::Queue::Order::Parallel);
        // An action that changes nothing adds neither its queue nor a vibration.
        if (!application.action || !application.action->Apply(application.gridKeys, Board(), *simulator, shown))
            continue;
        hasChanged = true;
        queue.Enqueue(shown, MatchGame::InParallel);
        if (settings.hitVibration)
            queue.Enqueue<MatchGame::Vibrate>(MatchGame::InParallel, settings.hitVibration.Get(), 0u);
    }
    if (InputValue()) {
        state.later.insert(state.later.end(), InputValue()->begin(), InputValue()->end());
        input->Clear();
    }
    return hasChanged;
}

void PowersMechanic::OnResolveEnd(MatchGame::Queue &, bool) {
    if (!input || state.later.empty())
        return;
    PowerActionApplications applications = std::exchange(state.later, {});
    // Postponed actions come before newer ones: A waiting and B in the input give A, B.
    if (const PowerActionApplications *newer = InputValue())
        applications.insert(applications.end(), newer->begin(), newer->end());
    input->SetValue(std::move(applications));
}

void PowersMechanicSettings::Describe(TypeDescription<PowersMechanicSettings> type) {
    type.Base<MechanicSettings>().Fields<&PowersMechanicSettings::hitVibration>();
}
void PowerResolveInputDefinition::Describe(TypeDescription<PowerResolveInputDefinition> type) {
    type.Base<MatchGame::InputDefinition>();
}

DESCRIBED_TYPE(MatchGame::InputDefinitionOf<PowerInput>, "BoardPowers.PowerInputDefinition")
DESCRIBED_TYPE(PowerResolveInputDefinition, "BoardPowers.PowerResolveInputDefinition")
DESCRIBED_TYPE(MatchGame::MechanicDefinitionOf<PowersMechanic>, "BoardPowers.PowersMechanicDefinition")
DESCRIBED_TYPE(MatchGame::MechanicListDefinitionOf<InputPowerLogic>, "BoardPowers.InputPowerLogicDefinition")

}
