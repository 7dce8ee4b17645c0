#pragma once

#include "Foundation/Signal.h"
#include "GameServices/OptionalText.h"

#include <set>

namespace gs::crm::v3::tracking {

class TrackingEvent;

struct TrackingEventResolvedArgs {
    // Whether the campaign service has taken the report.
    bool Succeeded = false;
};
using TrackingEventHandler = Delegate<void(TrackingEvent &event, const TrackingEventResolvedArgs &args)>;

// Reports to the campaign service when actions start and complete.
class ActionEventTracker {
public:
    virtual ~ActionEventTracker() = default;

    // Applies to later reports only.
    virtual void SetTrackingUrl(const std::string &trackingUrl) = 0;
    // The handler is called once, after the first attempt to send the report. It may be null.
    virtual void TrackStartEvent(const std::string &eventId, const Dictionary &trackingData,
                                 TrackingEventHandler onResolved) = 0;
    virtual void TrackCompleteEvent(const std::string &eventId, const Dictionary &trackingData,
                                    TrackingEventHandler onResolved) = 0;
    // The ids of this player's actions that have completed without the service knowing it yet.
    virtual std::set<std::string> UnreportedCompletions() const = 0;
};

}
