#pragma once

#include "Game/EventKit/IEventTraits.h"

namespace Tarrowby {

// For an event that begins anew within itself, such as with the next card or climb: what another device still plays of
// the last one gives way, and is not mixed into it. Whatever he wins there begins the next run at once. Then it stays
// won, though the other device has let its time run out. A loss begins none, since he may have won over there. A
// greater step outweighs so many small ones.
void BeginRun(IHasStateData &event, int32_t step = 1);
// Its number in an event's data.
int32_t RunIn(const Dictionary &data);
// Whether the player has done more since than open its windows.
bool HasPlayed(const Dictionary &data, const Dictionary &before);

}
