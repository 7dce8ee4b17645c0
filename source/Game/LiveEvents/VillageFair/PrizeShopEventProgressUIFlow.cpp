/*
 * Queues the steps of the prize shop's progress flow. The info step comes first, but only if the
 * model is a prize shop that allows its progress popup; the rewards view is added in either case.
 */
#include "Game/EventKit/Flow/EventProgressUIFlows.h"
#include "Game/LiveEvents/VillageFair/IPrizeShopQuestModel.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

class PrizeShopEventProgressUIFlow final : public DefaultEventProgressUIFlow {
public:
    static void Describe(TypeDescription<PrizeShopEventProgressUIFlow> type) {
        type.Base<DefaultEventProgressUIFlow>();
    }

protected:
    void CreateQueue() override {
        if (const auto shop = ModelAs<IPrizeShopQuestModel>(); shop && shop->CanShowProgressPopup())
            EnqueueInfo();
        AddRewardsView();
    }
};
DESCRIBED_TYPE(PrizeShopEventProgressUIFlow, "Tarrowby.PrizeShopEventProgressUIFlow")

}
