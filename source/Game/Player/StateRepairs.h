#pragma once

#include "Foundation/Value.h"

// What is tidied in the player's state at every start, and after every change by the backend.
namespace Tarrowby::StateRepairs {

// Once there are more than 20 records, those of the levels before this one go, at most 500 at a time. Their
// stars, medals and scores stay known (LevelStars).
void PruneLevelRecords(const Dictionary &state, int32_t firstLevelToKeep);
// A player who has come far, and has hardly a pet, gets them all.
void CatchUpOnPets(const Dictionary &state, int32_t unlockedLevel);
// The lapsed player's achievement starts over when its start cannot be read.
void ResetUnreadableLapse(const Dictionary &state);
// What earlier versions of the game kept, or kept elsewhere.
void RemoveFormerKeys(const Dictionary &state);

}
