/*
 * Holds two mechanics that separate the decision to break a block from the break itself.
 * BreakSpecialBlocks gathers blocks by kind and property, and hands each to the simulator's
 * deferred breaks or to an effect. DelayedBreak records a hit in OnBreakBlock() and carries it out
 * in the next Apply(), with the block's override flag set so that its own break isn't recorded as
 * a new hit.
 */
#include "MatchGame/Mechanics/Breaking/DelayedBreaks.h"

#include "MatchGame/Commands/FlowCommands.h"
#include "MatchGame/Commands/ViewStateCommands.h"
#include "MatchGame/Effects/BreakActionDefinition.h"
#include "MatchGame/Effects/EffectDefinition.h"
#include "MatchGame/Simulator/Simulator.h"

#include "Foundation/Describe.h"

namespace MatchGame {

bool BreakSpecialBlocks::Apply(Queue &queue) {
    // The member is only a buffer for this call. It must be emptied first, since the loop adds the
    // blocks of one kind after another.
    blockModels.clear();
    for (const Ref<BlockDefinition> &kind : settings.blocksToAffect) {
        if (kind)
            Board().GetBlocksWithName(kind->Id(), blockModels);
    }
    ShuffleList(blockModels, Board().random);

    bool changed = false;
    EffectCall::Memory memory;
    for (BlockModel *block : blockModels) {
        const auto &keys = settings.filterProperties;
        // Properties are read when a block's turn comes, not when the list is built, so effects on
        // earlier blocks can still change the answer.
        if (!std::all_of(keys.begin(), keys.end(), [&](auto key) { return Board().GetBool(*block, key); }))
            continue;
        if (settings.deferredBreak) {
            BreakContext context;
            context.target = block;
            context.parallel = settings.applyInParallel;
            // The damage equals the hit points that GetHp(true) reports: a block with 3 gets 3.
            context.damage = block->GetHp(true);
            simulator->AddBlockToDeferredBreak(context, false);
            changed = true;
        } else if (settings.effectDefinition)
            changed |= settings.effectDefinition->Apply(*simulator, block->cubeKey, queue,
                                                        {.parallel = settings.applyInParallel, .memory = &memory});
    }
    return changed;
}

void DelayedBreak::OnBreakBlock(BreakContext &context, uint32_t delay, Queue &queue) {
    const BlockModel *block = context.target;
    // Skips other kinds of blocks, those that already wait, and those that Apply() is breaking now
    // (useOverrideBreakAction).
    if (!block || block->name != IdOf(settings.block) || block->useOverrideBreakAction ||
        std::any_of(state.blocksToBreak.begin(), state.blocksToBreak.end(),
                    [&](const BreakContext &other) { return other.target == block; }))
        return;
    if (settings.animHit)
        queue.Enqueue<AnimateBlock>(InParallel, *block, delay, settings.animHit.Get(), false);
    if (delay != 0)
        queue.Enqueue<Empty>(InParallel, delay);
    // Keeps a copy of the context, since the break is done after this call has returned.
    state.blocksToBreak.push_back(context);
}

bool DelayedBreak::Apply(Queue &queue) {
    if (state.blocksToBreak.empty())
        return false;
    // Takes the blocks off the list first: blocks that are hit by these breaks must wait for the next step.
    breaking.clear();
    // After the swap, new hits are added to the state's list and not to the one being looped over,
    // so the references in the loop stay valid.
    std::swap(breaking, state.blocksToBreak);
    for (BreakContext &context : breaking) {
        // The first hit may have turned the effector off. Clearing the flag lets BreakTrigger fire
        // it for the real break.
        context.disableBreakEffector = false;
        BlockModel &block = *context.target;
        // The override supplies the configured break action and also marks the block for
        // OnBreakBlock(). It must be taken off again after the break, or a block that survives
        // would ignore later hits.
        block.SetOverrideBreakAction(true, settings.breakAction.Get());
        simulator->TryBreakBlock(context, 0, queue);
        block.SetOverrideBreakAction(false, nullptr);
    }
    // True whenever blocks were waiting, whether or not TryBreakBlock() broke them.
    return true;
}

void BreakSpecialBlocksSettings::Describe(TypeDescription<BreakSpecialBlocksSettings> type) {
    type.Base<MechanicSettings>()
        .Fields<&BreakSpecialBlocksSettings::blocksToAffect, &BreakSpecialBlocksSettings::effectDefinition,
                &BreakSpecialBlocksSettings::filterProperties, &BreakSpecialBlocksSettings::applyInParallel,
                &BreakSpecialBlocksSettings::deferredBreak>();
}
DESCRIBED_TYPE(MechanicDefinitionOf<BreakSpecialBlocks>, "MatchGame.BreakSpecialBlocksDefinition")

void DelayedBreakSettings::Describe(TypeDescription<DelayedBreakSettings> type) {
    type.Base<MechanicSettings>()
        .Fields<&DelayedBreakSettings::block, &DelayedBreakSettings::breakAction, &DelayedBreakSettings::animHit>();
}
DESCRIBED_TYPE(MechanicDefinitionOf<DelayedBreak>, "MatchGame.DelayedBreakDefinition")

}
