#pragma once

#include "BoardPowers/IPower.h"

#include "Foundation/Signal.h"

#include <map>

namespace BoardPowers {

class PowerModuleDefinition;
class SupplyDefinition;

// Further modules for the powers of a supply.
using CustomModuleMap = std::map<const SupplyDefinition *, std::vector<Ref<PowerModuleDefinition>>>;

class IPowerManager : public IActionablePowerManager {
public:
    // None where there is no such supply.
    virtual ISupply *Get(const Norvex::DataId &itemKey) const = 0;
    // In place of the one with the same key.
    virtual void Add(std::unique_ptr<ISupply> supply) = 0;
    virtual void Remove(const Norvex::DataId &itemKey) = 0;
    // Added to the list.
    virtual void GetUsableItems(std::vector<ISupply *> &items) const = 0;

    // On the board that is played, in the order in which they were activated.
    virtual std::vector<IActionablePower *> ActivePowers() const = 0;
    // One power for each usable supply begins on this board.
    virtual void ActivateUsablePowers(const std::shared_ptr<IPowersBoardCommunicator> &board) = 0;
    virtual void DeactivateActivePowers() = 0;

    // How often one was used since then, and how often one was charged.
    virtual int32_t PowersUsed() const = 0;
    virtual void SetPowersUsed(int32_t count) = 0;
    virtual int32_t PowersReady() const = 0;

    virtual const CustomModuleMap &CustomModules() const = 0;

    Signal<IPowerManager, IActionablePower &> OnPowerActivated;
    // After each ActivateUsablePowers, also without any, and after each DeactivateActivePowers.
    Signal<IPowerManager> OnPowersActivated;
    Signal<IPowerManager> OnPowersDeactivated;

protected:
    void RaisePowerActivated(IActionablePower &power) { OnPowerActivated.Raise(power); }
    void RaisePowersActivated() { OnPowersActivated.Raise(); }
    void RaisePowersDeactivated() { OnPowersDeactivated.Raise(); }
};

}
