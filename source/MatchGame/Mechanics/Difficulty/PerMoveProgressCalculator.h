#pragma once

#include "MatchGame/Mechanics/Mechanic.h"

namespace MatchGame {

// Measures how far the player has come towards the goals of a level, in the way of one game mode. Each board has its
// own, which look-ahead copies too.
class GoalProgressCalculator {
public:
    static constexpr int32_t CURRENT_BOARD = -1;

    virtual ~GoalProgressCalculator() = default;

    virtual std::string GameMode() const = 0;
    // Whether the level that is being played is of that mode.
    virtual bool CanUse(const Simulator &simulator) const;
    // At the start of the level: takes the goals of its boards as they were designed.
    virtual void Init(const Simulator &simulator);
    // Then: measures the board as it really is, and sets its total.
    virtual void Finalize(Simulator &simulator) = 0;
    // From 0 to 1.
    virtual double CalculateProgress(Simulator &simulator) { return 1; }

    // What a calculator remembers beyond the totals goes into these too. The source is of the same class.
    virtual void CopyFrom(const GoalProgressCalculator &source);
    virtual void Visit(KeptBlocks &kept) {}

    // Where the board lies in its level: 0 of 1 outside of one.
    int32_t BoardIndex() const { return boardIndex; }
    int32_t BoardCount() const { return static_cast<int32_t>(totalGoals.size()); }

    // Goal units: of the boards before this one, of those after it, of all, and of one. There are none beyond the last.
    int32_t GoalsCompletedBoards() const;
    int32_t GoalsRemainingBoards() const;
    int32_t TotalGoalsAllBoards() const;
    int32_t TotalGoals(int32_t index) const;

protected:
    void SetTotalGoals(int32_t count) { totalGoals[boardIndex] = count; }

private:
    // By board.
    std::vector<int32_t> totalGoals{0};
    int32_t boardIndex = 0;
};

// Authors a calculator.
class GoalProgressCalculatorDefinition : public DataAsset {
public:
    virtual std::unique_ptr<GoalProgressCalculator> CreateCalculator() const = 0;
    static void Describe(TypeDescription<GoalProgressCalculatorDefinition> type);
};

struct PerMoveProgressCalculatorSettings : MechanicSettings {
    // All that can be used for the level are.
    std::vector<Ref<GoalProgressCalculatorDefinition>> progressCalculators;
    // When none of them can.
    Ref<GoalProgressCalculatorDefinition> defaultProgressCalculator;
    static void Describe(TypeDescription<PerMoveProgressCalculatorSettings> type);
};

struct MeasuredProgress {
    double mean = 0;
    // The calculators in use, and what each has found.
    std::vector<size_t> active;
    std::vector<double> perMode;
};

// Measures the player's progress after each move.
class PerMoveProgressCalculator final : public MechanicOf<PerMoveProgressCalculatorSettings, MeasuredProgress> {
public:
    explicit PerMoveProgressCalculator(const Settings &settings);

    // The mean of all calculators in use, and that of each.
    double Progress() const { return state.mean; }
    const std::vector<double> &PerModeProgress() const { return state.perMode; }

    void Initialize() override { isEnabled = true; }
    // The mode of the level is not known before.
    void Finalize(Queue &queue) override;
    bool Apply(Queue &queue) override;
    void CopyState(const Mechanic &source) override;
    void VisitState(KeptBlocks &kept) override;

private:
    void Add(const Ref<GoalProgressCalculatorDefinition> &definition);

    // The default one comes last.
    std::vector<std::unique_ptr<GoalProgressCalculator>> calculators;
    size_t candidateCount;
};

}
