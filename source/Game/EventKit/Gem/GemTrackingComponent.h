#pragma once

#include "Game/EventKit/BaseEventTracking.h"
#include "Game/Events/GemTrackingEvents.h"

namespace Tarrowby {

// The base class of components that report user events to analytics: when an event begins, and whenever its progress
// has changed.
class GemTrackingComponent : public BaseEventTracking {
public:
    using Details = BaseGemTrackingEvent::Details;

    // Makes sure that the next progress is reported, even if nothing has changed.
    void ResetLastUpdateEvent() { lastUpdateEvt.reset(); }

    // The event's id with the day on which it began.
    std::string GetSubEventId(Norvex::IEventModel &model) const override;
    int32_t GetRoundsSinceStart(Norvex::IEventModel &model) const override;

    static void Describe(TypeDescription<GemTrackingComponent> type);

protected:
    void TrackStart(Norvex::IEventModel &model) override;
    void TrackProgress(Norvex::IEventModel &model) override;
    // Reports the tiers that are complete, for events that have tiers. Called after each reported progress.
    virtual void TryDispatchPreviousTierCompleted(Norvex::IEventModel &) {}

    // What to report to analytics; nullopt for a model that is no user event.
    virtual std::optional<GemStartEvent> GetPooledEventStartEvent(Norvex::IEventModel &model) const;
    virtual std::optional<GemUpdateEvent> GetPooledUpdateEvent(Norvex::IEventModel &model) const;

    virtual std::string GetScoreType(Norvex::IEventModel &) const { return {}; }
    // A date such as "2026-12-24", or empty.
    virtual std::string GetStartDate(Norvex::IEventModel &model) const;
    virtual std::string GetEndDate(Norvex::IEventModel &model) const;
    virtual std::optional<Details> GetStartData(Norvex::IEventModel &) const { return {}; }
    virtual std::optional<Details> GetData(Norvex::IEventModel &) const { return {}; }

private:
    std::optional<GemUpdateEvent> lastUpdateEvt;
};

}
