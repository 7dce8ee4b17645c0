/*
 * Describes the resting-player and timebox-correction events under their text names.
 */
#include "Game/Events/PrizeEvents.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

DESCRIBED_TYPE(PlayerRests, "Tarrowby.PlayerRests")
DESCRIBED_TYPE(TimeboxMoved, "Tarrowby.TimeboxMoved")

}
