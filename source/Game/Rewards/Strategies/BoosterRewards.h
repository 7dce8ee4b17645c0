#pragma once

#include "Game/Rewards/Strategies/ClientRewardStrategy.h"

// What helps in a level: boosters, moves, and time in which something is free.
namespace Tarrowby {

// A model is granted as its bare quantity, and levels with the new gameplay may show other pictures.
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

// Its key is the name of the booster.
class BoosterReward : public GameplayReward {
public:
    ICurrency *InventoryItem() const override;
    static void Describe(TypeDescription<BoosterReward> type);
};

// Its quantity counts minutes, for which a timebox named like its key runs, or runs longer. The timebox gets the
// model's data.
class TimedReward final : public GameplayReward {
public:
    using GameplayReward::Apply;
    // It announces the minutes that the player really gets.
    void Apply(int32_t count, Norvex::IRewardSource *source, Norvex::RewardModels &fallbackList) override;
    void Apply(const Norvex::RewardModel &model, Norvex::IRewardSource *source,
               Norvex::RewardModels &fallbackList) override;

    // From which on it may be offered.
    int32_t MinLevel() const;
    float AmountMultiplierModifiers() const;
    int32_t GetModifiedTimeInMinutes(int32_t baseTime) const;
    // "30m"
    std::string GetTimeFromQuantity(const Norvex::RewardModel &model) const;
    // What the timebox notes of where its time came from.
    static std::string GetHistory(const Norvex::IRewardSource *source);

    static void Describe(TypeDescription<TimedReward> type);

private:
    bool ApplyQuantity(int32_t minutes, Norvex::RewardModels &fallbackList) override;
    void DispatchRewardGranted(std::shared_ptr<Norvex::RewardModel> model, Norvex::IRewardSource *source) override;

    int32_t minLevel = -1;
    float AmountMutiplier = 1;
    // Of the grant in progress. There may be no data.
    std::string sourceHistory;
    Dictionary rewardData = nullptr;
};

// The level gets the moves only where a model comes from the boost-a-reward event.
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
