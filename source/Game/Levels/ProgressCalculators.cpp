/*
 * Measures progress in a level as a number, in two ways. The default calculator compares the goals
 * still open with a total that Finalize stores. The ingredient calculator adds to the finished
 * goals a part for each collectible under way, found by comparing its current path score with the
 * first one recorded for it. Finalize must therefore run at the start, since it sets the totals
 * and records those first scores. The definitions at the end create the calculators.
 */
#include "Game/Levels/ProgressCalculators.h"

#include "MatchGame/Levels/BlockGoal.h"
#include "MatchGame/Mechanics/Movers/ConveyorBelt.h"
#include "MatchGame/Simulator/Simulator.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace MatchGame;

// A board without a goal set counts as 1 goal, so the total isn't 0 there.
static int32_t GoalTotalOf(const Simulator &simulator) {
    return simulator.GetBlockGoalSet() ? simulator.TotalGoalCount(false) : 1;
}

// --- Progress by collected goals ---

void DefaultProgressCalculator::Finalize(Simulator &simulator) { SetTotalGoals(GoalTotalOf(simulator)); }

// Goals still open on this board and on the remaining ones are taken from the total. With a total
// of 20, 5 open here and 3 on the remaining boards, 12 are collected, and the result is 0.6. A
// total of 0 gives 0 instead of a division by zero.
double DefaultProgressCalculator::CalculateProgress(Simulator &simulator) {
    const int32_t total = TotalGoalsAllBoards();
    const int32_t collected = total - simulator.TotalGoalCount(false) - GoalsRemainingBoards();
    return total != 0 ? static_cast<float>(collected) / static_cast<float>(total) : 0;
}

// --- Progress of ingredients ---

IngredientProgressCalculator::IngredientProgressCalculator(const IngredientProgressCalculatorDefinition &definition)
    : definition(definition),
      pathFinder(DepthOf(definition.depthId), definition.portalInletDefinitions, definition.portalOutletDefinitions) {}

void IngredientProgressCalculator::Finalize(Simulator &simulator) {
    boardGoals = static_cast<float>(GoalTotalOf(simulator));
    collectibleInitialScores.clear();
    // Called for its side effect, and the result is dropped: with the list just cleared, it
    // records the present path score of each collectible as its first one. boardGoals must be set
    // before, because a value of 0 ends the calculation early.
    CalculateProgress(simulator);
}

double IngredientProgressCalculator::CalculateProgress(Simulator &simulator) {
    const BlockGoalSet *goals = simulator.GetBlockGoalSet();
    if (!goals || boardGoals == 0)
        return 0;
    BoardModel &board = simulator.Board();
    // The path finder is kept between calls, so it has to be matched to the present board before
    // any path score is asked for.
    pathFinder.Sync(board, true);
    pathFinder.ResetDisabledOutlets();
    GatherCollectibles(board, *goals);
    collectors.clear();
    board.GetBlocksWithName(IdOf(definition.collectorDef), collectors);
    const ConveyorBelt *belts = simulator.GetMechanic<ConveyorBelt>();

    // Finished goals count in full, and each collectible adds at most one goal's worth. With 4
    // goals of which 2 are open, this starts at 0.5. A collectible whose score fell from 10 to 4
    // has covered 0.6 of its way and adds 0.6 / 4 = 0.15, which makes 0.65.
    double progress = (boardGoals - static_cast<float>(goals->TotalGoalCount())) / boardGoals;
    for (const BlockModel *collectible : collectibles) {
        const TileModel &tile = board.GetTileModel(collectible->GridKey());
        progress += ShareOfWay(*collectible, pathFinder.GetPathScore(tile, collectors, false, belts)) / boardGoals;
    }
    return progress;
}

void IngredientProgressCalculator::GatherCollectibles(const BoardModel &board, const BlockGoalSet &goals) {
    collectibles.clear();
    for (const BlockGoal &goal : goals.Goals()) {
        // Only the first block of a detector is compared with the collectible.
        const BlockDetector *detector = goal.blockDetector.Get();
        if (detector && !detector->blocks.empty() && detector->blocks.front().definition == definition.collectibleDef)
            board.GetBlocksWithName(IdOf(definition.collectibleDef), collectibles);
    }
    // Forgets the first scores of collectibles that are no longer listed, so the list doesn't grow
    // with blocks that are gone.
    std::erase_if(collectibleInitialScores, [this](const InitialScore &initial) {
        return std::ranges::find(collectibles, initial.blockKey, &BlockModel::key) == collectibles.end();
    });
}

float IngredientProgressCalculator::ShareOfWay(const BlockModel &collectible, int32_t score) {
    const auto initial = std::ranges::find(collectibleInitialScores, collectible.key, &InitialScore::blockKey);
    if (initial == collectibleInitialScores.end()) {
        collectibleInitialScores.push_back({collectible.key, score});
        return 0;
    }
    if (score <= 0 || initial->score <= 0)
        return 0;
    // A collectible that has moved further away counts as 0, not as a loss: a first score of 10
    // and a present one of 12 are capped at a ratio of 1.
    return 1 - std::min(1.0f, static_cast<float>(score) / static_cast<float>(initial->score));
}

// The source must be an IngredientProgressCalculator, as the cast isn't checked. The first scores
// come along so that the copy measures each way from the same start. The block lists are left out
// because each calculation that uses them gathers them again.
void IngredientProgressCalculator::CopyFrom(const GoalProgressCalculator &source) {
    GoalProgressCalculator::CopyFrom(source);
    const auto &other = static_cast<const IngredientProgressCalculator &>(source);
    collectibleInitialScores = other.collectibleInitialScores;
    boardGoals = other.boardGoals;
}

// --- Definitions ---

std::unique_ptr<GoalProgressCalculator> DefaultProgressCalculatorDefinition::CreateCalculator() const {
    return std::make_unique<DefaultProgressCalculator>();
}

std::unique_ptr<GoalProgressCalculator> IngredientProgressCalculatorDefinition::CreateCalculator() const {
    // The calculator keeps a reference to this definition, which must outlive it.
    return std::make_unique<IngredientProgressCalculator>(*this);
}

void DefaultProgressCalculatorDefinition::Describe(TypeDescription<DefaultProgressCalculatorDefinition> type) {
    type.Base<GoalProgressCalculatorDefinition>();
}

void IngredientProgressCalculatorDefinition::Describe(TypeDescription<IngredientProgressCalculatorDefinition> type) {
    using Self = IngredientProgressCalculatorDefinition;
    type.Base<GoalProgressCalculatorDefinition>()
        .Fields<&Self::depthId, &Self::collectibleDef, &Self::collectorDef, &Self::portalInletDefinitions,
                &Self::portalOutletDefinitions>();
}

DESCRIBED_TYPE(DefaultProgressCalculatorDefinition, "Tarrowby.DefaultProgressCalculatorDefinition")
DESCRIBED_TYPE(IngredientProgressCalculatorDefinition, "Tarrowby.IngredientProgressCalculatorDefinition")

}
