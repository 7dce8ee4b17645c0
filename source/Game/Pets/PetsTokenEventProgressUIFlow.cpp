#include "Game/EventKit/Flow/EventProgressUIFlows.h"
#include "Game/Pets/IPetAvatarManager.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

PLAIN_EVENT_POPUP(PetsTokenRewardPopupConfig, PET_TOKEN_REWARD_POPUP)

// Shows the event's rewards in a popup of their own, if designers have set a PetsTokenRewardPopupConfig as
// RewardPopupConfigOverride. That popup takes the rewards from the IRewardFlowManager.
class PetsTokenEventProgressUIFlow final : public DefaultEventProgressUIFlow {
public:
    bool AddRewardsView() override {
        const auto config = std::dynamic_pointer_cast<PetsTokenRewardPopupConfig>(RewardPopupConfigOverride());
        if (!config || !rewardFlowManager || !rewardFlowManager->HasRewards(RewardSources()))
            return false;
        config->ID = EventModel()->Id();
        Enqueue(config);
        return true;
    }

    static void Describe(TypeDescription<PetsTokenEventProgressUIFlow> type) {
        type.Base<DefaultEventProgressUIFlow>();
    }

protected:
    void CreateQueue() override {
        const auto event = ModelAs<IProgressEvent>();
        if (ModelAs<IPetsTokenQuestModel>() && event && event->HasProgressed())
            EnqueueInfo();
        AddRewardsView();
    }
};
DESCRIBED_TYPE(PetsTokenEventProgressUIFlow, "Tarrowby.PetsTokenEventProgressUIFlow")

}
