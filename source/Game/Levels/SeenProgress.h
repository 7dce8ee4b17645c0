#pragma once

namespace Tarrowby {

// The player has seen how far the live events and the achievements have come, but for those events whose milestone the
// map had no room for.
void RefreshLastProgress();

}
