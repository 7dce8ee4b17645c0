#pragma once

#include "Engine/Rewards/RewardModel.h"

#include <string>
#include <vector>

namespace Tarrowby {

// What designers set for the event "The last baker".

// The rewards for values from "min" to "max", both included. A negative "max" means no limit.
struct RangeReward {
    int32_t Min = 0;
    int32_t Max = 0;
    Norvex::RewardModels Rewards;

    bool Matches(int64_t value) const { return Min <= value && (Max < 0 || value <= Max); }
    // The first range that matches, or null.
    static const RangeReward *Find(const std::vector<RangeReward> &table, int64_t value);

    static void Describe(TypeDescription<RangeReward> type);
};

// The rewards at the end of a step: by the player's score, and by his rank.
struct EliminationRewardStep {
    std::vector<RangeReward> ScoreTable;
    std::vector<RangeReward> RankTable;

    static void Describe(TypeDescription<EliminationRewardStep> type);
};

struct BattleLeaderboardGemCustomData {
    int64_t EliminationStepDurationMs = 0;
    // For each step but the last: the worst rank that stays in the event. Ranks count from 0.
    std::vector<int32_t> EliminationRankThresholds;
    std::vector<EliminationRewardStep> EliminationRewardSteps;
    std::vector<RangeReward> FinalRankRewards;
    // An empty id means the usual leaderboard, and an empty OverrideSegment no segment.
    std::string OverrideLeaderboardId;
    std::string OverrideSegment;
    // Whether the event begins only in the rainbow run, the side world for players who have won every level.
    bool RainbowRunRequired = false;

    // For the log.
    std::string ToString() const;

    static void Describe(TypeDescription<BattleLeaderboardGemCustomData> type);
};

}
