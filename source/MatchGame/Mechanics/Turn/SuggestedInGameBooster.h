#pragma once

#include "MatchGame/Levels/BlockGoal.h"
#include "MatchGame/Mechanics/Mechanic.h"

namespace MatchGame {

struct SuggestedInGameBoosterSettings : MechanicSettings {
    // What stands on the cells of such a block counts in its place.
    struct BlockSubstitution {
        Ref<BlockDefinition> block;
        Ref<BlockDefinition> substitute;
        static void Describe(TypeDescription<BlockSubstitution> type);
    };
    // How many hit points a booster takes off such a block, and so what it is worth. For all others that is 1.
    struct ThresholdOverride {
        Ref<BlockDefinition> block;
        int32_t hpThreshold = 0;
        static void Describe(TypeDescription<ThresholdOverride> type);
    };
    // The progress of the mechanic tells what is left of the goal.
    struct GoalCountSubstitution {
        Ref<BlockDetector> detector;
        Ref<MechanicDefinition> mechanic;
        static void Describe(TypeDescription<GoalCountSubstitution> type);
    };

    // A block that intercepts the hits on one of these kinds counts in its place, up to so many hit points.
    std::vector<Ref<BlockDefinition>> checkInterception;
    int32_t hpThreshold = 1;
    std::vector<BlockSubstitution> blockSubstitutes;
    std::vector<BlockDetector::Substitute> blockDetectorSubtitutes;
    std::vector<ThresholdOverride> thresholdOverrides;
    std::vector<GoalCountSubstitution> goalCountSubstitutes;
    // Where it looks.
    std::vector<Ref<BoardDepthId>> targetDepths;

    static void Describe(TypeDescription<SuggestedInGameBoosterSettings> type);
};

// Tells after every turn that has changed the board whether one booster could collect all that the goals still need: by
// hitting one block, one row or one column. It changes nothing, and does nothing in turns that are not shown.
class SuggestedInGameBooster final : public MechanicOf<SuggestedInGameBoosterSettings>,
                                     public Mechanic::IResolveEndObserver {
public:
    using MechanicOf::MechanicOf;

    bool Apply(Queue &) override { return false; }
    void OnResolveEnd(Queue &queue, bool resolveDidChange) override;

    // A booster breaks it, or what lies over it and takes it along.
    bool CanTarget(BlockModel &block) const;

private:
    // What is left of one goal, and what each line of the board would bring for it.
    struct GoalHelperData {
        int32_t remaining = 0;
        // Further hits that blocks with a count of their own need.
        int32_t goalCountModifier = 0;
        std::vector<int32_t> countByRows;
        std::vector<int32_t> countByColumns;
    };
    struct Survey {
        BlockDetector::SubstituteMap substitutes;
        // By the index of the goal.
        std::vector<GoalHelperData> goalData;
        // All that boosters could collect, anywhere.
        int32_t have = 0;
    };

    Survey BeginSurvey(const BlockGoalSet &goals) const;
    int32_t Remaining(const BlockGoal &goal) const;
    void Examine(BlockModel &block, const BlockGoalSet &goals, Survey &survey) const;
    // The block that a booster would hit for this one; none where one hit is not enough.
    BlockModel *FindTarget(BlockModel &block, NameId modifier, int32_t threshold) const;
    // Enters the target into the lines that cross it, and tells what it is worth.
    int32_t Count(BlockModel &target, const BlockDefinition *substitute, int32_t threshold, GoalHelperData &goal) const;
    static bool OneLineIsEnough(const Survey &survey, std::vector<int32_t> GoalHelperData::*counts, int32_t lines);
};

}
