/*
 * Modules of the power manager that serve all its powers together. One decides whether input is
 * valid, from a general block, the end of the game and a list of modal powers. Another shares one
 * frame proxy among those who want updates. The last fires a charged power on request; it finds
 * the first through the manager's modules, but also works without it.
 */
#include "BoardPowers/ManagerModules.h"

#include "BoardPowers/Communicators/IPowersBoardCommunicator.h"
#include "BoardPowers/Modules/ChargingModule.h"
#include "BoardPowers/Modules/EventsModule.h"

#include "Foundation/Describe.h"

namespace BoardPowers {

void PowerManagerModuleDefinition::Describe(TypeDescription<PowerManagerModuleDefinition> type) { type.Base<DataId>(); }

void GameStateModule::Attach() {
    Owner()->OnPowersActivated.Add(Delegate(this, &GameStateModule::OnPowersActivated));
    Owner()->OnPowersDeactivated.Add(Delegate(this, &GameStateModule::OnPowersDeactivated));
}

// Remove gets newly built delegates, so it relies on two delegates with the same object and method
// being equal.
void GameStateModule::Detach() {
    Owner()->OnPowersActivated.Remove(Delegate(this, &GameStateModule::OnPowersActivated));
    Owner()->OnPowersDeactivated.Remove(Delegate(this, &GameStateModule::OnPowersDeactivated));
}

void GameStateModule::OnPowersActivated() {
    // Locks left over from the previous board would otherwise keep input closed on this one.
    SetBlockAllInput(false);
    ForgetModalPowers();
}

bool GameStateModule::IsInputValid(const IActionablePower *power) const {
    if (BlockAllInput() || IsEndOfGame())
        return false;
    // While any power is modal, input is valid only for a modal power with selfLockBypass. If A is
    // modal with it and B without it, A may act, but B, any third power and null may not.
    return modalPowers.empty() || std::ranges::any_of(modalPowers, [&](const ModalPower &modal) {
               return modal.power == power && modal.selfLockBypass;
           });
}

void GameStateModule::ModalInput(const IActionablePower &power, bool modal, bool selfLockBypass) {
    // Removing first keeps at most one entry per power, so a repeated call replaces
    // selfLockBypass, and releasing a power that isn't modal does no harm.
    std::erase_if(modalPowers, [&](const ModalPower &other) { return other.power == &power; });
    if (modal)
        modalPowers.push_back({&power, selfLockBypass});
    // Tells the mechanics of the board whether a power is acting.
    const IPowersBoardCommunicator *board = power.PowersBoardCommunicator();
    // The board is null before the power's activation and may lack a simulator. The list above is
    // updated in either case.
    if (MatchGame::Simulator *simulator = board ? board->Simulator() : nullptr)
        simulator->SetBoolData(MatchGame::Simulator::DataKey::PowerActing, IsPowerActive());
}

DESCRIBED_TYPE(PlainPowerManagerModuleDefinition<GameStateModule>, "BoardPowers.GameStateModuleDefinition")

Norvex::FrameProxy &UpdateModule::Proxy() {
    if (!proxy)
        proxy = Norvex::FrameProxy::New(Name() + "_updateProxy", false);
    return *proxy;
}

void UpdateModule::Unsubscribe(const Norvex::IUpdater::Callback &onUpdate) {
    // Doesn't go through Proxy(), which would create a proxy just to unsubscribe from it.
    if (proxy)
        proxy->Unsubscribe(onUpdate);
}

void UpdateModule::Detach() {
    if (proxy)
        proxy->Dispose();
    // Later calls of Unsubscribe then do nothing, and Proxy() would make a new one.
    proxy = nullptr;
}

DESCRIBED_TYPE(PlainPowerManagerModuleDefinition<UpdateModule>, "BoardPowers.UpdateModuleDefinition")

PowerStatus SoakTesterModule::UsePowerIfAble(std::string &usedPower) {
    // Cleared first, so that a name is returned only along with Fired. At most one power is fired
    // per call: the first in order of activation that is full and has an EventsModule. Fired means
    // that the event was handed over, not that the power reacted to it.
    usedPower.clear();
    const auto *state = Owner()->Modules().GetModule<GameStateModule>();
    if (state && state->IsPowerActive())
        return PowerStatus::Active;
    if (!usePowerEvent || (state && state->BlockAllInput()))
        return PowerStatus::None;
    for (const IActionablePower *power : Owner()->ActivePowers()) {
        const auto *charging = power->Modules().GetModule<ChargingModule>();
        auto *events = power->Modules().GetModule<EventsModule>();
        if (!charging || !charging->IsFull() || !events)
            continue;
        // The name is read first, since the event may end the power.
        usedPower = power->Name();
        events->HandleEvent(*usePowerEvent);
        return PowerStatus::Fired;
    }
    return PowerStatus::None;
}

std::shared_ptr<Norvex::IOwnedModule<IPowerManager>> SoakTesterModuleDefinition::Create() {
    // Without an event the module still reports Active, but never fires a power.
    return std::make_shared<SoakTesterModule>(Name(), usePowerEvent);
}

void SoakTesterModuleDefinition::Describe(TypeDescription<SoakTesterModuleDefinition> type) {
    type.Base<PowerManagerModuleDefinition>().Fields<&SoakTesterModuleDefinition::usePowerEvent>();
}
DESCRIBED_TYPE(SoakTesterModuleDefinition, "BoardPowers.SoakTesterModuleDefinition")

}
