#pragma once

#include "Game/EventKit/IEventTraits.h"

namespace Tarrowby {

// Summarises an event for analytics records about something else, such as a played level.
class IEventTrackingDataSummaryProvider {
public:
    virtual ~IEventTrackingDataSummaryProvider() = default;
    // Null for a null model.
    virtual Dictionary GetTrackingDataSummary(Norvex::IEventModel *model) const = 0;
};

// The base of the components that report events to analytics. Each family of events has a subclass, which provides the
// ids and the quantities.
class BaseEventTracking : public AbstractEventTracking, public IEventTrackingDataSummaryProvider {
public:
    void Activate(Norvex::IEventModel &model) override { TrackStart(model); }
    void Progress(Norvex::IEventModel &model) override { TrackProgress(model); }
    void Complete(Norvex::IEventModel &model) override { TrackProgress(model); }

    // The state in which the player sees the event, or "not_standardized" if its model has none.
    virtual std::string GetStateString(Norvex::IEventModel &model) const;
    virtual std::string GetEventId(Norvex::IEventModel &model) const = 0;
    virtual std::string GetSubEventId(Norvex::IEventModel &model) const { return model.Id(); }
    // In percent; 0 for an event that is no quest.
    virtual int32_t GetCompletionRate(Norvex::IEventModel &model) const;
    virtual int32_t GetRequiredQuantity(Norvex::IEventModel &) const { return 0; }
    virtual std::optional<int32_t> GetCurrentQuantity(Norvex::IEventModel &) const { return {}; }
    virtual int32_t GetRoundsSinceStart(Norvex::IEventModel &) const { return 0; }
    Dictionary GetTrackingDataSummary(Norvex::IEventModel *model) const override;

    static void Describe(TypeDescription<BaseEventTracking> type);

protected:
    virtual void TrackStart(Norvex::IEventModel &model) = 0;
    virtual void TrackProgress(Norvex::IEventModel &model) = 0;
};

}
