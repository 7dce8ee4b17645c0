/*
 * Measures how far the player has got, as the mean over the progress calculators that fit the game
 * mode. The constructor creates the calculators, Finalize chooses and prepares the active ones,
 * and Apply asks each of them for its progress. The base class GoalProgressCalculator supplies
 * them with goal totals for each board of the level. The state refers to calculators by index
 * rather than by pointer, so a copied state works with the copy's own calculators.
 */
#include "MatchGame/Mechanics/Difficulty/PerMoveProgressCalculator.h"

#include "MatchGame/Levels/LevelDefinition.h"
#include "MatchGame/Simulator/Simulator.h"

#include "Foundation/Describe.h"

#include <numeric>

namespace MatchGame {

bool GoalProgressCalculator::CanUse(const Simulator &simulator) const {
    const AbstractLevelDefinition *level = simulator.Services().CurrentLevel();
    // In simulations no level is loaded, so the game mode comes from the simulator's data.
    return (level ? level->GameMode() : simulator.GetStringData(Simulator::DataKey::GameMode)) == GameMode();
}

void GoalProgressCalculator::Init(const Simulator &simulator) {
    totalGoals.clear();
    if (const auto *level = dynamic_cast<const LevelDefinition *>(simulator.Services().CurrentLevel())) {
        for (const BoardSimulatorComponent &board : level->boardSimulatorPrototypes) {
            // A board's total joins the goals of its component and those of its definition: 10 and
            // 5 make 15, or 10 if the board's own goals are ignored.
            const bool addsOwn = !board.ignoreBoardGoals && board.boardStateDefinition;
            totalGoals.push_back(board.blockGoalSet.TotalGoalCount() +
                                 (addsOwn ? board.boardStateDefinition->blockGoalSet.TotalGoalCount() : 0));
        }
    }
    boardIndex = IsInside(simulator.BoardIndex(), BoardCount()) ? simulator.BoardIndex() : 0;
    // Keeps one entry even without a level, so that boardIndex stays valid for the sums below.
    if (totalGoals.empty())
        totalGoals.push_back(0);
}

void GoalProgressCalculator::CopyFrom(const GoalProgressCalculator &source) {
    totalGoals = source.totalGoals;
    boardIndex = source.boardIndex;
}

int32_t GoalProgressCalculator::GoalsCompletedBoards() const {
    // Counts the boards before the current one in full. With totals 10, 20 and 30 and boardIndex
    // 1, this gives 10, GoalsRemainingBoards 30 and TotalGoalsAllBoards 60.
    return std::accumulate(totalGoals.begin(), totalGoals.begin() + boardIndex, 0);
}

int32_t GoalProgressCalculator::GoalsRemainingBoards() const {
    return std::accumulate(totalGoals.begin() + boardIndex + 1, totalGoals.end(), 0);
}

int32_t GoalProgressCalculator::TotalGoalsAllBoards() const {
    return std::accumulate(totalGoals.begin(), totalGoals.end(), 0);
}

int32_t GoalProgressCalculator::TotalGoals(int32_t index) const {
    // CURRENT_BOARD must be replaced before the range check; other indices outside the range give
    // 0.
    if (index == CURRENT_BOARD)
        index = boardIndex;
    return IsInside(index, BoardCount()) ? totalGoals[index] : 0;
}

void GoalProgressCalculatorDefinition::Describe(TypeDescription<GoalProgressCalculatorDefinition> type) {
    type.Base<DataAsset>().Abstract();
}

PerMoveProgressCalculator::PerMoveProgressCalculator(const Settings &settings) : MechanicOf(settings) {
    for (const Ref<GoalProgressCalculatorDefinition> &definition : settings.progressCalculators)
        Add(definition);
    // Taken from the list itself, since Add skips null definitions: three settings with one null
    // give 2. The default, if there is one, follows at this index.
    candidateCount = calculators.size();
    Add(settings.defaultProgressCalculator);
}

void PerMoveProgressCalculator::Add(const Ref<GoalProgressCalculatorDefinition> &definition) {
    if (definition)
        calculators.push_back(definition->CreateCalculator());
}

void PerMoveProgressCalculator::Finalize(Queue &) {
    state = {};
    for (size_t i = 0; i < calculators.size(); i++) {
        // The default comes last in the list, so it is used only if none of the candidates has
        // become active.
        const bool isUsed = i < candidateCount ? calculators[i]->CanUse(*simulator) : state.active.empty();
        if (!isUsed)
            continue;
        // Init sets the goal totals and the board index, so it has to run before the calculator's
        // own Finalize.
        calculators[i]->Init(*simulator);
        calculators[i]->Finalize(*simulator);
        state.active.push_back(i);
    }
    // Entry i of perMode belongs to entry i of active, so both need the same length.
    state.perMode.resize(state.active.size());
}

bool PerMoveProgressCalculator::Apply(Queue &) {
    if (state.active.empty() || simulator->GetBoolData(Simulator::DataKey::GameOver))
        return false;
    double sum = 0;
    // Stores each result and adds it to the sum. Results of 0.2 and 0.6 give a mean of 0.4; the
    // check above rules out a division by zero.
    for (size_t i = 0; i < state.active.size(); i++)
        sum += state.perMode[i] = calculators[state.active[i]]->CalculateProgress(*simulator);
    state.mean = sum / static_cast<double>(state.active.size());
    return false;
}

void PerMoveProgressCalculator::CopyState(const Mechanic &source) {
    // Must come first, as the loop goes through the active list copied here. The indices fit only
    // if both mechanics were built from the same settings.
    MechanicOf::CopyState(source);
    const auto &other = static_cast<const PerMoveProgressCalculator &>(source);
    for (size_t index : state.active)
        calculators[index]->CopyFrom(*other.calculators[index]);
}

void PerMoveProgressCalculator::VisitState(KeptBlocks &kept) {
    // Calculators that aren't active were not prepared by Finalize, so they are left out.
    for (size_t index : state.active)
        calculators[index]->Visit(kept);
}

void PerMoveProgressCalculatorSettings::Describe(TypeDescription<PerMoveProgressCalculatorSettings> type) {
    using Self = PerMoveProgressCalculatorSettings;
    type.Base<MechanicSettings>().Fields<&Self::progressCalculators, &Self::defaultProgressCalculator>();
}
DESCRIBED_TYPE(MechanicDefinitionOf<PerMoveProgressCalculator>, "MatchGame.PerMoveProgressCalculatorDefinition")

}
