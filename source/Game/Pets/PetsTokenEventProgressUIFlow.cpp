#include "Game/EventKit/Flow/EventProgressUIFlows.h"
#include "Game/Pets/IPetAvatarManager.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

PLAIN_EVENT_POPUP(PetsTokenRewardPopupConfig, PET_TOKEN_REWARD_POPUP)

// Its rewards have a popup of their own, which designers name as the override. What it shows stays with the manager.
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
