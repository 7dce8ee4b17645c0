#pragma once

#include "MatchGame/Levels/BlockGoal.h"
#include "MatchGame/Mechanics/Difficulty/PerMoveProgressCalculator.h"
#include "MatchGame/Mechanics/Refill/PathFinder.h"

// Classes that calculate how much of a level the player has done.
namespace Tarrowby {

// The share of the goals of all boards that has been collected.
class DefaultProgressCalculator final : public MatchGame::GoalProgressCalculator {
public:
    std::string GameMode() const override { return "default"; }
    bool CanUse(const MatchGame::Simulator &) const override { return true; }
    void Finalize(MatchGame::Simulator &simulator) override;
    double CalculateProgress(MatchGame::Simulator &simulator) override;
};

class DefaultProgressCalculatorDefinition final : public MatchGame::GoalProgressCalculatorDefinition {
public:
    std::unique_ptr<MatchGame::GoalProgressCalculator> CreateCalculator() const override;
    static void Describe(TypeDescription<DefaultProgressCalculatorDefinition> type);
};

class IngredientProgressCalculatorDefinition final : public MatchGame::GoalProgressCalculatorDefinition {
public:
    // The layer of the board in which the collectibles fall.
    Ref<MatchGame::BoardDepthId> depthId;
    Ref<MatchGame::BlockDefinition> collectibleDef;
    Ref<MatchGame::BlockDefinition> collectorDef;
    std::vector<Ref<MatchGame::BlockDefinition>> portalInletDefinitions;
    std::vector<Ref<MatchGame::BlockDefinition>> portalOutletDefinitions;

    std::unique_ptr<MatchGame::GoalProgressCalculator> CreateCalculator() const override;
    static void Describe(TypeDescription<IngredientProgressCalculatorDefinition> type);
};

// The share of the board's goals that is done. A collectible counts for the part of its way that it has already
// covered.
class IngredientProgressCalculator final : public MatchGame::GoalProgressCalculator {
public:
    explicit IngredientProgressCalculator(const IngredientProgressCalculatorDefinition &definition);

    std::string GameMode() const override { return "Ingredient"; }
    void Finalize(MatchGame::Simulator &simulator) override;
    double CalculateProgress(MatchGame::Simulator &simulator) override;
    void CopyFrom(const GoalProgressCalculator &source) override;

private:
    struct InitialScore {
        int32_t blockKey;
        int32_t score;
    };

    // Lists the collectibles once for each goal that asks for them.
    void GatherCollectibles(const MatchGame::BoardModel &board, const MatchGame::BlockGoalSet &goals);
    // How much of its way the collectible has covered, from 0 to 1. The way of a new collectible begins where it is.
    float ShareOfWay(const MatchGame::BlockModel &collectible, int32_t score);

    const IngredientProgressCalculatorDefinition &definition;
    MatchGame::PathFinder pathFinder;
    // For each collectible on the board, how much effort its way to a collector took at first
    // (PathFinder::GetPathScore).
    std::vector<InitialScore> collectibleInitialScores;
    float boardGoals = 1;

    MatchGame::Blocks collectibles;
    MatchGame::Blocks collectors;
};

}
