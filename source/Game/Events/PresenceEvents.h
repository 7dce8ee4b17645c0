#pragma once

#include "Game/Events/FlowEvent.h"

namespace Tarrowby {

// Sent when the player comes back to the open game after an hour or more without input. This counts as a new start of
// the game.
struct PlayerReturned : FlowEvent<PlayerReturned> {};

// The player now counts as one who has come back after a long absence, or no longer does. Some events are only for such
// players.
struct ReactivationChanged : FlowEvent<ReactivationChanged> {};

}
