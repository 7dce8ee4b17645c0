#pragma once

#include <cstdint>

namespace Tarrowby {

// For tools: has the card of this level shown as soon as the map is at rest, whichever level the player has come to.
void ChooseAnyLevel(int32_t level);

}
