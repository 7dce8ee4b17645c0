/*
 * Picks from the reward flow the entries that still have to be shown, and fills a popup with those
 * of one sender. GetRewards filters by the source of each entry and leaves the flow itself
 * unchanged. UnclaimedRewardsPopupConfig takes that list and keeps the entries that share the
 * first one's name. The whitelist comes from the installer's configuration object, which
 * UnseenRewards::IsLasting reads as well.
 */
#include "Game/Rewards/UnclaimedRewardsService.h"

#include "Game/Rewards/ShownRewards.h"
#include "Game/Rewards/UnseenRewards.h"

#include "Engine/Rewards/RewardFlowData.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Json.h"

namespace Tarrowby {

using namespace Norvex;

static void ReportMissingSource(const RewardModel *reward) {
    ILogProvider *log = Services::GetLogger<UnclaimedRewardsService>().Error();
    if (!log)
        return;
    const Value written =
        reward ? Dictionary{{"Key", reward->Key}, {"Quantity", reward->Quantity}, {"Data", reward->Data}} : Value();
    // The Error object is made only for its stack text, which becomes part of the message.
    log->LogNoStack(Format("Missing reward source: {0}, stack: {1}", Json::Stringify(written), Error("").StackText()));
}

IRewardFlowManager::RewardList UnclaimedRewardsService::GetRewards() const {
    IRewardFlowManager::RewardList unclaimed;
    for (const std::shared_ptr<RewardFlowData> &entry : rewardFlowManager.Rewards()) {
        // Owed rewards skip the whitelist, because their source class is only a mark for an
        // earlier run.
        if (UnseenRewards::IsOwed(*entry)) {
            unclaimed.push_back(entry);
            continue;
        }
        // If the source object is gone, the cast gives null, and the whitelist decides by the
        // class that the entry still holds.
        if (dynamic_cast<const IShowsItsRewards *>(entry->Source.Get()))
            continue;
        for (const Type *const type : config.whitelistTypes) {
            if (!entry->Source.IsPresent()) {
                ReportMissingSource(entry->Reward.get());
            } else if (entry->Source.Class == type) {
                // The class must match exactly, so a derived source needs its own place in the
                // whitelist. The break keeps an entry from being added twice if a class is listed
                // twice.
                unclaimed.push_back(entry);
                break;
            }
        }
    }
    return RewardFlowDataUtil::GetShowableRewards(std::move(unclaimed));
}

UnclaimedRewardsPopupConfig::UnclaimedRewardsPopupConfig() {
    type = CanvasViewType::UNCLAIMED_REWARDS;
    const ServiceRef<IUnclaimedRewardsService> unclaimed;
    IRewardFlowManager::RewardList rewards = unclaimed ? unclaimed->GetRewards() : IRewardFlowManager::RewardList();
    if (rewards.empty())
        return;
    const auto nameOf = [](const std::shared_ptr<RewardFlowData> &entry) {
        // Nameless purchases get a title of their own, which also keeps them apart from other
        // nameless rewards in the filter below.
        const std::string name = entry->Source.DisplayName.value_or("");
        return name.empty() && entry->Source.Context == RewardConstants::Context::PURCHASE ? "sc_Thanks" : name;
    };
    // The first entry decides whose rewards are shown. Given "Bingo", "" and "Bingo", the popup
    // gets the first and the third.
    const std::string name = nameOf(rewards.front());
    std::erase_if(rewards, [&](const auto &entry) { return nameOf(entry) != name; });
    SetRewards(std::move(rewards));
    if (!name.empty())
        title = name;
}

// Registered under the service's interface, where IsLasting looks it up with the same pair of
// types.
void UnclaimedRewardsServiceInstaller::SetConfigurationObject() {
    Services().SetServiceConfigurationObject<IUnclaimedRewardsService>(std::make_shared<Config>(config));
}

void UnclaimedRewardsService::Config::Describe(TypeDescription<Config> type) { type.Fields<&Config::whitelistTypes>(); }

void UnclaimedRewardsPopupConfig::Describe(TypeDescription<UnclaimedRewardsPopupConfig> type) {
    type.Base<UnifiedRewardPopupConfig>();
}
DESCRIBED_TYPE(UnclaimedRewardsPopupConfig, "Tarrowby.UnclaimedRewardsPopupConfig")

void UnclaimedRewardsService::Describe(TypeDescription<UnclaimedRewardsService> type) {
    type.Interface<IUnclaimedRewardsService>().Constructor<const Config &, IRewardFlowManager &>().Mark(
        ServiceConfigurationAttribute::Of<Config>());
}
DESCRIBED_TYPE(UnclaimedRewardsService, "Tarrowby.UnclaimedRewardsService")

void UnclaimedRewardsServiceInstaller::Describe(TypeDescription<UnclaimedRewardsServiceInstaller> type) {
    type.Base<AssetInstaller>().Fields<&UnclaimedRewardsServiceInstaller::config>();
}
DESCRIBED_TYPE(UnclaimedRewardsServiceInstaller, "Tarrowby.UnclaimedRewardsServiceInstaller")

}
