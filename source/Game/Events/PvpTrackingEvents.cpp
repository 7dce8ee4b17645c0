/*
 * Describes the start and update events of both kinds of competition under their text names.
 */
#include "Game/Events/PvpTrackingEvents.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

DESCRIBED_TYPE(PVPStartEvent, "Tarrowby.PVPStartEvent")
DESCRIBED_TYPE(PVPUpdateEvent, "Tarrowby.PVPUpdateEvent")
DESCRIBED_TYPE(GemPvpStartEvent, "Tarrowby.GemPvpStartEvent")
DESCRIBED_TYPE(GemPvpUpdateEvent, "Tarrowby.GemPvpUpdateEvent")

}
