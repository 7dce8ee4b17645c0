/*
 * Names the analytics events about live events. GemStartEvent extends TaskUpdateEvent through its
 * base, whereas DailySpecialGemStartEvent extends TaskStartEvent.
 */
#include "Game/Events/GemTrackingEvents.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

DESCRIBED_TYPE(BaseGemTrackingEvent, "Tarrowby.BaseGemTrackingEvent")
DESCRIBED_TYPE(GemStartEvent, "Tarrowby.GemStartEvent")
DESCRIBED_TYPE(GemUpdateEvent, "Tarrowby.GemUpdateEvent")
DESCRIBED_TYPE(DailySpecialGemStartEvent, "Tarrowby.DailySpecialGemStartEvent")
DESCRIBED_TYPE(DailySpecialGemUpdateEvent, "Tarrowby.DailySpecialGemUpdateEvent")

}
