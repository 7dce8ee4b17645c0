#pragma once

#include "Foundation/Value.h"

// Remembers stored data that a soak test in the running game changes. It is written into the player's state before the
// test begins, so that the next start can restore it if the game dies meanwhile.
namespace Tarrowby::BeforeSoakTest {

// The player's level is only written down if withLevel is true. A player who plays on during the test has to keep his
// progress.
void WriteDown(const Dictionary &state, bool withLevel);
// Restores the data. Returns whether this has changed the player's level. The caller has to save the state.
bool PutBack(const Dictionary &state);

}
