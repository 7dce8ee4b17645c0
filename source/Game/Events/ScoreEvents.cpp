/*
 * Describes the events of a level's score, stars, collection and board statistics under their text
 * names. Adding to the score, adding to the shown score and setting the final score are separate
 * types.
 */
#include "Game/Events/ScoreEvents.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

DESCRIBED_TYPE(IncrementScoreEvent, "Tarrowby.IncrementScoreEvent")
DESCRIBED_TYPE(IncrementScoreUIEvent, "Tarrowby.IncrementScoreUIEvent")
DESCRIBED_TYPE(ForceScoreEvent, "Tarrowby.ForceScoreEvent")
DESCRIBED_TYPE(StarCountChanged, "Tarrowby.StarCountChanged")
DESCRIBED_TYPE(InLevelCollection, "Tarrowby.InLevelCollection")
DESCRIBED_TYPE(BoardStatsUpdated, "Tarrowby.BoardStatsUpdated")
DESCRIBED_TYPE(BoardStatsSaved, "Tarrowby.BoardStatsSaved")

}
