#pragma once

#include "Engine/Utilities/TimeFormat.h"

#include <algorithm>

namespace Tarrowby {

// The time by which simulated rivals progress. Until the servers have told the time, the rivals only react to the
// player's own wins, since a wrong clock would let them win. Afterwards they catch up.
struct RivalsTime {
    // In Unix time; 0 while it isn't known.
    static int64_t Now() { return ServersTime::IsKnown() ? Norvex::TimeFormat::NowCached() : 0; }
    // The seconds since the last update. 0 if the time wasn't known then.
    static int64_t Since(int64_t lastUpdate) { return lastUpdate == 0 ? 0 : std::max<int64_t>(0, Now() - lastUpdate); }
};

}
