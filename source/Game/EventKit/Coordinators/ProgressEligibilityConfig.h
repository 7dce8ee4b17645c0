#pragma once

#include "Foundation/Asset.h"

#include <vector>

namespace Tarrowby {

// The worlds whose levels count for an event.
class ProgressEligibilityConfig final : public DataAsset {
public:
    // See WorldType. An empty list allows none.
    bool IsWorldTypeAllowed(int32_t worldType) const;

    static void Describe(TypeDescription<ProgressEligibilityConfig> type);

private:
    std::vector<int32_t> _allowedWorldTypes;
};

// Whether the level that is played counts for an event. With a configuration the player's newest level does, in its
// worlds; without one the newest outside of side content, or any at all.
bool CountsForProgress(const ProgressEligibilityConfig *config, bool latestDefaultProgressionOnly);

}
