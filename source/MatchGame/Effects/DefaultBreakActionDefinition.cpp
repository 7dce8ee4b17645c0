/*
 * Carries out breaks: each action changes the board at once and enqueues the commands that show
 * the result. The default action damages the block, takes it off the board if it is destroyed,
 * shows the break and then protects the block, in that order. The spawning action runs all of this
 * first and then fills the cell with a new block, while the seeker action replaces it for complete
 * breaks. The break context passes through all steps, and changes made to it reach the observers
 * and commands that come later.
 */
#include "MatchGame/Effects/DefaultBreakActionDefinition.h"

#include "MatchGame/Commands/BlockCommands.h"
#include "MatchGame/Commands/EffectViewCommands.h"
#include "MatchGame/Commands/FlowCommands.h"
#include "MatchGame/Commands/ViewStateCommands.h"
#include "MatchGame/Effects/EffectorDefinition.h"
#include "MatchGame/Mechanics/Difficulty/Recoloring.h"
#include "MatchGame/Mechanics/MechanicConfigs.h"
#include "MatchGame/Simulator/Simulator.h"

#include "Foundation/Describe.h"

namespace MatchGame {

using Key = Properties::Key;
using BatchType = CommandBatchManager::BatchType;

namespace {

// Observers react before the damage lands, and goals are collected afterwards.
void Damage(Simulator &simulator, BreakContext &context, uint32_t delay, Queue &queue) {
    BlockModel &block = *context.target;
    simulator.InvokeOnBreakBlockEvent(context, delay, queue);
    block.Break(context, simulator.Board().GetProperties(), false);
    simulator.InvokeOnPostBreakBlockEvent(context, delay, queue);
    // The damage has landed, so a deferred break of this block must not remain.
    simulator.RemoveBlockFromDeferredBreak(block);
}

void ClearCellOf(BlockModel &block, BoardModel &board) {
    // A block that is no longer on the board keeps its cubeKey, and its cell may belong to another
    // block by now. Without this check, that one would be erased.
    if (board.IsOnBoard(block))
        board.SetBlockModel(block.cubeKey, nullptr);
}

void Protect(Simulator &simulator, const BreakContext &context, bool allowMulti, bool breakTag) {
    const BoardModel &board = simulator.Board();
    BlockModel &block = *context.target;
    if (board.GetBool(block, Key::ProtectOnBreak)) {
        // Where the hit cell lies relative to the block's own, with y turned around. For a block
        // at (2, 5) that is hit at (3, 6), this is (1, -1).
        const Vector2Int offset(context.targetCubeKey.x - block.cubeKey.x, block.cubeKey.y - context.targetCubeKey.y);
        simulator.AddProtectedBlockKey(block, allowMulti, breakTag, offset);
    }
    // Independent of the property above: a block can have both, and then both protections are
    // added.
    if (board.GetBool(block, Key::ProtectOnInstigator))
        simulator.AddProtectedBlockKeyInstigator(context);
}

// Returns the delay of the break's effect. For a destroyed block, the configured delay is added.
uint32_t EffectDelay(const Simulator &simulator, const BreakContext &context, bool completelyBroken, uint32_t delay) {
    // With a delay of 100 and a configured delay of 50, a destroyed block with view index 0 gets
    // 150. One that survives, or has another view index, gets 100.
    const bool waits = completelyBroken && context.viewIndex == 0;
    return delay + (waits ? simulator.Configuration().effects.defaultBrokenEffectDelay : 0);
}

}

// --- The default break action ---

void DefaultBreakActionDefinition::Apply(Simulator &simulator, BreakContext &context, uint32_t delay,
                                         Queue &queue) const {
    BoardModel &board = simulator.Board();
    BlockModel &block = *context.target;
    // A vibration that the effect has set takes precedence; this one is only the default.
    if (!context.vibrationDefinition)
        context.vibrationDefinition = breakVibration.Get();
    // The break then shows the variant of the block that caused it, not that of the broken block.
    if (board.GetBool(block, Key::BreakWithInstigatorVariant))
        context.effectVariant = context.effectorVariant = context.instigator.variantIndex;
    // Unlike the vibration, this replaces an animation that is already in the context.
    if (animRecreate)
        context.animRecreate = animRecreate.Get();

    // The commands of this break run side by side, while the batch as a whole waits its turn in
    // the caller's queue. It can be enqueued while still empty, because the steps below fill the
    // same object.
    Queue &batch = simulator.NewQueue(Queue::Order::Parallel);
    batch.MarkAsBatch(BatchType::BREAK, block);
    queue.Enqueue(batch, InSeries);
    // Must come before Remove, which tests whether the block is broken.
    Damage(simulator, context, delay, batch);
    const bool completelyBroken = Remove(block, board);
    Show(simulator, context, completelyBroken, delay, batch);

    // Looked up by name, since the context describes the instigator by its data and not by a
    // block.
    const bool isMultiHitter = board.GetProperties().GetBoolFromBlockName(context.instigator.name, Key::MultiHitter);
    // Without a configured value, no break tag is set.
    Protect(simulator, context, isMultiHitter, simulator.Configuration().unprotectOnBreakerBreak.value_or(false));
}

// Returns true only if the block was destroyed. Show uses this to choose the animation's mode and
// the delay of the effect.
bool DefaultBreakActionDefinition::Remove(BlockModel &block, BoardModel &board) const {
    if (!block.IsBroken())
        return false;
    // An immortal block gets its hit points back and keeps its cell, so the rest of the break
    // treats it as a survivor.
    if (board.GetBool(block, Key::Immortal)) {
        block.ResetHp(false);
        return false;
    }
    // Only the cell is emptied. The block itself is still read by Show and Protect.
    ClearCellOf(block, board);
    return true;
}

void DefaultBreakActionDefinition::Show(Simulator &simulator, const BreakContext &context, bool completelyBroken,
                                        uint32_t delay, Queue &batch) const {
    const BlockModel &block = *context.target;
    // A destroyed block is always shown in parallel; for a survivor the context decides.
    const bool parallel = completelyBroken || context.parallel;
    batch.Enqueue<BreakBlock>(parallel, block, context, delay, completelyBroken);
    // For the listed blocks only the effect is left out; the break itself is still shown.
    if (context.showEffectView && !ContainsName(disableEffectView, block.name))
        batch.Enqueue<BreakBlockEffect>(parallel, block, context,
                                        EffectDelay(simulator, context, completelyBroken, delay));
}

// --- Spawning a new block ---

void SpawnOnBreakActionDefinition::Apply(Simulator &simulator, BreakContext &context, uint32_t delay,
                                         Queue &queue) const {
    // Has to run first: it empties the cell that the new block takes, and decides whether the
    // target is broken at all.
    DefaultBreakActionDefinition::Apply(simulator, context, delay, queue);
    const bool isRefused = std::find(propertiesBlackList.begin(), propertiesBlackList.end(), context.propertyCheck) !=
                           propertiesBlackList.end();
    // A refused property prevents only the new block, not the break. defaultFactory must be set
    // even where the configuration supplies the factory, since nothing is spawned without it.
    if (!context.target->IsBroken() || isRefused || !defaultFactory)
        return;
    BoardModel &board = simulator.Board();
    BlockModel *newBlock = CreateFor(*context.target, board);
    // Without a factory there is no block, and the cell stays empty.
    if (!newBlock)
        return;
    // Comes before the commands are enqueued, because the effector's view takes the new block's
    // variant.
    if (matchInstigatorVariantIndex)
        MatchColor(*newBlock, context.instigator, board);
    // The new block goes to the cell that was hit, which can differ from the broken block's own
    // cubeKey.
    board.SetBlockModel(context.targetCubeKey, newBlock);
    // Keeps the break that made room for the new block from hitting it as well.
    simulator.AddProtectedBlockKey(*newBlock, false, false);
    EnqueueVisualCommands(queue, simulator, context, *newBlock, delay);
}

BlockModel *SpawnOnBreakActionDefinition::CreateFor(const BlockModel &block, BoardModel &board) const {
    const BlockModelFactoryDefinition *definition = defaultFactory.Get();
    const auto *config = useDefaultFactoryOnly ? nullptr : board.TryGetDefinitionOfType<FactoriesConfigDefinition>();
    // -1 lies outside the list, so without a configuration the default factory is used.
    const int32_t index = config ? block.GetDataField(BlockDataField::Key::FactoryId, true) : -1;
    // An index outside the list or an empty entry also leaves the default. With four entries,
    // index 2 picks the third one, if it is set.
    if (config && IsInside(index, static_cast<int>(config->factories.size())) && config->factories[index])
        definition = config->factories[index].Get();
    BlockModelFactory *factory = board.GetBlockModelFactory(definition, {FactoryOwner::Kind::Block, block.key});
    return factory ? factory->Create() : nullptr;
}

void SpawnOnBreakActionDefinition::MatchColor(BlockModel &newBlock, const BreakContext::Instigator &instigator,
                                              const BoardModel &board) const {
    // Listed instigators pass on their variant even if they have no colour of their own. A new
    // block without colour is left as it is.
    if (newBlock.HasColor() && (instigator.hasColor || ContainsName(matchInstigatorWhiteList, instigator.name)))
        SetColor(board, newBlock, newBlock.variants[0], instigator.variantIndex);
}

void SpawnOnBreakActionDefinition::EnqueueVisualCommands(Queue &queue, Simulator &simulator,
                                                         const BreakContext &context, BlockModel &spawnedBlock,
                                                         uint32_t delay) const {
    Queue &batch = simulator.NewQueue(Queue::Order::Parallel);
    // Marked with the key of the broken block, not that of the new one.
    batch.MarkAsBatch(BatchType::SPAWN, {context.target->CubeHashKey()});
    queue.Enqueue(batch, InSeries);
    simulator.ShowCreatedBlock(spawnedBlock, batch, InParallel, {.animTrigger = createAnim.Get(), .delay = delay});
    if (effectorViewDefinition)
        batch.Enqueue<ShowEffectorView>(InParallel, effectorViewDefinition.Get(), spawnedBlock.VariantIndex(),
                                        context.targetCubeKey, delay,
                                        ShowEffectorView::Options{.parentKey = spawnedBlock.key});
}

// --- Seekers ---

void SeekerBreakActionDefinition::Apply(Simulator &simulator, BreakContext &context, uint32_t delay,
                                        Queue &queue) const {
    // A seeker that survives the hit breaks like any other block. Below, it isn't damaged at all:
    // Break and the event after it aren't called, and the seeker detaches instead.
    if (!context.TargetIsCompletelyBroken())
        return DefaultBreakActionDefinition::Apply(simulator, context, delay, queue);
    BlockModel &block = *context.target;
    Queue &batch = simulator.NewQueue(Queue::Order::Parallel);
    batch.MarkAsBatch(BatchType::SEEKER_BREAK, {block.CubeHashKey()});
    queue.Enqueue(batch, InSeries);

    // Observers see a damage of 0 during the event. The real value is put back afterwards, since
    // the morph command below receives the context.
    const int32_t damage = std::exchange(context.damage, 0);
    simulator.InvokeOnBreakBlockEvent(context, delay, batch);
    context.damage = damage;
    simulator.RemoveBlockFromDeferredBreak(block);
    // The cell is free at once, although the seeker is still shown while it detaches.
    ClearCellOf(block, simulator.Board());

    // Only a seeker that holds other blocks plays the grab animation, and only when it breaks in a
    // combo.
    if (context.type == BreakContext::Type::Combo && !block.GetContainedBlocks().empty())
        batch.Enqueue<MorphBlock>(
            InParallel, block, block,
            MorphBlock::Options{.animIn = GrabAnimation(context), .waitForAnimComplete = true, .ignoreForStats = true},
            delay, &context);
    // The last argument tells whether the break came from a tap.
    batch.Enqueue<SeekerDetach>(InParallel, block, delay, context.propertyCheck == Key::BreakableTap);
    if (detachSound != -1)
        batch.Enqueue<PlayAudio>(InParallel, detachSound, delay);
}

const Norvex::AnimatorViewParameter *SeekerBreakActionDefinition::GrabAnimation(const BreakContext &context) const {
    const Vector2Int own = context.target->GridKey();
    const Vector2Int other = context.comboWithGridKey;
    // Chosen by where the combo's other block lies; a smaller y is south. From (4, 4), a partner
    // at (4, 3) gives S and one at (3, 4) gives W. South is tested first, so (5, 3) gives S, too.
    // Whatever matches none of the three gives N.
    const auto &animation = other.y == own.y - 1   ? animGrabPieceS
                            : other.x == own.x + 1 ? animGrabPieceE
                            : other.x == own.x - 1 ? animGrabPieceW
                                                   : animGrabPieceN;
    return animation.Get();
}

// --- Other break actions ---

void BreakImmortalActionDefinition::Apply(Simulator &simulator, BreakContext &context, uint32_t delay,
                                          Queue &queue) const {
    BlockModel &block = *context.target;
    // Goes straight to the caller's queue, without a batch of its own.
    Damage(simulator, context, delay, queue);
    const bool completelyBroken = block.IsBroken();
    // The Immortal property isn't consulted here, so even a block that has it leaves the board
    // once its hit points are used up.
    if (completelyBroken)
        ClearCellOf(block, simulator.Board());
    queue.Enqueue<BreakBlock>(completelyBroken || context.parallel, block, context, delay, completelyBroken);
    // Follows the context even for a destroyed block, whereas the BreakBlock command above then
    // runs in parallel.
    queue.Enqueue<BreakBlockEffect>(context.parallel, block, context,
                                    EffectDelay(simulator, context, completelyBroken, delay));
    Protect(simulator, context, false, false);
}

void InvokeEventOnlyBreakActionDefinition::Apply(Simulator &simulator, BreakContext &context, uint32_t delay,
                                                 Queue &queue) const {
    // Set before the event, so that observers find it. It stays set in the caller's context
    // afterwards.
    context.disableBreakEffector = true;
    // Only the observers learn of the break: the block takes no damage and keeps its cell.
    simulator.InvokeOnBreakBlockEvent(context, delay, queue);
    // An empty list shows nothing, because no view index is found in it.
    if (std::find(showEffectViews.begin(), showEffectViews.end(), context.viewIndex) != showEffectViews.end())
        queue.Enqueue<ShowBreakBlockView>(InParallel, *context.target, context, delay);
}

void AlternativeModifierBreakActionDefinition::Apply(Simulator &simulator, BreakContext &context, uint32_t delay,
                                                     Queue &queue) const {
    const Ref<BreakActionDefinition> &action = context.target->HasModifier() ? modiferBreakAction : normalBreakAction;
    // If the chosen action isn't set, the break has no effect; the other action doesn't step in.
    if (action)
        action->Apply(simulator, context, delay, queue);
}

void DefaultBreakActionDefinition::Describe(TypeDescription<DefaultBreakActionDefinition> type) {
    using Self = DefaultBreakActionDefinition;
    type.Base<BreakActionDefinition>().Fields<&Self::disableEffectView, &Self::breakVibration, &Self::animRecreate>();
}
DESCRIBED_TYPE(DefaultBreakActionDefinition, "MatchGame.DefaultBreakActionDefinition")

void SpawnOnBreakActionDefinition::Describe(TypeDescription<SpawnOnBreakActionDefinition> type) {
    using Self = SpawnOnBreakActionDefinition;
    // The fields of the default action come from the base, so only the new ones are listed.
    type.Base<DefaultBreakActionDefinition>()
        .Fields<&Self::defaultFactory, &Self::effectorViewDefinition, &Self::useDefaultFactoryOnly,
                &Self::matchInstigatorVariantIndex, &Self::matchInstigatorWhiteList, &Self::propertiesBlackList,
                &Self::createAnim>();
}
DESCRIBED_TYPE(SpawnOnBreakActionDefinition, "MatchGame.SpawnOnBreakActionDefinition")

void SeekerBreakActionDefinition::Describe(TypeDescription<SeekerBreakActionDefinition> type) {
    type.Base<DefaultBreakActionDefinition>()
        .Fields<&SeekerBreakActionDefinition::animGrabPieceN, &SeekerBreakActionDefinition::animGrabPieceS,
                &SeekerBreakActionDefinition::animGrabPieceE, &SeekerBreakActionDefinition::animGrabPieceW,
                &SeekerBreakActionDefinition::detachSound>();
}
DESCRIBED_TYPE(SeekerBreakActionDefinition, "MatchGame.SeekerBreakActionDefinition")

void BreakImmortalActionDefinition::Describe(TypeDescription<BreakImmortalActionDefinition> type) {
    type.Base<BreakActionDefinition>();
}
DESCRIBED_TYPE(BreakImmortalActionDefinition, "MatchGame.BreakImmortalActionDefinition")

void InvokeEventOnlyBreakActionDefinition::Describe(TypeDescription<InvokeEventOnlyBreakActionDefinition> type) {
    type.Base<BreakActionDefinition>().Fields<&InvokeEventOnlyBreakActionDefinition::showEffectViews>();
}
DESCRIBED_TYPE(InvokeEventOnlyBreakActionDefinition, "MatchGame.InvokeEventOnlyBreakActionDefinition")

void AlternativeModifierBreakActionDefinition::Describe(
    TypeDescription<AlternativeModifierBreakActionDefinition> type) {
    using Self = AlternativeModifierBreakActionDefinition;
    type.Base<BreakActionDefinition>().Fields<&Self::normalBreakAction, &Self::modiferBreakAction>();
}
DESCRIBED_TYPE(AlternativeModifierBreakActionDefinition, "MatchGame.AlternativeModifierBreakActionDefinition")

}
