#pragma once

#include "Foundation/Value.h"

// Saves in the player's state what a soak test in the running game changes, so that the next start can restore it if
// the game dies meanwhile.
namespace Tarrowby::BeforeSoakTest {

// Writes the sound settings into `state` and, if withLevel is true, the player's level. Pass false if the player plays
// on during the test, so that he keeps his progress.
void WriteDown(const Dictionary &state, bool withLevel);
// Restores the data. Returns whether this has changed the player's level. The caller has to save the state.
bool PutBack(const Dictionary &state);

}
