/*
 * Ties the members of the hunt's settings, saved progress and picture asset to the names under
 * which they are described, and builds the reward models of a V2 task. The Describe methods only
 * list names and members; the values themselves live in the structs.
 */
#include "Game/LiveEvents/TreasureHunt/TreasureHuntData.h"

#include "Engine/UI/Views/View.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

// The strings are the keys, separate from the members' names. A member can be renamed freely, but
// a changed string no longer matches data that uses the old key.
void TreasureHuntConfigData::Describe(TypeDescription<TreasureHuntConfigData> type) {
    type.Field<&TreasureHuntConfigData::ChestTimer>("ChestTimer")
        .Field<&TreasureHuntConfigData::StreakLossType>("StreakLossType")
        .Field<&TreasureHuntConfigData::StreakLossAmount>("StreakLossAmount")
        .Field<&TreasureHuntConfigData::NumberOfChests>("NumberOfChests")
        .Field<&TreasureHuntConfigData::PipsPerTier>("PipsPerTier")
        .Field<&TreasureHuntConfigData::LevelsPerPipTier>("LevelsPerPipTier")
        .Field<&TreasureHuntConfigData::AutoPopupOnWin>("AutoPopupOnWin")
        .Field<&TreasureHuntConfigData::ConfigID>("ConfigID");
}

// These keys belong to the player's saved progress, so changing one would cut existing saves off
// from that member. A new member has to be added here too, or it stays out of the description.
void TreasureHuntUserData::Describe(TypeDescription<TreasureHuntUserData> type) {
    type.Field<&TreasureHuntUserData::currentChestTierIndex>("currentChestTierIndex")
        .Field<&TreasureHuntUserData::currentPipLevelsCleared>("currentPipLevelsCleared")
        .Field<&TreasureHuntUserData::currentChestLevelsCleared>("currentChestLevelsCleared")
        .Field<&TreasureHuntUserData::totalLevelsCleared>("totalLevelsCleared")
        .Field<&TreasureHuntUserData::lossProgressFrom>("lossProgressFrom")
        .Field<&TreasureHuntUserData::lossProgressTo>("lossProgressTo")
        .Field<&TreasureHuntUserData::state>("state")
        .Field<&TreasureHuntUserData::goalEndTimestamp>("goalEndTimestamp")
        .Field<&TreasureHuntUserData::goalStartedAfter>("goalStartedAfter")
        .Field<&TreasureHuntUserData::hasStartedEvent>("hasStartedEvent")
        .Field<&TreasureHuntUserData::isOptedIn>("isOptedIn")
        .Field<&TreasureHuntUserData::hasWonChestReward>("hasWonChestReward")
        .Field<&TreasureHuntUserData::showAllMapPips>("showAllMapPips")
        .Field<&TreasureHuntUserData::hasSeenLossAnimation>("hasSeenLossAnimation");
}

void TreasureHuntViewData::Describe(TypeDescription<TreasureHuntViewData> type) {
    type.Base<DataAsset>()
        .Field<&TreasureHuntViewData::mapView>("mapView")
        .Field<&TreasureHuntViewData::boxSprites>("boxSprites")
        .Field<&TreasureHuntViewData::openBoxSprites>("openBoxSprites");
}

// Null is the default for a missing key, so a task without rewards skips the loop and gives an
// empty result. Otherwise there is one model per entry, in the order of the list: two entries give
// two models.
Norvex::RewardModels TreasureHuntV2ConfigTaskData::Rewards() const {
    Norvex::RewardModels rewards;
    if (const List list = GetData<List>("rewards", nullptr))
        for (const Value &reward : list)
            rewards.emplace_back().FromObject(reward);
    return rewards;
}

// Pairs each state with its text name. A state that is added to the enum needs an entry here as
// well.
DESCRIBED_ENUM(TreasureHuntState, "Tarrowby.TreasureHuntState", {"NotOptedIn", TreasureHuntState::NotOptedIn},
               {"ActionState", TreasureHuntState::ActionState}, {"InProgress", TreasureHuntState::InProgress},
               {"Win", TreasureHuntState::Win}, {"Lose", TreasureHuntState::Lose})
DESCRIBED_TYPE(TreasureHuntViewData, "Tarrowby.TreasureHuntViewData")

}
