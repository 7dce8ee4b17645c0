#pragma once

#include "BoardPowers/IPower.h"

#include "Foundation/Signal.h"

#include <map>

namespace BoardPowers {

class PowerModuleDefinition;
class SupplyDefinition;

// Additional modules for the powers of each supply.
using CustomModuleMap = std::map<const SupplyDefinition *, std::vector<Ref<PowerModuleDefinition>>>;

class IPowerManager : public IActionablePowerManager {
public:
    // Returns null if there is no such supply.
    virtual ISupply *Get(const Norvex::DataId &itemKey) const = 0;
    // Replaces the supply with the same key.
    virtual void Add(std::unique_ptr<ISupply> supply) = 0;
    virtual void Remove(const Norvex::DataId &itemKey) = 0;
    // Adds the usable supplies to the list.
    virtual void GetUsableItems(std::vector<ISupply *> &items) const = 0;

    // The powers on the current board, in the order of their activation.
    virtual std::vector<IActionablePower *> ActivePowers() const = 0;
    // Activates each power whose supply (ISupply) says that it is usable.
    virtual void ActivateUsablePowers(const std::shared_ptr<IPowersBoardCommunicator> &board) = 0;
    virtual void DeactivateActivePowers() = 0;

    // PowersUsed counts how often powers were used, and PowersReady how often one was charged, both since the last
    // ActivateUsablePowers.
    virtual int32_t PowersUsed() const = 0;
    virtual void SetPowersUsed(int32_t count) = 0;
    virtual int32_t PowersReady() const = 0;

    virtual const CustomModuleMap &CustomModules() const = 0;

    Signal<IPowerManager, IActionablePower &> OnPowerActivated;
    // Raised after each ActivateUsablePowers, even without any power, and after each DeactivateActivePowers.
    Signal<IPowerManager> OnPowersActivated;
    Signal<IPowerManager> OnPowersDeactivated;

protected:
    void RaisePowerActivated(IActionablePower &power) { OnPowerActivated.Raise(power); }
    void RaisePowersActivated() { OnPowersActivated.Raise(); }
    void RaisePowersDeactivated() { OnPowersDeactivated.Raise(); }
};

}
