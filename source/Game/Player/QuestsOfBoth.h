#pragma once

#include "Game/Player/BothStates.h"

namespace Tarrowby {

// Merges the quests of two devices. If both have played an event, all its quests come from the device that is ahead: in
// the round, else in the run, the task, or at last the player's progress. Those of the other device are discarded.
// countsRuns is false if one device has an older version of the game, which counts no runs. The tracks of a season go
// with its quest.
//
// Rewards that the player got from discarded quests aren't given again (PaidOnce). A pass that would be lost with them
// waits for the next season. Returns the prices that he has paid in discarded quests, and removes their PaidOnce
// records. The caller must give these prices back to him.
Dictionary MergeQuests(const BothStates &states, const Dictionary &paidOnBoth, bool countsRuns);

}
