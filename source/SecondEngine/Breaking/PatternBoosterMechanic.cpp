#include "SecondEngine/Breaking/PatternBoosterMechanic.h"

#include "Foundation/Describe.h"
#include "SecondEngine/Core/SimulatorExtensions.h"

namespace PuzzleGame {

void PatternBoosterMechanic::Describe(TypeDescription<PatternBoosterMechanic> type) {
    type.Base<BoosterMechanic>()
        .Fields<&PatternBoosterMechanic::tryBreakAt, &PatternBoosterMechanic::onTraitBreak,
                &PatternBoosterMechanic::trait, &PatternBoosterMechanic::delayMilliseconds,
                &PatternBoosterMechanic::directionToOrigin>();
}
DESCRIBED_TYPE(PatternBoosterMechanic, "PuzzleGame.PatternBoosterMechanic")

void PatternBoosterMechanic::InitialSetup() { FindRule(breakMechanic); }

void PatternBoosterMechanic::Apply(const Vector3Int &inputCell, const Ref<BreakerPattern> &pattern) {
    // A whole line may also be chosen by something in it that stays.
    const bool isInLine = directionToOrigin != Vector3Int::Zero && Simulator().GetBlock(inputCell);
    if (breakMechanic && !isInLine && !breakMechanic->CanBreakAt(inputCell))
        return;
    localInputCells.clear();
    const Vector3Int origin = directionToOrigin == Vector3Int::Zero
                                  ? inputCell
                                  : BoardSimulatorExtensions::FindBoundEdge(Simulator(), inputCell, directionToOrigin);
    tryBreakAt.Invoke(origin, pattern);
    localInputCells.push_back(origin);
    onApply.Invoke(localInputCells, pattern);
    onTraitBreak.Invoke(trait, delayMilliseconds);
}

}
