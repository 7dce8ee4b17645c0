#pragma once

#include "Engine/Rewards/RewardStrategy.h"

// Rewards that set progress, such as a win streak, mostly to restore what was lost. They are not announced.
namespace Tarrowby {

// A reward that needs only a quantity. The Data of its RewardModel is ignored.
class ProgressReward : public Norvex::RewardStrategy {
public:
    using RewardStrategy::Apply;
    void Apply(int32_t count, Norvex::IRewardSource *, Norvex::RewardModels &) override { SetProgress(count); }

    static void Describe(TypeDescription<ProgressReward> type);

protected:
    virtual void SetProgress(int32_t count) const = 0;
};

// Raises each active win streak to at least this number of wins.
class WinStreakProgressReward final : public ProgressReward {
public:
    static void Describe(TypeDescription<WinStreakProgressReward> type);

private:
    void SetProgress(int32_t wins) const override;
};

class RainbowRunTrackerCurrentScoreReward final : public ProgressReward {
public:
    static void Describe(TypeDescription<RainbowRunTrackerCurrentScoreReward> type);

private:
    void SetProgress(int32_t score) const override;
};

// Sets both the all-time and this week's high score.
class RainbowRunTrackerHighScoreReward final : public ProgressReward {
public:
    static void Describe(TypeDescription<RainbowRunTrackerHighScoreReward> type);

private:
    void SetProgress(int32_t score) const override;
};

class DailyRewardKeepStreakReward final : public ProgressReward {
public:
    static void Describe(TypeDescription<DailyRewardKeepStreakReward> type);

private:
    void SetProgress(int32_t) const override;
};

// A reward that needs its whole RewardModel. Apply with only a count does nothing.
class ProgressModelReward : public Norvex::RewardStrategy {
public:
    void Apply(int32_t, Norvex::IRewardSource *, Norvex::RewardModels &) override {}
    void Apply(const Norvex::RewardModel &model, Norvex::IRewardSource *, Norvex::RewardModels &) override {
        SetProgress(model);
    }

    static void Describe(TypeDescription<ProgressModelReward> type);

protected:
    virtual void SetProgress(const Norvex::RewardModel &model) const = 0;
};

// Unlocks the levels up to the model's quantity, in the world whose "type" is in the data, and takes the player there.
class RestoreProgressReward final : public ProgressModelReward {
public:
    static void Describe(TypeDescription<RestoreProgressReward> type);

private:
    void SetProgress(const Norvex::RewardModel &model) const override;
};

// Raises the streak to at least this number of days, and shows the next daily reward at once.
class DailyRewardAdminSetStreakValueReward final : public ProgressModelReward {
public:
    static void Describe(TypeDescription<DailyRewardAdminSetStreakValueReward> type);

private:
    void SetProgress(const Norvex::RewardModel &model) const override;
};

// Names for counting pet tokens in the player's statistics, both from rewards and from the board. The token cards read
// the counts (content/backend/calendar/petTokens.json).
struct PetTokens {
    static constexpr std::string_view USER_STATS_BOARD_KEY = "PetTokens";
    static constexpr std::string_view RARITY_COMMON = "common";
    static constexpr std::string_view RARITY_RARE = "rare";
    static constexpr std::string_view RARITY_EPIC = "epic";
    static constexpr std::string_view VARIANT_COMMON = "CommonV2";
    static constexpr std::string_view VARIANT_RARE = "RareV2";
    static constexpr std::string_view VARIANT_EPIC = "EpicV2";
};

// Adds tokens of the rarity whose "rarityId" stands in the data.
class PetTokenProgressReward final : public ProgressModelReward {
public:
    static constexpr std::pair<std::string_view, std::string_view> rarityToVariant[] = {
        {PetTokens::RARITY_COMMON, PetTokens::VARIANT_COMMON},
        {PetTokens::RARITY_RARE, PetTokens::VARIANT_RARE},
        {PetTokens::RARITY_EPIC, PetTokens::VARIANT_EPIC}};

    static void Describe(TypeDescription<PetTokenProgressReward> type);

private:
    void SetProgress(const Norvex::RewardModel &model) const override;
};

}
