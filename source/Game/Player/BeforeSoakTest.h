#pragma once

#include "Foundation/Value.h"

// What a soak test in the running game changes in stored data. It is written into the player's state before the test
// begins, so that the next start can put it back if the game dies meanwhile.
namespace Tarrowby::BeforeSoakTest {

// Beside some tests the player goes on, and his level isn't theirs to put back.
void WriteDown(const Dictionary &state, bool withLevel);
// Says whether the player's level was another one. Whoever calls it saves the state.
bool PutBack(const Dictionary &state);

}
