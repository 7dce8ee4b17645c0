#pragma once

#include <cstdint>

namespace Tarrowby {

// For tools: opens the popup before this level as soon as the map is at rest, whichever level the player has come to.
void ChooseAnyLevel(int32_t level);

}
