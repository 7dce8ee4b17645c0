#pragma once

#include "Game/EventKit/BaseEventTracking.h"
#include "Game/Events/GemTrackingEvents.h"

namespace Tarrowby {

// The base of the components by which user events tell analytics: of their beginning, and of each progress that differs
// from the last one. What a family doesn't know stays empty.
class GemTrackingComponent : public BaseEventTracking {
public:
    using Details = BaseGemTrackingEvent::Details;

    // The next progress is told even if nothing has changed.
    void ResetLastUpdateEvent() { lastUpdateEvt.reset(); }

    // With the day on which it began.
    std::string GetSubEventId(Norvex::IEventModel &model) const override;
    int32_t GetRoundsSinceStart(Norvex::IEventModel &model) const override;

    static void Describe(TypeDescription<GemTrackingComponent> type);

protected:
    void TrackStart(Norvex::IEventModel &model) override;
    void TrackProgress(Norvex::IEventModel &model) override;
    // For an event with tiers, after each progress that was told.
    virtual void TryDispatchPreviousTierCompleted(Norvex::IEventModel &) {}

    // None for a model that is no user event.
    virtual std::optional<GemStartEvent> GetPooledEventStartEvent(Norvex::IEventModel &model) const;
    virtual std::optional<GemUpdateEvent> GetPooledUpdateEvent(Norvex::IEventModel &model) const;

    virtual std::string GetScoreType(Norvex::IEventModel &) const { return {}; }
    // "2026-12-24", or empty.
    virtual std::string GetStartDate(Norvex::IEventModel &model) const;
    virtual std::string GetEndDate(Norvex::IEventModel &model) const;
    virtual std::optional<Details> GetStartData(Norvex::IEventModel &) const { return {}; }
    virtual std::optional<Details> GetData(Norvex::IEventModel &) const { return {}; }

private:
    std::optional<GemUpdateEvent> lastUpdateEvt;
};

}
