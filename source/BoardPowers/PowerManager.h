#pragma once

#include "BoardPowers/BoardPower.h"
#include "BoardPowers/IPowerManager.h"
#include "BoardPowers/ManagerModules.h"

namespace BoardPowers {

// Defines the power manager: its supplies, which create the powers, and the modules that powers share.
class PowerManagerDefinition final : public DataAsset {
public:
    struct SupplyCustomModules {
        Ref<BoardPowers::SupplyDefinition> supplyDefinition;
        std::vector<Ref<PowerModuleDefinition>> modules;
        static void Describe(TypeDescription<SupplyCustomModules> type);
    };

    std::vector<Ref<SupplyDefinition>> supplyDefinitions;
    std::vector<Ref<PowerManagerModuleDefinition>> modules;
    // Added to every power.
    std::vector<Ref<PowerModuleDefinition>> defaultPowerModules;
    std::vector<SupplyCustomModules> customModules;

    // Whether the powers send and receive game events: false for simulated games. Set by code, not by designers.
    bool isHeardByGame = true;

    const std::vector<Ref<SupplyDefinition>> &SupplyDefinitions() const { return supplyDefinitions; }
    // `customModules` as a map. If it has two entries for a supply, the first one counts.
    CustomModuleMap CustomModules() const;
    std::shared_ptr<IPowerManager> Create() const;

    static void Describe(TypeDescription<PowerManagerDefinition> type);
};

class PowerManager final : public Target, public IPowerManager, public Norvex::ModuleOwner<IPowerManager> {
public:
    explicit PowerManager(const PowerManagerDefinition &definition);
    ~PowerManager() override;

    const PowerManagerModules &Modules() const override { return *this; }
    bool IsHeardByGame() const override { return isHeardByGame; }
    ISupply *Get(const Norvex::DataId &itemKey) const override;
    void Add(std::unique_ptr<ISupply> supply) override;
    void Remove(const Norvex::DataId &itemKey) override;
    void GetUsableItems(std::vector<ISupply *> &items) const override;

    std::vector<IActionablePower *> ActivePowers() const override;
    void ActivateUsablePowers(const std::shared_ptr<IPowersBoardCommunicator> &board) override;
    void DeactivateActivePowers() override;

    int32_t PowersUsed() const override { return powersUsed; }
    void SetPowersUsed(int32_t count) override { powersUsed = count; }
    int32_t PowersReady() const override { return powersReady; }

    const CustomModuleMap &CustomModules() const override { return customModules; }

private:
    void CreateSupplies(const std::vector<Ref<SupplyDefinition>> &definitions);
    void Activate(ISupply &supply, const std::shared_ptr<IPowersBoardCommunicator> &board);
    void Retire(const BoardPower &power);
    void OnPowerFinished() { ++powersUsed; }
    void OnPowerReady() { ++powersReady; }

    // The supplies, in the order of supplyDefinitions. Add replaces the supply that has the same key; if there is none,
    // the new supply comes last.
    std::vector<std::unique_ptr<ISupply>> inventory;
    // Removed supplies, which powers of this level may still use.
    std::vector<std::unique_ptr<ISupply>> formerSupplies;
    std::vector<std::shared_ptr<BoardPower>> activePowers;
    // Powers that have ended. They are kept until the next activation, as their code may still be running.
    std::vector<std::shared_ptr<BoardPower>> retiredPowers;
    const std::vector<Ref<PowerModuleDefinition>> defaultPowerModules;
    const CustomModuleMap customModules;
    const bool isHeardByGame;
    int32_t powersUsed = 0;
    int32_t powersReady = 0;
};

}
