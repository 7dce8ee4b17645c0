#pragma once

#include "Engine/Rewards/WeightedRewardModel.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

// What the definition of the stamp card says: when a card is dealt, and how its size follows from how often the player
// wins and what he spends. StampCardEventLayoutModel has the formulas.
struct StampCardEventGemCustomData {
    struct PrerequisiteSettings {
        // Cards that the event deals; the first one comes in any case.
        int32_t DailyTriggerCap = 0;
        // Levels lost in a row that deal one.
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
    // In coins for each win that is more than expected.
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

    // Of one card, in milliseconds.
    int64_t Duration = 0;
    // With so few hearts or spots left the offer of more moves tells of the card.
    int32_t DBLastXHearts = 0;
    int32_t DBXStampAwayFromWin = 0;
    PrerequisiteSettings Prerequisite;
    SpotCountSettings SpotCount;
    HeartsSettings Hearts;
    GrandPriceSettings GrandPrice;
    // The share of the spots that carry one of the random rewards.
    float RewardChance = 0;
    RandomRewardsSettings RandomRewards;

    static void Describe(TypeDescription<StampCardEventGemCustomData> type);
};

}
