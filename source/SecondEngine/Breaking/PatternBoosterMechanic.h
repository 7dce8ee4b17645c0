#pragma once

#include "SecondEngine/Breaking/BoosterMechanic.h"
#include "SecondEngine/Breaking/BreakMechanic.h"

namespace PuzzleGame {

// The booster that breaks a pattern, at the cell or from the edge of the board on.
class PatternBoosterMechanic final : public BoosterMechanic, public IInitialSetup {
public:
    OrderedEvent<Vector3Int, Ref<BreakerPattern>> tryBreakAt;
    // For its view: which booster, and how many milliseconds it waits.
    OrderedEvent<Ref<Trait>, int32_t> onTraitBreak;

    void InitialSetup() override;
    // Where there is nothing to break, it isn't used up.
    void Apply(const Vector3Int &inputCell, const Ref<BreakerPattern> &pattern) override;

    static void Describe(TypeDescription<PatternBoosterMechanic> type);

private:
    Ref<BreakMechanic> breakMechanic;
    Ref<Trait> trait;
    int32_t delayMilliseconds = 0;
    // Without one it begins at the cell itself.
    Vector3Int directionToOrigin;
    std::vector<Vector3Int> localInputCells;
};

}
