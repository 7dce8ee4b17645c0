#include "Game/EventKit/Flow/EventInfoUIFlows.h"
#include "Game/LiveEvents/CandiedOrchard/HarvestSeasonMainQuestModel.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// Opens the popup while the event runs, and after its end if there is still fruit to pick.
class HarvestFestivalUIFlow final : public DefaultEventInfoUIFlow {
public:
    static void Describe(TypeDescription<HarvestFestivalUIFlow> type) { type.Base<DefaultEventInfoUIFlow>(); }

protected:
    void CreateQueue() override {
        const auto *harvest = ModelAs<HarvestSeasonMainQuestModel>();
        if (harvest && (harvest->IsActive() || harvest->HasHarvestAfterQuestEnd()))
            Enqueue(InfoPopupConfig());
    }
};
DESCRIBED_TYPE(HarvestFestivalUIFlow, "Tarrowby.HarvestFestivalUIFlow")

}
