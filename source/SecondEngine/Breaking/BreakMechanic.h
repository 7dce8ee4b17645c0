#pragma once

#include "SecondEngine/Breaking/BreakerPattern.h"
#include "SecondEngine/Core/BoardSimulator.h"
#include "SecondEngine/Core/SteppedTask.h"

#include <deque>

namespace PuzzleGame {

class PassThroughMechanic;

// Where blocks take hits. Whoever wants a cell broken asks here: matches, specials, boosters. Each hit takes one hit
// point, and a block that has none left goes off the board at once. Its cell stays closed while the view breaks it.
//
// A hit on a cell that is empty or locked, or whose block doesn't pass the filter, is lost.
class BreakMechanic final : public Mechanic, public IInitialSetup, public ICellBreaker {
public:
    // A block takes a hit, and the hit is over. Both also follow a hit that the block survives.
    OrderedEvent<Block> onBlockBreak, onBlockBroken;
    // Removed without a hit.
    OrderedEvent<Block> blockForceBroken;

    void InitialSetup() override;

    // One hit, after so many seconds.
    void TryBreakAt(const Vector3Int &cell) override { TryBreakAt(cell, {}); }
    void TryBreakAt(const Vector3Int &cell, Fix64 delay) { Hit(cell, delay, Board(), defaultBreakRequirements, {}); }
    // Not on the board but in there. It must be a Target; once it has gone, there is nothing left to hit.
    void TryBreakAt(const Vector3Int &cell, Fix64 delay, ISimulatorState &state) {
        Hit(cell, delay, &state, defaultBreakRequirements, {});
    }

    // Hits on all cells of the pattern. Without a filter that of the board counts.
    void OnBreakPattern(const Vector3Int &origin, const Ref<BreakerPattern> &pattern) {
        OnBreakPattern(origin, pattern, defaultBreakRequirements, {});
    }
    void OnBreakPattern(const Vector3Int &origin, const Ref<BreakerPattern> &pattern, Fix64 delay) {
        OnBreakPattern(origin, pattern, defaultBreakRequirements, delay);
    }
    void OnBreakPattern(const Vector3Int &origin, const Ref<BreakerPattern> &pattern,
                        const TraitFilter &breakRequirements) {
        OnBreakPattern(origin, pattern, breakRequirements, {});
    }
    void OnBreakPattern(const Vector3Int &origin, const Ref<BreakerPattern> &pattern,
                        const TraitFilter &breakRequirements, Fix64 delay);
    // One stage of a pattern. Every block that is hit gets the trait, if there is one.
    void TryBreakAt(const Vector3Int &origin, const Shape &shape, const TraitFilter &breakRequirements,
                    Fix64 perCellDelay, Fix64 preStageDelay, const Ref<Trait> &applyTrait);

    // Takes the block off the board at once, whatever stands against it.
    void ForceBreak(const Block &block);

    // Whether a hit on the cell would meet anything now.
    bool CanBreakAt(const Vector3Int &cell) const;

    static void Describe(TypeDescription<BreakMechanic> type);

private:
    Ref<ISimulatorState> Board() const { return {&Simulator(), Simulator()}; }
    void Hit(const Vector3Int &cell, Fix64 delay, const Ref<ISimulatorState> &state, const TraitFilter &requiredTraits,
             const Ref<Trait> &applyTrait);
    // What such a hit meets, or none. The cell becomes the one where that happens.
    Block FindTarget(const ISimulatorState &state, Vector3Int &cell, const TraitFilter &requiredTraits) const;
    SteppedTask Run(Vector3Int cell, Fix64 delay, Ref<ISimulatorState> state, const TraitFilter *requiredTraits,
                    Ref<Trait> applyTrait);

    Ref<PassThroughMechanic> passThroughMechanic;
    Ref<Trait> hitPointTrait;
    // The messages to a block's view when it was damaged and when it breaks. The third trait keeps the latter back.
    Ref<Trait> damageTrait, breakTrait, suppressBreak;
    // In milliseconds.
    Ref<Trait> breakDuration;
    // A pattern around a block that has the first one gives the second one to all that it hits.
    Ref<Trait> tap, shatterBreak;
    TraitFilter defaultBreakRequirements;

    // Those of hits that are still to come. There are only a few.
    std::deque<TraitFilter> filters;
};

}
