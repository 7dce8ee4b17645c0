/*
 * Turns hits on one kind of block into damage of one layer that is dealt later, and puts a new
 * block in the cell once the last layer is gone. OnBreakBlock cancels the damage of a hit and
 * keeps a copy of its context in state.hitBlocks; Apply takes these copies over and has Settle
 * replay them through Crack. brokenBlocks links the two halves: Crack lists a block there before
 * it breaks it, and OnBreakBlock leaves listed blocks alone, so the replayed damage stands.
 */
#include "MatchGame/Mechanics/Spawners/BlockSelfSpawner.h"

#include "MatchGame/Commands/ViewStateCommands.h"
#include "MatchGame/Effects/BreakActionDefinition.h"
#include "MatchGame/Effects/EffectorDefinition.h"
#include "MatchGame/Mechanics/Spawners/Spawning.h"
#include "MatchGame/Simulator/Simulator.h"

#include "Foundation/Describe.h"

namespace MatchGame {

void BlockSelfSpawner::Initialize() {
    state.commandBatch = simulator->Configuration().gameplay.enableInnerMatchListCommandBatch;
}

void BlockSelfSpawner::Abandon() {
    state.hitBlocks.clear();
    brokenBlocks.clear();
}

void BlockSelfSpawner::OnBreakBlock(BreakContext &context, uint32_t delay, Queue &queue) {
    BlockModel *spawner = context.target;
    if (!spawner || spawner->name != IdOf(settings.blockDefinition) || !simulator->CanBreakBlock(context) ||
        std::ranges::count(brokenBlocks, spawner))
        return;
    // This protection lasts until Crack removes it, right before the real break.
    simulator->AddProtectedBlockKey(*spawner, false, false);
    if (settings.animHit)
        queue.Enqueue<AnimateBlock>(InParallel, *spawner, delay, settings.animHit.Get(), false);
    // Set through the reference, so the break that is under way takes no layer. Crack gives the
    // stored copy a damage of 1.
    context.damage = 0;
    state.hitBlocks.push_back(context);
}

bool BlockSelfSpawner::Apply(Queue &queue) {
    if (state.hitBlocks.empty())
        return false;
    // The hits are moved out before any is settled, so one that is recorded while Settle runs
    // waits for the next Apply.
    currentHitBlocks.assign(state.hitBlocks.begin(), state.hitBlocks.end());
    state.hitBlocks.clear();
    if (state.commandBatch) {
        for (BreakContext &hit : currentHitBlocks) {
            Queue &batch = simulator->NewQueue(Queue::Order::Series);
            batch.MarkAsBatch(CommandBatchManager::BatchType::BLOCK_SELF_SPAWNER, {hit.target->CubeHashKey()});
            Settle({&hit, 1}, batch);
            // If a group of batches is open, the group plays this batch; if not, the queue does.
            queue.Enqueue(batch, InSeries);
        }
    } else {
        Settle(currentHitBlocks, queue);
    }
    // From here on, a block that survived can be hit and recorded again.
    brokenBlocks.clear();
    return true;
}

void BlockSelfSpawner::Settle(std::span<BreakContext> hits, Queue &queue) {
    Queue &effectQueue = simulator->NewQueue(Queue::Order::Parallel);
    Queue &hitQueue = simulator->NewQueue(Queue::Order::Parallel);
    for (BreakContext &hit : hits) {
        Crack(hit, effectQueue);
        if (settings.hitEffector)
            settings.hitEffector->Apply(*simulator, *hit.target, hitQueue);
    }
    for (Queue *step : {&effectQueue, &hitQueue}) {
        if (!step->IsEmpty())
            queue.Enqueue(*step, InSeries);
    }
}

void BlockSelfSpawner::Crack(BreakContext &hit, Queue &effectQueue) {
    BlockModel &spawner = *hit.target;
    // Must be read before the break takes a layer. A block with 2 hit points gives false and drops
    // to 1; its next hit gives true, and Spawn runs.
    const bool isLastLayer = spawner.GetHp(true) == 1;
    hit.damage = 1;
    hit.disableBreakEffector = false;
    hit.collectGoals = hit.showTemplateBreakView = true;
    brokenBlocks.push_back(&spawner);

    Queue &breakQueue = simulator->NewQueue(Queue::Order::Parallel);
    spawner.SetOverrideBreakAction(true, settings.spawnerBreakAction.Get());
    simulator->RemoveProtectedBlockKey(spawner);
    simulator->TryBreakBlock(hit, 0, breakQueue);
    spawner.SetOverrideBreakAction(false, nullptr);
    // Spawn comes after the break because the new block goes into the same cell.
    if (isLastLayer)
        Spawn(spawner, effectQueue);
    effectQueue.Enqueue(breakQueue, InSeries);
}

void BlockSelfSpawner::Spawn(const BlockModel &spawner, Queue &effectQueue) {
    BlockModelFactory *factory = FactoryOf(Board(), spawner);
    BlockModel *block = factory ? factory->Create() : nullptr;
    // Without a factory or a block, the cell stays as the break left it.
    if (!block)
        return;
    HandOnSpawnZone(spawner, *block);
    Board().SetBlockModel(spawner.cubeKey, block);
    simulator->AddProtectedBlockKey(*block, false, false);
    simulator->ShowCreatedBlock(*block, effectQueue, InSeries,
                                {.animTrigger = settings.animSpawn.Get(), .waitForAnimComplete = true});
}

void BlockSelfSpawnerSettings::Describe(TypeDescription<BlockSelfSpawnerSettings> type) {
    type.Base<MechanicSettings>()
        .Fields<&BlockSelfSpawnerSettings::blockDefinition, &BlockSelfSpawnerSettings::spawnerBreakAction,
                &BlockSelfSpawnerSettings::hitEffector, &BlockSelfSpawnerSettings::animSpawn,
                &BlockSelfSpawnerSettings::animHit>();
}
DESCRIBED_TYPE(MechanicDefinitionOf<BlockSelfSpawner>, "MatchGame.BlockSelfSpawnerDefinition")

}
