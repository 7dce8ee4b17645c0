/*
 * Holds the data of a power and creates the BoardPower that carries it out. The definition also
 * ranks the power for a board by asking its modules, so that no running power is needed for this.
 */
#include "BoardPowers/PowerDefinition.h"

#include "BoardPowers/BoardPower.h"

#include "Foundation/Describe.h"
#include "Hostside/Drawing/Sprite.h"

namespace BoardPowers {

Hostside::Sprite *PowerDefinition::Icon() const { return icon.Get(); }

std::shared_ptr<IActionablePower> PowerDefinition::CreatePower(ISupply *supply,
                                                               IActionablePowerManager &manager) const {
    return std::make_shared<BoardPower>(*this, supply, manager);
}

float PowerDefinition::GetBoardRanking(const BlockerSet &blockerSet,
                                       const MatchGame::BlockGoalSet &blockGoalSet) const {
    float ranking = 0;
    // An empty module slot adds 0: rankings of 2, none and 0.5 give 2.5.
    for (const Ref<PowerModuleDefinition> &module : modules)
        ranking += module ? module->GetBoardRanking(blockerSet, blockGoalSet) : 0;
    return ranking;
}

void PowerDefinition::Describe(TypeDescription<PowerDefinition> type) {
    using Self = PowerDefinition;
    // The icon is private and has the key "_icon" in the data.
    type.Base<DataId>().Field<&Self::icon>("_icon").Fields<&Self::action, &Self::modules, &Self::groups>();
}
DESCRIBED_TYPE(PowerDefinition, "BoardPowers.PowerDefinition")

}
