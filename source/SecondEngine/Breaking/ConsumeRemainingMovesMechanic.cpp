/*
 * Spends the moves left after a win on specials, in two phases run by one task. In the first, Run
 * sends moves to shuffled blocks at intervals, and OnArrived turns each block that is still free
 * into a special and queues it. Once all started moves have arrived, the second phase takes the
 * specials from the queue and asks for a hit on one at a time, putting locked ones back for later.
 * Both phases share a Consumption, which lives in the task and holds the queue, the counters and
 * the earliest time of the next hit.
 */
#include "SecondEngine/Breaking/ConsumeRemainingMovesMechanic.h"

#include "Foundation/Describe.h"
#include "SecondEngine/Core/BoardSimulator.h"

namespace PuzzleGame {

void ConsumeRemainingMovesMechanic::Describe(TypeDescription<ConsumeRemainingMovesMechanic> type) {
    using Self = ConsumeRemainingMovesMechanic;
    type.Base<Mechanic>()
        .Fields<&Self::msDelayBetweenBreaks, &Self::msDelayBetweenConsumes, &Self::msMorphDelay,
                &Self::moveMorphBlockDefinitions, &Self::replacementBlockDefinitions, &Self::colorTrait,
                &Self::inheritsColorTrait, &Self::spawnerCell, &Self::morphIn, &Self::tryBreakAt, &Self::spawn,
                &Self::forceBreak>();
}
DESCRIBED_TYPE(ConsumeRemainingMovesMechanic, "PuzzleGame.ConsumeRemainingMovesMechanic")

void ConsumeRemainingMovesMechanic::InitialSetup() {
    delayBetweenBreaks = MsToSec(msDelayBetweenBreaks);
    delayBetweenConsumes = MsToSec(msDelayBetweenConsumes);
    morphDelay = MsToSec(msMorphDelay);
}

void ConsumeRemainingMovesMechanic::ConsumeRemainingMoves(int32_t remainingMoves,
                                                          const GetBlockTransform &getBlockTransform,
                                                          const ConsumeMove &consumeMove, const Action &onComplete) {
    std::vector<Block> blocks;
    // Without moves or replacement definitions the list stays empty and onComplete is called at
    // once. This also keeps a negative count from reaching the casts to size_t below, and an empty
    // list from reaching the random draw in TryMorphBlock.
    if (remainingMoves > 0 && !replacementBlockDefinitions.empty())
        blocks = Simulator().GetShuffledBlocksMatchingDefinitions(moveMorphBlockDefinitions);
    if (blocks.empty())
        return onComplete();
    if (blocks.size() > size_t(remainingMoves))
        blocks.resize(size_t(remainingMoves));
    // Run takes its arguments by value, because the task goes on after this call has returned and
    // the caller's references may be gone.
    Simulator().Scheduler().StartImmediate(Run(std::move(blocks), getBlockTransform, consumeMove, onComplete));
}

SteppedTask ConsumeRemainingMovesMechanic::Run(std::vector<Block> blocksToConsume, GetBlockTransform getBlockTransform,
                                               ConsumeMove consumeMove, Action onComplete) {
    const Scheduler &scheduler = Simulator().Scheduler();
    Consumption consumption;

    for (size_t i = 0; i < blocksToConsume.size(); ++i) {
        const Block block = blocksToConsume[i];
        Transform *view = Simulator().Contains(block) ? getBlockTransform(block) : nullptr;
        // A block that has left the board or has no view is passed over without a delay, and no
        // move is counted for it.
        if (!view || !consumeMove.IsLive())
            continue;
        ++consumption.startedConsumes;
        const Action onArrived(&consumption, [this, &consumption, block] { OnArrived(consumption, block); });
        consumeMove(-1, view, onArrived);
        const Fix64 nextConsumeTime = scheduler.ElapsedTime() + delayBetweenConsumes;
        // After the last block there is no pause, since the loop below waits for the arrivals
        // anyway.
        while (i + 1 < blocksToConsume.size() && scheduler.ElapsedTime() < nextConsumeTime)
            co_await NextTick();
    }
    // Specials are set off only after the last arrival, so the queue doesn't grow through
    // OnArrived while it is being emptied.
    while (consumption.finishedConsumes < consumption.startedConsumes)
        co_await NextTick();

    Queue<Block> &blocksToBreak = consumption.blocksToBreak;
    for (BreakResult result = BreakResult::Success; !blocksToBreak.IsEmpty();) {
        while (scheduler.ElapsedTime() < consumption.nextTime)
            co_await NextTick();
        // The last pass hit nothing, so nextTime may already be over. Waiting for a tick gives
        // locks time to clear and keeps this loop from spinning within one tick.
        if (result != BreakResult::Success)
            co_await NextTick();
        // The count is taken once, so a deferred block that is pushed back isn't tried twice in a
        // pass. With A locked and B free, A goes to the back, B is hit, and A comes up again after
        // delayBetweenBreaks.
        for (size_t count = blocksToBreak.Count(); count > 0; --count) {
            const Block block = blocksToBreak.Pop();
            result = TryBreakBlock(block);
            if (result == BreakResult::Deferred)
                blocksToBreak.Push(block);
            if (result == BreakResult::Success) {
                consumption.nextTime = scheduler.ElapsedTime() + delayBetweenBreaks;
                break;
            }
        }
    }
    onComplete();
}

void ConsumeRemainingMovesMechanic::OnArrived(Consumption &consumption, const Block &block) {
    // Each new special pushes the first hit back: if the last one appears at 2 seconds and
    // morphDelay is 0.5, the hits begin at 2.5 at the earliest.
    if (TryMorphBlock(block, consumption.blocksToBreak))
        consumption.nextTime = Simulator().Scheduler().ElapsedTime() + morphDelay;
    // A move counts as finished even if its block couldn't be changed, otherwise Run would wait
    // for it forever.
    ++consumption.finishedConsumes;
}

bool ConsumeRemainingMovesMechanic::TryMorphBlock(const Block &oldBlock, Queue<Block> &blocksToBreak) {
    BoardSimulator &simulator = Simulator();
    const Vector3Int cell = oldBlock.Cell();
    if (!simulator.Contains(oldBlock) || simulator.IsLocked(cell) || simulator.IsLocked(oldBlock) ||
        simulator.IsCellTraitBool(cell, spawnerCell))
        return false;
    const int32_t index = simulator.Randomizer().CreateInt(0, int32_t(replacementBlockDefinitions.size()));
    const BlockDefinition &definition = *replacementBlockDefinitions[size_t(index)];
    // The colour is read before forceBreak, while the old block is still in place.
    const int32_t color = oldBlock.GetTraitValue(colorTrait);
    forceBreak.Invoke(oldBlock);

    const Block special = definition.CreateBlock(cell);
    special.SetTraits(definition.traits);
    if (definition.traits.GetValue(inheritsColorTrait) == 1)
        special.SetTrait(colorTrait, color);
    special.SetTrait(morphIn, 1);
    spawn.Invoke(special);
    blocksToBreak.Push(special);
    return true;
}

ConsumeRemainingMovesMechanic::BreakResult ConsumeRemainingMovesMechanic::TryBreakBlock(const Block &block) {
    const BoardSimulator &simulator = Simulator();
    // Such a block is dropped from the queue, whereas a locked one is kept and tried again.
    if (!simulator.Contains(block))
        return BreakResult::AlreadyBroken;
    if (simulator.IsLocked(block) || simulator.IsLocked(block.Cell()))
        return BreakResult::Deferred;
    tryBreakAt.Invoke(block.Cell());
    return BreakResult::Success;
}

}
