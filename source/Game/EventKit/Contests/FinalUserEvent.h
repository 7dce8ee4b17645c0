#pragma once

#include "Game/EventKit/Gem/IGemModel.h"

namespace Tarrowby {

// Fetches the event of a contest whose time is over, since only the servers know how it has ended. The answer may still
// be Offline, which means that the servers were not reached.
void FetchFinalUserEvent(IGemModel &model, Delegate<void(IGemModel &model)> success, Action fail);

}
