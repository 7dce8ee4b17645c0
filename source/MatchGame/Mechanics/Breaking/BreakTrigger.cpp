/*
 * Starts the effector of a block that breaks, and runs it either on the spot or in steps shared
 * with other effectors. OnBreakBlock() decides whether and which effector fires, and Keep() stores
 * a postponed one in the board's memory. OnPostBreakBlock() then updates its stored context, and
 * Apply() advances the stored effectors in turn until none has a step left. An enumerator points
 * to its context and its queue, so both pointers must be renewed when a firing is stored, copied
 * to another board or resumed in a later resolve.
 */
#include "MatchGame/Mechanics/Breaking/BreakTrigger.h"

#include "MatchGame/Commands/EffectViewCommands.h"
#include "MatchGame/Simulator/Simulator.h"

#include "Foundation/Describe.h"

namespace MatchGame {

void BreakTriggerState::Visit(KeptBlocks &kept) {
    for (Firing *firing : enumerators) {
        kept.Same(firing->enumerator.blockModel->Id());
        kept(firing->context);
    }
}

void BreakTrigger::CopyState(const Mechanic &source) {
    MechanicOf::CopyState(source);
    for (BreakTriggerState::Firing *&firing : state.enumerators) {
        // The base class has copied pointers into the source board's memory. Each one is
        // translated to the same firing in this board's memory before anything is written through
        // it, or the source would be changed.
        firing = Board().Memory().Here(source.Board().Memory(), firing);
        firing->enumerator.MoveTo(*simulator, source.Board());
        firing->enumerator.breakContext = &firing->context;
        // The queue belongs to the source's run. Null makes the next Apply() supply its own.
        firing->enumerator.commandQueue = nullptr;
    }
}

bool BreakTrigger::Apply(Queue &queue) {
    bool changed = std::exchange(state.didChangeImmediately, false);
    // Breaks within the loop may add further firings.
    for (size_t i = 0; i < state.enumerators.size(); i++) {
        // A firing that made a step goes to the back of the list, which gives the turns. If A has
        // two steps and B one, the list grows to A, B, A, B, A: three steps, then one failed
        // Advance() for each. The loop goes by index because push_back() may move the list; the
        // firings themselves stay where they are.
        BreakTriggerState::Firing *firing = state.enumerators[i];
        EffectorEnumerator &enumerator = firing->enumerator;
        if (!enumerator.commandQueue || firing->resolveCount != simulator->ResolveCount()) {
            enumerator.commandQueue = &queue;
            firing->resolveCount = simulator->ResolveCount();
        }
        if (!enumerator.Advance())
            continue;
        changed |= enumerator.Current();
        state.enumerators.push_back(firing);
    }
    state.enumerators.clear();
    // Comes after the list has run dry, so that the keys last through all the rounds above. It
    // also happens when nothing has fired.
    simulator->ClearProtectedBlockKeys(BreakCadence::OncePerCascade);
    return changed;
}

void BreakTrigger::OnBreakBlock(BreakContext &context, uint32_t delay, Queue &queue) {
    const EffectorDefinition *effector = Fires(context) ? EffectorOf(*context.target) : nullptr;
    if (!effector)
        return;
    EffectorEnumerator enumerator = effector->CreateEnumerator(*simulator, *context.target, queue,
                                                               {.parentDelay = delay, .breakContext = &context});
    // An effector that runs here uses the caller's context directly and never enters the list, so
    // OnPostBreakBlock() doesn't update it. Its changes are remembered for the next Apply() to
    // report.
    if (ContainsName(settings.immediatelyProcessBlockBreakEffector, context.target->name)) {
        while (enumerator.Advance())
            state.didChangeImmediately |= enumerator.Current();
    } else
        Keep(enumerator, context);
    ShowControllers(*effector, context, delay, queue);
}

bool BreakTrigger::Fires(const BreakContext &context) const {
    // Without a target this is false. With one, forceBreakEffector wins over both
    // disableBreakEffector and the need for complete destruction.
    if (!context.target || context.forceBreakEffector)
        return context.target;
    return !context.disableBreakEffector &&
           (context.TargetIsCompletelyBroken() || ContainsName(settings.activateEveryBreak, context.target->name));
}

const EffectorDefinition *BreakTrigger::EffectorOf(const BlockModel &block) const {
    // An override counts even if it is null: the block then has no effector, and neither its
    // variant nor its kind is asked. Otherwise the variant's effector comes before that of the
    // kind.
    if (block.useOverrideBreakEffector)
        return block.overrideBreakEffector;
    const Variant *variant = block.TryGetPrimaryVariant();
    if (const EffectorDefinition *effector = variant ? variant->GetBreakEffector() : nullptr)
        return effector;
    const BlockDefinition *kind = Board().GetBlockDefinition(block.name);
    return kind ? kind->BreakEffector() : nullptr;
}

void BreakTrigger::Keep(const EffectorEnumerator &enumerator, const BreakContext &context) {
    using Firing = BreakTriggerState::Firing;
    // The firings live in raw turn memory, which is given back without running destructors.
    static_assert(std::is_trivially_destructible_v<Firing>);
    void *room = Board().Memory().AllocateForTurn(sizeof(Firing));
    auto *firing = new (room) Firing{enumerator, context, simulator->ResolveCount()};
    // The copied enumerator still points to the caller's context, which may be gone by the time
    // Apply() runs.
    firing->enumerator.breakContext = &firing->context;
    state.enumerators.push_back(firing);
}

// Passes the final results of the break on to its effectors, which depend on them.
void BreakTrigger::OnPostBreakBlock(BreakContext &context, uint32_t, Queue &) {
    for (BreakTriggerState::Firing *firing : state.enumerators) {
        // Overwrites the context in place, so the enumerator's pointer to it remains valid and the
        // next step sees the new values.
        if (firing->context.viewOrderId == context.viewOrderId)
            firing->context = context;
    }
}

void BreakTrigger::ShowControllers(const EffectorDefinition &effector, const BreakContext &context, uint32_t delay,
                                   Queue &queue) const {
    const BlockModel &block = *context.target;
    effector.ForEachController([&](const EffectorControllerDefinition &controller) {
        const bool showsBlock = ContainsName(settings.passInBlockViewCopy, controller.Id());
        // An effectorVariant of 0 or more replaces the block's own: with 3 in the context and 1 on
        // the block, the view gets 3; with -1 it gets 1.
        queue.Enqueue<ShowEffectorView>(
            InParallel, &controller, context.effectorVariant >= 0 ? context.effectorVariant : block.VariantIndex(),
            block.cubeKey, delay,
            ShowEffectorView::Options{.speed = effector.Speed(*simulator),
                                      .offset = BoardModel::GridSizeCenterOffset(block.GridSize()),
                                      .center = controller.centerEffect,
                                      .disposeOnShown = controller.disposeOnShown,
                                      .copyBlockView = showsBlock ? &block : nullptr});
    });
}

void BreakTriggerSettings::Describe(TypeDescription<BreakTriggerSettings> type) {
    type.Base<MechanicSettings>()
        .Fields<&BreakTriggerSettings::activateEveryBreak, &BreakTriggerSettings::immediatelyProcessBlockBreakEffector,
                &BreakTriggerSettings::passInBlockViewCopy>();
}
DESCRIBED_TYPE(MechanicDefinitionOf<BreakTrigger>, "MatchGame.BreakTriggerDefinition")

}
