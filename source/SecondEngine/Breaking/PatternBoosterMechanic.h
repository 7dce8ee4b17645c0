#pragma once

#include "SecondEngine/Breaking/BoosterMechanic.h"
#include "SecondEngine/Breaking/BreakMechanic.h"

namespace PuzzleGame {

// A booster that breaks a pattern, which begins at the chosen cell or at the edge of the board.
class PatternBoosterMechanic final : public BoosterMechanic, public IInitialSetup {
public:
    OrderedEvent<Vector3Int, Ref<BreakerPattern>> tryBreakAt;
    // Informs the booster's view: passes the booster's trait, and a delay in milliseconds.
    OrderedEvent<Ref<Trait>, int32_t> onTraitBreak;

    void InitialSetup() override;
    // Breaks the pattern at the cell. If there is nothing to break, the booster isn't used up.
    void Apply(const Vector3Int &inputCell, const Ref<BreakerPattern> &pattern) override;

    static void Describe(TypeDescription<PatternBoosterMechanic> type);

private:
    Ref<BreakMechanic> breakMechanic;
    Ref<Trait> trait;
    int32_t delayMilliseconds = 0;
    // The direction to the edge where the pattern begins. If it is zero, the pattern begins at the cell itself.
    Vector3Int directionToOrigin;
    std::vector<Vector3Int> localInputCells;
};

}
