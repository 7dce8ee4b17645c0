/*
 * Carries out effects that break a block, at once or after a charge, and one that only lifts its
 * protection. The break effects share one path: find the target, let Fill prepare a BreakContext,
 * ask CanBreak, queue sounds and animations, then call Break. That order matters, because CanBreak
 * completes the context that Break hands to the simulator, and a refusal must come before anything
 * is queued. The effects differ in how they treat an empty cell, protection, the delay and the
 * properties that they check.
 */
#include "MatchGame/Effects/BreakEffectDefinition.h"

#include "MatchGame/Commands/FlowCommands.h"
#include "MatchGame/Commands/ViewStateCommands.h"
#include "MatchGame/Effects/EffectorDefinition.h"
#include "MatchGame/Simulator/Simulator.h"

#include "Foundation/Describe.h"

namespace MatchGame {

// Empty blocks or breakEffectors match nothing, while empty breakDirections allow any direction.
// The effector in the call must not be null here; Break tests that first.
bool EffectorOverride::Applies(const BlockModel &block, const EffectCall &call) const {
    return ContainsName(blocks, block.name) && ContainsName(breakEffectors, call.effector->Id()) &&
           (breakDirections.empty() ||
            std::find(breakDirections.begin(), breakDirections.end(), call.fromDirection) != breakDirections.end());
}

// --- The base of break effects ---

void BlockBreakEffectDefinition::Fill(BreakContext &context, BlockModel &target, const Vector3Int &cubeKey,
                                      const EffectCall &call) const {
    // Sets what the break effects have in common. The propertyCheck is left to CanBreak, which
    // therefore has to run before Break.
    context.target = &target;
    context.targetCubeKey = cubeKey;
    context.viewIndex = effectViewIndex;
    context.damage = damage;
    context.parallel = call.parallel;
    context.skipInstigatorVariantCheck = true;
    context.waitForBreakAnim = waitForAnimComplete;
    context.animKeyBreak = anim.Get();
    context.animKeyRecreate = animRecreate.Get();
    if (call.breakContext)
        context.ChainInstigator(*call.breakContext);
}

void BlockBreakEffectDefinition::Break(Simulator &simulator, BreakContext &context, uint32_t delay, Queue &queue,
                                       const EffectCall &call) const {
    BlockModel &target = *context.target;
    // Only a hit that breaks the block completely can swap its break effector. The first entry
    // that applies wins, so the order of the list matters. The swap has to be made before
    // BreakBlock to count for this break.
    if (call.effector && context.TargetIsCompletelyBroken()) {
        const auto chosen = std::find_if(effectorOverrides.begin(), effectorOverrides.end(),
                                         [&](const EffectorOverride &entry) { return entry.Applies(target, call); });
        if (chosen != effectorOverrides.end())
            target.SetOverrideBreakEffector(true, chosen->overrideEffector.Get());
    }
    simulator.BreakBlock(context, delay, queue);
    // The additional effector gets the context of the break that caused this effect, not the one
    // just used, and the same delay as the break itself.
    if (additionalEffector)
        additionalEffector->Apply(simulator, target, queue, {.parentDelay = delay, .breakContext = call.breakContext});
}

namespace {

// The configuration has a say only if useConfigOverrides is set and it holds a value. With
// unprotectTarget true and a configured false, the result is false with useConfigOverrides and
// true without; if nothing is configured, it is true either way.
bool Unprotects(bool useConfigOverrides, bool unprotectTarget, const BoardConfiguration &configuration) {
    return useConfigOverrides ? configuration.unprotectOnBreakerBreak.value_or(unprotectTarget) : unprotectTarget;
}

}

// --- Plain breaks ---

bool BreakEffectDefinition::Apply(Simulator &simulator, const Vector3Int &cubeKey, Queue &queue,
                                  const EffectCall &call) const {
    BreakContext context;
    BlockModel *target = FindTarget(simulator.Board(), cubeKey, allowInterceptDepth);
    // An empty cell isn't a failure here: the simulator raises an event with no damage, and the
    // effect returns true.
    if (!target) {
        context.targetCubeKey = cubeKey;
        context.damage = 0;
        context.propertyCheck = propertyCheck;
        context.parallel = call.parallel;
        context.skipInstigatorVariantCheck = true;
        context.type = overrideBreakContextType;
        if (call.breakContext)
            context.ChainInstigator(*call.breakContext);
        simulator.InvokeOnEmptyBreakEvent(context, call.parentDelay, queue);
        return true;
    }

    Fill(context, *target, cubeKey, call);
    const int32_t option = simulator.Configuration().effects.breakEffectAnimOptionIndex;
    // With three animOptions, 0 to 2 replace the animation that Fill has set, and any other index
    // leaves it. So this has to come after Fill.
    if (IsInside(option, static_cast<int>(animOptions.size())))
        context.animKeyBreak = animOptions[option].Get();
    // Checked before anything is queued, so that a refused break makes no sound or vibration.
    if (!CanBreak(simulator, context))
        return false;
    if (breakSound != -1)
        queue.Enqueue<PlayAudio>(call.parallel, breakSound, call.parentDelay);
    if (breakVibration)
        queue.Enqueue<Vibrate>(call.parallel, breakVibration.Get(), call.parentDelay);
    Break(simulator, context, call.parentDelay, queue, call);
    return true;
}

bool BreakEffectDefinition::CanBreak(Simulator &simulator, BreakContext &context) const {
    context.propertyCheck = propertyCheck;
    context.type = overrideBreakContextType;
    // Protection is passed over only if the settings allow it and the target also carries the tag.
    context.passProtectedBlockKeysCheck = Unprotects(useConfigOverrides, unprotectTarget, simulator.Configuration()) &&
                                          simulator.HasProtectedBreakTag(*context.target);
    return simulator.CanBreakBlock(context);
}

// --- Breaks after a charge ---

bool ChargeBreakEffectDefinition::Apply(Simulator &simulator, const Vector3Int &cubeKey, Queue &queue,
                                        const EffectCall &call) const {
    BlockModel *target = FindTarget(simulator.Board(), cubeKey, allowInterceptDepth);
    // Unlike a plain break, this one ends on an empty cell without raising an event.
    if (!target)
        return false;
    BreakContext context;
    Fill(context, *target, cubeKey, call);
    if (!CanBreak(simulator, context))
        return false;
    const uint32_t delay = BreakDelay(*target, call.parentDelay, simulator.Configuration());
    // The charge starts at the parent delay, while the sound and the break share the delay worked
    // out above.
    queue.Enqueue<AnimateBlock>(call.parallel, *target, call.parentDelay, chargeAnim.Get(), false);
    if (breakSound != -1)
        queue.Enqueue<PlayAudio>(call.parallel, breakSound, delay);
    Break(simulator, context, delay, queue, call);
    return true;
}

// With a parent delay of 100, a default of 300 and 500 for the block, the result is 100 + 300 +
// 500 = 900, or max(400, 500) = 500 with useDelayAsMax. In the second case the block's delay isn't
// added to the parent's. Without a configBlockDelayDefinition both ways give 400.
uint32_t ChargeBreakEffectDefinition::BreakDelay(const BlockModel &target, uint32_t parentDelay,
                                                 const BoardConfiguration &configuration) const {
    const uint32_t base = parentDelay + defaultDelayBetweenChargeAndBreak;
    const uint32_t extra = configBlockDelayDefinition
                               ? configBlockDelayDefinition->GetDelayFromBlockDefinition(target.name, configuration)
                               : 0;
    return useDelayAsMax ? std::max(base, extra) : base + extra;
}

uint32_t
EffectorConfigBlockDelayDefinition::GetDelayFromBlockDefinition(NameId block,
                                                                const BoardConfiguration &configuration) const {
    // Rows and columns share one delay. The keys are tried in turn and the first match wins; a
    // block that matches none gets 0, which adds nothing in BreakDelay.
    if (block == IdOf(rowBreakerDelayKey) || block == IdOf(columnBreakerDelayKey))
        return configuration.effects.rainbowComboLineBreakerDelay;
    if (block == IdOf(xBreakerDelayKey))
        return configuration.effects.rainbowComboXBreakerDelay;
    if (block == IdOf(bombBreakerDelayKey))
        return configuration.effects.rainbowComboBombBreakerDelay;
    return block == IdOf(beeBreakerDelayKey) ? configuration.effects.rainbowComboBeeBreakerDelay : 0;
}

// --- Breaks by one of several properties ---

bool MultiPropBreakEffectDefinition::Apply(Simulator &simulator, const Vector3Int &cubeKey, Queue &queue,
                                           const EffectCall &call) const {
    BlockModel *target = FindTarget(simulator.Board(), cubeKey, allowInterceptDepth);
    if (!target)
        return false;
    BreakContext context;
    Fill(context, *target, cubeKey, call);
    // Protection has to go before CanBreak, or it could stop the break. It is lifted without
    // asking the configuration, and stays lifted if the break is then refused.
    if (unprotectTarget)
        simulator.RemoveProtectedBlockKey(*target);
    if (!CanBreak(simulator, context))
        return false;
    if (breakSound != -1)
        queue.Enqueue<PlayAudio>(call.parallel, breakSound, call.parentDelay);
    Break(simulator, context, call.parentDelay, queue, call);
    return true;
}

// Tries the properties in list order and stops at the first that allows the break. That key stays
// in the context, so Break uses it too. An empty list allows no break.
bool MultiPropBreakEffectDefinition::CanBreak(Simulator &simulator, BreakContext &context) const {
    // Taken before the first try: if a refused key leaves 2 of 3 hit points, the remaining keys
    // are skipped.
    const int32_t hp = context.target->GetHp(true);
    for (const Properties::Key key : anyProperty) {
        context.propertyCheck = key;
        if (simulator.CanBreakBlock(context))
            return true;
        // If CanBreakBlock has already taken hit points from a layer, the block must not be hit again.
        if (context.target->GetHp(true) != hp)
            return false;
    }
    return false;
}

// --- Other effects ---

bool UnprotectEffectDefinition::Apply(Simulator &simulator, const Vector3Int &cubeKey, Queue &,
                                      const EffectCall &) const {
    BlockModel *target = FindTarget(simulator.Board(), cubeKey, allowInterceptDepth);
    // Needs no tag on the target, unlike the check in BreakEffectDefinition. The result is false
    // even when protection was lifted, so the caller can't tell the two cases apart.
    if (target && Unprotects(useConfigOverrides, unprotectTarget, simulator.Configuration()))
        simulator.RemoveProtectedBlockKey(*target);
    return false;
}

void EffectorOverride::Describe(TypeDescription<EffectorOverride> type) {
    using Self = EffectorOverride;
    type.Fields<&Self::breakEffectors, &Self::breakDirections, &Self::overrideEffector, &Self::blocks>();
}

void BlockBreakEffectDefinition::Describe(TypeDescription<BlockBreakEffectDefinition> type) {
    using Self = BlockBreakEffectDefinition;
    type.Base<EffectDefinition>()
        .Fields<&Self::effectorOverrides, &Self::additionalEffector, &Self::effectViewIndex, &Self::breakSound,
                &Self::anim, &Self::animRecreate, &Self::damage, &Self::allowInterceptDepth, &Self::waitForAnimComplete,
                &Self::unprotectTarget>();
}

void BreakEffectDefinition::Describe(TypeDescription<BreakEffectDefinition> type) {
    // Builds on the fields of the common base, and ChargeBreakEffectDefinition builds on these in
    // turn.
    type.Base<BlockBreakEffectDefinition>()
        .Fields<&BreakEffectDefinition::propertyCheck, &BreakEffectDefinition::animOptions,
                &BreakEffectDefinition::useConfigOverrides, &BreakEffectDefinition::overrideBreakContextType,
                &BreakEffectDefinition::breakVibration>();
}
DESCRIBED_TYPE(BreakEffectDefinition, "MatchGame.BreakEffectDefinition")

void EffectorConfigBlockDelayDefinition::Describe(TypeDescription<EffectorConfigBlockDelayDefinition> type) {
    using Self = EffectorConfigBlockDelayDefinition;
    type.Base<NamedAsset>()
        .Fields<&Self::rowBreakerDelayKey, &Self::columnBreakerDelayKey, &Self::xBreakerDelayKey,
                &Self::bombBreakerDelayKey, &Self::beeBreakerDelayKey>();
}
DESCRIBED_TYPE(EffectorConfigBlockDelayDefinition, "MatchGame.EffectorConfigBlockDelayDefinition")

void ChargeBreakEffectDefinition::Describe(TypeDescription<ChargeBreakEffectDefinition> type) {
    using Self = ChargeBreakEffectDefinition;
    type.Base<BreakEffectDefinition>()
        .Fields<&Self::chargeAnim, &Self::defaultDelayBetweenChargeAndBreak, &Self::configBlockDelayDefinition,
                &Self::useDelayAsMax>();
}
DESCRIBED_TYPE(ChargeBreakEffectDefinition, "MatchGame.ChargeBreakEffectDefinition")

void MultiPropBreakEffectDefinition::Describe(TypeDescription<MultiPropBreakEffectDefinition> type) {
    type.Base<BlockBreakEffectDefinition>().Fields<&MultiPropBreakEffectDefinition::anyProperty>();
}
DESCRIBED_TYPE(MultiPropBreakEffectDefinition, "MatchGame.MultiPropBreakEffectDefinition")

void UnprotectEffectDefinition::Describe(TypeDescription<UnprotectEffectDefinition> type) {
    type.Base<EffectDefinition>()
        .Fields<&UnprotectEffectDefinition::allowInterceptDepth, &UnprotectEffectDefinition::unprotectTarget,
                &UnprotectEffectDefinition::useConfigOverrides>();
}
DESCRIBED_TYPE(UnprotectEffectDefinition, "MatchGame.UnprotectEffectDefinition")

void EmptyEffectDefinition::Describe(TypeDescription<EmptyEffectDefinition> type) { type.Base<EffectDefinition>(); }
DESCRIBED_TYPE(EmptyEffectDefinition, "MatchGame.EmptyEffectDefinition")

}
