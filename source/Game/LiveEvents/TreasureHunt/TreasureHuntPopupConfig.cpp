#include "Game/LiveEvents/TreasureHunt/TreasureHuntPopupConfig.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void TreasureHuntPopupConfig::Describe(TypeDescription<TreasureHuntPopupConfig> type) {
    type.Base<EventPopupConfig>()
        .Field<&TreasureHuntPopupConfig::boxIndex>("boxIndex")
        .Field<&TreasureHuntPopupConfig::isNextIsland>("isNextIsland");
}
DESCRIBED_TYPE(TreasureHuntPopupConfig, "Tarrowby.TreasureHuntPopupConfig")
DESCRIBED_TYPE(ScriptableTreasureHuntPopupConfig, "Tarrowby.ScriptableTreasureHuntPopupConfig")

}
