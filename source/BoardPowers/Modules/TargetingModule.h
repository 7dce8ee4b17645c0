#pragma once

#include "BoardPowers/Modules/IntFieldModifiers.h"
#include "BoardPowers/Modules/PowerModule.h"

#include "MatchGame/Effects/TargetSelector.h"

namespace BoardPowers {

struct ValidTarget {
    bool IsValid = false;
    Vector2Int GridKey;
};

// Finds the cells that a power aims at. Each puzzle engine has a subclass.
class BaseTargetingModule : public PowerModule {
public:
    BaseTargetingModule(std::string name, int32_t count) : PowerModule(std::move(name)), count(count) {}

    // Looks for targets anew, on the board as it is now.
    virtual void GatherTargets() {}
    // Returns nullopt if there are no more targets.
    virtual std::optional<ValidTarget> GetValidTarget() { return std::nullopt; }
    virtual bool HasMoreTargets() { return false; }
    // How many cells the power needs.
    int32_t Count() const { return count; }

private:
    const int32_t count;
};

class TargetingModule final : public BaseTargetingModule {
public:
    // Without a selector, no cells are found.
    TargetingModule(std::string name, int32_t count, const MatchGame::TargetSelectorDefinition *selector);

    void GatherTargets() override;
    std::optional<ValidTarget> GetValidTarget() override;
    bool HasMoreTargets() override;

    void Attach() override;

private:
    MatchGame::TargetScene Scene() const;

    const std::unique_ptr<MatchGame::TargetSelector> targetSelector;
    bool hasBoard = false;
};

class TargetingModuleDefinition final : public PowerModuleDefinition {
public:
    std::shared_ptr<Norvex::IOwnedModule<IActionablePower>> Create() override;
    // Whether to use this module: levels of the second puzzle engine add their own instead.
    bool CanAttach(const IActionablePower &owner, bool blindMode) const override;
    float GetBoardRanking(const BlockerSet &blockerSet, const MatchGame::BlockGoalSet &blockGoalSet) const override;
    static void Describe(TypeDescription<TargetingModuleDefinition> type);

    int32_t count = 1;
    std::vector<Ref<ModuleIntFieldModifier>> countModifiers;
    Ref<MatchGame::TargetSelectorDefinition> targetSelector;
    float rankingWeight = 0;
};

}
