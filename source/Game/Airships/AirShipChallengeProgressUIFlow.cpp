/*
 * Queues the popups that hand out the rewards of an airship challenge. One config is filled with
 * the rewards of this event's sources and shown first. If it holds more than one reward, a default
 * popup follows, built from the same sources with the airship taken out. With no rewards, nothing
 * is queued and the caller gets false.
 */
#include "Game/Airships/AirshipClaimPopupConfig.h"
#include "Game/EventKit/Flow/EventProgressUIFlows.h"

#include "Engine/Rewards/RewardFlowData.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

// Shows the airship in a first popup, and the other rewards in a second one.
class AirShipChallengeProgressUIFlow final : public DefaultEventProgressUIFlow {
public:
    bool AddRewardsView() override {
        if (!HasRewardsToShow())
            return false;
        const RewardConfig config = RewardPopupConfig();
        rewardFlowManager->SetPopupRewards(*config, RewardSources());
        Enqueue(config);
        if (config->Rewards().size() > 1)
            Enqueue(NewPopupWithoutAirship());
        return true;
    }

    static void Describe(TypeDescription<AirShipChallengeProgressUIFlow> type) {
        type.Base<DefaultEventProgressUIFlow>();
    }

private:
    RewardConfig NewPopupWithoutAirship() const {
        Norvex::IRewardFlowManager::RewardList others = rewardFlowManager->GetRewards(RewardSources());
        // Empty entries stay in the list, since just a known airship key removes one. An airship
        // and 50 coins leave the coins.
        std::erase_if(others, [](const auto &entry) {
            return entry && entry->Reward && entry->Reward->Key == AirshipClaimPopupConfig::REWARD_KEY;
        });
        const RewardConfig config = rewardFlowManager->NewDefaultRewardPopupConfig();
        config->SetRewards(std::move(others));
        return config;
    }
};
DESCRIBED_TYPE(AirShipChallengeProgressUIFlow, "Tarrowby.AirShipChallengeProgressUIFlow")

}
