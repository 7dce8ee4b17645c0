/*
 * Turns moments in the life of the daily tasks into analytics reports, with the progress methods
 * differing only in the name that they pass to TrackProgress.
 */
#pragma once

#include "Engine/LiveEvents/IEventModel.h"
#include "Foundation/Asset.h"

namespace Tarrowby {

// The component of the daily tasks that reports their beginning and progress to analytics.
class DailySpecialGemTracking final : public DataAsset, public Norvex::IEventModelHolder {
public:
    Norvex::IEventModel *EventModel() const override { return eventModel; }
    void SetEventModel(Norvex::IEventModel *model) override { eventModel = model; }

    void TrackStart();
    void TrackProgress(std::string subEventId);

    // These names are sent unchanged as SubEventId, so a new spelling here changes the reported
    // data.
    void TrackTaskProgressed() { TrackProgress("task_progressed"); }
    void TrackTaskCompleted() { TrackProgress("task_completed"); }
    void TrackAllTasksCompleted() { TrackProgress("event_completed"); }
    void TrackUserRewardClaim() { TrackProgress("user_claim"); }
    void TrackRewardsForceClaim() { TrackProgress("event_auto_end"); }

    static void Describe(TypeDescription<DailySpecialGemTracking> type);

private:
    template <typename Event>
    Event Make() const;

    // Accepts a model of any kind; the methods cast it before they use it.
    Norvex::IEventModel *eventModel = nullptr;
};

}
