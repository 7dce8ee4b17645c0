#pragma once

#include "Engine/Rewards/UnifiedRewardPopupConfig.h"

namespace Norvex {

class IRewardSource;
struct RewardSetData;

// Options for one call of ShowPopup. Empty ones stand for the defaults.
struct RewardShowOptions {
    // Replaces the configuration of the default popup.
    std::shared_ptr<UnifiedRewardPopupConfig> configOverride;
    std::shared_ptr<RewardSetData> rewardSetData;
    // Called when the popup has closed or was skipped; at once if there is nothing to show.
    Action onComplete;
    // Translation keys. If the title is empty, the display name of the first source is shown.
    std::string title;
    std::string subTitle;
};

// Keeps granted rewards until popups have shown them, or a level begins.
//
//     flow->ShowPopup({&source}, {.onComplete = Delegate(this, &Shop::GoOn), .title = "thanks"});
class IRewardFlowManager {
public:
    using Config = UnifiedRewardPopupConfig;
    using RewardList = Config::RewardList;
    using Sources = std::vector<IRewardSource *>;

    virtual ~IRewardFlowManager() = default;

    virtual std::shared_ptr<Config> NewDefaultRewardPopupConfig() const = 0;
    virtual const Type &DefaultRewardPopupConfigType() const = 0;

    // The rewards, in the order of granting.
    virtual const RewardList &Rewards() const = 0;
    // Returns the rewards from these sources. If a source is in the list twice, so are its rewards.
    virtual RewardList GetRewards(const Sources &sources) const = 0;
    bool HasRewards(const Sources &sources) const { return !GetRewards(sources).empty(); }

    virtual void AddReward(std::shared_ptr<RewardFlowData> reward) = 0;
    virtual void RemoveReward(const RewardFlowData &reward) = 0;
    // Removes the rewards that the popup with this configuration has shown.
    virtual void RemoveRewards(const Config &config) = 0;
    // Removes this source's rewards from Rewards() without showing them. The player has them already. The contents of
    // chests stay, for a later popup.
    virtual void RemoveRewards(IRewardSource &source) = 0;

    void SetPopupRewards(Config &config, const Sources &sources) const { config.SetRewards(GetRewards(sources)); }
    // Sets how the popup presents the rewards; null stands for the default way. If the first source has a way of its
    // own, that is used instead.
    virtual void SetPopupRewardSetData(Config &config, const Sources &sources, std::shared_ptr<RewardSetData> data) = 0;
    // Shows the rewards over other popups: at once, or after the rewards that are being shown now.
    virtual void ShowPopup(const Sources &sources, RewardShowOptions options = {}) = 0;
};

}
