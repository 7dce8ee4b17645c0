#include "Game/EventKit/Quests/BaseQuestTracking.h"
#include "Game/LiveEvents/LadderSales/LadderSalesQuestModel.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// Tells analytics of every bundle that the player takes.
class LadderSalesQuestTracking final : public BaseQuestTracking {
public:
    std::string GetEventId(IEventModel &model) const override {
        const auto *const sale = dynamic_cast<const LadderSalesQuestModel *>(&model);
        return sale ? sale->AnalyticsEventName() : "";
    }

    static void Describe(TypeDescription<LadderSalesQuestTracking> type) { type.Base<BaseQuestTracking>(); }

private:
    void TrackProgress(IEventModel &model) override {
        const auto *const sale = dynamic_cast<const LadderSalesQuestModel *>(&model);
        if (!sale)
            return;
        QuestTaskUpdateEvent event;
        event.EventId = sale->AnalyticsEventName() + "_" + sale->AnalyticsCohortName();
        event.SubEventId = sale->GetSubEventIdAnalytics();
        event.CompletionRate = 100;
        event.TaskRequiredQuantity = GetRequiredQuantity(model);
        event.TaskCurrentQuantity = GetCurrentQuantity(model);
        event.RoundsSinceStart = GetRoundsSinceStart(model);
        event.Data = GetData(model);
        event.StartDate = GetStartDate(model);
        event.EndDate = GetEndDate(model);
        event.TaskId = sale->GetCurrentTaskId();
        Services::Event()->Dispatch(event);
    }
};
DESCRIBED_TYPE(LadderSalesQuestTracking, "Tarrowby.LadderSalesQuestTracking")

}
