/*
 * Replaces the block on a cell by one of another kind, or first wears down a modifier that shields
 * it. Apply picks the possible kinds, announces the morph to the simulator, draws a kind and a
 * variant, and swaps the models on the board at once. What the player sees is queued as commands
 * that run from the old block to the new one. A MorphEffectContext in the causing break can switch
 * to the alternative kinds and change how the new block breaks.
 */
#include "MatchGame/Effects/MorphEffectDefinition.h"

#include "MatchGame/Commands/BlockCommands.h"
#include "MatchGame/Commands/EffectViewCommands.h"
#include "MatchGame/Commands/FlowCommands.h"
#include "MatchGame/Effects/EffectorDefinition.h"
#include "MatchGame/Mechanics/Turn/GameplayModifiers.h"
#include "MatchGame/Simulator/Simulator.h"

#include "Foundation/Describe.h"

namespace MatchGame {

bool MorphEffectDefinition::Apply(Simulator &simulator, const Vector3Int &cubeKey, Queue &queue,
                                  const EffectCall &call) const {
    BoardModel &board = simulator.Board();
    // Null if no break caused the effect or if the break has no morph settings. The functions that
    // take the context then use the normal behavior.
    const MorphEffectContext *context =
        call.breakContext && call.breakContext->morphEffectContext ? &*call.breakContext->morphEffectContext : nullptr;
    BlockModel *block = board.TryGetBlockModel(cubeKey);
    const BlockDefinitions &kinds = Candidates(simulator, context);
    // An empty list of kinds must end here, before one is drawn from it. With no filterProperties,
    // any block passes.
    if (!block || kinds.empty() ||
        !std::all_of(filterProperties.begin(), filterProperties.end(),
                     [&](Properties::Key key) { return board.GetBool(*block, key); }))
        return false;

    if (effectorControllerOldBlock)
        queue.Enqueue<ShowEffectorView>(
            InParallel, effectorControllerOldBlock.Get(), block->VariantIndex(), block->cubeKey, 0u,
            ShowEffectorView::Options{.offset = BoardModel::GridSizeCenterOffset(block->GridSize())});
    // The block stays in this case, and just the damage of breakModifierEffect is announced. A
    // later call can morph it once the modifier is weak enough.
    if (BreaksModifierFirst(*block)) {
        AnnounceMorph(simulator, *block, breakModifierEffect->damage, queue, call);
        return breakModifierEffect->Apply(simulator, cubeKey, queue, call);
    }
    // The whole block goes, so its HP is the damage. The event comes before Replace, while the old
    // block is still on the board.
    AnnounceMorph(simulator, *block, block->GetHp(true), queue, call);
    const BlockDefinition *kind = kinds[board.random.NextInt(0, static_cast<int32_t>(kinds.size()))].Get();
    if (!kind)
        return false;
    const int32_t variant = ChooseVariant(*block, board);
    BlockModel &newBlock = Replace(*block, cubeKey, *kind, variant, simulator);
    // Show still reads the old block, so the model has to stay alive after it has left its cell.
    Show(simulator, *block, newBlock, variant, queue, call);
    // Has to follow Replace, as the break is meant for the new block. The context decides whether
    // it runs in parallel only if enableMorphBreakParallel is set.
    if (deferredBreak) {
        BreakContext next;
        next.target = &newBlock;
        next.propertyCheck = Properties::Key::Breakable;
        next.parallel = context && context->enableMorphBreakParallel ? context->breakInParallel : breakInParallel;
        simulator.AddBlockToDeferredBreak(next, false);
    }
    return true;
}

const MorphEffectDefinition::BlockDefinitions &
MorphEffectDefinition::SelectedBlockDefs(const Simulator &simulator, const MorphEffectContext *context) const {
    // The tappable list falls back to the normal list of the same branch: with altMorphBehavior on
    // and altTappableBlockDefinitions empty, the result is altBlockDefinitions and not
    // tappableBlockDefinitions.
    const bool isAlternative = context && context->altMorphBehavior;
    const BlockDefinitions &tappable = isAlternative ? altTappableBlockDefinitions : tappableBlockDefinitions;
    if (!tappable.empty() &&
        GameplayModifierHelper::IsModifierEnabled(GameplayModifierType::TappableBreakers, simulator.Board()))
        return tappable;
    return isAlternative ? altBlockDefinitions : blockDefinitions;
}

const MorphEffectDefinition::BlockDefinitions &
MorphEffectDefinition::Candidates(const Simulator &simulator, const MorphEffectContext *context) const {
    // The first filter for the current game mode with filled blocks replaces the selected list, be
    // it the normal or the alternative one. An effect whose selected list is empty gets no kinds
    // from the filters either.
    const BlockDefinitions &selected = SelectedBlockDefs(simulator, context);
    const std::string &gameMode = simulator.GetStringData(Simulator::DataKey::GameMode);
    if (selected.empty() || gameMode.empty())
        return selected;
    for (const GameModeFilter &filter : gameModeFilter) {
        if (filter.gameMode != gameMode || filter.blocks.empty())
            continue;
        const bool isTappable =
            GameplayModifierHelper::IsModifierEnabled(GameplayModifierType::TappableBreakers, simulator.Board());
        return isTappable ? filter.tappableBlocks : filter.blocks;
    }
    return selected;
}

// The modifier's HP must exceed the damage, so that some is left afterwards. With a damage of 1, a
// modifier with 2 HP is hit first, while one with 1 HP morphs together with the block.
bool MorphEffectDefinition::BreaksModifierFirst(const BlockModel &block) const {
    return breakModifierEffect && breakModifierEffect->damage >= 1 &&
           block.GetModifierHP() > breakModifierEffect->damage &&
           std::any_of(breakModifiersFirst.begin(), breakModifiersFirst.end(),
                       [&](const Ref<VariantDefinition> &modifier) { return block.HasModifier(IdOf(modifier)); });
}

void MorphEffectDefinition::AnnounceMorph(Simulator &simulator, BlockModel &block, int32_t damage, Queue &queue,
                                          const EffectCall &call) const {
    BreakContext morph;
    morph.target = &block;
    morph.targetCubeKey = block.cubeKey;
    morph.damage = damage;
    morph.collectGoals = false;
    // Goals and instigators are taken over from the causing break, so that the morph counts for
    // whoever started it. Without a cause no goals are collected.
    if (const BreakContext *cause = call.breakContext) {
        morph.collectGoals = cause->collectGoals;
        morph.numGoalsToCollect = cause->numGoalsToCollect;
        morph.instigator = cause->instigator;
        morph.secondaryInstigator = cause->secondaryInstigator;
        morph.instigatorType = cause->instigatorType;
    }
    simulator.InvokeOnMorphBlockEvent(morph, call.parentDelay, queue);
}

// A fixed variant goes before a random color; -1 means that none is fixed. Otherwise the new block
// keeps the old variant.
int32_t MorphEffectDefinition::ChooseVariant(const BlockModel &block, BoardModel &board) const {
    if (overrideVariantIndex != -1)
        return overrideVariantIndex;
    return randomColor ? board.GetRandomColorIndex(true) : block.VariantIndex();
}

BlockModel &MorphEffectDefinition::Replace(BlockModel &block, const Vector3Int &cubeKey, const BlockDefinition &kind,
                                           int32_t variant, Simulator &simulator) const {
    BoardModel &board = simulator.Board();
    BlockModel &newBlock = kind.CreateModel(variant, board);
    if (resetHp)
        newBlock.ResetHp(false);
    if (keepContainedBlocks) {
        for (const BlockModel &contained : block.GetContainedBlocks())
            newBlock.AddContainedBlock(contained);
    }
    board.SetBlockModel(cubeKey, &newBlock);
    // The old block may still be waiting for a break, which must not happen once it is off the
    // board.
    simulator.RemoveBlockFromDeferredBreak(block);
    if (protectBlock)
        simulator.AddProtectedBlockKey(newBlock, false, false);
    return newBlock;
}

void MorphEffectDefinition::Show(Simulator &simulator, const BlockModel &oldBlock, const BlockModel &newBlock,
                                 int32_t variant, Queue &queue, const EffectCall &call) const {
    if (morphVibration)
        queue.Enqueue<Vibrate>(InSeries, morphVibration.Get(), call.parentDelay);
    // Takes the entry for the new variant, or the general animation if the list is too short: with
    // 3 entries, variant 2 uses the last one and variant 3 the general one.
    auto choose = [&](const auto &byIndex, const auto &otherwise) {
        return IsInside(variant, static_cast<int>(byIndex.size())) ? byIndex[variant].Get() : otherwise.Get();
    };
    // The delay belongs to the queue as a whole, so the commands in it start with 0.
    Queue &morphQueue = simulator.NewQueue(Queue::Order::Series, call.parentDelay);
    // Marked as a spawn, so that later batches for this cell, such as the new block's break, wait for the morph.
    morphQueue.MarkAsBatch(CommandBatchManager::BatchType::SPAWN, newBlock);
    morphQueue.Enqueue<MorphBlock>(InSeries, oldBlock, newBlock,
                                   MorphBlock::Options{.effectView = effectView.Get(),
                                                       .animOut = choose(animOutByIndex, animOut),
                                                       .animIn = choose(animInByIndex, animIn),
                                                       .waitForAnimComplete = waitForAnimComplete,
                                                       .allowPreProcessing = allowPreProcessing},
                                   0u, call.breakContext);
    // With addScoreVisualOnly the points are shown at the block, but the score stays as it is.
    if (addScore > 0) {
        if (!addScoreVisualOnly)
            simulator.IncrementScore(addScore, queue);
        morphQueue.Enqueue<AddBlockScore>(InSeries, oldBlock, addScore, addScoreVisualOnly, 0u);
    }
    if (soundIndex != -1)
        morphQueue.Enqueue<PlayAudio>(InSeries, soundIndex, 0u);
    queue.Enqueue(morphQueue, call.parallel);
}

void MorphEffectDefinition::GameModeFilter::Describe(TypeDescription<GameModeFilter> type) {
    // The tappableBlocks of a filter are read only if its blocks are filled, too.
    type.Fields<&GameModeFilter::gameMode, &GameModeFilter::blocks, &GameModeFilter::tappableBlocks>();
}

void MorphEffectDefinition::Describe(TypeDescription<MorphEffectDefinition> type) {
    using Self = MorphEffectDefinition;
    type.Base<EffectDefinition>()
        .Fields<&Self::blockDefinitions, &Self::tappableBlockDefinitions, &Self::altBlockDefinitions,
                &Self::altTappableBlockDefinitions, &Self::filterProperties, &Self::gameModeFilter, &Self::effectView,
                &Self::effectorControllerOldBlock, &Self::animOutByIndex, &Self::animInByIndex, &Self::animOut,
                &Self::animIn, &Self::addScore, &Self::addScoreVisualOnly, &Self::overrideVariantIndex,
                &Self::randomColor, &Self::deferredBreak, &Self::breakInParallel, &Self::waitForAnimComplete,
                &Self::allowPreProcessing, &Self::protectBlock, &Self::resetHp, &Self::keepContainedBlocks,
                &Self::breakModifiersFirst, &Self::breakModifierEffect, &Self::morphVibration, &Self::soundIndex>();
}
DESCRIBED_TYPE(MorphEffectDefinition, "MatchGame.MorphEffectDefinition")

}
