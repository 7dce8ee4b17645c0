/*
 * Builds the analytics events of the daily tasks and dispatches them through the event service.
 * Make fills in what the events have in common, and TrackProgress adds the occasion and a snapshot
 * of the tasks. The values are read from the model at the moment of the call, so a task has to be
 * up to date before its progress is reported.
 */
#include "Game/LiveEvents/DailySpecials/DailySpecialGemTracking.h"

#include "Game/Events/GemTrackingEvents.h"
#include "Game/Levels/LevelDataPayload.h"
#include "Game/LiveEvents/DailySpecials/DailySpecialGemModel.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

template <typename Event>
Event DailySpecialGemTracking::Make() const {
    Event event;
    // Without a gem model the ID and the dates keep their defaults, but the level is still filled
    // in and the event is still sent.
    if (const auto *gem = dynamic_cast<const IGemModel *>(eventModel)) {
        // A time that isn't set becomes an empty text.
        const auto day = [](const std::optional<DateTime> &time) { return time ? ToText(*time, "yyyy-MM-dd") : ""; };
        event.EventId = gem->GemUserEvent()->Id;
        event.StartDate = day(gem->GemUserEvent()->StartsAt);
        event.EndDate = day(gem->GemUserEvent()->EndsAt);
    }
    event.LevelCD = ServiceRef<ILevelDataPayload>()->CurrentLevel();
    return event;
}

void DailySpecialGemTracking::TrackStart() { Services::Event()->Dispatch(Make<DailySpecialGemStartEvent>()); }

void DailySpecialGemTracking::TrackProgress(std::string subEventId) {
    auto event = Make<DailySpecialGemUpdateEvent>();
    event.SubEventId = std::move(subEventId);
    // Only this model has tasks to list; with another one the event goes out without Data.
    if (const auto *dailySpecials = dynamic_cast<const DailySpecialGemModel *>(eventModel)) {
        const List tasks;
        // The rate is a percentage: a progress of 3 towards a goal of 4 gives 75, and a complete
        // task gives 100.
        for (const DailySpecialTaskPtr &task : dailySpecials->Tasks)
            tasks.Add(Dictionary{{"goal_objective", task->ScoreType},
                                 {"goal_current_qty", task->Progress},
                                 {"goal_req_qty", task->Goal},
                                 {"goal_comp_rate", task->Fraction() * 100}});
        event.Data = {{"goal_completion_progress", tasks}, {"difficulty_bucket", dailySpecials->CurrentBucketIndex}};
    }
    Services::Event()->Dispatch(event);
}

void DailySpecialGemTracking::Describe(TypeDescription<DailySpecialGemTracking> type) { type.Base<DataAsset>(); }
DESCRIBED_TYPE(DailySpecialGemTracking, "Tarrowby.DailySpecialGemTracking")

}
