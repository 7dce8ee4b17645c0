#pragma once

#include "Game/LiveEvents/LastBaker/BattleLeaderboardGemComponent.h"
#include "Game/LiveEvents/LastBaker/IBattleLeaderboardModels.h"

namespace Tarrowby {

struct BattleLeaderboardGemEliminationData;

// The rewards that the player has earned in the elimination steps and by his final rank. The event's state has a record
// of each. Earning a reward again updates its record, until the reward is claimed.
class BattleLeaderboardGemRewardsComponent final : public BattleLeaderboardGemComponent,
                                                   public IBattleLeaderboardGemRewards {
public:
    using CustomRewardRecord = BattleLeaderboardGemCustomRewardRecord;
    using CustomRewardRecords = std::vector<CustomRewardRecord>;

    static constexpr std::string_view STATE_CUSTOM_REWARD_RECORDS = "stateCustomRewardRecords";

    // Earns the player's rewards for these elimination steps, even for the one that put him out. Does nothing if
    // hasCurrent is false, as he isn't on the leaderboard then.
    void EarnEliminationRewards(const std::vector<BattleLeaderboardGemEliminationData> &steps, bool hasCurrent);
    // Earns the rewards of the final rank. Does nothing before the leaderboard's run is over.
    void EarnFinalRankRewards(int32_t finalRank, int64_t finalScore, bool hasCurrent);

    bool HasClaimableNow() const;
    CustomRewardRecords GetAllClaimableRewardRecords() const override;
    void ClaimAllClaimableRewardRecords();
    Norvex::RewardModels GetCurrentPotentialRewardsForScoreAndRank(int64_t score, int32_t rank) const override;
    CustomRewardRecords DebugGetCustomRewardRecords() const { return Records(); }

    static void Describe(TypeDescription<BattleLeaderboardGemRewardsComponent> type);

private:
    CustomRewardRecords Records() const;
    void Store(const CustomRewardRecords &records);
    void EarnRewards(const std::string &id, Norvex::RewardModels rewards, int32_t rank, int64_t score,
                     CustomRewardRecord::StepTypes stepType);
};

}
