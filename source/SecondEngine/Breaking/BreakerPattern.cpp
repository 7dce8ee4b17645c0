/*
 * Describes pattern assets and looks up their stage delays.
 */
#include "SecondEngine/Breaking/BreakerPattern.h"

#include "Foundation/Describe.h"

#include <algorithm>

namespace PuzzleGame {

void BreakerPattern::Describe(TypeDescription<BreakerPattern> type) {
    type.Base<DataAsset>()
        .Fields<&BreakerPattern::stages, &BreakerPattern::preStageDelays, &BreakerPattern::perCellDelays,
                &BreakerPattern::filter>();
}
DESCRIBED_TYPE(BreakerPattern, "PuzzleGame.BreakerPattern")

Fix64 BreakerPattern::Delay(int32_t index, const std::vector<int32_t> &delays) {
    // With delays {100, 50}, stage 0 gets 0.1 seconds, and stages 1, 2 and 3 all get 0.05.
    return delays.empty() ? Fix64() : MsToSec(delays[std::min(size_t(index), delays.size() - 1)]);
}

}
