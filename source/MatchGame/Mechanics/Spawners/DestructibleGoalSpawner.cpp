/*
 * Keeps count of the items that the level's goals still want, and lets hits on the spawners pay
 * them off one at a time. The count is made once, by whichever of Finalize and Apply runs first.
 * After that OnBreakBlock lowers state.numGoals, and the next Apply passes the change on: it
 * refreshes what the spawners show, or breaks them all and turns the mechanic off when nothing is
 * left. Spawners are kept by id and looked up on the board at each use, so an id in
 * state.activeBlocks must belong to a block that is still there.
 */
#include "MatchGame/Mechanics/Spawners/DestructibleGoalSpawner.h"

#include "MatchGame/Commands/CharacterCommands.h"
#include "MatchGame/Effects/DefaultBreakActionDefinition.h"
#include "MatchGame/Effects/GoalTargetRules.h"
#include "MatchGame/Mechanics/Spawners/Spawning.h"
#include "MatchGame/Simulator/Simulator.h"

#include "Foundation/Describe.h"

namespace MatchGame {

void DestructibleGoalSpawner::Initialize() {
    Blocks spawners;
    GatherKinds(Board(), settings.destructibleBlockSpawners, spawners);
    // Without spawners the mechanic stays off, and the other entry points return before they touch
    // the state.
    isEnabled = !spawners.empty();
    state.config = Board().TryGetDefinitionOfType<GoalContainerConfigDefinition>();
    for (const BlockModel *spawner : spawners)
        state.activeBlocks.push_back(spawner->Id());
}

// Adds up the goals for the kinds in blocksSpawned. If the level has a config, a larger GoalCount
// on a spawner replaces the sum: with goals of 10 and 5 and spawners that say 20 and 12, 15
// becomes 20.
void DestructibleGoalSpawner::CountGoals() {
    const BlockGoalSet *goals = simulator->GetBlockGoalSet();
    for (const Ref<BlockDefinition> &kind : settings.blocksSpawned)
        state.numGoals += goals ? goals->GetGoalCount(IdOf(kind), 0) : 0;
    for (BlockId spawner : state.activeBlocks) {
        if (state.config)
            state.numGoals =
                std::max(state.numGoals, Board().Find(spawner)->GetDataField(BlockDataField::Key::GoalCount, true));
    }
    state.lastNumGoals = state.numGoals;
}

// Apply calls this too, so the flag is needed: CountGoals adds to numGoals, and a second run would
// count the goals twice.
void DestructibleGoalSpawner::Finalize(Queue &queue) {
    if (!isEnabled || std::exchange(state.finalized, true))
        return;
    CountGoals();
    UpdateGoalData(queue.delay, queue);
}

bool DestructibleGoalSpawner::Apply(Queue &queue) {
    if (!isEnabled || simulator->GetBoolData(Simulator::DataKey::GameOver))
        return false;
    Finalize(queue);
    if (state.numGoals > 0) {
        // Several hits between two calls give one refresh. If lastNumGoals is 9 and numGoals is 6,
        // the exchange returns 9 and stores 6, so the next call finds them equal.
        if (std::exchange(state.lastNumGoals, state.numGoals) != state.numGoals)
            UpdateGoalData(queue.delay, queue);
        return false;
    }
    // Also reached on the first call if no item is wanted. As numGoals is below 1 by now,
    // OnBreakBlock ignores the breaks that Destroy causes.
    for (BlockId spawner : state.activeBlocks)
        Destroy(*Board().Find(spawner), queue);
    state.activeBlocks.clear();
    isEnabled = false;
    return true;
}

void DestructibleGoalSpawner::OnBreakBlock(BreakContext &context, uint32_t delay, Queue &queue) {
    if (!isEnabled || state.numGoals < 1 || !context.target)
        return;
    const BlockModel &block = *context.target;
    const bool isSpawner = std::ranges::count(state.activeBlocks, block.Id());
    BlockModel *item = isSpawner ? CreateItem(block) : nullptr;
    // Each released item lowers numGoals once: when it breaks, if its kind is in blocksSpawned; otherwise now.
    const bool countsLater = item && ContainsName(settings.blocksSpawned, item->name);
    // A spawner that has no item to release, or one of a kind that isn't listed, still pays off
    // one. From 3, such a hit leaves 2 here; a hit that releases a listed kind leaves 3, and the
    // item's own break makes it 2.
    if (isSpawner ? !countsLater : ContainsName(settings.blocksSpawned, block.name))
        state.numGoals--;
    if (!item)
        return;
    Board().SetBlockModel(block.cubeKey, item, false);
    // The item appears in a batch of its own, so that the batch in which it breaks comes after that.
    Queue &batch = simulator->NewQueue(Queue::Order::Parallel);
    batch.MarkAsBatch(CommandBatchManager::BatchType::SPAWN, {item->CubeHashKey()});
    simulator->ShowCreatedBlock(*item, batch, InSeries, {.delay = delay});
    queue.Enqueue(batch, InParallel);
    BreakContext collection;
    collection.target = item;
    simulator->TryBreakBlock(collection, delay, queue);
}

BlockModel *DestructibleGoalSpawner::CreateItem(const BlockModel &spawner) {
    const BlockDetector *detector = DetectorOf(state.config, spawner);
    if (!settings.factoryDefinition || !detector || detector->blocks.empty() || !detector->blocks[0].definition)
        return nullptr;
    // The whole prototype is copied anew for each item, so nothing remains of the kind that was
    // set for an earlier spawner.
    itemData = settings.factoryDefinition->prototype.block;
    itemData.blockDefinition = detector->blocks[0].definition;
    return &BlockModelFactory::CreateBlock(itemData, Board(), Board().random);
}

void DestructibleGoalSpawner::UpdateGoalData(uint32_t delay, Queue &queue) {
    if (!state.config || !settings.useCharacter)
        return;
    for (BlockId id : state.activeBlocks) {
        BlockModel &spawner = *Board().Find(id);
        spawner.AddDataField(BlockDataField::Key::DisplayGoalCount, state.numGoals);
        queue.Enqueue<SetBlockText>(InParallel, spawner, delay, std::string(), BlockDataField::Key::DisplayGoalCount,
                                    0);
        // The icon is looked up only while the queue records; otherwise the command gets null.
        if (const BlockDetector *detector = DetectorOf(state.config, spawner))
            queue.Enqueue<SetCharacterContainedBlock>(InParallel, spawner, delay,
                                                      queue.IsRecording() ? detector->Icon().Get() : nullptr);
        queue.Enqueue<AnimateCharacter>(InParallel, spawner, delay, settings.numberReveal.Get(), false, false);
    }
}

void DestructibleGoalSpawner::Destroy(BlockModel &spawner, Queue &queue) {
    Queue &batch = simulator->NewQueue(Queue::Order::Parallel);
    batch.MarkAsBatch(CommandBatchManager::BatchType::BREAK, {spawner.CubeHashKey()});
    queue.Enqueue(batch, InSeries);
    spawner.SetOverrideBreakAction(true, settings.breakImmortalAction.Get());
    BreakContext context;
    context.target = &spawner;
    // Damage equal to the remaining hit points makes one break enough: with 3 left, it deals 3.
    context.damage = spawner.GetHp(true);
    // The spawner must break now, even if the hit that released its last item still protects it.
    context.passProtectedBlockKeysCheck = context.passProtectedBlockKeysInstigatorCheck = true;
    simulator->TryBreakBlock(context, 0, batch);
}

void DestructibleGoalSpawnerSettings::Describe(TypeDescription<DestructibleGoalSpawnerSettings> type) {
    using Self = DestructibleGoalSpawnerSettings;
    type.Base<MechanicSettings>()
        .Fields<&Self::blocksSpawned, &Self::destructibleBlockSpawners, &Self::breakImmortalAction,
                &Self::factoryDefinition, &Self::numberReveal, &Self::useCharacter>();
}
DESCRIBED_TYPE(MechanicDefinitionOf<DestructibleGoalSpawner>, "MatchGame.DestructibleGoalSpawnerDefinition")

}
