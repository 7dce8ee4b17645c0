#pragma once

#include "BoardPowers/Actions/PowerAction.h"

#include "MatchGame/Mechanics/Turn/InputLogic.h"

// How powers act on the board. An action leaves what it wants in the board's PowerInput and has a turn resolved; the
// PowersMechanic of the board's rules then lets it do that.
namespace BoardPowers {

using PowerActionApplications = std::vector<PowerActionApplication>;
std::string InputText(const PowerActionApplications &applications);

class PowerInput : public MatchGame::InputOf<PowerActionApplications> {
public:
    using Trigger = Delegate<void(const PowerActionApplication &application)>;

    void AddAction(const PowerActionApplication &application);
    // Hears of each one that is added. An engine without such mechanics acts on it.
    void SetTriggerAction(const Trigger &action) { triggerAction = action; }

private:
    Trigger triggerAction;
};

// Has a value in the turns that a power has asked for. Boards list it behind the other one: who looks for a PowerInput
// gets the first.
class PowerResolveInput final : public PowerInput {};

class PowerResolveInputDefinition final : public MatchGame::InputDefinitionOf<PowerResolveInput> {
public:
    const Type &InputType() const override { return Type::Of<PowerInput>(); }
    static void Describe(TypeDescription<PowerResolveInputDefinition> type);
};

struct PowersMechanicSettings : MatchGame::MechanicSettings {
    // Felt with each application that has changed something.
    Ref<Norvex::VibrationDefinition> hitVibration;
    static void Describe(TypeDescription<PowersMechanicSettings> type);
};
struct PowersMechanicState {
    // They came while others were applied, and wait for the next turn.
    PowerActionApplications later;
};

// Applies all that waits in its input.
class PowersMechanic final : public MatchGame::MechanicOf<PowersMechanicSettings, PowersMechanicState>,
                             public MatchGame::IInputHandler<PowerActionApplications>,
                             public MatchGame::Mechanic::IResolveEndObserver {
public:
    using MechanicOf::MechanicOf;
    bool Apply(MatchGame::Queue &queue) override;
    void OnResolveEnd(MatchGame::Queue &queue, bool resolveDidChange) override;
};

// Rules that run only while a power acts.
using InputPowerLogic = MatchGame::InputLogic<PowerActionApplications>;

}
