/*
 * Counts down the listed kinds of blocks, one step for each Apply, and breaks a block when its
 * interval reaches 0. Count advances the countdown that CountdownOf finds or creates by the
 * block's key. The delay is read once, when the countdown is created, but the interval is read
 * again for each round.
 */
#include "MatchGame/Mechanics/Breaking/BreakInterval.h"

#include "MatchGame/Commands/ViewStateCommands.h"
#include "MatchGame/Simulator/Simulator.h"

#include "Foundation/Describe.h"

namespace MatchGame {

bool BreakInterval::Apply(Queue &queue) {
    // Breaks are collected apart from the warnings, so that blocks due in the same step break
    // together.
    Queue &breakQueue = simulator->NewQueue(Queue::Order::Parallel);
    bool changed = false;
    for (const BreakIntervalSettings::IntervalData &data : settings.intervalData) {
        activeBlocks.clear();
        Board().GetBlocksWithName(IdOf(data.blockDefinition), activeBlocks);
        for (BlockModel *block : activeBlocks)
            changed |= Count(*block, data, queue, breakQueue);
    }
    if (!breakQueue.IsEmpty())
        queue.Enqueue(breakQueue, InSeries);
    return changed;
}

bool BreakInterval::Count(BlockModel &block, const BreakIntervalSettings::IntervalData &data, Queue &queue,
                          Queue &breakQueue) {
    BreakIntervalState::Countdown &countdown = CountdownOf(block, data);
    // A step that lowers the delay leaves the interval alone. With delay 2 and interval 3, steps 1
    // and 2 use up the delay, step 4 plays the warning and step 5 breaks the block.
    if (countdown.delay >= 1) {
        countdown.delay--;
        return false;
    }
    countdown.interval--;
    if (data.animWarning && countdown.interval == 1) {
        queue.Enqueue<AnimateBlock>(InParallel, block, 0u, data.animWarning.Get(), false);
        return true;
    }
    // Plain counting reports no change. An interval that starts at 0 is already -1 here, so it
    // causes no break.
    if (countdown.interval != 0)
        return false;
    // Cleared before the break is tried, so a new interval begins in the next step even if the
    // block can't be broken or survives. The delay stays at 0 and isn't waited for again.
    countdown.isRunning = false;
    BreakContext context;
    context.target = &block;
    context.instigator.Set(&block);
    context.propertyCheck = Properties::Key::Breakable;
    context.viewIndex = -1;
    return simulator->TryBreakBlock(context, 0, breakQueue);
}

BreakIntervalState::Countdown &BreakInterval::CountdownOf(const BlockModel &block,
                                                          const BreakIntervalSettings::IntervalData &data) {
    auto read = [&](BlockDataField::Key key, int32_t min, int32_t max) {
        // With limits 2 and 5, a field of 9 gives 5 and a field of 0 gives 2. If min is greater
        // than max, max wins.
        return std::min(max, std::max(min, block.GetDataField(key, true)));
    };
    auto countdown = std::find_if(state.countdowns.begin(), state.countdowns.end(),
                                  [&](const auto &other) { return other.blockKey == block.key; });
    if (countdown == state.countdowns.end()) {
        const int32_t delay = read(BlockDataField::Key::Delay, data.minDelay, data.maxDelay);
        // Inserting can move the other countdowns in memory, so a reference returned earlier must
        // not be used after this. isRunning starts as false, which makes the code below read the
        // first interval.
        countdown = state.countdowns.insert(countdown, {.blockKey = block.key, .delay = delay});
    }
    if (!std::exchange(countdown->isRunning, true))
        countdown->interval = read(BlockDataField::Key::Interval, data.minInterval, data.maxInterval);
    return *countdown;
}

void BreakIntervalSettings::IntervalData::Describe(TypeDescription<IntervalData> type) {
    type.Fields<&IntervalData::blockDefinition, &IntervalData::minInterval, &IntervalData::maxInterval,
                &IntervalData::minDelay, &IntervalData::maxDelay, &IntervalData::animWarning>();
}

void BreakIntervalSettings::Describe(TypeDescription<BreakIntervalSettings> type) {
    type.Base<MechanicSettings>().Fields<&BreakIntervalSettings::intervalData>();
}
DESCRIBED_TYPE(MechanicDefinitionOf<BreakInterval>, "MatchGame.BreakIntervalDefinition")

}
