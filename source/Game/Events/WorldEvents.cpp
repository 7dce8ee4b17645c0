/*
 * Gives the map, world, loading and tier challenge events their descriptions, under fixed names
 * that begin with "Tarrowby.".
 */
#include "Game/Events/WorldEvents.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// The start, in-progress and complete events build on this type and take their two world fields
// from it, so a field added here reaches all three.
DESCRIBED_TYPE(BaseIslandTransitionEvent, "Tarrowby.BaseIslandTransitionEvent")
DESCRIBED_TYPE(IslandTransitionStartEvent, "Tarrowby.IslandTransitionStartEvent")
DESCRIBED_TYPE(IslandTransitionInProgressEvent, "Tarrowby.IslandTransitionInProgressEvent")
DESCRIBED_TYPE(IslandTransitionCompleteEvent, "Tarrowby.IslandTransitionCompleteEvent")
DESCRIBED_TYPE(MapReady, "Tarrowby.MapReady")
DESCRIBED_TYPE(LoadingEvent, "Tarrowby.LoadingEvent")
DESCRIBED_TYPE(LevelLoadedPreAttemptIncrement, "Tarrowby.LevelLoadedPreAttemptIncrement")
DESCRIBED_TYPE(SRCPortalOpenedEvent, "Tarrowby.SRCPortalOpenedEvent")
DESCRIBED_TYPE(SRCPortalClosedEvent, "Tarrowby.SRCPortalClosedEvent")
DESCRIBED_TYPE(DoTierChallengeFlow, "Tarrowby.DoTierChallengeFlow")
DESCRIBED_TYPE(TierChallengeEnter, "Tarrowby.TierChallengeEnter")

}
