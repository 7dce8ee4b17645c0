#pragma once

#include "Game/EventKit/Gem/IGemModel.h"

namespace Tarrowby {

// Fetches the event of a contest whose time is over, since only the servers know how it has ended. If they were not
// reached, "success" may be called all the same, with the device's own copy of the event: its Offline is true.
void FetchFinalUserEvent(IGemModel &model, Delegate<void(IGemModel &model)> success, Action fail);

}
