/*
 * Shows a reward through its view and picks the coin, timed or normal look by the reward's key.
 */
#include "Game/Rewards/TbSaleRewardItem.h"

#include "Foundation/Describe.h"
#include "Game/Player/Boosters.h"
#include "Game/Rewards/RewardFormatter.h"

namespace Tarrowby {

void TbSaleRewardItem::Setup(const Norvex::RewardModel &model) {
    rewardView->Setup(model);
    if (model.Key == Store::Currencies::COINS)
        rewardView->SetAsCoinReward();
    else if (Boosters::IsUnlimitedRewardBooster(model.Key))
        rewardView->SetAsTimedReward();
    else
        rewardView->SetAsNormalReward();
    // Comes last, once the view has been given both the model and its look.
    rewardView->UpdateView(true, RewardHolderView::RewardTextFormat::RewardFormatter);
}

void TbSaleRewardItem::Describe(TypeDescription<TbSaleRewardItem> type) {
    using Self = TbSaleRewardItem;
    type.Base<Component>().Fields<&Self::rewardView>().Methods<&Self::SetRewardViewActive>();
}

DESCRIBED_TYPE(TbSaleRewardItem, "Tarrowby.TbSaleRewardItem")

}
