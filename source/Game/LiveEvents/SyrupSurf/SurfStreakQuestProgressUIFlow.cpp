#include "Game/EventKit/Flow/EventProgressUIFlows.h"
#include "Game/LiveEvents/SyrupSurf/ISurfStreakQuestModel.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// Shows the progress after a win, unless that is switched off in the event's data.
class SurfStreakQuestProgressUIFlow final : public DefaultEventProgressUIFlow {
public:
    static void Describe(TypeDescription<SurfStreakQuestProgressUIFlow> type) {
        type.Base<DefaultEventProgressUIFlow>();
    }

protected:
    void CreateQueue() override {
        if (const auto streak = ModelAs<ISurfStreakQuestModel>(); streak && streak->EventProgressUIFlowsEnabled())
            DefaultEventProgressUIFlow::CreateQueue();
    }
};
DESCRIBED_TYPE(SurfStreakQuestProgressUIFlow, "Tarrowby.SurfStreakQuestProgressUIFlow")

}
