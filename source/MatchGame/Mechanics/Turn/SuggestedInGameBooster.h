#pragma once

#include "MatchGame/Levels/BlockGoal.h"
#include "MatchGame/Mechanics/Mechanic.h"

namespace MatchGame {

struct SuggestedInGameBoosterSettings : MechanicSettings {
    // A `block` that boosters collect by hitting the other blocks in its cells, such as a display case. Only the depth
    // of `substitute` matters: the blocks to hit lie there.
    struct BlockSubstitution {
        Ref<BlockDefinition> block;
        Ref<BlockDefinition> substitute;
        static void Describe(TypeDescription<BlockSubstitution> type);
    };
    // How many hit points a booster is taken to remove from this kind of block, instead of 1. Blocks that have more are
    // no targets, so 0 leaves the kind out.
    struct ThresholdOverride {
        Ref<BlockDefinition> block;
        int32_t hpThreshold = 0;
        static void Describe(TypeDescription<ThresholdOverride> type);
    };
    // If a goal has this detector, this mechanic's progress tells how much of it is left, not the goal's count.
    struct GoalCountSubstitution {
        Ref<BlockDetector> detector;
        Ref<MechanicDefinition> mechanic;
        static void Describe(TypeDescription<GoalCountSubstitution> type);
    };

    // Kinds of blocks that another block may shield from hits. The booster's target is then the shield, or nothing if
    // the shield has more than hpThreshold hit points.
    std::vector<Ref<BlockDefinition>> checkInterception;
    int32_t hpThreshold = 1;
    std::vector<BlockSubstitution> blockSubstitutes;
    std::vector<BlockDetector::Substitute> blockDetectorSubtitutes;
    std::vector<ThresholdOverride> thresholdOverrides;
    std::vector<GoalCountSubstitution> goalCountSubstitutes;
    // The depths whose blocks are examined.
    std::vector<Ref<BoardDepthId>> targetDepths;

    static void Describe(TypeDescription<SuggestedInGameBoosterSettings> type);
};

// After every turn that has changed the board, enqueues a SuggestedInGameBoosterInfo. It tells whether one booster
// could meet all goals by hitting one block, row or column. Changes nothing on the board, and does nothing in turns
// that are not shown.
class SuggestedInGameBooster final : public MechanicOf<SuggestedInGameBoosterSettings>,
                                     public Mechanic::IResolveEndObserver {
public:
    using MechanicOf::MechanicOf;

    bool Apply(Queue &) override { return false; }
    void OnResolveEnd(Queue &queue, bool resolveDidChange) override;

    // Whether a booster can break the block, either by hitting it or by hitting a block above it.
    bool CanTarget(BlockModel &block) const;

private:
    // What is left of one goal, and how much of it a booster could collect in each row and column.
    struct GoalHelperData {
        int32_t remaining = 0;
        // The hits that the goal needs beyond `remaining`, as some blocks take more than one.
        int32_t goalCountModifier = 0;
        std::vector<int32_t> countByRows;
        std::vector<int32_t> countByColumns;
    };
    struct Survey {
        BlockDetector::SubstituteMap substitutes;
        // Indexed like the goals.
        std::vector<GoalHelperData> goalData;
        // The total worth of the blocks that boosters could collect anywhere on the board.
        int32_t have = 0;
    };

    Survey BeginSurvey(const BlockGoalSet &goals) const;
    int32_t Remaining(const BlockGoal &goal) const;
    void Examine(BlockModel &block, const BlockGoalSet &goals, Survey &survey) const;
    // Returns the block that a booster would hit to collect this one; null if one hit is not enough.
    BlockModel *FindTarget(BlockModel &block, NameId modifier, int32_t threshold) const;
    // Adds the target to the goal's counts for the rows and columns in which it lies, and returns what it is worth.
    int32_t Count(BlockModel &target, const BlockDefinition *substitute, int32_t threshold, GoalHelperData &goal) const;
    static bool OneLineIsEnough(const Survey &survey, std::vector<int32_t> GoalHelperData::*counts, int32_t lines);
};

}
