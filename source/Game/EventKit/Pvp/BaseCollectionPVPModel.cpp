/*
 * Answers how many pieces a collecting competition has gained, either from the stored scores or
 * from the level being played, and declares the settings that name those pieces.
 */
#include "Game/EventKit/Pvp/BaseCollectionPVPModel.h"

#include "Game/EventKit/EventSettings.h"

#include "MatchGame/Levels/IBoardStatsCollector.h"

#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

int32_t CollectionPVPEvent::GetCount(bool fromLastProgress) const {
    // With a score of 120 of which 90 were seen, this gives 30.
    if (fromLastProgress)
        return pvpModel.LocalPlayerProgress() - pvpModel.LastLocalPlayerProgress();
    const Norvex::ServiceRef<MatchGame::IBoardStatsCollector> level;
    // Without a stats collector the count is 0.
    return level ? level->GetBlocksCollectedByName(ObjectType(), Variant()) : 0;
}

void BaseCollectionPVPModel::Describe(TypeDescription<BaseCollectionPVPModel> type) {
    type.Base<BasicPVPModel>().Abstract().Mark(
        EventSettings().Has<std::string>("objectType", "variant").Has<int32_t>("amount"));
}

}
