#pragma once

#include "Engine/UI/Screens/Popup.h"

namespace Norvex {

class RewardFlowData;

// The configuration of popups that show granted rewards.
struct UnifiedRewardPopupConfig : PopupConfig {
    using RewardList = std::vector<std::shared_ptr<RewardFlowData>>;

    UnifiedRewardPopupConfig();
    static void Describe(TypeDescription<UnifiedRewardPopupConfig> type);

    virtual const RewardList &Rewards() const { return rewards; }
    virtual void SetRewards(RewardList newRewards) { rewards = std::move(newRewards); }
    // Copies the texts and the rewards.
    virtual void CopyFrom(const UnifiedRewardPopupConfig &other);
    std::string LogDetails() const override { return "/" + title + "/" + subTitle; }

    // Translation keys.
    std::string title = "congratulations";
    std::string subTitle = "sweet_rewards";

private:
    RewardList rewards;
};

}
