#pragma once

#include "Game/UI/CanvasViewType.h"

#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Services/Launch/AssetInstaller.h"

namespace Tarrowby {

// A reward source that shows its rewards itself. While it exists, UnclaimedRewardsService doesn't show them.
class IShowsItsRewards {
public:
    virtual ~IShowsItsRewards() = default;
};

// Shows rewards that were granted but never shown: all that are left from an earlier run, and from this run those whose
// source is in the whitelist.
class IUnclaimedRewardsService {
public:
    virtual ~IUnclaimedRewardsService() = default;
    virtual Norvex::IRewardFlowManager::RewardList GetRewards() const = 0;
};

class UnclaimedRewardsService final : public IUnclaimedRewardsService {
public:
    struct Config {
        // The classes of the sources whose rewards are shown.
        std::vector<const Type *> whitelistTypes;
        static void Describe(TypeDescription<Config> type);
    };

    UnclaimedRewardsService(const Config &config, Norvex::IRewardFlowManager &rewardFlowManager)
        : config(config), rewardFlowManager(rewardFlowManager) {}

    Norvex::IRewardFlowManager::RewardList GetRewards() const override;
    static void Describe(TypeDescription<UnclaimedRewardsService> type);

private:
    Config config;
    Norvex::IRewardFlowManager &rewardFlowManager;
};

// Shows the rewards of one sender, under his name. Rewards without a sender's name are shown together.
struct UnclaimedRewardsPopupConfig : Norvex::UnifiedRewardPopupConfig {
    UnclaimedRewardsPopupConfig();
    static void Describe(TypeDescription<UnclaimedRewardsPopupConfig> type);
};

class UnclaimedRewardsServiceInstaller final
    : public Norvex::AbstractServiceInstaller<IUnclaimedRewardsService, UnclaimedRewardsService> {
public:
    using Config = UnclaimedRewardsService::Config;
    static void Describe(TypeDescription<UnclaimedRewardsServiceInstaller> type);

private:
    void BindDependencies() override { bindServiceNonLazy = true; }
    void SetConfigurationObject() override;

    Config config;
};

}
