#pragma once

#include "Game/Player/BothStates.h"

namespace Tarrowby {

// Merges the quests of two devices. If both have played an event, its quests are not mixed, but taken from the device
// that is ahead: in the round, else in the run, the task, or at last the player's progress. countsRuns is false if one
// device has an older version of the game, which counts no runs. The tracks of a season go with its quest.
//
// What the discarded quests have paid isn't paid again (PaidOnce). A pass that was bought in them waits for the next
// season. Returns the prices paid in them that the caller must give back to the player, and removes their PaidOnce
// records.
Dictionary MergeQuests(const BothStates &states, const Dictionary &paidOnBoth, bool countsRuns);

}
