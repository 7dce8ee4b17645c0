#pragma once

#include "Game/EventKit/IEventTraits.h"

namespace Tarrowby {

// Begins a new run within an event, such as the next card or climb: adds `step` to the run's number. What another
// device still plays of the last run is then discarded, not mixed with the new one.
//
// Call this at once after a win, so that the win stays even if the run's time is over on the other device. Don't call
// it at once after a loss, because the player may have won on the other device.
void BeginRun(IHasStateData &event, int32_t step = 1);
// Returns the number of the run (such as a card or climb) to which an event's data belongs.
int32_t RunIn(const Dictionary &data);
// Whether the player has done more than open the event's windows since the data was as in `before`.
bool HasPlayed(const Dictionary &data, const Dictionary &before);

}
