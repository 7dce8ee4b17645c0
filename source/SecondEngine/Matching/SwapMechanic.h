#pragma once

#include "SecondEngine/Core/Mechanic.h"
#include "SecondEngine/Core/SteppedTask.h"
#include "SecondEngine/Events/OrderedEvent.h"

namespace PuzzleGame {

// Exchanges two blocks once the match mechanic has agreed. Both stay locked while the view shows the swap, and then
// change places at once.
class SwapMechanic final : public Mechanic {
public:
    OrderedEvent<Block::Pair> swapped;
    // Raised with the seconds for which the view shows the swap, or its refusal.
    OrderedEvent<Fix64, Block::Pair> onSwapApply, onSwapFailApply;

    Fix64 ViewDuration() const { return MsToSec(viewDuration); }
    void Swap(const Block::Pair &pair);
    // Only shows that the swap was refused.
    void FailSwap(const Block::Pair &pair);

    static void Describe(TypeDescription<SwapMechanic> type);

private:
    SteppedTask Run(Block::Pair pair);

    // Have no effect: views show a refused swap when onSwapFailApply is raised.
    Ref<Trait> failSwapUpParameter, failSwapDownParameter, failSwapLeftParameter, failSwapRightParameter;
    Ref<Trait> movableTrait;
    // Whether a refused swap is shown even if a block can't move.
    bool bounce = false;
    // In milliseconds.
    int32_t viewDuration = 0;
};

// Moves a block into an empty cell. Works like SwapMechanic, which exchanges two blocks.
class MoveToEmptyMechanic final : public Mechanic {
public:
    OrderedEvent<Block, Vector3Int> moved;
    OrderedEvent<Fix64, Block, Vector3Int> onMoveApply, onMoveFailApply;

    Fix64 ViewDuration() const { return MsToSec(viewDuration); }
    void MoveToEmpty(const Block &block, const Vector3Int &cell);
    void FailMove(const Block &block, const Vector3Int &cell);

    static void Describe(TypeDescription<MoveToEmptyMechanic> type);

private:
    SteppedTask Run(Block block, Vector3Int target);
    void AnimateFailMove(const Block &block, const Vector3Int &cell) const;

    // The messages that a refused move sends to the block's view, by the side on which the empty cell lies.
    Ref<Trait> failSwapUpParameter, failSwapDownParameter, failSwapLeftParameter, failSwapRightParameter;
    Ref<Trait> movableTrait;
    bool bounce = false;
    // In milliseconds.
    int32_t viewDuration = 0;
};

}
