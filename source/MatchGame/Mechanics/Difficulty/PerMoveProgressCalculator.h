#pragma once

#include "MatchGame/Mechanics/Mechanic.h"

namespace MatchGame {

// Measures how far the player has come towards the goals of a level, in the way of one game mode. Each board has its
// own calculator, and so has each clone of a board.
class GoalProgressCalculator {
public:
    static constexpr int32_t CURRENT_BOARD = -1;

    virtual ~GoalProgressCalculator() = default;

    virtual std::string GameMode() const = 0;
    // Whether the level has the game mode of this calculator.
    virtual bool CanUse(const Simulator &simulator) const;
    // Called at the start of the level. Counts the goals of the level's boards as they were designed.
    virtual void Init(const Simulator &simulator);
    // Called after Init. Counts the goals that the simulator's board really has, as they may differ from the design.
    virtual void Finalize(Simulator &simulator) = 0;
    // From 0 to 1.
    virtual double CalculateProgress(Simulator &simulator) { return 1; }

    // Copies the state of a calculator of the same class. Classes with state of their own must extend this.
    virtual void CopyFrom(const GoalProgressCalculator &source);
    virtual void Visit(KeptBlocks &kept) {}

    // The board's index in its level, and the number of boards; 0 and 1 without a level.
    int32_t BoardIndex() const { return boardIndex; }
    int32_t BoardCount() const { return static_cast<int32_t>(totalGoals.size()); }

    // These return the number of goals on the boards before this one, on those after it, on all boards, and on one
    // board. For an index without a board, the number is 0.
    int32_t GoalsCompletedBoards() const;
    int32_t GoalsRemainingBoards() const;
    int32_t TotalGoalsAllBoards() const;
    int32_t TotalGoals(int32_t index) const;

protected:
    void SetTotalGoals(int32_t count) { totalGoals[boardIndex] = count; }

private:
    // The number of goals on each board.
    std::vector<int32_t> totalGoals{0};
    int32_t boardIndex = 0;
};

class GoalProgressCalculatorDefinition : public DataAsset {
public:
    virtual std::unique_ptr<GoalProgressCalculator> CreateCalculator() const = 0;
    static void Describe(TypeDescription<GoalProgressCalculatorDefinition> type);
};

struct PerMoveProgressCalculatorSettings : MechanicSettings {
    // All of these that suit the level are used.
    std::vector<Ref<GoalProgressCalculatorDefinition>> progressCalculators;
    // For levels that none of progressCalculators suits.
    Ref<GoalProgressCalculatorDefinition> defaultProgressCalculator;
    static void Describe(TypeDescription<PerMoveProgressCalculatorSettings> type);
};

struct MeasuredProgress {
    double mean = 0;
    // The indices of the calculators in use, and what each has measured.
    std::vector<size_t> active;
    std::vector<double> perMode;
};

class PerMoveProgressCalculator final : public MechanicOf<PerMoveProgressCalculatorSettings, MeasuredProgress> {
public:
    explicit PerMoveProgressCalculator(const Settings &settings);

    // The mean progress of all calculators in use, and that of each.
    double Progress() const { return state.mean; }
    const std::vector<double> &PerModeProgress() const { return state.perMode; }

    void Initialize() override { isEnabled = true; }
    // Chooses the calculators: the level's game mode is not known before.
    void Finalize(Queue &queue) override;
    bool Apply(Queue &queue) override;
    void CopyState(const Mechanic &source) override;
    void VisitState(KeptBlocks &kept) override;

private:
    void Add(const Ref<GoalProgressCalculatorDefinition> &definition);

    // The calculators for the level. The default one comes last, and isn't included in candidateCount.
    std::vector<std::unique_ptr<GoalProgressCalculator>> calculators;
    size_t candidateCount;
};

}
