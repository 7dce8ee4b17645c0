#pragma once

#include "BoardPowers/Actions/PowerAction.h"

#include "MatchGame/Mechanics/Turn/InputLogic.h"

// How powers act on the board: an action adds what it wants to do to the board's PowerInput, and starts a turn. In this
// turn the PowersMechanic applies the action.
namespace BoardPowers {

using PowerActionApplications = std::vector<PowerActionApplication>;
std::string InputText(const PowerActionApplications &applications);

class PowerInput : public MatchGame::InputOf<PowerActionApplications> {
public:
    using Trigger = Delegate<void(const PowerActionApplication &application)>;

    void AddAction(const PowerActionApplication &application);
    // Sets the function that is called for each added action. For a puzzle engine without a PowersMechanic.
    void SetTriggerAction(const Trigger &action) { triggerAction = action; }

private:
    Trigger triggerAction;
};

// An input that only has a value in turns that a power has started. Boards must list it after their PowerInput:
// GetInput<PowerInput> returns the first input of that class or a subclass.
class PowerResolveInput final : public PowerInput {};

class PowerResolveInputDefinition final : public MatchGame::InputDefinitionOf<PowerResolveInput> {
public:
    const Type &InputType() const override { return Type::Of<PowerInput>(); }
    static void Describe(TypeDescription<PowerResolveInputDefinition> type);
};

struct PowersMechanicSettings : MatchGame::MechanicSettings {
    // Played for each action that has changed something.
    Ref<Norvex::VibrationDefinition> hitVibration;
    static void Describe(TypeDescription<PowersMechanicSettings> type);
};
struct PowersMechanicState {
    // Actions that were added while others were applied. They wait for the next turn.
    PowerActionApplications later;
};

// Applies all actions that were added to its input.
class PowersMechanic final : public MatchGame::MechanicOf<PowersMechanicSettings, PowersMechanicState>,
                             public MatchGame::IInputHandler<PowerActionApplications>,
                             public MatchGame::Mechanic::IResolveEndObserver {
public:
    using MechanicOf::MechanicOf;
    bool Apply(MatchGame::Queue &queue) override;
    void OnResolveEnd(MatchGame::Queue &queue, bool resolveDidChange) override;
};

// A list of mechanics that only runs in turns in which actions of powers are applied.
using InputPowerLogic = MatchGame::InputLogic<PowerActionApplications>;

}
