#pragma once

#include "SecondEngine/Breaking/BoosterMechanic.h"
#include "SecondEngine/Core/SteppedTask.h"

namespace PuzzleGame {

class PassThroughMechanic;

// The booster that exchanges any two blocks: the player taps one after the other.
class SwapBoosterMechanic final : public BoosterMechanic, public IInitialSetup {
public:
    // Raised when the first cell is chosen, and when it is given up again.
    OrderedEvent<Vector3Int> onTap, onUntap;
    // Raised for each of the two blocks.
    OrderedEvent<Block> onBlockSwapped;

    void InitialSetup() override;
    void Apply(const Vector3Int &inputCell, const Ref<BreakerPattern> &pattern) override;
    void Cancel();

    static void Describe(TypeDescription<SwapBoosterMechanic> type);

private:
    bool CanSwap(const Vector3Int &cell) const;
    SteppedTask Run(Block::Pair pair, Ref<BreakerPattern> pattern);

    Ref<Trait> movable;
    Ref<PassThroughMechanic> passThrough;
    std::vector<Vector3Int> localInputCells;
};

}
