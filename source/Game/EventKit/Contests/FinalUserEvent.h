#pragma once

#include "Game/EventKit/Gem/IGemModel.h"

namespace Tarrowby {

// Fetches the event of a contest whose time is over, since only the servers know how it has ended. If the servers were
// not reached, "success" gets a model whose event is still Offline.
void FetchFinalUserEvent(IGemModel &model, Delegate<void(IGemModel &model)> success, Action fail);

}
