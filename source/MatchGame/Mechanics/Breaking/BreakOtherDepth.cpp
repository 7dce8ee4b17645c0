/*
 * Passes a break on from a block at this mechanic's depth to one listed block in the same grid
 * cell. OnBreakBlock() lets Passes() judge the broken block and FindTarget() choose the one to
 * hit, and it asks the simulator whether that block can break before it queues anything.
 * state.didBreak carries the outcome to Apply(), which reports it once and resets it.
 */
#include "MatchGame/Mechanics/Breaking/BreakOtherDepth.h"

#include "MatchGame/Simulator/Simulator.h"

#include "Foundation/Describe.h"

namespace MatchGame {

void BreakOtherDepth::OnBreakBlock(BreakContext &cause, uint32_t delay, Queue &queue) {
    BlockModel *target = Passes(cause) ? FindTarget(cause.target->GridKey()) : nullptr;
    if (!target)
        return;
    const BlockModel &broken = *cause.target;
    // Starts from an empty context instead of copying the cause, so the second break has its own
    // damage and view index, and names the broken block as its instigator.
    BreakContext context;
    context.target = target;
    context.targetCubeKey = target->cubeKey;
    context.instigator.Set(&broken);
    context.propertyCheck = Properties::Key::BreakableFromOtherDepth;
    context.viewIndex = settings.breakEffectViewIndex;
    context.damage = settings.damage;
    if (!simulator->CanBreakBlock(context))
        return;
    Queue &batch = simulator->NewQueue(Queue::Order::Parallel);
    batch.MarkAsBatch(CommandBatchManager::BatchType::BREAK_OTHER_DEPTH, {broken.CubeHashKey(), target->CubeHashKey()});
    queue.Enqueue(batch, InSeries);
    if (settings.copyInstigatorColor && broken.HasColor())
        context.scoreColorOverride = broken.VariantIndex();
    simulator->BreakBlock(context, delay, queue);
    state.didBreak = true;
}

// A kind in requiresOverrideBreakAction passes only while its override is set. DelayedBreak, for
// example, sets it just around the postponed break, so the hit that merely puts the block on its
// list doesn't pass.
bool BreakOtherDepth::Passes(const BreakContext &context) const {
    BlockModel *block = context.target;
    return block && block->Depth() == Depth() && Board().IsOnBoard(*block) &&
           Board().GetBool(*block, Properties::Key::BreakOtherDepth) &&
           (context.TargetIsCompletelyBroken() || ContainsName(settings.ignoreDamageCheck, block->name)) &&
           (block->useOverrideBreakAction || !ContainsName(settings.requiresOverrideBreakAction, block->name));
}

BlockModel *BreakOtherDepth::FindTarget(const Vector2Int &gridKey) const {
    BlockModel *deepest = nullptr;
    for (const Ref<BlockDefinition> &kind : settings.blocksToBreak) {
        BlockModel *block = kind ? Board().TryGetBlockModel(Vector3Int(gridKey, kind->DefaultDepth())) : nullptr;
        // The cell is probed at the default depth of a listed kind, but a block of another kind
        // may lie there, so its name is checked as well. With fitting blocks at depths 1 and 4,
        // the one at 4 wins.
        if (block && ContainsName(settings.blocksToBreak, block->name) &&
            (!deepest || block->Depth() > deepest->Depth()))
            deepest = block;
    }
    return deepest;
}

void BreakOtherDepthSettings::Describe(TypeDescription<BreakOtherDepthSettings> type) {
    type.Base<MechanicSettings>()
        .Fields<&BreakOtherDepthSettings::blocksToBreak, &BreakOtherDepthSettings::ignoreDamageCheck,
                &BreakOtherDepthSettings::requiresOverrideBreakAction, &BreakOtherDepthSettings::breakEffectViewIndex,
                &BreakOtherDepthSettings::damage, &BreakOtherDepthSettings::copyInstigatorColor>();
}
DESCRIBED_TYPE(MechanicDefinitionOf<BreakOtherDepth>, "MatchGame.BreakOtherDepthDefinition")

}
