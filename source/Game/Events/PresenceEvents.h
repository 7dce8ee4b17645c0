#pragma once

#include "Game/Events/FlowEvent.h"

namespace Tarrowby {

// The player's first sign of life after an hour without any, while the game was open. It counts as a start.
struct PlayerReturned : FlowEvent<PlayerReturned> {};

// The player now counts as one who has come back after a long absence, or no longer does. Some events are only for such
// players.
struct ReactivationChanged : FlowEvent<ReactivationChanged> {};

}
