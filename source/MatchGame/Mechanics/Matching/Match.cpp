/*
 * Runs one round of matching: Apply tries the player's swap if there is input, and otherwise takes
 * the board as it stands. ApplyMatches gathers what must break in breakList and the new specials
 * in spawnList, then BreakBlocks and SpawnBlocks carry them out. Board models change at once,
 * while the queued commands show those changes and exist only where a queue records. The input has
 * to last until ApplyMatches returns, because combos, singles and the combo command read the
 * swapped cells from it; Apply clears it afterwards.
 */
#include "MatchGame/Mechanics/Matching/Match.h"

#include "MatchGame/Commands/BlockCommands.h"
#include "MatchGame/Commands/EffectViewCommands.h"
#include "MatchGame/Commands/FlowCommands.h"
#include "MatchGame/Commands/MoveCommands.h"
#include "MatchGame/Commands/ViewStateCommands.h"
#include "MatchGame/Effects/EffectorDefinition.h"
#include "MatchGame/Simulator/Simulator.h"

#include "Foundation/Describe.h"

namespace MatchGame {

using Key = Properties::Key;
using BatchType = CommandBatchManager::BatchType;

// Starts from a default state, so match ids begin at 0 again and a pending forceApply is dropped.
// A speed multiplier of 0 or less leaves combineSpeed at 1.
void Match::Initialize() {
    const BoardConfiguration &configuration = simulator->Configuration();
    state = {};
    state.shapes = &settings.SelectShapes(Board());
    state.cascadeMatchBreakDelay = configuration.gameplay.cascadeMatchBreakDelay;
    state.userMatchBreakDelay = configuration.gameplay.userMatchBreakDelay;
    if (configuration.gameplay.matchCombineTweenSpeedMultiplier > 0)
        state.combineSpeed = configuration.gameplay.matchCombineTweenSpeedMultiplier;
    const auto &effects = settings.matchSpawnEffectList;
    if (!effects.empty()) {
        // The configured index is clamped into the list: with 3 effects, 7 picks entry 2 and -1
        // picks entry 0. An empty list leaves spawnEffects null.
        const int32_t last = static_cast<int32_t>(effects.size()) - 1;
        state.spawnEffects = effects[std::clamp(configuration.gameplay.matchSpawnEffectDefinitionIndex, 0, last)].Get();
    }
}

// Other cadences keep the multiplier growing. OnResolveStart resets it as well.
void Match::OnClearProtection(BreakCadence cadence) {
    if (cadence == BreakCadence::OncePerReduce)
        state.scoreMultiplier = 1;
}

void Match::OnBreakBlock(BreakContext &context, uint32_t delay, Queue &queue) {
    // The flag is or-ed in, so a later break that doesn't count can't undo an earlier one. It
    // stays set until the end of Apply.
    state.forceApply |= isEnabled && context.target && !context.disableBreakEffector;
}

bool Match::Apply(Queue &queue) {
    // Read before this round does anything, so it reflects breaks since the previous Apply.
    // ApplySwap may still set it to true for a refused swap.
    breakIfNoChanges = settings.breakIfNoChanges && !state.forceApply;
    isLevelOver = simulator->GetBoolData(Simulator::DataKey::GameOver);
    bool changed;
    if (const DualVector2 *swap = InputValue()) {
        changed = ApplySwap(*swap, queue);
    } else {
        queue.Enqueue(simulator->NewQueue(Queue::Order::Series), InSeries);
        changed = ApplyMatches(queue);
        // Without input, a round that changes something counts as a cascade. ApplySwap makes the
        // same call itself for a swap that works.
        if (changed)
            simulator->ShouldIncrementCascades();
    }
    // Cleared whether the swap was made or refused, so the next Apply doesn't try it again.
    if (input)
        input->Clear();
    // Must come after ApplySwap, which checks the flag when it refuses a swap.
    state.forceApply = false;
    simulator->SetBoolData(Simulator::DataKey::FromUserInput, false);
    return changed;
}

// --- Swaps ---

bool Match::ApplySwap(DualVector2 swap, Queue &queue) {
    // With this board variable, a block may also be moved onto a cell without a block. Then block1
    // is null below, but block0 is still required.
    const bool allowSwapWithNoBlock = Board().variables.GetBool(Variables::Key::AllowSwapWithNoBlock);
    if (!Board().IsPossibleSwap(swap.vector0, swap.vector1, Depth(), true, allowSwapWithNoBlock))
        return false;
    BlockModel *block0 = Board().GetBlockModel(swap.vector0, Depth());
    BlockModel *block1 = Board().GetBlockModel(swap.vector1, Depth());
    if (!block0)
        return false;

    // The swap is made in the model before anyone knows whether it works, because matches and
    // combos are looked for on the swapped board. It is queued before ApplyMatches so that it is
    // shown ahead of the breaks it causes.
    Queue &swapQueue = simulator->NewQueue(Queue::Order::Series);
    Commands::SwapBlocks *there = MoveBlocks(*block0, block1, swap.vector1, settings.swapAudioClipIndex, swapQueue);
    EnqueueSwap(swapQueue, swap, BatchType::SWAP, queue);
    // Deferred breaks also make ApplyMatches return true, so a swap can stand without a match of
    // its own. Only a swap that stands reaches IncrementMove.
    if (ApplyMatches(queue)) {
        simulator->IncrementMove(queue);
        simulator->ShouldIncrementCascades();
        return true;
    }

    // Undoes the swap. With two blocks, MoveBlocks exchanges them a second time; with one, it
    // moves block0 back to vector0.
    Queue &backQueue = simulator->NewQueue(Queue::Order::Series);
    Commands::SwapBlocks *back = MoveBlocks(*block0, block1, swap.vector0, settings.unSwapAudioClipIndex, backQueue);
    // The way there was queued with the normal duration, and is changed now that the swap is known
    // to be refused. Either pointer is null when its queue doesn't record.
    for (Commands::SwapBlocks *way : {there, back}) {
        if (way)
            way->duration = settings.refusedSwapDuration;
    }
    simulator->InvokeOnInvalidSwap(swap.vector0, swap.vector1, backQueue);
    EnqueueSwap(backQueue, swap, BatchType::SWAP_BACK, queue);
    // A refused swap counts as a round without changes whatever the settings say, unless a block
    // has broken in the meantime.
    if (!state.forceApply)
        breakIfNoChanges = true;
    return false;
}

// Changes the model first and then queues what shows it. The destination is used only if block1 is
// null; two blocks simply exchange their cells.
Commands::SwapBlocks *Match::MoveBlocks(BlockModel &block0, BlockModel *block1, const Vector2Int &destination,
                                        int32_t audioIndex, Queue &queue) {
    Commands::SwapBlocks *shown;
    if (block1) {
        Board().SwapBlocks(block0, *block1, true);
        if (simulator->Configuration().effects.enableSwapTrailAnimation) {
            // The blocks pass each other, so the second trail gets the opposite direction of the
            // first.
            const Directions::Key direction = Directions::Between(block0.GridKey(), block1->GridKey());
            ShowTrail(block0, direction, queue);
            ShowTrail(*block1, Directions::GetOpposite(direction), queue);
        }
        shown = queue.Enqueue<Commands::SwapBlocks>(InParallel, block0.key, block1->key, settings.swapDuration, 0u);
    } else {
        const Vector3Int cubeKey(destination, Depth());
        Board().MoveBlock(block0, cubeKey, true);
        shown = queue.Enqueue<Commands::SwapBlocks>(InParallel, block0.key, cubeKey, settings.swapDuration, 0u);
    }
    if (audioIndex != -1)
        queue.Enqueue<PlayAudio>(InParallel, audioIndex, 0u);
    return shown;
}

void Match::ShowTrail(const BlockModel &block, Directions::Key direction, Queue &queue) {
    const auto &trails = settings.directionEffectorControllerDefinition;
    // Direction values start at 1 for the first effect, so 3 takes entry 2. A value of 0 wraps
    // round to the largest size_t and fails the range check, as does a direction beyond a short
    // list, so no trail is shown.
    const size_t index = static_cast<size_t>(direction) - 1;
    if (index < trails.size())
        queue.Enqueue<ShowEffectorView>(InParallel, trails[index].Get(), 0, block.cubeKey, 0u,
                                        ShowEffectorView::Options{.destKey = block.cubeKey});
}

// Marks the commands as a batch that is tied to both cells of the swap. An empty queue gets no
// batch mark.
void Match::EnqueueSwap(Queue &swapQueue, const DualVector2 &swap, BatchType type, Queue &queue) {
    if (!swapQueue.IsEmpty())
        swapQueue.MarkAsBatch(type, {CubeToHashKey({swap.vector0, Depth()}), CubeToHashKey({swap.vector1, Depth()})});
    queue.Enqueue(swapQueue, InSeries);
}

// --- Matches, combos and single breaks ---

bool Match::ApplyMatches(Queue &queue) {
    // The lists outlive a round, so the entries of the last one must go first. MakeCombo has to
    // run before MakeSingles, which does nothing once a combo is made, and its breaks come first
    // in breakList.
    breakList.clear();
    spawnList.clear();
    MakeCombo();
    MakeMatches(queue);
    MakeSingles();
    HandleDeferredBreaks();
    if (breakList.empty() && spawnList.empty())
        return false;

    Queue &shown = simulator->NewQueue(Queue::Order::Parallel);
    // Makes `shown` a batch, or else its sound and combo could be lost: when a mechanic list groups batches, commands
    // outside a batch aren't played.
    if (shown.IsRecording() && !breakList.empty() && breakList.front().target)
        shown.MarkAsBatch(BatchType::MATCH, *breakList.front().target);
    PlayCascadeSound(shown);
    ShowMatches(shown);
    // A combo is only ever made from a swap, so InputValue can't be null here.
    if (madeCombo)
        shown.Enqueue<MadeCombo>(InSeries, *InputValue(), *madeCombo, 0u);
    // Breaks go before spawns, since SpawnBlocks puts a special straight onto its cell, where a
    // block from breakList could still be standing.
    BreakBlocks(shown);
    SpawnBlocks(shown);
    if (!shown.IsEmpty())
        queue.Enqueue(shown, InSeries);
    // True even if nothing was recorded, because the model has changed all the same.
    return true;
}

// Turns a swap of two fitting blocks into two breaks that share one match id: the primary block's,
// then the secondary block's. Without input or a fitting combo, madeCombo stays null and nothing
// is added.
void Match::MakeCombo() {
    madeCombo = nullptr;
    const DualVector2 *swap = InputValue();
    if (!swap)
        return;
    // ApplySwap has already exchanged the blocks, so the one the player moved is now at vector1.
    BlockModel *moved = Board().GetBlockModel(swap->vector1, Depth());
    BlockModel *other = Board().GetBlockModel(swap->vector0, Depth());
    madeCombo = MatchMaker::MatchesAnyCombo(Board(), combos, moved, other);
    if (!madeCombo)
        return;

    // If both blocks are of the passVariant kind, the moved one passes its variant on. This
    // happens before the contexts are filled, so comboVariantIndex below holds the variant after
    // the passing.
    const Combo &combo = *madeCombo;
    if (combo.passVariant && combo.passVariant->Id() == moved->name)
        other->SetVariantIndex(moved->VariantIndex());
    else if (combo.passVariant && combo.passVariant->Id() == other->name)
        moved->SetVariantIndex(other->VariantIndex());
    // The roles change only if the other block alone has the primary kind. For a primary kind B,
    // moving A onto B makes B primary; moving B onto B leaves the moved block primary.
    BlockModel *primary = moved;
    BlockModel *secondary = other;
    const NameId primaryKind = IdOf(combo.primaryBlock);
    if (primaryKind != moved->name && primaryKind == other->name)
        std::swap(primary, secondary);
    if (combo.attachSecondaryViewOnPrimaryView)
        primary->AddContainedBlock(*secondary);

    // Holds what both breaks share. It must be complete before it is copied for the secondary
    // block, including what ChooseComboEffects writes into it.
    BreakContext context;
    context.type = BreakContext::Type::Combo;
    context.matchId = state.matchId++;
    context.propertyCheck = Key::Breakable;
    context.matchPositions = {Board().Memory(), {primary->cubeKey, secondary->cubeKey}};
    context.effectorVariant = combo.forceEffectorVariant;
    ChooseComboEffects(combo, *primary, *secondary, context);
    // Actions go by kind, not by position: if the moved block is of kind block1 and the other of
    // kind block0, breakAction0 goes to the other. A null action leaves the block's own in place.
    for (const auto &[kind, action] :
         {std::pair(&combo.block0, &combo.breakAction0), std::pair(&combo.block1, &combo.breakAction1)}) {
        if (!*action)
            continue;
        if ((*kind)->Id() == moved->name)
            moved->SetOverrideBreakAction(true, action->Get());
        else if ((*kind)->Id() == other->name)
            other->SetOverrideBreakAction(true, action->Get());
    }

    // Copied before the primary block's fields are set, so the secondary break has no
    // secondaryInstigator or morph context from this combo.
    BreakContext second = context;
    second.target = secondary;
    second.comboWithGridKey = primary->GridKey();
    second.comboVariantIndex = primary->VariantIndex();
    second.cloneAndBreak = combo.cloneAndBreakSecondaryBlock;
    second.replaceCloneBlockDefinition = combo.replaceSecondaryBlockDefinition.Get();
    // BreakBlocks uses this delay even when the secondary block isn't cloned, and BreakTwice uses
    // it for both breaks.
    second.breakDelay = combo.clonedBreakSecondaryDelay;
    second.discardImmediately = combo.attachSecondaryViewOnPrimaryView;

    context.target = primary;
    context.comboWithGridKey = secondary->GridKey();
    context.comboVariantIndex = secondary->VariantIndex();
    context.secondaryInstigator.Set(secondary);
    context.cloneAndBreak = combo.cloneAndBreakPrimaryBlock;
    context.morphEffectContext = MorphContextOf(combo);
    // The primary block goes first: it breaks first, and ApplyMatches uses the first target to
    // mark the batch.
    breakList.push_back(context);
    breakList.push_back(second);
}

// Gives the combo's effector to the primary block. The secondary block only keeps its own if the combo says so.
void Match::ChooseComboEffects(const Combo &combo, BlockModel &primary, BlockModel &secondary, BreakContext &context) {
    const auto &options = combo.breakEffectorOptions;
    if (options.empty())
        return;
    const uint32_t chosen = simulator->Configuration().effects.comboEffectorOptionIndex;
    // An index past the end falls back to the first option, not the last: with 3 options, 5 picks
    // entry 0. A null option leaves both blocks with their own effectors.
    const EffectorDefinition *effector = options[chosen < options.size() ? chosen : 0].Get();
    if (!effector)
        return;
    primary.SetOverrideBreakEffector(true, effector);
    if (!combo.enableSecondaryEffector)
        secondary.SetOverrideBreakEffector(true, nullptr);
    // Written to the shared context, so it holds for the breaks of both blocks.
    if (effector->audioClipIndex >= 0)
        context.overrideBreakSoundIndex = -1;
}

// Returns a context if the combo has a configurable parallel break or its alternative morph is
// turned on, and nothing if neither holds. breakInParallel is only filled in for the configurable
// case.
std::optional<MorphEffectContext> Match::MorphContextOf(const Combo &combo) const {
    const BoardConfiguration &configuration = simulator->Configuration();
    // Indexed by MorphAltType, so the order must follow the enum: X_BREAKER is 2 and reads
    // enableRainbowXMorphAltBlock. NONE is 0 and always gives false.
    const std::array isAlternative{false, configuration.gameplay.enableRainbowLineMorphAltBlock,
                                   configuration.gameplay.enableRainbowXMorphAltBlock,
                                   configuration.gameplay.enableRainbowBombMorphAltBlock,
                                   configuration.gameplay.enableRainbowSeekerMorphAltBlock};
    MorphEffectContext context{.altMorphBehavior = isAlternative[static_cast<size_t>(combo.morphAltType)]};
    if (combo.enableConfigurableMorphBreakParallel) {
        context.enableMorphBreakParallel = true;
        context.breakInParallel = configuration.effects.rainbowComboBreakInParallel;
    } else if (!context.altMorphBehavior)
        return std::nullopt;
    return context;
}

// Lets swapped blocks with BreakableSingle break without a match. Each cell is checked on its own,
// so one, both or neither may break. A block with a modifier is left out.
void Match::MakeSingles() {
    const DualVector2 *swap = InputValue();
    if (!swap || madeCombo)
        return;
    const Vector3Int movedTo(swap->vector1, Depth());
    const Vector3Int movedFrom(swap->vector0, Depth());
    for (const Vector3Int &cubeKey : {movedTo, movedFrom}) {
        BlockModel *block = Board().GetBlockModel(cubeKey);
        if (!block || block->HasModifier() || !Board().GetBool(*block, Key::BreakableSingle))
            continue;
        BreakContext &context = breakList.emplace_back();
        context.target = block;
        context.propertyCheck = Key::Breakable;
        context.type = BreakContext::Type::Single;
        // Both cells are listed even if only one of the blocks breaks.
        context.matchPositions = {Board().Memory(), {movedTo, movedFrom}};
    }
}

// Takes waiting breaks up to and including the first that isn't parallel, and leaves the rest for
// a later round. If the waiting ones are parallel, parallel, not parallel, parallel, this round
// takes three.
void Match::HandleDeferredBreaks() {
    while (const std::optional<BreakContext> next = simulator->GetNextBlockToDeferredBreak()) {
        breakList.push_back(*next);
        if (!next->parallel)
            return;
    }
}

// --- Showing and breaking matches ---

void Match::PlayCascadeSound(Queue &queue) {
    const std::vector<int32_t> &sounds = settings.cascadeSounds;
    if (sounds.empty())
        return;
    // With 3 sounds, a count of 1 plays entry 1 and a count of 5 plays entry 2. The check for an
    // empty list keeps size() - 1 from wrapping round. This round isn't in the count yet, since it
    // is raised after ApplyMatches returns.
    const int32_t sound = sounds[std::min<size_t>(simulator->CascadesCount(), sounds.size() - 1)];
    if (sound != -1)
        queue.Enqueue<PlayAudio>(InParallel, sound, 0u);
}

// Gives each match a queue and batch of its own inside the round's queue. The match data is only
// put together when commands are recorded, as it serves the view alone.
void Match::ShowMatches(Queue &queue) {
    for (const Made &made : madeMatches.Used()) {
        Queue &shown = simulator->NewQueue(Queue::Order::Parallel);
        queue.Enqueue(shown, InSeries);
        if (shown.IsRecording()) {
            for (const BlockModel *block : made.brokenBlocks)
                shown.AddDependencyKey(block->CubeHashKey());
            shown.MarkAsBatch(BatchType::MATCH);
            shown.Enqueue<MatchedBlocks>(
                InSeries,
                MatchBlockData{.score = made.score,
                               .cubeKey = Vector3Int(made.cell, Depth()),
                               .shapeCenter = made.shape->shapeCenter,
                               .matchType = made.shape->shapeModel.name,
                               .combineBlocks = {made.combineBlocks.begin(), made.combineBlocks.end()},
                               .combineTargetCubeKey = made.combineTarget,
                               .brokenBlocks = {made.brokenBlocks.begin(), made.brokenBlocks.end()},
                               .variantIndex = made.variantIndex,
                               .useSpawnedBlockForCombining = made.useSpawnedBlockForCombining},
                settings.matchVibration.Get(), 0u);
        }
        ShowCombining(made, shown);
    }
}

void Match::ShowCombining(const Made &made, Queue &queue) {
    for (BlockModel *block : made.combineBlocks) {
        // Such blocks stay where they are while the others fly to the target.
        if (block->HasModifier() || !Board().GetBool(*block, Key::Movable) ||
            ContainsName(settings.doNotCombine, block->name))
            continue;
        // Here the block gets a view just for the flight, kept out of the statistics and discarded
        // at the end. Otherwise the view it already has is animated and moved.
        if (made.useSpawnedBlockForCombining) {
            simulator->ShowCreatedBlock(*block, queue, InSeries,
                                        {.animTrigger = settings.animCombine.Get(), .ignoreForStats = true});
            queue.Enqueue<SetSortingOrder>(InSeries, *block, 0u, 9999, false, false);
        } else
            queue.Enqueue<AnimateBlock>(InSeries, *block, 0u, settings.animCombine.Get(), false);
        queue.Enqueue<MoveBlock>(InSeries, *block, 0u,
                                 MoveBlock::Options{.tweenPrototype = settings.combineTweenDefinition.Get(),
                                                    .tweenSpeed = state.combineSpeed,
                                                    .dest = Vector3(made.combineTarget)});
        if (made.useSpawnedBlockForCombining)
            queue.Enqueue<DiscardBlockView>(InSeries, *block, 0u);
    }
}

void Match::BreakBlocks(Queue &queue) {
    // Taken by reference because TryBreakBlock writes its results into the context.
    for (BreakContext &context : breakList) {
        if (context.cloneAndBreak && context.target)
            BreakTwice(context, queue);
        else
            simulator->TryBreakBlock(context, context.breakDelay, queue);
    }
}

// Everything the second break needs is taken from the block before the first break, which may
// change it. Both breaks use the same delay.
void Match::BreakTwice(BreakContext &context, Queue &queue) {
    const BlockModel &block = *context.target;
    // Takes the replacement kind out of the context, so neither break carries it. Without one, the
    // new block is of the target's own kind and has its variant.
    const BlockDefinition *kind = std::exchange(context.replaceCloneBlockDefinition, nullptr);
    if (!kind)
        kind = Board().GetBlockDefinition(block.name);
    BlockModel *fresh = kind ? &kind->CreateModel(block.VariantIndex(), Board()) : nullptr;
    const Vector3Int cubeKey = block.cubeKey;
    // A fresh copy for the second break, since the first one writes its results into the context.
    BreakContext again = context;
    simulator->TryBreakBlock(context, context.breakDelay, queue);
    // Without a definition there is nothing to create, so the block breaks just once.
    if (!fresh)
        return;
    Board().SetBlockModel(cubeKey, fresh, false);
    simulator->ShowCreatedBlock(*fresh, queue, InParallel, {.ignoreForStats = true});
    // The copy still has cloneAndBreak set, but it goes straight to TryBreakBlock and so isn't
    // cloned again.
    again.target = fresh;
    simulator->TryBreakBlock(again, again.breakDelay, queue);
}

// Puts each special on the board, then queues its appearance, effect and sound as one batch tied
// to its cell. The model is set even if nothing is recorded.
void Match::SpawnBlocks(Queue &queue) {
    const BoardConfiguration &configuration = simulator->Configuration();
    for (const MadeSpecial &special : spawnList) {
        BlockModel &block = *special.block;
        Board().SetBlockModel(Vector3Int(special.cell, Depth()), &block);
        simulator->AddProtectedBlockKey(block, false, false);

        Queue &shown = simulator->NewQueue(Queue::Order::Parallel);
        simulator->ShowCreatedBlock(block, shown, InSeries,
                                    {.animTrigger = settings.animCreate.Get(), .fromMatch = true});
        // Stays null when the spawn animation is turned off, which skips the effect. The effect is
        // also skipped if the kind has no controller for the configured index.
        const BlockDefinition *kind =
            configuration.blocks.enableBreakerSpawnAnimation ? Board().GetBlockDefinition(block.name) : nullptr;
        if (kind) {
            if (const EffectorControllerDefinition *effect =
                    kind->GetCreateFromMatchEffectorController(configuration.blocks.breakerSpawnAnimationIndex))
                shown.Enqueue<ShowEffectorView>(
                    InSeries, effect, block.VariantIndex(), block.cubeKey, 0u,
                    ShowEffectorView::Options{.parentKey = block.key, .disposeOnShown = effect->disposeOnShown});
        }
        PlaySpawnSound(block, shown);
        if (shown.IsEmpty())
            continue;
        shown.MarkAsBatch(BatchType::SPAWN, {block.CubeHashKey()});
        queue.Enqueue(shown, InSeries);
    }
}

// The first entry for the kind decides, and later ones are ignored. A kind without an entry is
// silent, but an entry with -1 is logged as an error, and only while recording.
void Match::PlaySpawnSound(const BlockModel &special, Queue &queue) {
    for (const MatchSettings::SpawnSound &sound : settings.spawnSounds) {
        if (IdOf(sound.block) != special.name)
            continue;
        if (sound.soundIndex != -1)
            queue.Enqueue<PlayAudio>(InSeries, sound.soundIndex, 0u);
        else if (queue.IsRecording())
            simulator->Services().LogError("Match", "SpawnBlocks", special.name.Text() + " has a null spawn sound");
        return;
    }
}

void MatchSettings::SpawnSound::Describe(TypeDescription<SpawnSound> type) {
    // Lists the fields by member pointer, so a renamed field must be changed here too.
    type.Fields<&SpawnSound::block, &SpawnSound::soundIndex>();
}

// A new setting has to be added to this list to be described. MatchRules is the second base and
// adds its own fields through DescribeIn.
void MatchSettings::Describe(TypeDescription<MatchSettings> type) {
    using Self = MatchSettings;
    type.Base<MechanicSettings>()
        .Fields<&Self::doNotSpawnOver, &Self::spawnSounds, &Self::preventBlockCreationOnLevelEnd,
                &Self::breakMatchExtensions, &Self::combineTweenDefinition, &Self::animCombine, &Self::doNotCombine,
                &Self::allowEffectorsWithCombine, &Self::animCreate, &Self::useSpawnScoreAsMultiplier,
                &Self::swapDuration, &Self::refusedSwapDuration, &Self::cascadeSounds, &Self::matchSpawnEffectList,
                &Self::matchVibration, &Self::swapAudioClipIndex, &Self::unSwapAudioClipIndex,
                &Self::directionEffectorControllerDefinition>();
    MatchRules::DescribeIn(type);
}
// The name is given as text, so it doesn't follow a renaming of the class.
DESCRIBED_TYPE(MechanicDefinitionOf<Match>, "MatchGame.MatchDefinition")

}
