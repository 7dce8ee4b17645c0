/*
 * Chooses the block data that a board spawns next: one fixed block, the next of a queue, a block
 * whose interval has passed, one that the goals still need, or the first answer from a list of
 * other factories. The base class's Create calls GetBlockData and builds a live block from the
 * result. The returned pointers lead into the settings that each factory holds, so running state
 * that contains such pointers must be copied together with its settings. In the sequence and
 * interval factories GetBlockData advances that state, so asking for data already uses up a turn.
 */
#include "MatchGame/Board/BlockModelFactories.h"

#include "MatchGame/Board/BoardModel.h"
#include "MatchGame/Simulator/Simulator.h"

#include "Foundation/Describe.h"

namespace MatchGame {

const BlockData *SimpleBlockModelFactory::GetBlockData(RandomGenerator &) {
    const bool isDisabled = !settings->block.enabled || Board().spawningState.IsBlockDisabled(settings->block);
    return isDisabled ? nullptr : &settings->block;
}

// A disabled block gives 0 here, which is the same as a block whose first index is 0. The list
// below tells the two apart, because it stays empty.
int32_t SimpleBlockModelFactory::GetRandomIndex(RandomGenerator &random, int32_t) {
    const BlockData *block = GetBlockData(random);
    return block ? block->FirstVariantIndex() : 0;
}

void SimpleBlockModelFactory::GetRandomIndexList(RandomGenerator &random, std::vector<int32_t> &list, int32_t, bool) {
    list.clear();
    if (const BlockData *block = GetBlockData(random))
        list.push_back(block->FirstVariantIndex());
}

void SequenceBlockModelFactory::Initialize(BoardModel &board, int32_t instanceId, int32_t dynamicRatio) {
    // The base must run first: GenerateQueue shuffles with the board's random generator and needs
    // the board pointer. Reinitialize also comes through here, so it starts the sequence from the
    // beginning.
    BlockModelFactory::Initialize(board, instanceId, dynamicRatio);
    GenerateQueue();
}

void SequenceBlockModelFactory::GenerateQueue() {
    next = 0;
    queue.clear();
    for (const BlockData &block : settings->blocks)
        queue.push_back(&block);
    // Disabled blocks take part in the shuffle, so that disabling one doesn't change the order of the others.
    if (settings->randomize)
        ShuffleList(queue, Board().random);
    // If no block is enabled the queue ends up empty, and CanSpawn stays false even with repeat.
    std::erase_if(queue, [](const BlockData *block) { return !block->enabled; });
}

const BlockData *SequenceBlockModelFactory::GetBlockData(RandomGenerator &) {
    if (!CanSpawn())
        return nullptr;
    const BlockData *block = queue[next++];
    // Refilling now, not at the next call, keeps CanSpawn true between rounds. With blocks A and
    // B, the call that returns B already leaves next at 0. The block survives the clearing of the
    // queue, since it lies in the settings.
    if (settings->repeat && !CanSpawn())
        GenerateQueue();
    return block;
}

void SequenceBlockModelFactory::CopyState(const BlockModelFactory &source) {
    BlockModelFactory::CopyState(source);
    const auto &original = static_cast<const SequenceBlockModelFactory &>(source);
    // The queue points into the source's settings. Sharing them keeps the pointers valid even if
    // the source is destroyed first.
    settings = original.settings;
    queue = original.queue;
    next = original.next;
}

const BlockData *IntervalBlockModelFactory::GetBlockData(RandomGenerator &random) {
    // Negative bounds count as 0. If the minimum exceeds the maximum, the maximum serves as the
    // lower bound too: 5 and 3 lead to NextInt(3, 4).
    auto drawInterval = [&](const BlockInterval &block) {
        const int32_t low = std::max(0, block.intervalMin);
        const int32_t high = std::max(0, block.intervalMax);
        return random.NextInt(std::min(low, high), high + 1);
    };
    // Filled on the first call, as the intervals need a random generator. Starting at -1 makes a
    // block with interval 3 due when the counter is 2, because 2 - (-1) = 3.
    if (intervals.empty()) {
        for (const BlockInterval &block : settings->blocks)
            intervals.push_back({&block, drawInterval(block), -1});
    }
    const BoardSpawningState &spawning = Board().spawningState;
    // The first due block in the order of the settings wins; others that are due keep waiting for
    // a later call. A due block that the spawning state disables also keeps its lastSpawned, so it
    // is still due once it is allowed again.
    for (Interval &interval : intervals) {
        const BlockData &block = interval.block->block;
        const bool isDue = spawning.intervalCounter - interval.lastSpawned >= interval.interval;
        if (!isDue || !block.enabled || spawning.IsBlockDisabled(block))
            continue;
        interval.lastSpawned = spawning.intervalCounter;
        interval.interval = drawInterval(*interval.block);
        return &block;
    }
    return nullptr;
}

void IntervalBlockModelFactory::CopyState(const BlockModelFactory &source) {
    BlockModelFactory::CopyState(source);
    const auto &original = static_cast<const IntervalBlockModelFactory &>(source);
    // As with the queue of a sequence, the copied intervals point into these settings, so both
    // must come from the same source.
    settings = original.settings;
    intervals = original.intervals;
}

const BlockData *ObjectiveBlockModelFactory::GetBlockData(RandomGenerator &random) {
    const Simulator *simulator = Board().simulator;
    // With a threshold of 5, 4 moves left force the block and 5 leave it to chance. The goals play
    // no part here; CanSpawn checks them, and BlockModelFactoryList asks it first.
    if (simulator && simulator->CurrentMoveCount() < settings->forceSpawnRemainingMove)
        return &settings->objectiveBlock;
    return random.NextInt(0, 99) < settings->spawnRatePercent ? &settings->objectiveBlock : nullptr;
}

bool ObjectiveBlockModelFactory::CanSpawn() {
    const NameId name = IdOf(settings->objectiveBlock.blockDefinition);
    const BlockGoalSet *goals = Board().simulator ? Board().simulator->GetBlockGoalSet() : nullptr;
    if (!goals || Board().spawningState.IsBlockDisabled(name))
        return false;
    onBoard.clear();
    Board().GetBlocksWithName(name, onBoard);
    auto present = static_cast<int32_t>(onBoard.size());
    if (Board().GetProperties().GetBoolFromBlockName(name, Properties::Key::CollectGoalEachStack)) {
        for (const BlockModel *block : onBoard)
            present += block->GetHp(true);
    }
    // The comparison is strict: with a goal count of 3, a present count of 2 allows another block
    // and 3 stops it.
    return goals->GetGoalCount(name, settings->objectiveBlock.FirstVariantIndex()) > present;
}

// Visits the factories in the order of the settings until a visitor returns true, passing over
// those that can't spawn. This list's own number is part of the owner, so a unique definition gets
// a separate factory for each list that is numbered differently.
template <typename Visitor>
bool BlockModelFactoryList::AnyFactory(Visitor visit) {
    for (const Ref<BlockModelFactoryDefinition> &definition : settings->factories) {
        BlockModelFactory *factory =
            Board().GetBlockModelFactory(definition.Get(), {FactoryOwner::Kind::Factory, InstanceId()});
        if (factory && factory->CanSpawn() && visit(*factory))
            return true;
    }
    return false;
}

const BlockData *BlockModelFactoryList::GetBlockData(RandomGenerator &random) {
    const BlockData *found = nullptr;
    // A factory may be able to spawn and still return null, as when no interval is due. The search
    // then goes on to the next one.
    AnyFactory([&](BlockModelFactory &factory) { return (found = factory.GetBlockData(random)) != nullptr; });
    return found;
}

bool BlockModelFactoryList::AllowBlockInjection() {
    bool allows = false;
    AnyFactory([&](BlockModelFactory &factory) {
        // Only the first factory that can spawn has a say, because the visitor stops there. If
        // none can, the answer is false.
        allows = factory.AllowBlockInjection();
        return true;
    });
    return allows;
}

bool BlockModelFactoryList::CanSpawn() {
    return AnyFactory([](BlockModelFactory &) { return true; });
}

void SimpleBlockModelFactory::Settings::Describe(TypeDescription<Settings> type) { type.Fields<&Settings::block>(); }
DESCRIBED_TYPE(BlockModelFactoryDefinitionOf<SimpleBlockModelFactory>, "MatchGame.SimpleBlockModelFactoryDefinition")

void SequenceBlockModelFactory::Settings::Describe(TypeDescription<Settings> type) {
    // Only the settings are described. The queue and its position are running state, which
    // CopyState hands to a clone.
    type.Fields<&Settings::randomize, &Settings::repeat, &Settings::blocks>();
}
DESCRIBED_TYPE(BlockModelFactoryDefinitionOf<SequenceBlockModelFactory>,
               "MatchGame.SequenceBlockModelFactoryDefinition")

void IntervalBlockModelFactory::BlockInterval::Describe(TypeDescription<BlockInterval> type) {
    type.Fields<&BlockInterval::block, &BlockInterval::intervalMin, &BlockInterval::intervalMax>();
}
void IntervalBlockModelFactory::Settings::Describe(TypeDescription<Settings> type) { type.Fields<&Settings::blocks>(); }
DESCRIBED_TYPE(BlockModelFactoryDefinitionOf<IntervalBlockModelFactory>,
               "MatchGame.IntervalBlockModelFactoryDefinition")

void ObjectiveBlockModelFactory::Settings::Describe(TypeDescription<Settings> type) {
    type.Fields<&Settings::spawnRatePercent, &Settings::forceSpawnRemainingMove, &Settings::objectiveBlock>();
}
DESCRIBED_TYPE(BlockModelFactoryDefinitionOf<ObjectiveBlockModelFactory>,
               "MatchGame.ObjectiveBlockModelFactoryDefinition")

void BlockModelFactoryList::Settings::Describe(TypeDescription<Settings> type) { type.Fields<&Settings::factories>(); }
DESCRIBED_TYPE(BlockModelFactoryDefinitionOf<BlockModelFactoryList>, "MatchGame.BlockModelFactoryListDefinition")

}
