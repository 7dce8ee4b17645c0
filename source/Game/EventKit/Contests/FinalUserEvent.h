#pragma once

#include "Game/EventKit/Gem/IGemModel.h"

namespace Tarrowby {

// Fetches the event of a contest that is over, since only the servers know its result. If they can't be reached,
// "success" may still be called, with the device's own copy, whose Offline is true.
void FetchFinalUserEvent(IGemModel &model, Delegate<void(IGemModel &model)> success, Action fail);

}
