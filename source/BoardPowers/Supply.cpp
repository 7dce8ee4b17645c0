#include "BoardPowers/Supply.h"

#include "Foundation/Describe.h"
#include "Hostside/Drawing/Sprite.h"

namespace BoardPowers {

Hostside::Sprite *PowerDefinition::Icon() const { return icon.Get(); }

void PowerDefinition::Describe(TypeDescription<PowerDefinition> type) {
    type.Base<DataId>().Field<&PowerDefinition::icon>("_icon");
}

float SupplyDefinition::GetBoardRanking(const BlockerSet &blockerSet,
                                        const MatchGame::BlockGoalSet *blockGoalSet) const {
    return powerDefinition ? powerDefinition->GetBoardRanking(blockerSet, blockGoalSet) : 0;
}

void SupplyDefinition::Describe(TypeDescription<SupplyDefinition> type) {
    type.Base<DataAsset>().Field<&SupplyDefinition::powerDefinition>("powerDefinition");
}

const Type &Supply::GetPowerType() const { return Type::OfObject(*powerDefinition); }

std::shared_ptr<IActionablePower> Supply::CreatePower(IActionablePowerManager &manager) {
    return powerDefinition->CreatePower(*this, manager);
}

float Supply::GetBoardRanking(const BlockerSet &blockerSet, const MatchGame::BlockGoalSet *blockGoalSet) const {
    return powerDefinition->GetBoardRanking(blockerSet, blockGoalSet);
}

}
