#pragma once

#include "Game/Player/BothStates.h"

namespace Tarrowby {

// Where two devices have played an event, its quests are not mixed. All of them stay as on the one where they have come
// further: a newer round first, then a later run, a later task in it, and then what they note of the player's progress.
// Where the other device has an older version of the game, runs don't count: it counts none. The tracks of a season go
// with it.
//
// What was paid there isn't paid again (PaidOnce). A pass that was bought in quests that give way waits for the next
// season. Prices of what has gone with them are taken out of what was paid, and returned: they come back to the player.
Dictionary MergeQuests(const BothStates &states, const Dictionary &paidOnBoth, bool countsRuns);

}
