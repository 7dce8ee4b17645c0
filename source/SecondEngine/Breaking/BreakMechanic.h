#pragma once

#include "SecondEngine/Breaking/BreakerPattern.h"
#include "SecondEngine/Core/BoardSimulator.h"
#include "SecondEngine/Core/SteppedTask.h"

#include <deque>

namespace PuzzleGame {

class PassThroughMechanic;

// Hits blocks for all other rules, such as matches and boosters. Each hit takes one hit point. A block with none left
// leaves the board at once, but its cell stays locked while the view shows the break. Ignores empty and locked cells,
// and blocks that don't pass the filter.
class BreakMechanic final : public Mechanic, public IInitialSetup, public ICellBreaker {
public:
    // onBlockBreak is raised when a block takes a hit, and onBlockBroken when the hit is over; both also if the block
    // survives.
    OrderedEvent<Block> onBlockBreak, onBlockBroken;
    // Raised when a block was removed without a hit.
    OrderedEvent<Block> blockForceBroken;

    void InitialSetup() override;

    // Hits the cell once; the delay is in seconds.
    void TryBreakAt(const Vector3Int &cell) override { TryBreakAt(cell, {}); }
    void TryBreakAt(const Vector3Int &cell, Fix64 delay) { Hit(cell, delay, Board(), defaultBreakRequirements, {}); }
    // Hits a block in `state` instead of one on the board. The state must be a Target, so that waiting hits are dropped
    // when it is destroyed.
    void TryBreakAt(const Vector3Int &cell, Fix64 delay, ISimulatorState &state) {
        Hit(cell, delay, &state, defaultBreakRequirements, {});
    }

    // Hits all cells of the pattern. Without breakRequirements, defaultBreakRequirements is used.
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
    // Hits all cells of the shape, which is one stage of a pattern. Every block that is hit gets applyTrait, if there
    // is one.
    void TryBreakAt(const Vector3Int &origin, const Shape &shape, const TraitFilter &breakRequirements,
                    Fix64 perCellDelay, Fix64 preStageDelay, const Ref<Trait> &applyTrait);

    // Takes the block off the board at once, even if it is locked.
    void ForceBreak(const Block &block);

    // Whether there is a block that a hit on the cell would hit now.
    bool CanBreakAt(const Vector3Int &cell) const;

    static void Describe(TypeDescription<BreakMechanic> type);

private:
    Ref<ISimulatorState> Board() const { return {&Simulator(), Simulator()}; }
    void Hit(const Vector3Int &cell, Fix64 delay, const Ref<ISimulatorState> &state, const TraitFilter &requiredTraits,
             const Ref<Trait> &applyTrait);
    // Returns the block that a hit on the cell meets, or none, and sets `cell` to where that block stands.
    Block FindTarget(const ISimulatorState &state, Vector3Int &cell, const TraitFilter &requiredTraits) const;
    SteppedTask Run(Vector3Int cell, Fix64 delay, Ref<ISimulatorState> state, const TraitFilter *requiredTraits,
                    Ref<Trait> applyTrait);

    Ref<PassThroughMechanic> passThroughMechanic;
    Ref<Trait> hitPointTrait;
    // Traits that tell a block's view that the block was damaged or breaks. A block with suppressBreak never gets
    // breakTrait.
    Ref<Trait> damageTrait, breakTrait, suppressBreak;
    // The trait that holds how long a block takes to break, in milliseconds.
    Ref<Trait> breakDuration;
    // If the block at the origin of a BreakerPattern has `tap`, all blocks that the pattern hits get shatterBreak.
    Ref<Trait> tap, shatterBreak;
    TraitFilter defaultBreakRequirements;

    // The filters of all hits since the board was loaded. They are kept because waiting hits point to them, and there
    // are only a few different ones.
    std::deque<TraitFilter> filters;
};

}
