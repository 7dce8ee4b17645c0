/*
 * Shows the host object with the first entry of the final rank rewards during the last step, and
 * hides it in earlier steps. The first entry must therefore be the one for the winner.
 */
#include "Game/LiveEvents/LastBaker/Screens/BattleLeaderboardGemGrandPrizePanel.h"

#include "Game/EventKit/Popups/SimpleRewardHolderViewsContainer.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void BattleLeaderboardGemGrandPrizePanel::Initialize(const IBattleLeaderboardGemModel &model) const {
    const std::vector<RangeReward> prizes = model.CustomData().FinalRankRewards;
    // Returns before SetActive, so without prizes the host stays as visible or hidden as it was.
    if (prizes.empty())
        return;
    Host()->SetActive(model.IsLastStep());
    if (model.IsLastStep())
        simpleRewardHolderViewsContainer->DisplayRewards(prizes[0].Rewards, -1);
}

void BattleLeaderboardGemGrandPrizePanel::Describe(TypeDescription<BattleLeaderboardGemGrandPrizePanel> type) {
    type.Base<Component>().Fields<&BattleLeaderboardGemGrandPrizePanel::simpleRewardHolderViewsContainer>();
}
DESCRIBED_TYPE(BattleLeaderboardGemGrandPrizePanel, "Tarrowby.BattleLeaderboardGemGrandPrizePanel")

}
