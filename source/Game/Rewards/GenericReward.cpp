/*
 * Fills views that show a reward as an icon and its amount. The multi-row binder hands the list to
 * its group binder and then decides which rows to switch on. The group binder pairs reward i with
 * slot i and switches off the slots left over. A slot gets its picture from the strategy found for
 * the reward's key, and that picture decides whether the slot is active at all.
 */
#include "Game/Rewards/GenericReward.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Game/Rewards/RewardFormatter.h"
#include "Game/Rewards/RewardKeys.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

void GenericReward::Bind(const Norvex::RewardModel &reward) {
    // Without the asset service or a strategy the picture stays empty, and the object is switched
    // off below.
    Norvex::IRewardStrategy *strategy = Norvex::Services::Asset() ? FindRewardStrategy(reward.Key) : nullptr;
    const WeakReference picture =
        strategy ? strategy->GetAssetFromModel(&reward, RewardAssetKeys::ICON) : WeakReference();
    icon.Load(rewardImage.Get(), picture);
    // A picture that isn't empty also proves that there is a strategy, so it can be used here
    // without another check.
    if (rewardText && !picture.IsEmpty()) {
        // Generate may give nothing; the amount then comes from the reward as it was passed in.
        const auto generated = strategy->Generate(reward.Quantity, true);
        rewardText->SetText(RewardFormatter::GetRewardAmount(generated ? *generated : reward, true, false));
    }
    Host()->SetActive(!picture.IsEmpty());
}

void GenericReward::SetIconSprite(Sprite *sprite) {
    if (!rewardImage || !sprite)
        return;
    // A picture requested by Bind may still be loading and would replace this sprite when it
    // arrives. A null sprite has returned before this, so it leaves that load running.
    icon.Cancel();
    rewardImage->SetSprite(sprite);
}

void GenericReward::SetColor(const Color &color) {
    rewardImage->SetColor(color);
    SetTextColor(color);
}

void GenericReward::SetTextColor(const Color &color) {
    if (rewardText)
        rewardText->SetColor(color);
}

void GenericRewardGroupBinder::Bind(const std::vector<Norvex::RewardModel> &rewards) {
    // Counts slots, not rewards: with 3 slots, 2 rewards leave the third slot off, and of 5
    // rewards the last 2 aren't shown.
    for (size_t i = 0; i < rewardUI.size(); ++i) {
        if (i < rewards.size())
            rewardUI[i]->Bind(rewards[i]);
        else
            rewardUI[i]->Host()->SetActive(false);
    }
}

void GenericRewardGroupBinder::SetTextColor(const Color &color) {
    for (const Ref<GenericReward> &slot : rewardUI)
        slot->SetTextColor(color);
}

void GenericRewardMultiRowLayoutBinder::Bind(const std::vector<Norvex::RewardModel> &rewards) {
    rewardUI->Bind(rewards);
    // With 3 rewards per row, row 0 is on even for an empty list, row 1 from 3 rewards and row 2
    // from 6.
    for (size_t i = 0; i < rows.size(); ++i)
        rows[i]->Host()->SetActive(std::ssize(rewards) >= int64_t(i) * rewardsPerRow);
}

void GenericReward::Describe(TypeDescription<GenericReward> type) {
    type.Base<Component>().Fields<&GenericReward::rewardImage, &GenericReward::rewardText>();
}
void GenericRewardGroupBinder::Describe(TypeDescription<GenericRewardGroupBinder> type) {
    type.Base<Component>().Fields<&GenericRewardGroupBinder::rewardUI>();
}
void GenericRewardMultiRowLayoutBinder::Describe(TypeDescription<GenericRewardMultiRowLayoutBinder> type) {
    using Self = GenericRewardMultiRowLayoutBinder;
    type.Base<Component>().Fields<&Self::rewardUI, &Self::rows, &Self::rewardsPerRow>();
}

DESCRIBED_TYPE(GenericReward, "Tarrowby.GenericReward")
DESCRIBED_TYPE(GenericRewardGroupBinder, "Tarrowby.GenericRewardGroupBinder")
DESCRIBED_TYPE(GenericRewardMultiRowLayoutBinder, "Tarrowby.GenericRewardMultiRowLayoutBinder")

}
