/*
 * Describes the two events that carry measurements for analytics.
 */
#include "Game/Events/MeasurementEvents.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

DESCRIBED_TYPE(GameStatsEvent, "Tarrowby.GameStatsEvent")
DESCRIBED_TYPE(TimeSpanEvent, "Tarrowby.TimeSpanEvent")

}
