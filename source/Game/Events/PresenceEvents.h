#pragma once

#include "Game/Events/FlowEvent.h"

namespace Tarrowby {

// The player's first sign of life after an hour without any, while the game was open. It counts as a start.
struct PlayerReturned : FlowEvent<PlayerReturned> {};

}
