#pragma once

#include "Engine/Rewards/WeightedRewardModel.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

// What the definition of the stamp card says: when a card is dealt, and how its size follows from how often the player
// wins and what he spends. StampCardEventLayoutModel has the formulas.
struct StampCardEventGemCustomData {
    struct PrerequisiteSettings {
        // How many cards the event deals in all, not each day. 0 counts as 1.
        int32_t DailyTriggerCap = 0;
        // The number of levels lost in a row after which a card is dealt.
        int32_t LoseStreak = 0;

        static void Describe(TypeDescription<PrerequisiteSettings> type);
    };
    struct SpotCountSettings {
        int32_t MinSpotCount = 0;
        int32_t MaxSpotCount = 0;
        float SpotMultiplier = 0;
        float SpotOffset = 0;

        static void Describe(TypeDescription<SpotCountSettings> type);
    };
    struct HeartsSettings {
        int32_t MinHeart = 0;
        int32_t MaxHeart = 0;
        float TargetWRMult = 0;
        float TargetWROffset = 0;

        static void Describe(TypeDescription<HeartsSettings> type);
    };
    // For the grand prize: how many coins it has for each win above the expected number, and how many wins are
    // expected.
    struct GrandPriceSettings {
        int32_t MinCoinPWin = 0;
        int32_t MaxCoinPWin = 0;
        float CoinMult = 0;
        float CoinOffset = 0;
        float ExpWRMult = 0;
        float ExpWROffset = 0;

        static void Describe(TypeDescription<GrandPriceSettings> type);
    };
    struct RandomRewardsSettings {
        std::vector<Norvex::WeightedRewardModel> Rewards;

        static void Describe(TypeDescription<RandomRewardsSettings> type);
    };

    // How long one card lasts, in milliseconds.
    int64_t Duration = 0;
    // The out-of-moves popup shows a card that has at most DBLastXHearts hearts left, or at most DBXStampAwayFromWin
    // spots to fill.
    int32_t DBLastXHearts = 0;
    int32_t DBXStampAwayFromWin = 0;
    PrerequisiteSettings Prerequisite;
    SpotCountSettings SpotCount;
    HeartsSettings Hearts;
    GrandPriceSettings GrandPrice;
    // The share of the spots that carry one of the random rewards, from 0 to 1.
    float RewardChance = 0;
    RandomRewardsSettings RandomRewards;

    static void Describe(TypeDescription<StampCardEventGemCustomData> type);
};

}
