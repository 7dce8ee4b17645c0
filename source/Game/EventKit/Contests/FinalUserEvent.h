#pragma once

#include "Game/EventKit/Gem/IGemModel.h"

namespace Tarrowby {

// How a contest has ended only the servers know: fetches that event once its time is over. The answer may still be
// Offline, which means that they were not reached.
void FetchFinalUserEvent(IGemModel &model, Delegate<void(IGemModel &model)> success, Action fail);

}
