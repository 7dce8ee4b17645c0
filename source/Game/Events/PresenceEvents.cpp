/*
 * Describes two events without data about returning players.
 */
#include "Game/Events/PresenceEvents.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

DESCRIBED_TYPE(PlayerReturned, "Tarrowby.PlayerReturned")
DESCRIBED_TYPE(ReactivationChanged, "Tarrowby.ReactivationChanged")

}
