#pragma once

#include "Game/Rewards/Strategies/ClientRewardStrategy.h"

// What helps in a level: boosters, moves, and time in which something is free.
namespace Tarrowby {

// A reward that helps in a level. Of a RewardModel, only the quantity counts, not the data. In levels where breakers
// can be tapped, the reward may have other pictures than elsewhere.
class GameplayReward : public PurchasableReward {
public:
    using PurchasableReward::Apply;
    void Apply(const Norvex::RewardModel &model, Norvex::IRewardSource *source,
               Norvex::RewardModels &fallbackList) override;
    WeakReference GetAsset(std::string_view assetKey) const override;

    static void Describe(TypeDescription<GameplayReward> type);

private:
    std::vector<Norvex::RewardAsset> newGameplayAssets;
};

// Gives a booster. The reward's key is the booster's name.
class BoosterReward : public GameplayReward {
public:
    ICurrency *InventoryItem() const override;
    static void Describe(TypeDescription<BoosterReward> type);
};

// Starts or prolongs the timebox that is named like the reward's key. A RewardModel's quantity is in minutes, and its
// data is stored in the timebox.
class TimedReward final : public GameplayReward {
public:
    using GameplayReward::Apply;
    // Grants and announces `count` minutes, multiplied by AmountMultiplierModifiers.
    void Apply(int32_t count, Norvex::IRewardSource *source, Norvex::RewardModels &fallbackList) override;
    void Apply(const Norvex::RewardModel &model, Norvex::IRewardSource *source,
               Norvex::RewardModels &fallbackList) override;

    // The first level at which the reward may be offered.
    int32_t MinLevel() const;
    float AmountMultiplierModifiers() const;
    int32_t GetModifiedTimeInMinutes(int32_t baseTime) const;
    // The duration as a text, such as "30m".
    std::string GetTimeFromQuantity(const Norvex::RewardModel &model) const;
    // Where the time came from, as the timebox stores it.
    static std::string GetHistory(const Norvex::IRewardSource *source);

    static void Describe(TypeDescription<TimedReward> type);

private:
    bool ApplyQuantity(int32_t minutes, Norvex::RewardModels &fallbackList) override;
    void DispatchRewardGranted(std::shared_ptr<Norvex::RewardModel> model, Norvex::IRewardSource *source) override;

    int32_t minLevel = -1;
    float AmountMutiplier = 1;
    // Both belong to the grant in progress. The data may be null.
    std::string sourceHistory;
    Dictionary rewardData = nullptr;
};

// A reward of moves for the level in progress. Only the IBoostARewardManager can grant them: from any other source, the
// reward is announced, but adds nothing.
class MovesReward final : public AnnouncedReward {
public:
    static constexpr std::string_view MovesRewardAssetName = "ui_booster_reward_move";

    using AnnouncedReward::Apply;
    void Apply(const Norvex::RewardModel &model, Norvex::IRewardSource *source,
               Norvex::RewardModels &fallbackList) override;
    WeakReference GetAsset(std::string_view) const override { return FindSprite(MovesRewardAssetName); }

    static void Describe(TypeDescription<MovesReward> type);
};

}
