#pragma once

#include "SecondEngine/Core/Mechanic.h"
#include "SecondEngine/Core/Queue.h"
#include "SecondEngine/Core/SteppedTask.h"
#include "SecondEngine/Events/OrderedEvent.h"

namespace PuzzleGame {

// What a win with moves left is worth: each of them flies to a piece and makes a special of it, and then these go off
// one after the other.
class ConsumeRemainingMovesMechanic final : public Mechanic, public IInitialSetup {
public:
    // Where the view of a block is, or none.
    using GetBlockTransform = Delegate<Transform *(const Block &block)>;
    // Shows how one move flies off the counter (the change is -1) to a block, and tells when it has arrived.
    using ConsumeMove = Delegate<void(int32_t change, Transform *target, const Action &onArrived)>;

    void InitialSetup() override;
    // The last callback comes once all specials are set off, or at once where there is nothing to do. The board may
    // still be busy then.
    void ConsumeRemainingMoves(int32_t remainingMoves, const GetBlockTransform &getBlockTransform,
                               const ConsumeMove &consumeMove, const Action &onComplete);

    static void Describe(TypeDescription<ConsumeRemainingMovesMechanic> type);

private:
    enum class BreakResult { Success, AlreadyBroken, Deferred };
    // Of one win. A move may arrive after it has gone.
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

    // In milliseconds, and then in seconds.
    int32_t msDelayBetweenBreaks = 0, msDelayBetweenConsumes = 0, msMorphDelay = 0;
    Fix64 delayBetweenBreaks, delayBetweenConsumes, morphDelay;
    // The kinds that a move can fly to, and the specials that come of it.
    std::vector<Ref<BlockDefinition>> moveMorphBlockDefinitions, replacementBlockDefinitions;
    Ref<Trait> colorTrait;
    // A special with it keeps the colour.
    Ref<Trait> inheritsColorTrait;
    // Blocks on such cells stay as they are.
    Ref<Trait> spawnerCell;
    Ref<Trait> morphIn;
    // Sets a special off.
    OrderedEvent<Vector3Int> tryBreakAt;
    // The old block goes, and the special comes.
    OrderedEvent<Block> forceBreak, spawn;
};

}
