/*
 * Turns the numbers that derived classes supply into analytics events and dispatches them. Both
 * events are filled by Fill, and the update event adds the task's id and the data. A start is
 * reported whatever the numbers are, progress only once the completion rate is above zero.
 */
#include "Game/Achievements/BaseAchievementTracking.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

int32_t BaseAchievementTracking::GetCompletionRate(const IAchievementModel &model) const {
    const int32_t required = GetRequiredQuantity(model);
    // A required quantity of 0 gives 0 and avoids the division, and a missing current quantity
    // counts as 0. The cast cuts off the fraction, so 1 of 3 gives 33. Nothing caps the result: 3
    // of 2 gives 150.
    return required == 0 ? 0 : int32_t(float(GetCurrentQuantity(model).value_or(0)) / float(required) * 100.f);
}

void BaseAchievementTracking::Fill(AchievementStartEvent &event, const IAchievementModel &model) const {
    event.EventId = GetEventId(model);
    event.SubEventId = GetSubEventId(model);
    event.TaskRequiredQuantity = GetRequiredQuantity(model);
    event.TaskCurrentQuantity = GetCurrentQuantity(model);
    event.CompletionRate = GetCompletionRate(model);
}

void BaseAchievementTracking::TrackStart(IAchievementModel &model) {
    AchievementStartEvent event;
    Fill(event, model);
    Norvex::Services::Event()->Dispatch(event);
}

void BaseAchievementTracking::TrackProgress(IAchievementModel &model) {
    // Progress below one percent isn't reported either, since 1 of 200 comes out as 0.
    if (GetCompletionRate(model) > 0)
        DispatchUpdateEvent(model);
}

void BaseAchievementTracking::DispatchUpdateEvent(const IAchievementModel &model) const {
    AchievementUpdateEvent event;
    Fill(event, model);
    event.TaskId = GetTaskId(model);
    event.Data = GetData(model);
    Norvex::Services::Event()->Dispatch(event);
}

void BaseAchievementTracking::Describe(TypeDescription<BaseAchievementTracking> type) { type.Base<DataAsset>(); }
DESCRIBED_TYPE(BaseAchievementTracking, "Tarrowby.BaseAchievementTracking")
DESCRIBED_TYPE(AchievementStartEvent, "Tarrowby.AchievementStartEvent")
DESCRIBED_TYPE(AchievementUpdateEvent, "Tarrowby.AchievementUpdateEvent")

}
