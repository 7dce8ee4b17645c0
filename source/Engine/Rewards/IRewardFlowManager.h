#pragma once

#include "Engine/Rewards/UnifiedRewardPopupConfig.h"

namespace Norvex {

class IRewardSource;
struct RewardSetData;

// How one showing of rewards differs from the usual one.
struct RewardShowOptions {
    // In place of the default popup's.
    std::shared_ptr<UnifiedRewardPopupConfig> configOverride;
    std::shared_ptr<RewardSetData> rewardSetData;
    // When the popup has closed or was skipped; at once where there is nothing to show.
    Action onComplete;
    // Keys of the translation. Without a title the first source's display name is taken.
    std::string title;
    std::string subTitle;
};

// Keeps the rewards that have been granted until popups have shown them, or a level begins.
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

    // In the order of granting.
    virtual const RewardList &Rewards() const = 0;
    // Each once for every source of the list that is like its own.
    virtual RewardList GetRewards(const Sources &sources) const = 0;
    bool HasRewards(const Sources &sources) const { return !GetRewards(sources).empty(); }

    virtual void AddReward(std::shared_ptr<RewardFlowData> reward) = 0;
    virtual void RemoveReward(const RewardFlowData &reward) = 0;
    // They have been shown.
    virtual void RemoveRewards(const Config &config) = 0;
    // The player keeps them, but is not told.
    virtual void RemoveRewards(IRewardSource &source) = 0;

    void SetPopupRewards(Config &config, const Sources &sources) const { config.SetRewards(GetRewards(sources)); }
    // The data may be none, and the first source may have its own.
    virtual void SetPopupRewardSetData(Config &config, const Sources &sources, std::shared_ptr<RewardSetData> data) = 0;
    // At once, over other popups; behind another showing of rewards it waits its turn.
    virtual void ShowPopup(const Sources &sources, RewardShowOptions options = {}) = 0;
};

}
