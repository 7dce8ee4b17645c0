#pragma once

#include "Game/EventKit/IEventTraits.h"

namespace Tarrowby {

// Adds what is known of an event to other records of analytics.
class IEventTrackingDataSummaryProvider {
public:
    virtual ~IEventTrackingDataSummaryProvider() = default;
    // None for no model.
    virtual Dictionary GetTrackingDataSummary(Norvex::IEventModel *model) const = 0;
};

// The base of the components by which events tell analytics. Each family says what it is called and how far it has
// come; a model that is no quest has not come anywhere.
class BaseEventTracking : public AbstractEventTracking, public IEventTrackingDataSummaryProvider {
public:
    void Activate(Norvex::IEventModel &model) override { TrackStart(model); }
    void Progress(Norvex::IEventModel &model) override { TrackProgress(model); }
    void Complete(Norvex::IEventModel &model) override { TrackProgress(model); }

    // "not_standardized" for an event that doesn't tell.
    virtual std::string GetStateString(Norvex::IEventModel &model) const;
    virtual std::string GetEventId(Norvex::IEventModel &model) const = 0;
    virtual std::string GetSubEventId(Norvex::IEventModel &model) const { return model.Id(); }
    // In percent.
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
