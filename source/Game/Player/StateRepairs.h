#pragma once

#include "Foundation/Value.h"

// What is tidied in the player's state at every start, and after every change by the backend.
namespace Tarrowby::StateRepairs {

// If there are more than 20 records, removes those of the levels before firstLevelToKeep, at most 500 at a time. Their
// stars, medals and scores stay known (LevelStars).
void PruneLevelRecords(const Dictionary &state, int32_t firstLevelToKeep);
// Gives all pets to a player who has come far and has hardly any.
void CatchUpOnPets(const Dictionary &state, int32_t unlockedLevel);
// Resets the lapsed player's gifts if their start time can't be read.
void ResetUnreadableLapse(const Dictionary &state);
// Removes keys that only earlier versions of the game used.
void RemoveFormerKeys(const Dictionary &state);

}
