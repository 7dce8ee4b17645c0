#pragma once

#include "SecondEngine/Core/Fix64.h"
#include "SecondEngine/Core/Trait.h"
#include "SecondEngine/Matching/Shape.h"

#include <vector>

namespace PuzzleGame {

// What a special, a combo or a booster breaks around a cell: one shape after the other, each cell by cell.
class BreakerPattern final : public DataAsset {
public:
    std::vector<Ref<ShapeDefinition>> stages;
    // The delays for each stage in milliseconds. The last value is also used for all later stages.
    std::vector<int32_t> preStageDelays, perCellDelays;

    const TraitFilter &Filter() const { return filter; }
    // Returns the delay for the stage with this index, in seconds; 0 if the list is empty.
    static Fix64 Delay(int32_t index, const std::vector<int32_t> &delays);
    Fix64 PreStageDelay(int32_t index) const {
        return Delay(index, preStageDelays.empty() ? perCellDelays : preStageDelays);
    }
    Fix64 PerCellDelayForStage(int32_t index) const { return Delay(index, perCellDelays); }

    static void Describe(TypeDescription<BreakerPattern> type);

private:
    TraitFilter filter;
};

}
