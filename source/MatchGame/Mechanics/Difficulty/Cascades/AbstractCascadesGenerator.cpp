/*
 * Keeps the bookkeeping that generators of helpful cascades share. StartLevel resets the state,
 * WatchMoves and the observer calls note bought moves and boosters, and TakeDemandedCascades turns
 * this into a number of cascades if the difficulty controller or a purchase prescribes one. The
 * percentages let derived classes judge progress in the other cases.
 */
#include "MatchGame/Mechanics/Difficulty/Cascades/AbstractCascadesGenerator.h"

#include "MatchGame/Levels/LevelTuning.h"

#include "Foundation/Describe.h"

namespace MatchGame {

const MatchShapesDefinition *AbstractCascadesGenerator::SelectShapes(const Ref<MatchShapesDefinition> &shapes,
                                                                     const Ref<ShapeSetSelector> &selector) const {
    return shapes && selector ? &selector->SelectShapes(*shapes, Board()) : shapes.Get();
}

// Replaces the whole state, so fields not named here fall back to their defaults. A derived class
// must therefore set totalGoals after this call. The list of counts is kept as a pointer and must
// outlive its use in the level.
void AbstractCascadesGenerator::StartLevel(const std::vector<int32_t> *desperateBuyCascades) {
    const auto *dts = simulator->GetTuningData<LevelStartDTSTuningData>();
    state = {.shapes = SelectShapes(settings.matchShapes, settings.shapeSetSelector),
             .dtsTuningData = dts && dts->enableCascades && dts->enablePid ? dts : nullptr,
             .desperateBuyCascades = desperateBuyCascades,
             .lastMovesCount = simulator->InitialMoveCount(),
             .cascadeAfterIGBs = boosterCooldown.CountDown(*simulator)};
}

void AbstractCascadesGenerator::OnBooster(Queue &, BoosterContext &context) {
    if (context.BreaksAnyBlocks())
        state.doIgbCascade = state.cascadeAfterIGBs;
}

void AbstractCascadesGenerator::OnDesperateBuy() {
    state.isDesperateBuy = true;
    state.desperateBuyIndex = 0;
}

void AbstractCascadesGenerator::WatchMoves() {
    // Has to compare before the count is overwritten. A rise from 0 to 5 moves counts as a
    // purchase and restarts the list of counts.
    if (state.lastMovesCount < simulator->CurrentMoveCount())
        OnDesperateBuy();
    state.lastMovesCount = simulator->CurrentMoveCount();
}

// Rounds down: 7 of 30 moves give 23. A level without initial moves gives 0.
int32_t AbstractCascadesGenerator::MovesPct() const {
    const int32_t initial = simulator->InitialMoveCount();
    return initial != 0 ? simulator->CurrentMoveCount() * 100 / initial : 0;
}

// totalGoals must not be 0. With 3 of 8 goals left the result is 37.
int32_t AbstractCascadesGenerator::GoalsPct(int32_t goalsLeft) const { return goalsLeft * 100 / state.totalGoals; }

std::optional<int32_t> AbstractCascadesGenerator::TakeDemandedCascades() {
    if (UsingDTS())
        return ApplyPid();
    const std::vector<int32_t> *counts = state.desperateBuyCascades;
    if (!state.isDesperateBuy || !counts || counts->empty())
        return std::nullopt;
    // Each call uses up one entry and starts over at the end: counts of 3 and 1 yield 3, 1, 3 and
    // so on.
    return (*counts)[state.desperateBuyIndex++ % counts->size()];
}

// May only be called if UsingDTS, since it reads the tuning data unchecked. A missing controller
// counts as an output of 0.
int32_t AbstractCascadesGenerator::ApplyPid() const {
    const IDifficultyController *controller = perMoveDTS.In(*simulator);
    const CascadeThresholdData *range =
        FindThreshold(state.dtsTuningData->cascadeHelpDataList, controller ? controller->PID() : 0);
    return range ? range->Cascades : 0;
}

void AbstractCascadesGenerator::CountInducedCascade() {
    state.inducedCascades++;
    // The planter's flag starts afresh with each Begin, so it is accumulated here for the whole
    // level.
    state.didCascade |= planter.DidRecolor();
}

void CascadesGeneratorSettingsBase::Describe(TypeDescription<CascadesGeneratorSettingsBase> type) {
    type.Base<MechanicSettings>()
        .Fields<&CascadesGeneratorSettingsBase::matchShapes, &CascadesGeneratorSettingsBase::shapeSetSelector>();
}

}
