/*
 * Turns hits on trigger blocks into shots by origin blocks, in two phases. While blocks break,
 * OnBreakBlock only records ids in the state: which origins are to fire and which triggers
 * survived. Apply then works through these lists, optionally after hitting the triggers itself,
 * and empties them. Effects, their application and resets go into separate queues, so that each
 * can have its own delay. Since the lists hold ids, each block is looked up again on use and
 * skipped if it is gone.
 */
#include "MatchGame/Mechanics/Breaking/TriggerBlocker.h"

#include "MatchGame/Commands/BlockCommands.h"
#include "MatchGame/Commands/EffectViewCommands.h"
#include "MatchGame/Commands/ViewStateCommands.h"
#include "MatchGame/Effects/EffectorDefinition.h"
#include "MatchGame/Simulator/Simulator.h"

#include "Foundation/Describe.h"

namespace MatchGame {

void TriggerBlockerState::Visit(KeptBlocks &kept) {
    for (BlockList *list : {&activeOrigins, &activeTriggers, &triggerOrigins, &resetTriggers})
        kept(*list);
}

// Clearing the state also drops shots and resets that are still pending, which OnDirtyBoard alone
// would keep.
void TriggerBlocker::Initialize() {
    state = {};
    OnDirtyBoard();
}

// Rebuilds only the two active lists. The pending lists stay, so hits recorded before the board
// changed still take effect at the next Apply.
void TriggerBlocker::OnDirtyBoard() {
    auto find = [&](const Ref<BlockDefinition> &kind, BlockList &list) {
        list.clear();
        for (const BlockModel *block : Board().GetBlocksWithName(IdOf(kind)))
            list.push_back(block->Id());
    };
    find(settings.originBlock, state.activeOrigins);
    find(settings.triggerBlock, state.activeTriggers);
    // Without at least one block of both kinds OnBreakBlock ignores hits. Apply doesn't check this
    // flag, so what is already recorded is still carried out.
    isEnabled = !state.activeOrigins.empty() && !state.activeTriggers.empty();
}

// Only records the hit; the queue isn't used here. Hits during game over are dropped, as Apply
// wouldn't empty the lists then.
void TriggerBlocker::OnBreakBlock(BreakContext &context, uint32_t, Queue &) {
    const BlockModel *trigger = context.target;
    if (!isEnabled || !trigger || trigger->name != IdOf(settings.triggerBlock) ||
        trigger->GetHp(true) != settings.triggerHp || simulator->GetBoolData(Simulator::DataKey::GameOver))
        return;
    // If one kind plays both roles, only the block that was hit fires, not the others of its kind.
    if (IdOf(settings.triggerBlock) == IdOf(settings.originBlock)) {
        state.triggerOrigins.push_back(trigger->Id());
    } else {
        // Colours must agree: a trigger of colour 2 fires origins of colour 2, and a colourless
        // trigger fires only colourless origins. Each hit adds its origins again, so two hits on
        // triggers of the same colour make an origin fire twice.
        for (const BlockId id : state.activeOrigins) {
            const BlockModel *origin = Board().Find(id);
            if (origin && origin->HasColor() == trigger->HasColor() &&
                (!trigger->HasColor() || origin->VariantIndex() == trigger->VariantIndex()))
                state.triggerOrigins.push_back(id);
        }
    }
    // The trigger's hit points equal triggerHp here, so this asks whether the damage leaves some
    // over. With triggerHp 2, damage 1 records the trigger and damage 2 doesn't.
    if (settings.triggerHp > context.damage)
        state.resetTriggers.push_back(trigger->Id());
}

bool TriggerBlocker::Apply(Queue &queue) {
    if (simulator->GetBoolData(Simulator::DataKey::GameOver))
        return false;
    Queue &all = simulator->NewQueue(Queue::Order::Series);
    Queue &effectQueue = simulator->NewQueue(Queue::Order::Parallel);
    Queue &applyQueue = simulator->NewQueue(Queue::Order::Parallel, settings.applyDelay);
    Queue &resetQueue = simulator->NewQueue(Queue::Order::Parallel, settings.resetDelay);

    // Must come before the lists are read, so that hits recorded by OnBreakBlock in the meantime
    // are handled in this same call.
    bool changed = settings.breakTriggerOnTurn && HitTriggers(queue, resetQueue);
    changed |= !state.triggerOrigins.empty();
    // The index stays valid if the list grows while an effector is applied, and blocks added that
    // way still fire before the list is cleared.
    for (size_t i = 0; i < state.triggerOrigins.size(); i++) {
        if (const BlockModel *origin = Board().Find(state.triggerOrigins[i]))
            DoTrigger(*origin, effectQueue, applyQueue);
    }
    state.triggerOrigins.clear();
    for (const BlockId id : state.resetTriggers) {
        BlockModel *trigger = Board().Find(id);
        // A trigger hit from 3 points down to 1 is restored. One that still has 2 is left as it is
        // and leaves the list, until another hit records it.
        if (trigger && trigger->GetHp(true) == 1)
            Reset(*trigger, resetQueue);
    }
    state.resetTriggers.clear();

    // Empty queues are left out, so the caller's queue gets nothing if there is nothing to play.
    for (Queue *part : {&effectQueue, &applyQueue, &resetQueue}) {
        if (!part->IsEmpty())
            all.Enqueue(*part, InParallel);
    }
    if (!all.IsEmpty())
        queue.Enqueue(all, InParallel);
    // Resets alone don't count as a change; only successful hits and recorded origins do.
    return changed;
}

bool TriggerBlocker::HitTriggers(Queue &queue, Queue &resetQueue) {
    bool changed = false;
    // Goes by index because breaking a block can lead to OnDirtyBoard, which refills this list.
    for (size_t i = 0; i < state.activeTriggers.size(); i++) {
        BlockModel *trigger = Board().Find(state.activeTriggers[i]);
        if (!trigger || !Board().IsOnBoard(*trigger))
            continue;
        // A spared trigger isn't just skipped: it also regains the hit points that it has lost.
        if (IsSpared(*trigger)) {
            Reset(*trigger, resetQueue);
            continue;
        }
        BreakContext context;
        context.target = trigger;
        context.propertyCheck = Properties::Key::Breakable;
        context.viewIndex = -1;
        changed |= simulator->TryBreakBlock(context, 0, queue);
    }
    return changed;
}

// An empty cell is decided by disableIfTargetEmpty alone. Otherwise one of the two other settings
// is enough to spare the trigger.
bool TriggerBlocker::IsSpared(const BlockModel &trigger) const {
    BlockModel *guarded = GuardedBlock(trigger);
    if (!guarded)
        return settings.disableIfTargetEmpty;
    return (settings.disableIfTargetModified && guarded->HasModifier()) ||
           (settings.disableIfTargetFiltered && !PassesFilter(*guarded));
}

bool TriggerBlocker::PassesFilter(BlockModel &guarded) const {
    const BoardModel &board = Board();
    const auto &keys = settings.targetFilterProperties;
    // An empty property list counts as fulfilled, which leaves only the check for a blocked tile,
    // if that is switched on.
    const bool hasAll = std::all_of(keys.begin(), keys.end(), [&](Properties::Key key) {
        return settings.checkPropertiesOnBlockName ? board.GetProperties().GetBoolFromBlockName(guarded.name, key)
                                                   : board.GetBool(guarded, key);
    });
    return hasAll && !(settings.checkIfObjectIsBlocked &&
                       board.GetBoolFromTileModel(guarded.cubeKey, Properties::Key::IsBlocked));
}

void TriggerBlocker::Reset(BlockModel &trigger, Queue &resetQueue) {
    // If ResetHp reports false, no animation is queued. The block is morphed into itself, and the
    // morph is kept out of the statistics.
    if (trigger.ResetHp(false))
        resetQueue.Enqueue<MorphBlock>(
            InParallel, trigger, trigger,
            MorphBlock::Options{.animIn = settings.animRecreate.Get(), .ignoreForStats = true}, 0u);
}

// On an empty cell the origin still shows its animation, unless targetMustExistForAnim is set, but
// no effect is applied.
void TriggerBlocker::DoTrigger(const BlockModel &origin, Queue &effectQueue, Queue &applyQueue) {
    const EffectorDefinition *effector = Effector();
    BlockModel *guarded = GuardedBlock(origin);
    if (!effector || (!guarded && settings.targetMustExistForAnim))
        return;
    effector->ForEachController([&](const EffectorControllerDefinition &controller) {
        effectQueue.Enqueue<ShowEffectorView>(InParallel, &controller, origin.VariantIndex(), origin.cubeKey, 0u,
                                              ShowEffectorView::Options());
    });
    effectQueue.Enqueue<AnimateBlock>(InSeries, origin, 0u, settings.animFireTrigger.Get(), false);
    if (guarded)
        effector->Apply(*simulator, *guarded, applyQueue,
                        {.gridOffset = {origin.cubeKey.x - guarded->cubeKey.x, guarded->cubeKey.y - origin.cubeKey.y}});
}

BlockModel *TriggerBlocker::GuardedBlock(const BlockModel &block) const {
    return Board().TryGetBlockModel(Vector3Int(block.GridKey(), Depth()));
}

const EffectorDefinition *TriggerBlocker::Effector() const {
    const auto &options = simulator->Configuration().gameplay.triggerBlockerNameEffectorOption;
    // An unset triggerBlock has no name to look up, so it gets the normal effector. If the option
    // applies but effectorOption is unset, the result is null rather than effector, and DoTrigger
    // then does nothing.
    const bool usesOption = settings.triggerBlock && options.contains(settings.triggerBlock->Name());
    return (usesOption ? settings.effectorOption : settings.effector).Get();
}

void TriggerBlockerSettings::Describe(TypeDescription<TriggerBlockerSettings> type) {
    using Self = TriggerBlockerSettings;
    type.Base<MechanicSettings>()
        .Fields<&Self::originBlock, &Self::triggerBlock, &Self::effector, &Self::effectorOption,
                &Self::breakTriggerOnTurn, &Self::disableIfTargetModified, &Self::disableIfTargetEmpty,
                &Self::disableIfTargetFiltered, &Self::targetMustExistForAnim, &Self::checkIfObjectIsBlocked,
                &Self::triggerHp, &Self::applyDelay, &Self::resetDelay, &Self::targetFilterProperties,
                &Self::checkPropertiesOnBlockName, &Self::animFireTrigger, &Self::animRecreate>();
}
DESCRIBED_TYPE(MechanicDefinitionOf<TriggerBlocker>, "MatchGame.TriggerBlockerDefinition")

}
