#pragma once

#include "Engine/Utilities/TimeFormat.h"

#include <algorithm>

namespace Tarrowby {

// By which simulated rivals go on. Until the servers have told it they only answer the player's own wins, since a clock
// that is wrong would let them win; then they catch up.
struct RivalsTime {
    // In Unix time; 0 while it isn't known.
    static int64_t Now() { return ServersTime::IsKnown() ? Norvex::TimeFormat::NowCached() : 0; }
    // In seconds. Those who set out while it wasn't known begin now.
    static int64_t Since(int64_t lastUpdate) { return lastUpdate == 0 ? 0 : std::max<int64_t>(0, Now() - lastUpdate); }
};

}
