#pragma once

#include "Engine/Rewards/UnifiedRewardPopupConfig.h"

namespace Norvex {
class IRewardSource;
struct RewardSetData;
}

namespace Tarrowby {

// Keeps the rewards that have been granted until popups have shown them.
class IRewardFlowManager {
public:
    using Config = Norvex::UnifiedRewardPopupConfig;
    using Sources = std::vector<Norvex::IRewardSource *>;

    virtual ~IRewardFlowManager() = default;

    virtual std::shared_ptr<Config> NewDefaultRewardPopupConfig() const = 0;
    virtual const Type &DefaultRewardPopupConfigType() const = 0;

    virtual bool HasRewards(const Sources &sources) const = 0;
    virtual void SetPopupRewards(Config &config, const Sources &sources) = 0;
    // The data may be none, and the first source may have its own.
    virtual void SetPopupRewardSetData(Config &config, const Sources &sources,
                                       std::shared_ptr<Norvex::RewardSetData> data) = 0;

    // They have been shown.
    virtual void RemoveRewards(const Config &config) = 0;

    // The player keeps them, but is not told.
    virtual void RemoveRewards(const Norvex::IRewardSource &source) = 0;
};

}
