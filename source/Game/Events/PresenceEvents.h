#pragma once

#include "Game/Events/FlowEvent.h"

namespace Tarrowby {

// The player's first sign of life after an hour without any, while the game was open. It counts as a start.
struct PlayerReturned : FlowEvent<PlayerReturned> {};

// From now on the player counts as one who has come back after a long absence, or no longer: there may be events for
// such players.
struct ReactivationChanged : FlowEvent<ReactivationChanged> {};

}
