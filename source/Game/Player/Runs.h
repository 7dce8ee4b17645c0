#pragma once

#include "Game/EventKit/IEventTraits.h"

namespace Tarrowby {

// Begins an event's next run, such as a new card or climb: adds `step` to the run's number. Whatever another device
// still does in the last run is then discarded. So call this at once after a win, but not after a loss: the player may
// have won that run on the other device.
void BeginRun(IHasStateData &event, int32_t step = 1);
// Returns the number of the run (such as a card or climb) to which an event's data belongs.
int32_t RunIn(const Dictionary &data);
// Whether the player has done more than open the event's windows since the data was as in `before`.
bool HasPlayed(const Dictionary &data, const Dictionary &before);

}
