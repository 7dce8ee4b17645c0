/*
 * Records hits on spawner blocks, holds back the damage of the one that would destroy them, and
 * later plays out both the emission and the destruction. OnBreakBlock filters, shows and stores
 * the hits; Apply takes them over, prepares the shared target lists and runs Process for each,
 * with one set of queues for all spawners or a set and a batch per hit. Process makes the break in
 * Burst before it emits blocks, yet queues its commands behind them. state.brokenSpawners must be
 * empty by then, or OnBreakBlock would cancel the damage of that break too.
 */
#include "MatchGame/Mechanics/Spawners/BlockSpawner.h"

#include "MatchGame/Commands/BlockCommands.h"
#include "MatchGame/Commands/FlowCommands.h"
#include "MatchGame/Commands/ViewStateCommands.h"
#include "MatchGame/Effects/BreakActionDefinition.h"
#include "MatchGame/Effects/EffectorDefinition.h"
#include "MatchGame/Simulator/Simulator.h"

#include "Foundation/Describe.h"

namespace MatchGame {

void BlockSpawner::Initialize() {
    state.commandBatch = simulator->Configuration().gameplay.enableInnerMatchListCommandBatch;
}

void BlockSpawner::Abandon() {
    state.hitSpawners.clear();
    state.brokenSpawners.clear();
}

// Asked in both phases: once the game is over, hits are neither recorded nor applied, unless
// processWhenGameOver is set.
bool BlockSpawner::IsAsleep() const {
    return !settings.processWhenGameOver && simulator->GetBoolData(Simulator::DataKey::GameOver);
}

// --- Noticing hits ---

void BlockSpawner::OnBreakBlock(BreakContext &context, uint32_t delay, Queue &queue) {
    if (!context.target || context.target->name != IdOf(settings.blockSpawner) || IsAsleep())
        return;
    const BlockModel &spawner = *context.target;
    // The last hit of this spawner is already held back, so further ones in the same pass do no
    // damage and aren't stored.
    if (std::ranges::count(state.brokenSpawners, spawner.Id())) {
        context.damage = 0;
        if (settings.charge) {
            context.recreateBlock = context.showTemplateBreakView = false;
            context.viewIndex = -1;
        }
        return;
    }
    if (!Reacts(context))
        return;
    // A newer hit takes the place of the stored one, so that Apply processes the spawner once,
    // however often it was hit.
    if (!settings.spawnEveryHit)
        std::erase_if(state.hitSpawners, [&](const BreakContext &hit) { return hit.target == &spawner; });
    ShowHit(spawner, delay, queue);
    // Replaces the hit's own damage before the test below, so that the configured damage decides
    // whether the spawner is charged.
    context.damage = settings.damage;
    if (!context.disableBreakEffector && context.TargetIsCompletelyBroken())
        Charge(context, delay, queue);
    // Stored after Charge, so that the copy carries its damage of 0. Process reads this as a break
    // that is still due.
    state.hitSpawners.push_back(context);
}

// The override break action is set while Burst breaks a spawner, which keeps that break from being
// recorded as a new hit. The modifier test is strict: if GetModifierHP gives 2, a damage of 2 is
// ignored and 3 counts.
bool BlockSpawner::Reacts(const BreakContext &context) const {
    const BlockModel &spawner = *context.target;
    return !spawner.useOverrideBreakAction && !std::ranges::count(settings.ignoreVariants, spawner.VariantIndex()) &&
           spawner.GetModifierHP() < context.damage &&
           (!settings.onlyOnCompletelyBroken || context.TargetIsCompletelyBroken());
}

void BlockSpawner::ShowHit(const BlockModel &spawner, uint32_t delay, Queue &queue) const {
    Queue &batch = simulator->NewQueue(Queue::Order::Parallel);
    batch.MarkAsBatch(CommandBatchManager::BatchType::BLOCK_SPAWNER_HIT, {spawner.CubeHashKey()});
    if (settings.hitSound != -1)
        batch.Enqueue<PlayAudio>(InParallel, settings.hitSound, delay);
    if (settings.animHit)
        batch.Enqueue<AnimateBlock>(InParallel, spawner, delay, settings.animHit.Get(), settings.waitForAnimHit);
    queue.Enqueue(batch, InParallel);
}

// Postpones the destruction. The context is changed in place, so the current break does no damage,
// and the listed id stops later hits until Apply clears the list. Burst deals the damage in the
// end.
void BlockSpawner::Charge(BreakContext &context, uint32_t delay, Queue &queue) {
    const BlockModel &spawner = *context.target;
    if (settings.charge) {
        context.recreateBlock = false;
        queue.Enqueue<AnimateBlock>(InSeries, spawner, delay, settings.charge.Get(), false);
    }
    context.damage = 0;
    state.brokenSpawners.push_back(spawner.Id());
    if (settings.disableBreakView)
        context.showTemplateBreakView = false;
    if (settings.onFinalBreakReplaceViewPrototype)
        queue.Enqueue<AttachViewToBlock>(InSeries, settings.onFinalBreakReplaceViewPrototype.Get(), spawner.key, delay,
                                         false, false, std::nullopt);
}

// --- Reacting to hits ---

bool BlockSpawner::Apply(Queue &queue) {
    if (state.hitSpawners.empty() || IsAsleep())
        return false;
    simulator->ClearProtectedBlockKeys(BreakCadence::OncePerCascade);
    tileMap.clear();
    listedZones.clear();
    spawnedBlocks.clear();
    // Only ExplodeSpawnerOnTargets reads targetMap, so the other modes skip the work. The list is
    // built before any spawner bursts, so it shows the board as it was before this pass.
    if (!settings.onlyOnCompletelyBroken && !settings.useTileTargeting)
        GenerateTargetData();
    state.brokenSpawners.clear();
    currentHitSpawners.assign(state.hitSpawners.begin(), state.hitSpawners.end());
    state.hitSpawners.clear();
    if (state.commandBatch && !settings.forceNormalApplyFlow)
        ApplyBatched(queue);
    else
        ApplyUnbatched(queue);
    return true;
}

// The spawners share the queues and the counter, so the delays run on from one to the next. Two
// spawners with 3 blocks each and a delayPerSpawn of 100 send them at 0, 100, 200, 300, 400 and
// 500.
void BlockSpawner::ApplyUnbatched(Queue &queue) {
    const Queues queues = NewQueues();
    currentSpawnCount = 0;
    for (BreakContext &hit : currentHitSpawners)
        Process(hit, queues, false);
    HandOver(queues, queue);
}

// The counter starts anew for each hit, so with the same numbers both spawners send their blocks
// at 0, 100 and 200. spawnedBlocks starts anew too, as it names the dependencies of one batch.
// Targets and tiles are still shared by all hits.
void BlockSpawner::ApplyBatched(Queue &queue) {
    for (BreakContext &hit : currentHitSpawners) {
        const Queues queues = NewQueues();
        currentSpawnCount = 0;
        spawnedBlocks.clear();
        Process(hit, queues, true);
        Queue &batch = simulator->NewQueue(Queue::Order::Series);
        HandOver(queues, batch);
        if (batch.IsEmpty())
            continue;
        batch.MarkAsBatch(CommandBatchManager::BatchType::BLOCK_SPAWNER, *hit.target);
        if (batch.IsRecording()) {
            for (const BlockModel *block : spawnedBlocks)
                CommandBatchManager::AddDependencyTo(batch, *block);
        }
        // Without this, `queue` could stay empty. MechanicList would then drop it, and the batches would never be
        // played.
        queue.Enqueue(batch, InSeries);
    }
}

void BlockSpawner::Process(BreakContext &hit, const Queues &queues, bool isBatched) {
    BlockModel &spawner = *hit.target;
    bool emits = settings.spawnEveryHit;
    Queue *breakQueue = nullptr;
    // A hit that has done no damage yet does it now, in Burst. If that takes the last hit points, the spawner emits
    // blocks.
    if (hit.disableBreakEffector || hit.damage == 0) {
        // Must be read before Burst takes the hit points. With a damage of 1, a spawner with 1 hit
        // point emits; one with 2 merely loses a layer, unless spawnEveryHit is set.
        emits |= settings.damage >= spawner.GetHp(true);
        breakQueue = &simulator->NewQueue(Queue::Order::Parallel);
        Burst(hit, *breakQueue, isBatched);
    }

    int32_t emitted = 0;
    if (emits && !settings.onlyOnCompletelyBroken) {
        // Read after Burst. If the spawner is Immortal, targetBrokenSpawner has no effect and the
        // blocks go to other targets.
        const bool targetSpawner = settings.targetBrokenSpawner && !Board().GetBool(spawner, Properties::Key::Immortal);
        emitted = settings.useTileTargeting ? ExplodeSpawnerOnTiles(spawner, queues)
                                            : ExplodeSpawnerOnTargets(spawner, queues, targetSpawner);
    }
    if (breakQueue) {
        // The board already has the break, but the player sees it once the blocks have left. 4
        // blocks at a delayPerSpawn of 50 hold it back by 200, while the last of them leaves at
        // 150 if the counter began at 0. Without any blocks the delay is 0.
        Queue &delayed = simulator->NewQueue(Queue::Order::Series, emitted * settings.delayPerSpawn);
        delayed.Enqueue(*breakQueue, InSeries);
        queues.effect.Enqueue(delayed, InSeries);
    }
    if (settings.hitEffector) {
        BreakContext cause;
        cause.target = &spawner;
        settings.hitEffector->Apply(*simulator, spawner,
                                    settings.waitBeforeApplyingHitEffector ? queues.wait : queues.effect,
                                    {.breakContext = isBatched ? nullptr : &cause});
    }
}

// Turns on again what OnBreakBlock and Charge may have turned off in the stored context, then
// makes the real break. The override action is set for this one call and taken off right after, so
// that Reacts accepts later hits on a spawner that survives.
void BlockSpawner::Burst(BreakContext &hit, Queue &breakQueue, bool isBatched) {
    BlockModel &spawner = *hit.target;
    hit.disableBreakEffector = false;
    hit.damage = settings.damage;
    hit.collectGoals = hit.showTemplateBreakView = true;
    if (settings.charge && !isBatched)
        hit.recreateBlock = true;
    spawner.SetOverrideBreakAction(true, settings.spawnerBreakAction.Get());
    simulator->RemoveProtectedBlockKey(spawner);
    simulator->TryBreakBlock(hit, 0, breakQueue);
    spawner.SetOverrideBreakAction(false, nullptr);
    if (settings.release && !isBatched)
        breakQueue.Enqueue<AnimateBlock>(InSeries, spawner, 0u, settings.release.Get(), false);
}

BlockSpawner::Queues BlockSpawner::NewQueues() const {
    const auto parallel = [&]() -> Queue & { return simulator->NewQueue(Queue::Order::Parallel); };
    return {parallel(), parallel(), parallel(), parallel()};
}

// The order of this list is the order of play: flights and breaks of spawners, then what happens
// to the targets, then effects that had to wait, then the reset of sorting. Empty queues are left
// out, which lets ApplyBatched see from an empty batch that there is nothing to play.
void BlockSpawner::HandOver(const Queues &queues, Queue &queue) {
    for (Queue *step : {&queues.effect, &queues.target, &queues.wait, &queues.resetView}) {
        if (!step->IsEmpty())
            queue.Enqueue(*step, InSeries);
    }
}

void BlockSpawnerSettings::TargetData::Describe(TypeDescription<TargetData> type) {
    type.Fields<&TargetData::block, &TargetData::priority, &TargetData::stackOnly,
                &TargetData::stackCanBreakOnSpawnZone, &TargetData::breakOnly, &TargetData::requiresSpawnZone,
                &TargetData::useDefaultTargetProperties, &TargetData::targetProperties>();
}

void BlockSpawnerSettings::SpawnData::Describe(TypeDescription<SpawnData> type) {
    type.Fields<&SpawnData::variantIndex, &SpawnData::numSpawns, &SpawnData::factory>();
}

void BlockSpawnerSettings::Describe(TypeDescription<BlockSpawnerSettings> type) {
    using Self = BlockSpawnerSettings;
    type.Base<MechanicSettings>()
        .Fields<&Self::blockSpawner, &Self::targetData, &Self::targetProperties, &Self::targetProperties2,
                &Self::spawnData, &Self::ignoreVariants, &Self::numSpawns, &Self::damage, &Self::tweener,
                &Self::spawnOffset, &Self::changeSortingOrder, &Self::sortingOrder, &Self::changeSortingLayer,
                &Self::sortingLayer, &Self::delayPerSpawn, &Self::spawnerBreakAction, &Self::hitEffector,
                &Self::animSpawn, &Self::animHit, &Self::waitForAnimHit, &Self::waitBeforeApplyingHitEffector,
                &Self::processWhenGameOver, &Self::targetBrokenSpawner, &Self::targetBrokenSpawnerLast,
                &Self::generatePreview, &Self::spawnEveryHit, &Self::useTileTargeting, &Self::tileFilterDepthId,
                &Self::propertyCheckDepths, &Self::replaceTargetsOnly, &Self::disableBreakView,
                &Self::useFallbackSorting, &Self::matchTargetVariant, &Self::targetEmptyZoneTiles,
                &Self::onlyOnCompletelyBroken, &Self::fireworkIndices, &Self::defaultFireworkIndex, &Self::hitSound,
                &Self::spawnSound, &Self::spawnFinishSound, &Self::charge, &Self::release, &Self::forceNormalApplyFlow,
                &Self::onFinalBreakReplaceViewPrototype>();
}
DESCRIBED_TYPE(MechanicDefinitionOf<BlockSpawner>, "MatchGame.BlockSpawnerDefinition")

}
