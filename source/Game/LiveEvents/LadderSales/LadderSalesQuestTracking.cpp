/*
 * Turns one taken bundle into a quest task event for analytics, joining ids read from the sale to
 * quantities, rounds and dates that the tracker works out, and dispatches it through the event
 * service.
 */
#include "Game/LiveEvents/LadderSales/LadderSalesQuestTracking.h"

#include "Game/LiveEvents/LadderSales/LadderSalesQuestModel.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

std::string LadderSalesQuestTracking::GetEventId(IEventModel &model) const {
    // An event model of another kind gets an empty id.
    const auto *const sale = dynamic_cast<const LadderSalesQuestModel *>(&model);
    return sale ? sale->AnalyticsEventName() : "";
}

void LadderSalesQuestTracking::TierCollected(LadderSalesQuestModel &sale) const {
    QuestTaskUpdateEvent event;
    // In three-tier mode with no cohort configured, this gives "ladder_sales_defaultCohort".
    event.EventId = sale.AnalyticsEventName() + "_" + sale.AnalyticsCohortName();
    event.SubEventId = sale.GetSubEventIdAnalytics();
    // A bundle is taken whole, so no partial rate is ever reported.
    event.CompletionRate = 100;
    event.TaskRequiredQuantity = GetRequiredQuantity(sale);
    event.TaskCurrentQuantity = GetCurrentQuantity(sale);
    event.RoundsSinceStart = GetRoundsSinceStart(sale);
    event.Data = GetData(sale);
    event.StartDate = GetStartDate(sale);
    event.EndDate = GetEndDate(sale);
    event.TaskId = sale.GetCurrentTaskId();
    Services::Event()->Dispatch(event);
}

void LadderSalesQuestTracking::Describe(TypeDescription<LadderSalesQuestTracking> type) {
    type.Base<BaseQuestTracking>();
}
DESCRIBED_TYPE(LadderSalesQuestTracking, "Tarrowby.LadderSalesQuestTracking")

}
