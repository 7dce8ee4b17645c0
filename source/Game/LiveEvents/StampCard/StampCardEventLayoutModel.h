#pragma once

#include "Engine/LiveEvents/IEventModel.h"
#include "Engine/Rewards/RewardModel.h"
#include "Foundation/Asset.h"

#include <map>

namespace Tarrowby {

class StampCardEventGemModel;
struct StampCardEventGemCustomData;

// A component of the stamp card: how large the current card is, and what it pays. The k-th won level stamps spot k,
// from 1 on. The last spot carries the grand prize.
class StampCardEventLayoutModel final : public DataAsset, public Norvex::IEventModelHolder {
public:
    using Rewards = std::map<int32_t, Norvex::RewardModel>;

    Norvex::IEventModel *EventModel() const override { return eventModel; }
    void SetEventModel(Norvex::IEventModel *model) override;

    // Restores the current card from the event's state.
    void Initialize();
    // Makes a new card, which begins now.
    void Setup(const StampCardEventGemCustomData &settings);
    // The card as it is saved in the event's state.
    Dictionary ToDictionary() const;

    const Rewards &RewardMap() const { return rewards; }
    // Null for a spot without a reward.
    const Norvex::RewardModel *GetRewardBySpotIndex(int32_t spotIndex) const;
    // How long each card lasts, in milliseconds.
    int64_t Duration() const;

    // --- For testers: resize the card as for a player with so many wins a day, or so much spent in a month ---

    // Calculates the number of spots for this average of wins, and deals the random rewards anew. This removes the
    // grand prize from the card.
    void DebugRecalculateSpotCount(float averageWins);
    void DebugCalculateHeartCountAndGrandPrice(int32_t centsSpent);

    int32_t SpotCount = 0;
    int32_t HeartsCount = 0;
    // In coins.
    int32_t GrandPrice = 0;
    // The player's wins and spending that the card's size was calculated from. They are lost at a restart.
    float CachedAverageD7Win = 0;
    int32_t CachedTotalCentsSpentD30 = 0;
    // In Unix milliseconds.
    int64_t StartTime = 0;

    static void Describe(TypeDescription<StampCardEventLayoutModel> type);

private:
    void CalculateSpotCount(const StampCardEventGemCustomData &settings, float averageWins);
    void CalculateHeartCount(const StampCardEventGemCustomData &settings, int32_t centsSpent);
    void CalculateGrandPrice(const StampCardEventGemCustomData &settings, int32_t centsSpent);
    void DealRandomRewards(const StampCardEventGemCustomData &settings);

    Rewards rewards;
    Norvex::IEventModel *eventModel = nullptr;
    StampCardEventGemModel *stampCard = nullptr;
    // The win rate, from 0 to 1, at which the hearts are meant to last just until the card is full.
    float targetWinRate = 0;
};

}
