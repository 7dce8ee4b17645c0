/*
 * Turns requests to hit a cell into tasks that damage or remove the block found there. Patterns
 * are split into stages and then cells, and each cell goes through Hit, which stores the filter
 * and starts Run. Run waits out the delay, finds its target, locks it and then breaks or damages
 * it. ForceBreak bypasses this path and removes a block directly.
 */
#include "SecondEngine/Breaking/BreakMechanic.h"

#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Frames/Console.h"
#include "SecondEngine/Events/Handlers.h"
#include "SecondEngine/Falling/PassThroughMechanic.h"

#include <algorithm>

namespace PuzzleGame {

// Picks one overload by its parameters after the cell, since the bare name of an overloaded method
// would be ambiguous here.
template <typename... Parameters>
using BreakHandler = void (BreakMechanic::*)(const Vector3Int &, Parameters...);

void BreakMechanic::Describe(TypeDescription<BreakMechanic> type) {
    using Pattern = const Ref<BreakerPattern> &;
    using Filter = const TraitFilter &;
    type.Base<Mechanic>()
        .Fields<&BreakMechanic::passThroughMechanic, &BreakMechanic::hitPointTrait, &BreakMechanic::damageTrait,
                &BreakMechanic::breakTrait, &BreakMechanic::suppressBreak, &BreakMechanic::breakDuration,
                &BreakMechanic::tap, &BreakMechanic::shatterBreak, &BreakMechanic::defaultBreakRequirements,
                &BreakMechanic::onBlockBreak, &BreakMechanic::onBlockBroken, &BreakMechanic::blockForceBroken>()
        .Mark(Handlers<BreakHandler<Fix64>(&BreakMechanic::TryBreakAt), BreakHandler<>(&BreakMechanic::TryBreakAt),
                       BreakHandler<Pattern, Filter, Fix64>(&BreakMechanic::OnBreakPattern),
                       BreakHandler<Pattern, Filter>(&BreakMechanic::OnBreakPattern),
                       BreakHandler<Pattern, Fix64>(&BreakMechanic::OnBreakPattern),
                       BreakHandler<Pattern>(&BreakMechanic::OnBreakPattern), &BreakMechanic::ForceBreak>());
}
DESCRIBED_TYPE(BreakMechanic, "PuzzleGame.BreakMechanic")

void BreakMechanic::InitialSetup() {
    FindRule(passThroughMechanic);
    filters.clear();
}

void BreakMechanic::Hit(const Vector3Int &cell, Fix64 delay, const Ref<ISimulatorState> &state,
                        const TraitFilter &requiredTraits, const Ref<Trait> &applyTrait) {
    const auto known = std::ranges::find(filters, requiredTraits);
    // Equal filters share one entry. Adding to the end of a deque leaves references to its
    // elements valid, so waiting tasks can keep their pointers; a vector could move the filters.
    const TraitFilter &kept = known != filters.end() ? *known : filters.emplace_back(requiredTraits);
    Simulator().Scheduler().StartImmediate(Run(cell, delay, state, &kept, applyTrait));
}

void BreakMechanic::OnBreakPattern(const Vector3Int &origin, const Ref<BreakerPattern> &pattern,
                                   const TraitFilter &breakRequirements, Fix64 delay) {
    const Vector3Int center = origin;
    const Ref<BreakerPattern> broken = pattern;
    const Block block = Simulator().GetBlock(center);
    const Ref<Trait> applyTrait = block && block.GetTraitBool(tap) ? shatterBreak : nullptr;
    // Stage delays aren't summed, as each counts from the same start. With delay 0, preStageDelays
    // {0, 200} and perCellDelays {50}, the second stage hits its cells after 0.2, 0.25 and 0.3
    // seconds.
    for (int32_t stage = 0; stage < int32_t(broken->stages.size()); ++stage)
        TryBreakAt(center, broken->stages[size_t(stage)]->shape, breakRequirements, broken->PerCellDelayForStage(stage),
                   delay + broken->PreStageDelay(stage), applyTrait);
}

void BreakMechanic::TryBreakAt(const Vector3Int &origin, const Shape &shape, const TraitFilter &breakRequirements,
                               Fix64 perCellDelay, Fix64 preStageDelay, const Ref<Trait> &applyTrait) {
    // Each call has an enumerator of its own, since a hit may break further patterns before this call returns.
    Shape::DepthFirstEnumerator walk;
    walk.Reset(origin, shape, Simulator().BoardSpace());
    for (Fix64 delay = preStageDelay; walk.MoveNext(); delay += perCellDelay)
        Hit(walk.Current(), delay, Board(), breakRequirements, applyTrait);
}

Block BreakMechanic::FindTarget(const ISimulatorState &state, Vector3Int &cell,
                                const TraitFilter &requiredTraits) const {
    if (Vector3Int above; passThroughMechanic && passThroughMechanic->InterceptDefault(cell, above))
        cell = above;
    if (!state.TileExists(cell) || state.IsLocked(cell))
        return nullptr;
    const Block block = state.GetBlock(cell);
    const TraitSet *cellTraits = Simulator().CellTraits(cell);
    // If the cell has traits of its own, they must pass the same filter as the block.
    const bool isFit = block && requiredTraits.DidPass(block) && (!cellTraits || requiredTraits.DidPass(*cellTraits));
    return isFit ? block : nullptr;
}

bool BreakMechanic::CanBreakAt(const Vector3Int &cell) const {
    // FindTarget may move the cell, hence the copy. It checks only the lock on the cell, so the
    // block's own lock is tested separately, as Run does through TryLock.
    Vector3Int hit = cell;
    const Block block = FindTarget(Simulator(), hit, defaultBreakRequirements);
    return block && !Simulator().IsLocked(block);
}

// Takes its arguments by value because a waiting task outlives the call that started it. The
// target is looked up after the delay, so the hit meets whichever block stands there by then.
SteppedTask BreakMechanic::Run(Vector3Int cell, Fix64 delay, Ref<ISimulatorState> state,
                               const TraitFilter *requiredTraits, Ref<Trait> applyTrait) {
    if (delay > Fix64())
        co_await WaitFor(delay);
    // The state may have been destroyed during the wait.
    if (!state)
        co_return;
    const Block block = FindTarget(*state, cell, *requiredTraits);
    if (!block || !state->TryLock(block, this))
        co_return;

    block.SetTrait(applyTrait, 1);
    Fix64 duration;
    // A block with 2 hit points drops to 1 and is only damaged; one with 1 drops to 0 and breaks.
    if (block.IncrementTrait(hitPointTrait, -1) < 1) {
        duration = MsToSec(block.GetTraitValue(breakDuration));
        // This lock outlasts the block's own, which is released before the wait below.
        if (duration != Fix64())
            state->TryLock(cell, this);
        onBlockBreak.Invoke(block);
        if (!block.GetTraitBool(suppressBreak))
            block.RaiseParameter(breakTrait);
        block.Break(duration);
        state->RemoveBlock(block);
    } else {
        onBlockBreak.Invoke(block);
        block.RaiseParameter(damageTrait);
    }
    state->Unlock(block, this);

    co_await WaitFor(duration);
    if (duration != Fix64() && state)
        state->Unlock(cell, this);
    onBlockBroken.Invoke(block);
}

// Ignores filters and hit points, and raises blockForceBroken in place of the two hit events.
void BreakMechanic::ForceBreak(const Block &block) {
    const Block broken = block;
    broken.Break({});
    if (Simulator().IsLocked(broken))
        Console::Error(Format("Force Break failed for {0} because it was already locked", ToText(broken)));
    Simulator().RemoveBlock(broken);
    blockForceBroken.Invoke(broken);
}

}
