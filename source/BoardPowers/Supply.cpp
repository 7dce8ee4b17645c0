/*
 * Connects supplies with the powers they provide. A definition creates its supply and passes on
 * the key and the power definition; the supply then creates powers and answers questions about
 * icon, type and ranking through that power definition. The subclasses differ in how they count
 * uses.
 */
#include "BoardPowers/Supply.h"

#include "BoardPowers/PowerDefinition.h"

#include "Foundation/Describe.h"

namespace BoardPowers {

float SupplyDefinition::GetBoardRanking(const BlockerSet &blockerSet,
                                        const MatchGame::BlockGoalSet &blockGoalSet) const {
    return powerDefinition ? powerDefinition->GetBoardRanking(blockerSet, blockGoalSet) : 0;
}

void SupplyDefinition::Describe(TypeDescription<SupplyDefinition> type) {
    type.Base<DataAsset>().Fields<&SupplyDefinition::powerDefinition>();
}

Hostside::Sprite *Supply::Icon() const { return powerDefinition->Icon(); }
const Type &Supply::GetPowerType() const { return Type::OfObject(*powerDefinition); }

// The power receives a raw pointer to this supply, so the supply must live as long as the power
// may use it.
std::shared_ptr<IActionablePower> Supply::CreatePower(IActionablePowerManager &manager) {
    return powerDefinition ? powerDefinition->CreatePower(this, manager) : nullptr;
}

float Supply::GetBoardRanking(const BlockerSet &blockerSet, const MatchGame::BlockGoalSet &blockGoalSet) const {
    return powerDefinition->GetBoardRanking(blockerSet, blockGoalSet);
}

// A count of 5 with a maxCount of 3 is allowed at the start.
std::unique_ptr<ISupply> LimitedSupplyDefinition::CreateSupply() const {
    return std::make_unique<LimitedSupply>(key, powerDefinition, count, maxCount);
}

void LimitedSupplyDefinition::Describe(TypeDescription<LimitedSupplyDefinition> type) {
    type.Base<SupplyDefinition>()
        .Fields<&LimitedSupplyDefinition::key, &LimitedSupplyDefinition::count, &LimitedSupplyDefinition::maxCount>();
}
DESCRIBED_TYPE(LimitedSupplyDefinition, "BoardPowers.LimitedSupplyDefinition")

std::unique_ptr<ISupply> InfiniteSupplyDefinition::CreateSupply() const {
    // This supply takes no count: its balance stays 1 whatever is added or removed.
    return std::make_unique<InfiniteSupply>(key, powerDefinition);
}

void InfiniteSupplyDefinition::Describe(TypeDescription<InfiniteSupplyDefinition> type) {
    type.Base<SupplyDefinition>().Fields<&InfiniteSupplyDefinition::key>();
}
DESCRIBED_TYPE(InfiniteSupplyDefinition, "BoardPowers.InfiniteSupplyDefinition")

}
