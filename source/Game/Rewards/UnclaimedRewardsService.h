#pragma once

#include "Game/UI/CanvasViewType.h"

#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Services/Launch/AssetInstaller.h"

namespace Tarrowby {

// A source that shows its rewards by itself as long as it lives.
class IShowsItsRewards {
public:
    virtual ~IShowsItsRewards() = default;
};

// Rewards that were granted but never shown: all that an earlier run has left, and of this one those whose source
// deserves a popup of its own.
class IUnclaimedRewardsService {
public:
    virtual ~IUnclaimedRewardsService() = default;
    virtual Norvex::IRewardFlowManager::RewardList GetRewards() const = 0;
};

class UnclaimedRewardsService final : public IUnclaimedRewardsService {
public:
    struct Config {
        // The sources' own classes.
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

// Shows those of one sender, under his name. Those without a name are shown together.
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
