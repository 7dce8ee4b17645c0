#pragma once

#include "SecondEngine/Core/Mechanic.h"
#include "SecondEngine/Core/Queue.h"
#include "SecondEngine/Core/SteppedTask.h"
#include "SecondEngine/Events/OrderedEvent.h"

namespace PuzzleGame {

// The reward for a win with moves left: each move flies to a piece and makes a special of it, and then the specials go
// off one after the other.
class ConsumeRemainingMovesMechanic final : public Mechanic, public IInitialSetup {
public:
    // Returns the transform of a block's view, or null.
    using GetBlockTransform = Delegate<Transform *(const Block &block)>;
    // Shows how one move flies off the counter (the change is -1) to a block, and calls onArrived when it is there.
    using ConsumeMove = Delegate<void(int32_t change, Transform *target, const Action &onArrived)>;

    void InitialSetup() override;
    // Calls onComplete once all specials are set off, or at once if there is nothing to do. The board may still be busy
    // then.
    void ConsumeRemainingMoves(int32_t remainingMoves, const GetBlockTransform &getBlockTransform,
                               const ConsumeMove &consumeMove, const Action &onComplete);

    static void Describe(TypeDescription<ConsumeRemainingMovesMechanic> type);

private:
    enum class BreakResult { Success, AlreadyBroken, Deferred };
    // The progress of one call of ConsumeRemainingMoves. It is a Target: if it is destroyed while moves still fly,
    // their callbacks do nothing.
    struct Consumption : Target {
        Queue<Block> blocksToBreak;
        int32_t startedConsumes = 0, finishedConsumes = 0;
        Fix64 nextTime;
    };

    SteppedTask Run(std::vector<Block> blocksToConsume, GetBlockTransform getBlockTransform, ConsumeMove consumeMove,
                    Action onComplete);
    void OnArrived(Consumption &consumption, const Block &block);
    bool TryMorphBlock(const Block &oldBlock, Queue<Block> &blocksToBreak);
    BreakResult TryBreakBlock(const Block &block);

    // The delays as they are set, in milliseconds; below them the same in seconds.
    int32_t msDelayBetweenBreaks = 0, msDelayBetweenConsumes = 0, msMorphDelay = 0;
    Fix64 delayBetweenBreaks, delayBetweenConsumes, morphDelay;
    // The kinds of blocks that a move can fly to, and the specials that they can become.
    std::vector<Ref<BlockDefinition>> moveMorphBlockDefinitions, replacementBlockDefinitions;
    Ref<Trait> colorTrait;
    // A special with this trait takes the colour of the block that it replaces.
    Ref<Trait> inheritsColorTrait;
    // Blocks on cells with this trait stay as they are.
    Ref<Trait> spawnerCell;
    Ref<Trait> morphIn;
    // Asks for a hit that sets a special off.
    OrderedEvent<Vector3Int> tryBreakAt;
    // Ask to remove the old block, and to add the special.
    OrderedEvent<Block> forceBreak, spawn;
};

}
