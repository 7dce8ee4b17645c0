#pragma once

#include "Game/Rewards/Strategies/IdleRewards.h"

// Rewards that set the player's progress somewhere, and are not announced.
namespace Tarrowby {

class WinStreakProgressReward final : public AwaitedReward {
public:
    static void Describe(TypeDescription<WinStreakProgressReward> type);
};

class RainbowRunTrackerCurrentScoreReward final : public AwaitedReward {
public:
    static void Describe(TypeDescription<RainbowRunTrackerCurrentScoreReward> type);
};

class RainbowRunTrackerHighScoreReward final : public AwaitedReward {
public:
    static void Describe(TypeDescription<RainbowRunTrackerHighScoreReward> type);
};

class RestoreProgressReward final : public AwaitedReward {
public:
    static void Describe(TypeDescription<RestoreProgressReward> type);
};

class DailyRewardAdminSetStreakValueReward final : public AwaitedReward {
public:
    static void Describe(TypeDescription<DailyRewardAdminSetStreakValueReward> type);
};

class DailyRewardKeepStreakReward final : public AwaitedReward {
public:
    static void Describe(TypeDescription<DailyRewardKeepStreakReward> type);
};

// Where the player's statistics count the tokens of each rarity.
struct PetTokens {
    static constexpr std::string_view USER_STATS_BOARD_KEY = "PetToken";
    static constexpr std::string_view RARITY_COMMON = "common";
    static constexpr std::string_view RARITY_RARE = "rare";
    static constexpr std::string_view RARITY_EPIC = "epic";
    static constexpr std::string_view VARIANT_COMMON = "CommonVariant";
    static constexpr std::string_view VARIANT_RARE = "CommonRare";
    static constexpr std::string_view VARIANT_EPIC = "CommonEpic";
};

class PetTokenProgressReward final : public AwaitedReward {
public:
    static constexpr std::pair<std::string_view, std::string_view> rarityToVariant[] = {
        {PetTokens::RARITY_COMMON, PetTokens::VARIANT_COMMON},
        {PetTokens::RARITY_RARE, PetTokens::VARIANT_RARE},
        {PetTokens::RARITY_EPIC, PetTokens::VARIANT_EPIC}};

    static void Describe(TypeDescription<PetTokenProgressReward> type);
};

}
