#pragma once

#include "SecondEngine/Breaking/BreakerPattern.h"
#include "SecondEngine/Core/AssetMap.h"
#include "SecondEngine/Core/Mechanic.h"
#include "SecondEngine/Events/OrderedEvent.h"

#include <array>

namespace PuzzleGame {

class MoveSeekerControllerMechanic;
class TargetSelectMechanic;

// The rules below are for combos of a seeker with another special piece. Each notes a combo, and lets the seekers fly
// in its next Tick. A second combo before that throws.

// Lets the seeker of a combo carry the other special piece to a target, and breaks a pattern of cells there.
class ComboTargetShapeBreaker final : public Mechanic, public IInitialSetup, public ITicker {
public:
    // Raised to break a pattern around the cell where the seeker starts.
    ActiveEvent<Vector3Int, Ref<BreakerPattern>> originBreakPatternAction;
    // Ask for hits at the target, after so many seconds.
    ActiveEvent<Vector3Int, Fix64> breakAction;
    ActiveEvent<Vector3Int, Ref<BreakerPattern>, Fix64> breakPatternAction;
    OrderedEvent<Vector3Int, Block::Combo, Fix64> delayedComboAction;

    void InitialSetup() override;
    void Tick(const PuzzleGame::Tick &tick) override;
    void OnCombo(const Block::Combo &combo);
    const Block &SeekerBlock(const Block::Combo &combo) const;
    // Returns the trait for the direction from the seeker to the other special piece. The seeker's view gets it as a
    // message.
    const Ref<Trait> &GrabTrait(const Block &seeker, const Block &other) const;

    static void Describe(TypeDescription<ComboTargetShapeBreaker> type);

private:
    Ref<TargetSelectMechanic> targetSelectMechanic;
    Ref<MoveSeekerControllerMechanic> moveSeekerControllerMechanic;
    Ref<Trait> seekerTrait;
    // The layer that is hit, given as the default value of a trait.
    Ref<Trait> depth;
    Ref<Trait> tappable, tappableSeekerOriginBreak;
    // In the order up, down, right, left.
    std::array<Ref<Trait>, 4> grabTraits;
    Ref<BreakerPattern> originPattern;
    AssetMap<MatchCombo, Ref<BreakerPattern>> comboToPattern;

    bool shouldBreak = false;
    Ref<BreakerPattern> breakerPattern;
    Block::Combo cachedBlockCombo;
    Vector3Int target;
};

// Several seekers fly off, each to a target of its own.
class ComboCreateSeekerBreaker final : public Mechanic, public IInitialSetup, public ITicker {
public:
    // Asks for a hit on a target after so many seconds.
    OrderedEvent<Vector3Int, Fix64> breakAction;
    // Raised to break a pattern around the cell where a seeker starts.
    OrderedEvent<Vector3Int, Ref<BreakerPattern>> originBreakPatternAction;

    void InitialSetup() override;
    void Tick(const PuzzleGame::Tick &tick) override;
    void OnCombo(const Block::Combo &combo);
    void ShowOriginForTappable(const Block &block) const;
    // Lets a seeker fly to the selected target with this index, if there is one.
    void CreateSeeker(int32_t index, const Block &originBlock);

    static void Describe(TypeDescription<ComboCreateSeekerBreaker> type);

private:
    // The trait whose DefaultValue() is the layer that seekers hit. Null means layer 0.
    Ref<Trait> depth;
    Ref<Trait> tappable, tappableSeekerOriginBreak;
    Ref<TargetSelectMechanic> targetSelectMechanic;
    Ref<BreakerPattern> originPattern;
    Ref<MoveSeekerControllerMechanic> moveSeekerControllerMechanic;
    // How many seekers fly for each combo.
    AssetMap<MatchCombo, int32_t> comboToNumber;

    bool shouldCreate = false;
    Block::Combo cachedBlockCombo;
};

}
