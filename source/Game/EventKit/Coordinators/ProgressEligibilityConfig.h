#pragma once

#include "Foundation/Asset.h"

#include <vector>

namespace Tarrowby {

// The worlds whose levels count for an event.
class ProgressEligibilityConfig final : public DataAsset {
public:
    // Takes a WorldType. If the asset lists no worlds, none is allowed.
    bool IsWorldTypeAllowed(int32_t worldType) const;

    static void Describe(TypeDescription<ProgressEligibilityConfig> type);

private:
    std::vector<int32_t> _allowedWorldTypes;
};

// Whether the current level counts for an event. With config, only the player's newest level counts, in the worlds that
// config allows. Without config, only the newest level outside of side content counts, or any level if
// latestDefaultProgressionOnly is false.
bool CountsForProgress(const ProgressEligibilityConfig *config, bool latestDefaultProgressionOnly);

}
