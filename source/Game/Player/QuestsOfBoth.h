#pragma once

#include "Game/Player/BothStates.h"

namespace Tarrowby {

// Merges the quests of two devices. If both have played an event, its quests are not mixed, but taken from the device
// where they have come further: a newer round first, then a later run, a later task in it, and then what they note of
// the player's progress. countsRuns is false if one device has an older version of the game, which counts no runs. The
// tracks of a season go with its quest.
//
// What the discarded quests have paid isn't paid again (PaidOnce). A pass that was bought in them waits for the next
// season. Prices that were paid in them are removed from the payments and returned, so that the player gets them back.
Dictionary MergeQuests(const BothStates &states, const Dictionary &paidOnBoth, bool countsRuns);

}
