/*
 * Describes the events with which the game's flow reports progress to analytics, under their text
 * names. RoundMovesEvent derives from RoundEndEvent and adds no fields, so only its type tells a
 * move from the end of a round.
 */
#include "Game/Events/TrackedEvents.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

DESCRIBED_TYPE(AppInitEndEvent, "Tarrowby.AppInitEndEvent")
DESCRIBED_TYPE(GameAchievementEvent, "Tarrowby.GameAchievementEvent")
DESCRIBED_TYPE(RoundEndEvent, "Tarrowby.RoundEndEvent")
DESCRIBED_TYPE(RoundMovesEvent, "Tarrowby.RoundMovesEvent")
DESCRIBED_TYPE(LevelUpEvent, "Tarrowby.LevelUpEvent")
DESCRIBED_TYPE(UnlockEvent, "Tarrowby.UnlockEvent")
DESCRIBED_TYPE(PurchasableUiSeenEvent, "Tarrowby.PurchasableUiSeenEvent")
DESCRIBED_TYPE(CrossPlayAchievementEvent, "Tarrowby.CrossPlayAchievementEvent")
DESCRIBED_TYPE(CrossPlayLoginAttemptEvent, "Tarrowby.CrossPlayLoginAttemptEvent")
DESCRIBED_TYPE(ExperimentCohortSendTrackingEvent, "Tarrowby.ExperimentCohortSendTrackingEvent")

}
