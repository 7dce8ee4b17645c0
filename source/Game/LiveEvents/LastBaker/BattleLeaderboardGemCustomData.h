#pragma once

#include "Engine/Rewards/RewardModel.h"

#include <string>
#include <vector>

namespace Tarrowby {

// What designers set for the elimination, read from its definition.

// For the values from "min" to "max", both included. Below 0, "max" is none.
struct RangeReward {
    int32_t Min = 0;
    int32_t Max = 0;
    Norvex::RewardModels Rewards;

    bool Matches(int64_t value) const { return Min <= value && (Max < 0 || value <= Max); }
    // The first that matches, or none.
    static const RangeReward *Find(const std::vector<RangeReward> &table, int64_t value);

    static void Describe(TypeDescription<RangeReward> type);
};

// What the end of a step pays: by the score, and by the place.
struct EliminationRewardStep {
    std::vector<RangeReward> ScoreTable;
    std::vector<RangeReward> RankTable;

    static void Describe(TypeDescription<EliminationRewardStep> type);
};

struct BattleLeaderboardGemCustomData {
    int64_t EliminationStepDurationMs = 0;
    // For each step but the last: the worst place that goes on. Places count from 0.
    std::vector<int32_t> EliminationRankThresholds;
    std::vector<EliminationRewardStep> EliminationRewardSteps;
    std::vector<RangeReward> FinalRankRewards;
    // Empty for the usual one, and for no segment.
    std::string OverrideLeaderboardId;
    std::string OverrideSegment;
    // It begins only for players on the rainbow run.
    bool RainbowRunRequired = false;

    // For the log.
    std::string ToString() const;

    static void Describe(TypeDescription<BattleLeaderboardGemCustomData> type);
};

}
