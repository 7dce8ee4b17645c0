#pragma once

#include "Game/Player/BothStates.h"

namespace Tarrowby {

// Merges the quests of two devices. If both have played an event, only the quests of the device that is further ahead
// stay; those of the other are discarded. countsRuns is false if the game on one device is too old to count runs.
//
// Rewards that the player got from discarded quests aren't given again (PaidOnce). A season pass that would be lost
// with its quest is kept for the next season.
//
// Returns the prices paid in discarded quests, and removes their PaidOnce records. The caller must give these prices
// back to the player.
Dictionary MergeQuests(const BothStates &states, const Dictionary &paidOnBoth, bool countsRuns);

}
